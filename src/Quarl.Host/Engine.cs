using Quarl.Host.Platform;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>What an engine is given instead of what it would take from the machine.</summary>
public sealed record EngineOptions
{
    /// <summary>The time below the frames.</summary>
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>The folder for everything that must last; null: the user's own.</summary>
    public string? DataFolder { get; init; }

    /// <summary>Who does the <see cref="Work"/>.</summary>
    internal Workers Workers { get; init; } = new();

    /// <summary>Makes chance repeatable.</summary>
    public int? Seed { get; init; }

    /// <summary>Whether it is an error to change a scene on another thread than the engine's. Participants' windows go on.</summary>
    internal bool RefusesOtherThreads { get; init; }
}

/// <summary>
/// The loop under every screen: it waits for input, moves time on, lets the components of all scenes do their part of
/// each frame, and draws when something has changed. All of it on one thread, the one that made the engine.
/// </summary>
public sealed class Engine : IDisposable
{
    /// <summary>How far the last change has come on its way to the window.</summary>
    private enum Progress { Changed, Arranged, Listed, Shown }

    /// <summary>Longer frames, after a pause or a breakpoint, count as this many seconds.</summary>
    private const double LongestFrame = 0.25;

    /// <summary>Whoever missed more time, in seconds, has slept, or stood still.</summary>
    private const double ShortestStandstill = 5;

    /// <summary>How often a page is drawn that the window has lost. Some drivers hear of a new size only with the first of these pictures.</summary>
    private const int PicturesToRestore = 2;

    /// <summary>In seconds. A window manager may take a while for what it was asked for.</summary>
    private const double LeastTimeInWindow = 0.5;

    private readonly IPlatform platform;
    private readonly Ambience surroundings;
    private readonly MainThread mainThread = new();
    private readonly Thread? onlyThread;
    private readonly SynchronizationContext? contextBefore = SynchronizationContext.Current;
    private readonly DisplayList display = new();
    private readonly List<PlatformEvent> events = [];
    private readonly Queue<Component> starting = new();
    private readonly ComponentList frameList = new(RepeatedHooks.Frame);
    private readonly ComponentList lateFrameList = new(RepeatedHooks.LateFrame);
    private readonly ComponentList fixedStepList = new(RepeatedHooks.FixedStep);
    private readonly Action<SKCanvas> drawOnScreen;
    private long pictures;
    private (DateTimeOffset Wall, double Real, double Refresh) lastLook;
    private double awakeSince;
    private Progress progress;
    private (bool Wanted, bool Reached, double Asked) fullScreen;

    /// <summary>How many pictures the window still gets although nothing changes.</summary>
    private int picturesDue;

    private bool disposed;

    public Engine(IPlatform platform, EngineOptions? options = null)
    {
        this.platform = platform;
        options ??= new();
        if (options.RefusesOtherThreads) onlyThread = Thread.CurrentThread;
        surroundings = new() { Clock = new(options.Time), Engine = this, Workers = options.Workers };
        if (options.DataFolder is { } folder) surroundings = surroundings with { DataFolder = folder };
        surroundings.Enter();
        if (options.Seed is { } seed) Chance.Seed(seed);
        SynchronizationContext.SetSynchronizationContext(mainThread);
        Screen.Fit(platform.PixelSize, platform.DotsPerInch, platform.Display);
        drawOnScreen = canvas => Draw(canvas, platform.Graphics);
        Pointers = new(this);
        Input = new(EditText, new(this), Screen);
        Sound = new(platform.Sound);
        Microphones = new(platform.Sound, Clock.Provider);
        Preferences = new(Path.Combine(Folders.Data, "preferences.json"));
        Scenes = new(this);
        lastLook = Look();
    }

    /// <summary>The engine that runs the calling code.</summary>
    public static Engine Current => Ambience.Current.Engine ?? throw new InvalidOperationException("No engine runs here.");

    public SceneManager Scenes { get; }

    public Screen Screen { get; } = new();

    public Display Display { get; } = new();

    public Input Input { get; }

    public Pointers Pointers { get; }

    public SoundOutput Sound { get; }

    public Microphones Microphones { get; }

    public Preferences Preferences { get; }

    public DeviceDescription Device => platform.Device;

    /// <summary>For how many seconds the device has slept, or the app has stood still, when components last heard of it.</summary>
    public double LastStandstill { get; private set; }

    /// <inheritdoc cref="IPlatform.PressTimes"/>
    public PressTimes PressTimes => platform.PressTimes;

    public FrameClock Clock => surroundings.Clock;

    /// <summary>Frames a second that the screen asks for, while nothing needs <see cref="Host.Display.EveryRefresh"/>.</summary>
    public int TargetFrameRate { get; set; } = 60;

    /// <summary>A window that has been in full screen comes back to it when the window manager takes it out.</summary>
    public bool FullScreen
    {
        get => platform.FullScreen;
        set
        {
            platform.FullScreen = value;
            fullScreen = (value, Reached: false, platform.Now);
        }
    }

    public string ClipboardText
    {
        get => platform.ClipboardText;
        set => platform.ClipboardText = value;
    }

    /// <summary>Where the background of the whole window shows.</summary>
    public Color Background { get; set; } = Theme.Background;

    public bool Quitting { get; private set; }

    /// <summary>Whether nobody sees the window, because it is minimised.</summary>
    public bool Hidden { get; private set; }

    /// <summary>Asked when the user closes the window: whether that ends the app. Without it, it does.</summary>
    public Func<bool>? MayClose { get; set; }

    /// <summary>The app ends, for whatever reason. All windows are still there.</summary>
    public event Action? Ending;

    internal RoutineRunner Routines { get; } = new();

    internal TweenRunner Tweens { get; } = new();

    /// <summary>What lies on the screen.</summary>
    internal DisplayList Shown => display;

    /// <summary>Runs until somebody quits.</summary>
    public void Run()
    {
        var last = platform.Now;
        var next = last;
        var rhythm = new FrameRhythm();
        void Step()
        {
            var now = platform.Now;
            StepFrame(Math.Min(now - last, LongestFrame));
            last = now;
        }

        platform.FrameWanted = () =>
        {
            FitScreen();
            Step();
        };
        while (!Quitting)
        {
            HandleEvents(next);
            if (platform.Now < next) continue;
            var presented = pictures;
            Step();
            double? waited = pictures > presented ? platform.WaitedForDisplay : null;
            next = rhythm.Next(next, last, platform.Now, waited, Display.EveryRefresh ? null : TargetFrameRate, platform.RefreshRate);
        }
        platform.FrameWanted = null;
        End();
    }

    /// <summary>Ends the loop after this frame.</summary>
    public void Quit() => Quitting = true;

    /// <summary>Brings all layouts up to date now, for code that needs a size before the next picture.</summary>
    public void Arrange()
    {
        // What fits itself to its parent's shape settles in the second round.
        for (var round = 0; progress == Progress.Changed && round < 3; round++)
        {
            progress = Progress.Arranged;
            foreach (var root in Scenes.Roots()) Arrangement.Run(root);
        }
        if (progress == Progress.Changed) progress = Progress.Arranged;
    }

    /// <summary>A picture of the screen as it is now, in the window's own pixels.</summary>
    public SKImage TakePicture()
    {
        Refresh();
        var size = platform.PixelSize;
        using var surface = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        Draw(surface.Canvas, null);
        return surface.Snapshot();
    }

    /// <inheritdoc cref="IPlatform.ShowFolder"/>
    public bool ShowFolder(string path) => platform.ShowFolder(path);

    /// <summary>Tells that the picture or the layout may have changed.</summary>
    public void Invalidate()
    {
        if (onlyThread is not null && onlyThread != Thread.CurrentThread)
        {
            throw new InvalidOperationException(
                "Another thread has changed a scene. Compute in \"await Work.Run(…)\", and change the scene after it.");
        }
        progress = Progress.Changed;
    }

    public void Dispose()
    {
        if (disposed) return;
        disposed = true;
        End();
        Sound.Stop();
        display.Dispose();
        platform.Dispose();
        SynchronizationContext.SetSynchronizationContext(contextBefore);
        Ambience.Leave();
    }

    /// <summary>Handles everything that happens until a time on the platform's clock, each thing as soon as it comes in.</summary>
    internal void HandleEvents(double until)
    {
        events.Clear();
        platform.CollectEvents(events, until);
        NoticeStandstill();
        foreach (var happening in events)
        {
            // Who presses while nothing moves can't mean what comes after.
            var isPress = happening.Kind is PlatformEventKind.PointerDown or PlatformEventKind.KeyDown or PlatformEventKind.Text
                or PlatformEventKind.Composition;
            if (isPress && happening.Time < awakeSince) continue;
            Clock.Stand(Math.Max(0, platform.Now - happening.Time));
            if (isPress) Input.NotePress(Clock.UtcNow);
            try
            {
                Handle(happening);
            }
            catch (Exception exception)
            {
                Log.Error($"A listener to the event {happening.Kind} failed, so others may not have heard of it.", exception);
            }
            finally
            {
                Clock.GoOn();
            }
        }
    }

    internal void StepFrame(double seconds)
    {
        Clock.Advance(seconds);
        KeepFullScreen();
        Display.BeginFrame(platform.RefreshRate);
        mainThread.Run();
        Scenes.ApplyChanges();
        StartComponents();
        RunFixedSteps();
        frameList.Call(Hook.Frame);
        Routines.Run(RoutinePhase.Frame);
        Tweens.Run(Clock);
        // What was built in this frame is whole in its picture.
        StartComponents();
        lateFrameList.Call(Hook.LateFrame);
        Input.EndFrame();
        if (progress != Progress.Shown || picturesDue > 0 || Display.EveryRefresh)
        {
            Refresh();
            progress = Progress.Shown;
            if (picturesDue > 0) picturesDue--;
            pictures++;
            platform.Present(drawOnScreen);
            Display.EndPicture(platform.Now - platform.PictureShown, platform.PictureTimes);
            NoticeStandstill();
        }
        Routines.Run(RoutinePhase.EndOfFrame);
        Routines.ReportFailures();
        Sound.RemoveEnded();
    }

    internal void Register(Component component)
    {
        if (!component.Started) starting.Enqueue(component);
        frameList.Add(component);
        lateFrameList.Add(component);
        fixedStepList.Add(component);
    }

    internal void StartComponents()
    {
        while (starting.TryDequeue(out var component)) component.Start();
    }

    internal Node? HitTest(SKPoint point, Func<Node, bool>? ignore = null)
    {
        Refresh();
        return display.Hit(point, ignore);
    }

    /// <summary>Shows or hides the system's means of typing, for the field that is being edited or for the whole window.</summary>
    internal void EditText(Node? field)
    {
        if (field is null)
        {
            // Else an input method would go on with the letters of a field that was left.
            platform.EditText(null);
            Input.Composition.Keep();
            if (Input.HearsText) platform.EditText(new(0, 0, platform.PixelSize.Width, platform.PixelSize.Height));
            return;
        }
        var corners = field.WorldCorners();
        var (lowerLeft, upperRight) = (Screen.ToWindow(corners[0]), Screen.ToWindow(corners[2]));
        platform.EditText(new((int)lowerLeft.X, (int)upperRight.Y, (int)upperRight.X, (int)lowerLeft.Y));
    }

    private void Handle(in PlatformEvent happening)
    {
        switch (happening.Kind)
        {
            case PlatformEventKind.KeyDown or PlatformEventKind.KeyUp or PlatformEventKind.Text or PlatformEventKind.Composition:
                if (happening.Kind != PlatformEventKind.KeyUp) Pointers.Decide();
                Input.Handle(happening);
                break;
            case PlatformEventKind.Resized:
                FitScreen();
                break;
            case PlatformEventKind.Exposed:
                picturesDue = PicturesToRestore;
                break;
            case PlatformEventKind.FocusGained or PlatformEventKind.FocusLost:
                if (happening.Kind == PlatformEventKind.FocusLost) Input.ReleaseAll();
                TellAll(Hook.FocusChanged, happening.Kind == PlatformEventKind.FocusGained);
                break;
            case PlatformEventKind.Hidden:
                Hidden = true;
                break;
            case PlatformEventKind.Shown:
                (Hidden, picturesDue) = (false, PicturesToRestore);
                break;
            case PlatformEventKind.Quit:
                if (MayClose?.Invoke() ?? true) Quit();
                break;
            case PlatformEventKind.Terminated:
                Quit();
                break;
            default:
                Pointers.Handle(happening);
                break;
        }
    }

    /// <summary>
    /// Tells when the device slept, or the app stood still. A sleep shows only on the wall clock, as the other one may sleep with the device.
    /// </summary>
    private void NoticeStandstill()
    {
        var (now, last) = (Look(), lastLook);
        lastLook = now;
        var usual = Math.Max(now.Refresh, last.Refresh);
        var seconds = (now.Wall - last.Wall).TotalSeconds - usual;
        if (seconds < ShortestStandstill) return;
        LastStandstill = seconds;
        Clock.Skip(Math.Max(0, now.Real - last.Real - usual));
        awakeSince = platform.Now;
        TellAll(Hook.StoodStill);
    }

    private (DateTimeOffset Wall, double Real, double Refresh) Look() =>
        (Clock.Provider.GetUtcNow(), Clock.Running, 1 / platform.RefreshRate);

    /// <summary>Where there is no full screen, it is asked for once only: that stops everything for a moment.</summary>
    private void KeepFullScreen()
    {
        if (Hidden || !fullScreen.Wanted) return;
        if (platform.FullScreen) fullScreen.Reached = true;
        else if (fullScreen.Reached && platform.Now - fullScreen.Asked >= LeastTimeInWindow) FullScreen = true;
    }

    private void FitScreen()
    {
        Invalidate();
        picturesDue = PicturesToRestore;
        if (!Screen.Fit(platform.PixelSize, platform.DotsPerInch, platform.Display)) return;
        Scenes.Resize(Screen.Size);
        Screen.TellResized();
    }

    private void RunFixedSteps()
    {
        while (Clock.TakeFixedStep())
        {
            fixedStepList.Call(Hook.FixedStep);
            Routines.Run(RoutinePhase.FixedStep);
        }
    }

    private void Refresh()
    {
        Arrange();
        if (progress >= Progress.Listed) return;
        display.Build(Scenes.Roots(), Screen);
        progress = Progress.Listed;
    }

    private void Draw(SKCanvas canvas, GRContext? graphics)
    {
        canvas.Clear(Background.ToBytes());
        display.Draw(canvas, platform.PixelSize, graphics);
    }

    private void TellAll(Hook hook, bool state = false)
    {
        foreach (var component in Scenes.GetAll<Component>().ToArray())
            if (component.Running) component.Call(hook, state);
    }

    /// <summary>Lets everything end that is part of a window. That happens once.</summary>
    internal void End()
    {
        if (!Scenes.Lasting.Root.Exists) return;
        Quitting = true;
        try
        {
            Ending?.Invoke();
        }
        catch (Exception exception)
        {
            Log.Error("Something couldn't be kept at the end of the app.", exception);
        }
        TellAll(Hook.Quit);
        Scenes.EndAll();
    }
}
