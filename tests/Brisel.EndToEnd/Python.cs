using System.ComponentModel;
using System.Diagnostics;

namespace Brisel.EndToEnd;

/// <summary>Runs the programs that our pages show.</summary>
internal static class Python
{
    /// <summary>Skips the test where there is no Python.</summary>
    public static Process Start(string folder, string program)
    {
        try
        {
            return Process.Start(new ProcessStartInfo("python3", program)
            {
                WorkingDirectory = folder,
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            })!;
        }
        catch (Win32Exception)
        {
            Assert.Skip("There is no Python here.");
            throw;
        }
    }
}
