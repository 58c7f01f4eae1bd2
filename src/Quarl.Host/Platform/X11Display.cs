using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>What an X server knows about the pictures of a window. Other systems know nothing here.</summary>
internal sealed unsafe class X11Display
{
    private const long MicrosecondsInSecond = 1_000_000;

    private readonly nint connection;
    private readonly nint drawable;
    private readonly delegate* unmanaged<nint, int, int> sync;
    private readonly delegate* unmanaged<nint, nint, long, long*, long*, long*, int> waitForSwap;

    /// <param name="window">When OpenGL draws, it does so into this window by now.</param>
    public X11Display(SDL_Window* window)
    {
        var properties = SDL_GetWindowProperties(window);
        connection = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (connection == 0) return;
        drawable = (nint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0);
        if (NativeLibrary.TryLoad("libX11.so.6", out var library) && NativeLibrary.TryGetExport(library, "XSync", out var export))
        {
            sync = (delegate* unmanaged<nint, int, int>)export;
        }
        if (KnowsSwaps())
        {
            waitForSwap = (delegate* unmanaged<nint, nint, long, long*, long*, long*, int>)SDL_GL_GetProcAddress("glXWaitForSbcOML");
        }
    }

    /// <summary>Waits until the server has done what it was sent: it may still be copying a picture.</summary>
    public void Finish()
    {
        if (sync != null) sync(connection, 0);
    }

    /// <summary>Waits until the last picture is shown, and says for how many seconds it has been; null where the driver doesn't know.</summary>
    public double? AskAge()
    {
        long shown, refreshes, swaps;
        if (waitForSwap == null || waitForSwap(connection, drawable, 0, &shown, &refreshes, &swaps) == 0) return null;
        var age = Stopwatch.GetTimestamp() / (Stopwatch.Frequency / MicrosecondsInSecond) - shown;
        return age is >= 0 and < MicrosecondsInSecond ? (double)age / MicrosecondsInSecond : null;
    }

    /// <summary>The function is there also where the driver can't do it.</summary>
    private bool KnowsSwaps()
    {
        var getContext = (delegate* unmanaged<nint>)SDL_GL_GetProcAddress("glXGetCurrentContext");
        var getExtensions = (delegate* unmanaged<nint, int, nint>)SDL_GL_GetProcAddress("glXQueryExtensionsString");
        return getContext != null && getExtensions != null && getContext() != 0
            && Marshal.PtrToStringUTF8(getExtensions(connection, 0))?.Contains("GLX_OML_sync_control") == true;
    }
}
