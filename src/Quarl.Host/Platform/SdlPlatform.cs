using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>The real machine: a window, its input and its sound, through SDL.</summary>
public sealed unsafe class SdlPlatform : IPlatform
{
    private const double SecondsToHandOver = 0.3;

    private readonly SDL_Window* window;
    private readonly WindowPainter painter;
    private readonly PictureTimer timer;
    private readonly SdlInput input;
    private readonly SdlSoundDevice sound;
    private readonly PosixSignalRegistration[] signals;
    private GCHandle self;
    private double textInputEnd = double.PositiveInfinity;
    private volatile bool terminated;
    private bool terminationTold;

    /// <summary>How many pictures in a row the display hasn't taken.</summary>
    private int untaken;

    /// <param name="size">Of the drawable area, in the units in which the system measures windows; null fills most of the screen.</param>
    /// <exception cref="PlatformException">There is no display to open a window on.</exception>
    public SdlPlatform(string title, SKSizeI? size = null)
    {
        // The environment can take back that the program is built for it, and "0.5" would be 5 on a German computer.
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        SDL_SetHint(SDL_HINT_APP_NAME, title);
        // Under Wayland, SDL would otherwise wait for the picture before, and say too early that this one is shown.
        SDL_SetHint(SDL_HINT_VIDEO_DOUBLE_BUFFER, "1"u8);
        // Each finger is a pointer of its own, not a mouse too; a pen is a finger that knows its pressure.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_MOUSE_EVENTS, "0"u8);
        // The press that brings the keyboard back from another window, from a notification, say, is an answer like any other.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        // Letters that an input method still puts together stand in their field.
        if (X11Input.CanCountLetters) SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) throw new PlatformException(NoDisplay());

        painter = Open(title, size ?? UsualSize());
        X11Input.CountLetters();
        timer = new(painter);
        window = painter.Window;
        input = new(window);
        sound = new();
        Device = DeviceDescriptions.OfThisMachine(painter.DeviceName);
        self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&Watch, GCHandle.ToIntPtr(self));
        X11Input.Listen();
        PosixSignal[] ends = [PosixSignal.SIGTERM, PosixSignal.SIGHUP, PosixSignal.SIGINT];
        signals = [.. ends.Select(signal => PosixSignalRegistration.Create(signal, Terminate))];
    }

    public SKSizeI PixelSize
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(window, &width, &height);
            return new(Math.Max(width, 1), Math.Max(height, 1));
        }
    }

    public float DotsPerInch
    {
        get
        {
            var scale = SDL_GetWindowDisplayScale(window);
            return 96 * (scale > 0 ? scale : 1);
        }
    }

    public DisplayDescription Display
    {
        get
        {
            var display = SDL_GetDisplayForWindow(window);
            var name = SDL_GetDisplayName(display) ?? "";
            var mode = SDL_GetDesktopDisplayMode(display);
            if (mode == null) return new(name, PixelSize.Width, PixelSize.Height);
            return new(name, (int)Math.Round(mode->w * mode->pixel_density), (int)Math.Round(mode->h * mode->pixel_density));
        }
    }

    public float RefreshRate
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
            return mode != null && mode->refresh_rate > 0 ? mode->refresh_rate : 60;
        }
    }

    public bool FullScreen
    {
        get => (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set
        {
            if (!SDL_SetWindowFullscreen(window, value)) Log.Warning($"The window can't change to or from full screen: {SDL_GetError()}.");
            SDL_SyncWindow(window);
            SDL_Rect display;
            if (!value || FullScreen || !SDL_GetDisplayBounds(SDL_GetDisplayForWindow(window), &display)) return;
            // On Linux, full screen is up to the window manager, and a computer that starts nothing but the app may have none.
            SDL_SetWindowPosition(window, display.x, display.y);
            SDL_SetWindowSize(window, display.w, display.h);
        }
    }

    public string ClipboardText
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }

    // Windows reads the letters that an address writes as %C3%BC as two others.
    public bool ShowFolder(string path) => SDL_OpenURL(OperatingSystem.IsWindows() ? path : new Uri(path).AbsoluteUri);

    public DeviceDescription Device { get; }

    public ISoundDevice Sound => sound;

    public double Now => painter.Now;

    public Action? FrameWanted { get; set; }

    public GRContext? Graphics => painter.Context;

    public void CollectEvents(List<PlatformEvent> events, double until)
    {
        sound.Tend();
        if (Now >= textInputEnd) StopTextInput();
        SDL_Event e;
        var before = events.Count;
        while (true)
        {
            while (SDL_PollEvent(&e)) Add(events, e);
            if (terminated && !terminationTold)
            {
                terminationTold = true;
                events.Add(new(PlatformEventKind.Terminated, Now));
            }
            var left = until - Now;
            if (events.Count > before || left <= 0) return;

            // SDL counts the wait in milliseconds; the rest is too short for anybody to notice a press in it.
            var milliseconds = (int)Math.Min(left * 1000, int.MaxValue);
            if (milliseconds == 0) SDL_DelayNS((ulong)(left * SDL_NS_PER_SECOND));
            else if (SDL_WaitEventTimeout(&e, milliseconds)) Add(events, e);
        }
    }

    public void Present(Action<SKCanvas> draw)
    {
        painter.Paint(PixelSize, draw);
        var ready = Now;
        timer.Show(RefreshRate);
        if (input.IsWayland) NoticeUnseen(Now - ready);
    }

    public double WaitedForDisplay => timer.Waited;

    public double PictureShown => timer.Shown;

    public PictureTimes PictureTimes => timer.Source;

    public PressTimes PressTimes => OperatingSystem.IsWindows() ? PressTimes.Noticed : PressTimes.Reported;

    public void EditText(SKRectI? area)
    {
        if (area is not { } place)
        {
            StopTextInput();
            if (!input.IsComposing) return;
            // An input method that hasn't handed its letters over would leave the next key as it is, whenever that comes.
            SDL_StartTextInput(window);
            textInputEnd = Now + SecondsToHandOver;
            return;
        }

        textInputEnd = double.PositiveInfinity;
        var density = SDL_GetWindowPixelDensity(window);
        var rect = new SDL_Rect
        {
            x = (int)(place.Left / density),
            y = (int)(place.Top / density),
            w = (int)(place.Width / density),
            h = (int)(place.Height / density),
        };
        SDL_SetTextInputArea(window, &rect, 0);
        if (!SDL_TextInputActive(window)) SDL_StartTextInput(window);
    }

    public void Dispose()
    {
        if (!self.IsAllocated) return;
        foreach (var signal in signals) signal.Dispose();
        SDL_RemoveEventWatch(&Watch, GCHandle.ToIntPtr(self));
        self.Free();
        sound.Dispose();
        painter.Dispose();
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>
    /// Wayland takes no pictures of a window that can't be seen, and SDL gives each up in the end. That alone tells of it in GNOME, where a
    /// library frames the window. One that has the keyboard can be seen, however slow the computer is.
    /// </summary>
    /// <param name="waited">For how many seconds the last picture has waited to be taken.</param>
    private void NoticeUnseen(double waited)
    {
        const double givenUp = 0.049;
        const int enough = 10;

        var wasUnseen = untaken >= enough;
        var hasKeyboard = (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS) != 0;
        untaken = hasKeyboard || waited < givenUp ? 0 : untaken + 1;
        if (untaken >= enough == wasUnseen) return;
        var change = new SDL_Event { type = (uint)(wasUnseen ? SDL_EventType.SDL_EVENT_WINDOW_EXPOSED : SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED) };
        SDL_PushEvent(&change);
    }

    private void StopTextInput()
    {
        textInputEnd = double.PositiveInfinity;
        SDL_StopTextInput(window);
    }

    private void Add(List<PlatformEvent> events, in SDL_Event e)
    {
        if (input.Translate(e) is { } translated) events.Add(translated);
    }

    /// <summary>The app ends by itself, in order. One that hangs ends with the second signal.</summary>
    private void Terminate(PosixSignalContext context)
    {
        context.Cancel = !terminated;
        terminated = true;
    }

    private static WindowPainter Open(string title, SKSizeI size)
    {
        const SDL_WindowFlags Flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;

        OpenGlPainter.PrepareWindow();
        string? reason;
        SDL_Window* window;
        using (new X11Errors()) window = SDL_CreateWindow(title, size.Width, size.Height, Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (window == null)
        {
            reason = SDL_GetError();
        }
        else
        {
            if (OpenGlPainter.TryCreate(window, out reason) is { } painter) return painter;
            SDL_DestroyWindow(window);
        }

        Log.Warning($"There is no OpenGL here ({reason}), so drawing is slow. Install a graphics driver, or Mesa's software one.");
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8); // or SDL would try OpenGL once more, in a window of its own
        window = SDL_CreateWindow(title, size.Width, size.Height, Flags);
        if (window == null) throw new PlatformException($"No window can be opened: {SDL_GetError()}.");
        return new ProcessorPainter(window);
    }

    /// <summary>A window of a tablet's shape that leaves some of the screen free.</summary>
    private static SKSizeI UsualSize()
    {
        SDL_Rect free;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &free)) return new(1024, 768);
        var height = (int)Math.Min(free.h * 0.85, free.w * 0.9 * 3 / 4);
        return new(height * 4 / 3, height);
    }

    /// <summary>Tells, without a window of the app, why it can't start.</summary>
    public static void TellWhyNotStarted(string title, string reason)
    {
        Console.Error.WriteLine(reason);
        // A program with windows has no console there.
        if (OperatingSystem.IsWindows()) SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, reason, null);
    }

    private static string NoDisplay()
    {
        var reason = SDL_GetError() ?? "no reason given";
        if (!OperatingSystem.IsLinux()) return $"There is no display to open a window on ({reason}).";
        var display = Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") ?? Environment.GetEnvironmentVariable("DISPLAY");
        return string.IsNullOrEmpty(display)
            ? "There is no display to open a window on. Start Brisel from a desktop session, set DISPLAY, "
                + "or use a virtual screen: xvfb-run ./start"
            : $"The display \"{display}\" can't be opened ({reason}). Check that it runs, and install the X libraries: "
                + "apt-get install libx11-6 libxext6 libxcursor1 libxi6 libxfixes3 libxrandr2 libxss1 libxkbcommon0";
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Watch(nint platform, SDL_Event* e)
    {
        const int WhileResizing = 1;

        if (e->Type is >= SDL_EventType.SDL_EVENT_KEY_DOWN and <= SDL_EventType.SDL_EVENT_FINGER_CANCELED)
        {
            X11Input.Correct(e);
            WindowsInput.Correct(e);
        }
        if (e->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && e->window.data1 == WhileResizing
            && GCHandle.FromIntPtr(platform).Target is SdlPlatform { FrameWanted: { } draw })
        {
            try
            {
                draw();
            }
            catch (Exception error)
            {
                Log.Error("The window couldn't be drawn while it changed its size.", error);
            }
        }

        return true;
    }
}
