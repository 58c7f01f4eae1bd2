using SkiaSharp;

namespace Quarl.Host.Platform;

/// <summary>
/// The machine below the engine: a window (or none), its events, its sound device. One implementation stands on
/// SDL, one on memory alone. All members belong to the main thread unless they say otherwise.
/// </summary>
public interface IPlatform : IDisposable
{
    /// <summary>The drawable area in the window's own pixels.</summary>
    SKSizeI PixelSize { get; }

    /// <summary>Dots per inch in the window's own pixels; never 0.</summary>
    float DotsPerInch { get; }

    /// <summary>The display that the window is on, or most of it.</summary>
    DisplayDescription Display { get; }

    /// <summary>How often the display shows a new picture each second; 60 where it doesn't tell.</summary>
    float RefreshRate { get; }

    bool FullScreen { get; set; }

    string ClipboardText { get; set; }

    /// <summary>Opens a folder in the system's own file manager; false where there is none.</summary>
    bool ShowFolder(string path);

    DeviceDescription Device { get; }

    ISoundDevice Sound { get; }

    /// <summary>
    /// Waits until <paramref name="until"/> (on the clock of <see cref="Now"/>) or until something happens, and adds
    /// what has happened, oldest first. A time that has passed means: look, don't wait.
    /// </summary>
    void CollectEvents(List<PlatformEvent> events, double until);

    /// <summary>
    /// Called from within <see cref="CollectEvents"/> while the system keeps the thread to itself, as some do while the
    /// user drags the window's border: run a frame then, or the window shows an old picture. Read
    /// <see cref="PixelSize"/> anew; the event that tells of the resize comes later.
    /// </summary>
    Action? FrameWanted { get; set; }

    /// <summary>Seconds on the clock that stamps the events. Any thread.</summary>
    double Now { get; }

    /// <summary>Draws one picture and shows it. The canvas covers <see cref="PixelSize"/>, one unit a pixel, y downwards.</summary>
    void Present(Action<SKCanvas> draw);

    /// <summary>How many seconds of the last <see cref="Present"/> went into waiting for the display to take the picture.</summary>
    double WaitedForDisplay { get; }

    /// <summary>When the display began to show the last picture, on the clock of <see cref="Now"/>.</summary>
    double PictureShown { get; }

    /// <summary>How that is known.</summary>
    PictureTimes PictureTimes { get; }

    /// <summary>How the times of the events are known.</summary>
    PressTimes PressTimes { get; }

    /// <summary>The graphics context that pictures kept off screen should live in; null when drawing on the processor.</summary>
    GRContext? Graphics { get; }

    /// <summary>
    /// Shows or hides the on-screen keyboard and input methods, at a place in the window's own pixels. Once hidden, these put together nothing
    /// any more.
    /// </summary>
    void EditText(SKRectI? area);
}

public enum PlatformEventKind
{
    PointerDown, PointerMove, PointerUp, PointerCancel, Wheel, KeyDown, KeyUp, Text,

    /// <summary>What an input method still puts together, as in Korean, has changed. Without letters, it has none any more.</summary>
    Composition,

    Resized, FocusGained, FocusLost, Hidden, Shown,

    /// <summary>The system has lost what the window showed, or a part of it.</summary>
    Exposed,

    /// <summary>The user wants to close the window.</summary>
    Quit,

    /// <summary>The system wants the app to end, and asks nobody.</summary>
    Terminated,
}

/// <summary>One thing that happened, at the time at which the system received it.</summary>
public readonly record struct PlatformEvent(PlatformEventKind Kind, double Time)
{
    /// <summary>-1, -2 and -3 are the mouse's left, right and middle button, and it moves as -1; touches count from 0.</summary>
    public int Pointer { get; init; }

    /// <summary>
    /// Place in the window's own pixels from the top left corner; for <see cref="PlatformEventKind.Wheel"/>, the pointer's.
    /// </summary>
    public SKPoint Position { get; init; }

    /// <summary>Steps of the wheel; up and right are positive.</summary>
    public SKPoint Wheel { get; init; }

    /// <summary>0 to 1; 1 where the device doesn't tell.</summary>
    public float Pressure { get; init; }

    public Key Key { get; init; }

    public bool Repeated { get; init; }

    public string? Text { get; init; }
}

/// <param name="Language">The user's language as in "es-MX" or "en".</param>
/// <param name="UniqueId">The same on every start, and tells nothing about the device.</param>
/// <param name="Graphics">What draws, as it names itself; empty when the processor does.</param>
/// <param name="ProcessorMegahertz">At its fastest; 0 where the system doesn't tell.</param>
public sealed record DeviceDescription(
    string Name, string Model, string System, string Language, int MemoryMegabytes, string UniqueId, string Graphics, int ProcessorMegahertz);

/// <param name="Name">As the system calls it.</param>
/// <param name="Width">In its own pixels, as is the height.</param>
public sealed record DisplayDescription(string Name, int Width, int Height)
{
    /// <summary>Whether it is the same display, which may have been turned.</summary>
    public bool Is(DisplayDescription other) => other == this || other == this with { Width = Height, Height = Width };

    public override string ToString() => $"{Name}, {Width} × {Height} pixels";
}

/// <summary>This machine can't run the app as it is; the message says what to install or set.</summary>
public sealed class PlatformException(string message) : Exception(message);

/// <summary>Where sound goes out and comes in. No device is no error: sound then goes nowhere, in real time.</summary>
public interface ISoundDevice
{
    /// <summary>Frames a second, always 44100, two channels.</summary>
    const int SampleRate = 44100;

    /// <summary>What the sound is heard with now, as the system calls it; null when there is nothing.</summary>
    string? Name { get; }

    /// <summary>Whether what is connected now will be found. Otherwise only the next start of the app finds it.</summary>
    bool FindsNewDevices { get; }

    /// <summary>
    /// The system's own volume: 0 when muted, 1 when full, more where it amplifies beyond that; null where it doesn't tell.
    /// </summary>
    float? Volume { get; }

    /// <summary>Seconds from a request for samples until the first of them is heard. Any thread.</summary>
    double Delay { get; }

    /// <summary>
    /// Begins to ask for interleaved stereo samples. The callback runs on the sound thread, finds a buffer of zeros
    /// and must neither allocate nor log, nor wait for longer than microseconds.
    /// </summary>
    void Start(SoundCallback fill);

    /// <summary>Asks a last time, and returns when that is on its way to the ears.</summary>
    void Stop();

    IReadOnlyList<string> Microphones { get; }

    /// <summary>Opens a microphone (null: the usual one), or null when there is none or it isn't allowed.</summary>
    IMicrophone? OpenMicrophone(string? name, int channels, int sampleRate);
}

public delegate void SoundCallback(Span<float> interleaved);

public interface IMicrophone : IDisposable
{
    /// <summary>Takes the samples that have come in since the last call; returns how many. Any thread.</summary>
    int Read(Span<float> interleaved);

    /// <summary>Goes on with the right microphone of now, if some have come or gone since it was opened. False if none have.</summary>
    bool Renew();

    /// <summary>Goes on with what is heard from now on, and drops what the system has held back.</summary>
    void Restart();
}
