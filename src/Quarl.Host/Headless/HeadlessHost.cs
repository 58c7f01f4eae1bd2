using System.Numerics;
using Quarl.Host.Platform;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>
/// The same engine without a window, in a time that passes as fast as the machine can, with hands, ears and eyes for
/// tests and simulated participants. Everything that it does, it does as a person would: by pressing what is there to
/// be pressed.
/// </summary>
public sealed class HeadlessHost : IDisposable
{
    /// <summary>How much of a frame's time goes into its picture.</summary>
    private const double ShareForDrawing = 0.25;

    private static readonly DateTimeOffset Start = new(2026, 1, 5, 9, 0, 0, TimeSpan.Zero);
    private readonly VirtualTime time = new(Start);
    private readonly MemoryPlatform platform;
    private readonly MemorySoundDevice.Listener listener;
    private readonly string? ownFolder;
    private readonly List<LogEntry> problems = [];

    /// <summary>Begins with an empty data folder of its own, which goes with the host, unless one is named.</summary>
    public HeadlessHost(int width = 2048, int height = 1536, int seed = 1, string? dataFolder = null)
    {
        ownFolder = dataFolder is null ? Directory.CreateTempSubdirectory("brisel-").FullName : null;
        platform = new(time) { PixelSize = new(width, height), Display = new("Test display", width, height) };
        listener = platform.Sound.Listen();
        Engine = new(platform, new()
        {
            Time = time,
            DataFolder = dataFolder ?? ownFolder,
            Workers = new AwaitedWorkers(),
            Seed = seed,
            RefusesOtherThreads = true,
        });
        Log.Written += Note;
    }

    public Engine Engine { get; }

    public SceneManager Scenes => Engine.Scenes;

    /// <summary>Virtual seconds between two frames, and between two refreshes of the display.</summary>
    public double FrameSeconds
    {
        get;
        set => platform.RefreshRate = (float)(1 / (field = value));
    } = 1 / 60.0;

    /// <summary>Warnings and errors that were logged since the start.</summary>
    public IReadOnlyList<LogEntry> Problems => problems;

    /// <summary>How often the screen has shown a new picture.</summary>
    public int PicturesShown => platform.PicturesShown;

    /// <summary>Raised with each new picture.</summary>
    internal event Action<double> PictureShown
    {
        add => platform.Shown += value;
        remove => platform.Shown -= value;
    }

    /// <summary>Everything that was played so far: interleaved stereo at 44100 Hz.</summary>
    public float[] Played => listener.Samples;

    /// <summary>What was played within the last seconds. It stays quick however long the host has been running.</summary>
    public float[] PlayedWithin(double seconds) => listener.Last(seconds);

    /// <summary>How many seconds of sound are kept, where a test listens for hours.</summary>
    public double SoundMemory { set => listener.Memory = value; }

    /// <summary>Sets the system's own volume: 1 is full, and more is amplified.</summary>
    public float SystemVolume { set => platform.Sound.Volume = value; }

    /// <inheritdoc cref="MemorySoundDevice.Delay"/>
    public double SoundDelay { set => platform.Sound.Delay = value; }

    /// <inheritdoc cref="MemorySoundDevice.StandsStill"/>
    public bool SoundStandsStill { set => platform.Sound.StandsStill = value; }

    /// <inheritdoc cref="MemorySoundDevice.IsBusy"/>
    public bool SoundIsBusy { set => platform.Sound.IsBusy = value; }

    /// <summary>Whether there is anything to hear sounds with.</summary>
    public bool HasHeadphones { set => SoundDevice = value ? "Headphones" : null; }

    /// <summary>What the system calls that with which sounds are heard now.</summary>
    public string? SoundDevice { set => platform.Sound.Name = value; }

    /// <summary>Whether there is a microphone that may be used. It can be unplugged at any time.</summary>
    public bool HasMicrophone { set => Microphone = value ? "Microphone" : null; }

    /// <summary>What the system calls the microphone that there is now.</summary>
    public string? Microphone { set => platform.Sound.Microphones = value is null ? [] : [value]; }

    /// <inheritdoc cref="MemorySoundDevice.UnpluggedIsSilent"/>
    public bool UnpluggedIsSilent { set => platform.Sound.UnpluggedIsSilent = value; }

    /// <inheritdoc cref="MemorySoundDevice.MicrophonePace"/>
    public double MicrophonePace { set => platform.Sound.MicrophonePace = value; }

    /// <summary>Speaks into the microphone, a sample a frame, as soon as somebody records. A quiet room follows.</summary>
    public void Say(ReadOnlySpan<float> samples) => platform.Sound.Say(samples);

    /// <summary>Registers a scene that is built here, and loads it.</summary>
    public Scene Show(Action<Node> build)
    {
        Scenes.Register("Shown", build);
        return Load("Shown");
    }

    public Scene Load(string name)
    {
        var load = Scenes.Load(name);
        StepFrame();
        return load.GetAwaiter().GetResult();
    }

    /// <summary>
    /// Lets a frame's time pass. The frame itself runs shortly before the display takes its picture, so whoever doesn't wait for
    /// that is wrong about the time of a stimulus here, too.
    /// </summary>
    public void StepFrame()
    {
        var refresh = platform.Now + FrameSeconds;
        var frame = refresh - FrameSeconds * ShareForDrawing;
        do Engine.HandleEvents(frame);
        while (platform.Now < frame);
        platform.Refresh(at: refresh);
        Engine.StepFrame(FrameSeconds);
        platform.WaitUntil(refresh);
        if (Engine.Quitting) Engine.End();
    }

    /// <summary>Lets virtual time pass.</summary>
    public void Run(double seconds)
    {
        for (var end = platform.Now + seconds - FrameSeconds / 2; platform.Now < end;) StepFrame();
    }

    /// <summary>Lets virtual time pass until something is so; fails when it takes longer than the limit.</summary>
    public void RunUntil(Func<bool> condition, double limit = 60)
    {
        var end = platform.Now + limit;
        while (!condition())
        {
            if (platform.Now > end)
            {
                throw new TimeoutException($"It didn't happen within {limit} s. The screen shows: {string.Join(" | ", Texts())}");
            }
            StepFrame();
        }
    }

    /// <summary>Waits for work on other threads. Frames go on meanwhile, as many as the work leaves time for.</summary>
    public void Await(Task task)
    {
        Await(() => task.IsCompleted);
        task.GetAwaiter().GetResult();
    }

    /// <summary>Waits until something is so that work on other threads brings about.</summary>
    public void Await(Func<bool> condition)
    {
        var end = DateTime.UtcNow + AwaitedWorkers.Patience;
        while (!condition())
        {
            if (DateTime.UtcNow > end) throw new TimeoutException($"The work took longer than {AwaitedWorkers.Patience.TotalMinutes} minutes.");
            StepFrame();
            Thread.Sleep(1);
        }
    }

    /// <summary>All texts on the screen, in drawing order.</summary>
    public IEnumerable<string> Texts() =>
        Scenes.GetAll<IText>().Where(text => ((Component)text).Running).Select(text => text.Text).Where(text => text.Length > 0);

    public bool Shows(string text) => Texts().Any(shown => shown.Contains(text, StringComparison.Ordinal));

    /// <summary>The node with a name or path, or the button or field with a text; fails when the screen has none.</summary>
    public Node Find(string textOrName)
    {
        var byText = Scenes.GetAll<IText>().Where(text => text is Component { Running: true } && text.Text == textOrName)
            .Select(text => ((Component)text).Node).ToArray();
        return byText.LastOrDefault(node => node.GetAbove<Touchable>() is not null)
            ?? Scenes.Find(textOrName)
            ?? byText.LastOrDefault()
            ?? throw new KeyNotFoundException($"The screen has no \"{textOrName}\". It shows: {string.Join(" | ", Texts())}");
    }

    /// <summary>What presses: the mouse, or a finger with its number from 0.</summary>
    public int Pointer { get; set; } = -1;

    /// <summary>Presses and lets go in the middle of what has this text or name. Fails when something lies in front of it.</summary>
    public void Press(string textOrName) => Press(Find(textOrName));

    public void Press(Node node)
    {
        // Who presses on purpose waits until that means something.
        while (node.GetAbove<Control>() is { } control && (control.HeldBack || control.Ignores(Engine.Input.Presses.Next(Reach(node))))) StepFrame();
        PressAt(Reach(node));
    }

    /// <summary>Lets time pass and presses exactly then, between two frames if need be.</summary>
    public void PressAfter(double seconds, string textOrName)
    {
        const double held = 0.08;
        var centre = Reach(Find(textOrName));
        Happen(PlatformEventKind.PointerDown, centre, Pointer, seconds);
        Happen(PlatformEventKind.PointerUp, centre, Pointer, seconds + held);
        Run(seconds + held);
    }

    /// <summary>Presses and lets go at a point of the virtual screen.</summary>
    public void PressAt(Vector2 point)
    {
        PointerDown(point, Pointer);
        StepFrame();
        PointerUp(point, Pointer);
        StepFrame();
    }

    /// <summary>Presses at one point, moves to another within some frames, and lets go there.</summary>
    public void Drag(Vector2 from, Vector2 to)
    {
        const int frames = 10;
        PointerDown(from);
        for (var i = 1; i <= frames; i++)
        {
            StepFrame();
            PointerMove(Vector2.Lerp(from, to, (float)i / frames));
        }
        StepFrame();
        PointerUp(to);
        StepFrame();
    }

    public void PointerDown(Vector2 point, int pointer = -1) => Happen(PlatformEventKind.PointerDown, point, pointer);

    public void PointerMove(Vector2 point, int pointer = -1) => Happen(PlatformEventKind.PointerMove, point, pointer);

    public void PointerUp(Vector2 point, int pointer = -1) => Happen(PlatformEventKind.PointerUp, point, pointer);

    /// <summary>Lets the system take a touch away, as for a gesture of its own.</summary>
    public void PointerCancel(Vector2 point, int pointer) => Happen(PlatformEventKind.PointerCancel, point, pointer);

    public void Scroll(Vector2 point, Vector2 steps) =>
        platform.Send(new(PlatformEventKind.Wheel, platform.Now)
        {
            Pointer = -1,
            Position = Engine.Screen.ToWindow(point),
            Wheel = new(steps.X, steps.Y),
        });

    /// <summary>Types text into whatever takes it; fails when nothing does.</summary>
    public void Type(string text) => SendText(PlatformEventKind.Text, text);

    /// <summary>Types letters that an input method puts together, as for Korean. The last one is unfinished until the next one comes.</summary>
    public void Compose(string letters)
    {
        foreach (var letter in letters)
        {
            if (platform.Composed != "") Type(platform.Composed);
            platform.Composed = $"{letter}";
            SendText(PlatformEventKind.Composition, platform.Composed);
        }
    }

    public void PressKey(Key key, params Key[] held)
    {
        if (held.Contains(Key.LeftControl) && platform.Composed != "")
        {
            // What an input method types while this key is held never comes.
            platform.Send(new(PlatformEventKind.Composition, platform.Now) { Text = platform.Composed = "" });
        }
        foreach (var down in held.Append(key)) platform.Send(new(PlatformEventKind.KeyDown, platform.Now) { Key = down });
        StepFrame();
        foreach (var up in held.Append(key)) platform.Send(new(PlatformEventKind.KeyUp, platform.Now) { Key = up });
        StepFrame();
    }

    /// <summary>Lets time pass and presses a key exactly then, between two frames if need be.</summary>
    public void PressKeyAfter(double seconds, Key key)
    {
        const double held = 0.08;
        platform.Send(new(PlatformEventKind.KeyDown, platform.Now + seconds) { Key = key });
        platform.Send(new(PlatformEventKind.KeyUp, platform.Now + seconds + held) { Key = key });
        Run(seconds + held);
    }

    public void Resize(int width, int height)
    {
        platform.PixelSize = new(width, height);
        StepFrame();
    }

    /// <summary>Moves the window to another display.</summary>
    public void MoveToDisplay(string name, int width, int height)
    {
        platform.Display = new(name, width, height);
        StepFrame();
    }

    /// <summary>Turns to another window for a while.</summary>
    public void LeaveWindow(double seconds)
    {
        LoseKeyboard();
        Run(seconds);
        platform.Send(new(PlatformEventKind.FocusGained, platform.Now));
        StepFrame();
    }

    /// <summary>Minimises the window for a while.</summary>
    public void Minimise(double seconds)
    {
        platform.Send(new(PlatformEventKind.Hidden, platform.Now));
        LoseKeyboard();
        Run(seconds);
        platform.Send(new(PlatformEventKind.Shown, platform.Now));
        platform.Send(new(PlatformEventKind.FocusGained, platform.Now));
        StepFrame();
    }

    /// <summary>Lets the device sleep. Only the wall clock goes on meanwhile.</summary>
    public void Sleep(double seconds)
    {
        time.ClockChange += TimeSpan.FromSeconds(seconds);
        StepFrame();
    }

    /// <summary>Lets the app stand still, while all clocks go on.</summary>
    public void StandStill(double seconds)
    {
        platform.WaitUntil(platform.Now + seconds);
        StepFrame();
    }

    /// <summary>Ends the app as the system does, without a question.</summary>
    public void Terminate()
    {
        platform.Send(new(PlatformEventKind.Terminated, platform.Now));
        StepFrame();
    }

    /// <summary>Presses the window's close button.</summary>
    public void CloseWindow()
    {
        platform.Send(new(PlatformEventKind.Quit, platform.Now));
        StepFrame();
    }

    public SKBitmap Picture()
    {
        using var image = Engine.TakePicture();
        return SKBitmap.FromImage(image);
    }

    public void SavePicture(string path)
    {
        using var image = Engine.TakePicture();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }

    public void Dispose()
    {
        Engine.Dispose();
        Log.Written -= Note;
        try
        {
            if (ownFolder is not null) Directory.Delete(ownFolder, recursive: true);
        }
        catch (IOException) when (OperatingSystem.IsWindows())
        {
            // Windows keeps what a test has left open, as an app that dies does. It lies among the temporary files.
        }
    }

    /// <summary>The middle of a node, if a press there gets to it.</summary>
    private Vector2 Reach(Node node)
    {
        var corners = node.WorldCorners();
        var centre = (corners[0] + corners[2]) / 2;
        var over = Engine.HitTest(Engine.Screen.ToWindow(centre));
        if (over?.GetAbove<Touchable>() == node.GetAbove<Touchable>()) return centre;
        var reason = over is null ? "it is out of reach" : $"{over} lies in front of it";
        throw new InvalidOperationException($"{node} can't be pressed: {reason}.");
    }

    /// <summary>Another window gets the keyboard, and an input method forgets the letters that it hasn't finished here.</summary>
    private void LoseKeyboard()
    {
        platform.Composed = "";
        platform.Send(new(PlatformEventKind.FocusLost, platform.Now));
    }

    private void SendText(PlatformEventKind kind, string text)
    {
        if (platform.EditedArea is null) throw new InvalidOperationException($"Nothing takes \"{text}\": press a field first.");
        platform.Send(new(kind, platform.Now) { Text = text });
        StepFrame();
    }

    private void Happen(PlatformEventKind kind, Vector2 point, int pointer = -1, double delay = 0) =>
        platform.Send(new(kind, platform.Now + delay) { Pointer = pointer, Position = Engine.Screen.ToWindow(point), Pressure = 1 });

    private void Note(LogEntry entry)
    {
        // Other hosts of the process write to the same log.
        if (entry.Level == LogLevel.Info || Time.Clock != Engine.Clock) return;
        lock (problems) problems.Add(entry);
    }
}
