/*
 * Swaps the process-wide error handler of Xlib for one that does nothing, and puts the former one
 * back on Dispose. Instances that overlap must end in reverse order, or the ignoring handler stays
 * in place for good.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>While this lives, what the X server refuses only fails. Otherwise the library of X ends the program.</summary>
internal sealed unsafe class X11Errors : IDisposable
{
    private readonly delegate* unmanaged[Cdecl]<nint, nint> setHandler;
    private readonly nint before;

    public X11Errors()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libX11.so.6", out var library)) return;
        if (!NativeLibrary.TryGetExport(library, "XSetErrorHandler", out var export)) return;
        setHandler = (delegate* unmanaged[Cdecl]<nint, nint>)export;
        delegate* unmanaged[Cdecl]<nint, nint, int> ignore = &Ignore;
        before = setHandler((nint)ignore);
    }

    public void Dispose()
    {
        // Null when the constructor returned early, and then there is nothing to put back.
        if (setHandler != null) setHandler(before);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Ignore(nint display, nint error) => 0;
}
