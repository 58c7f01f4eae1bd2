using System.Runtime.InteropServices;

namespace Quarl.Host.Tests;

/// <summary>Libraries in C don't see what .NET changes in its own copy of the environment.</summary>
internal static partial class NativeEnvironment
{
    public static void Set(string name, string? value) => _ = value is null ? unsetenv(name) : setenv(name, value, 1);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int setenv(string name, string value, int overwrite);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int unsetenv(string name);
}
