using System.Text;

namespace Quarl.Host;

/// <summary>Files that somebody may be writing at the same time, as open logs, or tables in a spreadsheet. Windows asks for special words then.</summary>
public static class SharedFile
{
    /// <param name="encoding">That of a text which doesn't name its own. By default, it is UTF-8.</param>
    public static string ReadAllText(string path, Encoding? encoding = null)
    {
        using var reader = new StreamReader(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete), encoding);
        return reader.ReadToEnd();
    }
}
