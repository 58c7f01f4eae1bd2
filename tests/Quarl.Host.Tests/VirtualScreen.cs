/*
 * Starts an Xvfb server, points DISPLAY at it and keeps an Xlib connection of its own, through
 * which tests fake input, handle windows and read pixels. It has to exist before the process opens
 * its windows, since those look DISPLAY up when they connect. Window, and what relies on it, means
 * the window below the mouse, so the mouse has to be moved there first. Requests end with XSync,
 * so that the server has dealt with them when a method returns. Dispose puts the former DISPLAY
 * back and ends the server.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quarl.Host.Tests;

/// <summary>
/// A display of our own that nobody sees, with a hand on its mouse and keyboard. Windows that the process opens appear
/// on it.
/// </summary>
internal sealed partial class VirtualScreen : IDisposable
{
    public const int Width = 1280;
    public const int Height = 1024;

    private readonly Process server;
    private readonly string? displayBefore = Environment.GetEnvironmentVariable("DISPLAY");
    private readonly nint display;
    private readonly nint root;

    public VirtualScreen()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "There is no virtual screen on this system.");
        try
        {
            // With -displayfd the server picks a free display number itself and writes it to
            // descriptor 1, its standard output. Servers that run side by side so don't compete
            // for a number.
            server = Process.Start(new ProcessStartInfo("Xvfb", $"-displayfd 1 -screen 0 {Width}x{Height}x24 -nolisten tcp")
            {
                RedirectStandardOutput = true,
                RedirectStandardError = true,
            })!;
        }
        catch (Win32Exception)
        {
            Assert.Skip("Xvfb isn't installed; ./test does that.");
            throw;
        }

        // Blocks until the server has written its number, which it does once it accepts
        // connections. Opening the display earlier could fail.
        var name = $":{server.StandardOutput.ReadLine()}";
        NativeEnvironment.Set("DISPLAY", name);
        display = XOpenDisplay(name);
        Assert.NotEqual(0, display);
        root = XDefaultRootWindow(display);
    }

    /// <summary>The window below the mouse.</summary>
    public nint Window
    {
        get
        {
            // Asks for the child of the root window that contains the pointer. The result is 0
            // where the mouse is over the bare root.
            XQueryPointer(display, root, out _, out var window, out _, out _, out _, out _, out _);
            return window;
        }
    }

    public void MoveMouse(int x, int y)
    {
        // Screen -1 stands for the one the pointer is on, and x and y count from its upper left
        // corner, with y growing downward.
        XTestFakeMotionEvent(display, -1, x, y, 0);
        XSync(display, 0);
    }

    public void Click()
    {
        XTestFakeButtonEvent(display, 1, 1, 0);
        XTestFakeButtonEvent(display, 1, 0, 0);
        XSync(display, 0);
    }

    /// <summary>Clicks as on a desktop whose window manager looks at each press before the window gets it, and gives it the keyboard.</summary>
    public unsafe void ClickUnderWindowManager()
    {
        const int AnyModifier = 1 << 15, PressMask = 1 << 2, Synchronous = 0, Asynchronous = 1, ReplayPointer = 2;

        // A passive grab on the root gets the press before the window below it. As the pointer
        // mode is synchronous, the server then holds back further pointer events until
        // XAllowEvents.
        XGrabButton(display, 1, AnyModifier, root, 1, PressMask, Synchronous, Asynchronous, 0, 0);
        Click();
        // An XEvent is a union as large as 24 longs, and Xlib writes it whole, whatever kind of
        // event has come.
        var press = stackalloc nint[24];
        XMaskEvent(display, PressMask, press);
        // The focus has to change while the press is still held back. After ReplayPointer the
        // window gets the press as if there had been no grab, and has the keyboard by then.
        GiveKeyboard(Window);
        XAllowEvents(display, ReplayPointer, 0);
        XUngrabButton(display, 1, AnyModifier, root);
        XSync(display, 0);
    }

    /// <summary>Presses the key of a letter or digit and lets it go at once, so that it doesn't repeat itself on a busy machine.</summary>
    public void Type(char letter)
    {
        // For Latin letters and digits the key symbol equals the character code, so the char can
        // be passed on as it is. No Shift is pressed: 'A' gives the same key as 'a'.
        var key = XKeysymToKeycode(display, letter);
        XTestFakeKeyEvent(display, key, 1, 0);
        XTestFakeKeyEvent(display, key, 0, 0);
        XSync(display, 0);
    }

    /// <summary>Presses the key of a letter or digit, or lets it go. While it is held, it repeats itself.</summary>
    public void Hold(char letter, bool down)
    {
        XTestFakeKeyEvent(display, XKeysymToKeycode(display, letter), down ? 1 : 0, 0);
        XSync(display, 0);
    }

    /// <summary>Gives the keyboard to a window, or to nobody who would do anything with it.</summary>
    public void GiveKeyboard(nint? window)
    {
        // The server refuses the focus for a window that isn't viewable, and Xlib's default error
        // handler then ends the process, so the window has to be mapped.
        XSetInputFocus(display, window ?? root, 0, 0);
        XSync(display, 0);
    }

    /// <summary>Does what a window's close button does, to the window below the mouse.</summary>
    public unsafe void CloseWindow()
    {
        const int ClientMessage = 33;

        var window = Window;
        var message = stackalloc nint[24];
        new Span<nint>(message, 24).Clear();
        *(int*)message = ClientMessage;
        // The indexes count slots of 8 bytes in Xlib's client message: 0 holds the type, 4 the
        // window, 5 the message type, 6 the format and 7 the first item of data. Type and format
        // are ints at the start of their slots, hence the int pointers.
        message[4] = window;
        message[5] = XInternAtom(display, "WM_PROTOCOLS", 0);
        *(int*)&message[6] = 32;
        message[7] = XInternAtom(display, "WM_DELETE_WINDOW", 0);
        // With an empty event mask, the message goes to the client that created the window. That
        // client decides itself whether to close it, as with a real close button.
        XSendEvent(display, window, 0, 0, message);
        XSync(display, 0);
    }

    /// <summary>Gives the window below the mouse another size, as whoever drags its edge.</summary>
    public void ResizeWindow(uint width, uint height)
    {
        XResizeWindow(display, Window, width, height);
        XSync(display, 0);
    }

    /// <summary>Takes a window off the screen, as whoever minimises it.</summary>
    public void Hide(nint window)
    {
        XUnmapWindow(display, window);
        XSync(display, 0);
    }

    public void Show(nint window)
    {
        XMapWindow(display, window);
        XSync(display, 0);
    }

    /// <summary>Puts another window over one.</summary>
    public nint Cover(nint window)
    {
        var place = GetPlace(window);
        // A new window is stacked above its siblings, so mapping it is enough to cover the other.
        // It belongs to this connection and goes when the display is closed.
        var cover = XCreateSimpleWindow(display, root, place.Left, place.Top, (uint)place.Width, (uint)place.Height, 0, 0, 0);
        Show(cover);
        return cover;
    }

    public SKRectI GetPlace(nint window)
    {
        // The position is relative to the parent. It is the place on the screen as long as the
        // window is a direct child of the root.
        XGetGeometry(display, window, out _, out var x, out var y, out var width, out var height, out _, out _);
        return SKRectI.Create(x, y, (int)width, (int)height);
    }

    public SKColor ColorAt(int x, int y)
    {
        const int AsPixels = 2;

        var image = XGetImage(display, root, x, y, 1, 1, nuint.MaxValue, AsPixels);
        // At a depth of 24 bits a pixel holds red, green and blue, but no alpha. Without the 255
        // the color would count as transparent and equal no opaque one.
        return new SKColor((uint)XGetPixel(image, 0, 0)).WithAlpha(255);
    }

    public void Dispose()
    {
        // The connection is closed while the server still runs. Xlib ends the whole process when
        // it finds its connection broken.
        XCloseDisplay(display);
        NativeEnvironment.Set("DISPLAY", displayBefore);
        server.Kill();
        server.Dispose();
    }

    /// <summary>
    /// Handles, atoms and C's unsigned long are as wide as a pointer on 64-bit Linux, hence nint
    /// and nuint here; C's int, Bool and Status are int.
    /// </summary>
    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string name);

    [LibraryImport("libX11.so.6")]
    private static partial int XCloseDisplay(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial int XSync(nint display, int discard);

    [LibraryImport("libX11.so.6")]
    private static partial int XGrabButton(
        nint display, uint button, uint modifiers, nint window, int ownerEvents, uint mask, int pointerMode, int keyboardMode, nint confineTo, nint cursor);

    [LibraryImport("libX11.so.6")]
    private static partial int XUngrabButton(nint display, uint button, uint modifiers, nint window);

    [LibraryImport("libX11.so.6")]
    private static unsafe partial int XMaskEvent(nint display, nint mask, nint* happened);

    [LibraryImport("libX11.so.6")]
    private static partial int XAllowEvents(nint display, int mode, nint time);

    [LibraryImport("libX11.so.6")]
    private static partial byte XKeysymToKeycode(nint display, nint symbol);

    [LibraryImport("libX11.so.6")]
    private static partial int XSetInputFocus(nint display, nint window, int revertTo, nint time);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport("libX11.so.6")]
    private static unsafe partial int XSendEvent(nint display, nint window, int propagate, nint mask, nint* message);

    [LibraryImport("libX11.so.6")]
    private static partial int XQueryPointer(
        nint display, nint window, out nint root, out nint child, out int rootX, out int rootY, out int x, out int y, out uint mask);

    [LibraryImport("libX11.so.6")]
    private static partial int XResizeWindow(nint display, nint window, uint width, uint height);

    [LibraryImport("libX11.so.6")]
    private static partial int XMapWindow(nint display, nint window);

    [LibraryImport("libX11.so.6")]
    private static partial int XUnmapWindow(nint display, nint window);

    [LibraryImport("libX11.so.6")]
    private static partial nint XCreateSimpleWindow(
        nint display, nint parent, int x, int y, uint width, uint height, uint borderWidth, nuint border, nuint background);

    [LibraryImport("libX11.so.6")]
    private static partial int XGetGeometry(
        nint display, nint window, out nint root, out int x, out int y, out uint width, out uint height, out uint borderWidth, out uint depth);

    [LibraryImport("libX11.so.6")]
    private static partial nint XGetImage(nint display, nint window, int x, int y, uint width, uint height, nuint planes, int format);

    [LibraryImport("libX11.so.6")]
    private static partial nuint XGetPixel(nint image, int x, int y);

    [LibraryImport("libXtst.so.6")]
    private static partial int XTestFakeMotionEvent(nint display, int screen, int x, int y, nuint delay);

    [LibraryImport("libXtst.so.6")]
    private static partial int XTestFakeButtonEvent(nint display, uint button, int press, nuint delay);

    [LibraryImport("libXtst.so.6")]
    private static partial int XTestFakeKeyEvent(nint display, uint key, int press, nuint delay);
}
