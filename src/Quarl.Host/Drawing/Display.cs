namespace Quarl.Host;

/// <summary>When pictures reach the display. It takes one at each refresh, and what is drawn in between waits for the next.</summary>
public sealed class Display
{
    /// <summary>A frame that begins as the display takes a picture may seem to begin a trifle earlier.</summary>
    private const double Tolerance = 0.01;

    private double frameBegan;

    /// <summary>
    /// Draws in every refresh, and begins each frame as soon as the last is taken, whether or not something changes. What is
    /// shown for a few refreshes only needs that to last as long as it should.
    /// </summary>
    public bool EveryRefresh { get; set; }

    /// <summary>Seconds from one refresh to the next.</summary>
    public double Refresh { get; private set; } = 1 / 60.0;

    /// <summary>How the times of pictures are known.</summary>
    public PictureTimes Times { get; private set; } = PictureTimes.Assumed;

    /// <summary>By how many seconds they may be too early.</summary>
    public double TimesError => Times switch
    {
        PictureTimes.Reported => 0.001,
        PictureTimes.Awaited => Refresh,
        _ => 2 * Refresh,
    };

    /// <summary>When the display took the last picture, on the clock of <see cref="Time.Played"/>.</summary>
    public double LastPicture { get; private set; }

    /// <summary>When it will take the picture of the frame that is running.</summary>
    public double NextPicture => LastPicture + Refresh * (Math.Floor((frameBegan - LastPicture) / Refresh + Tolerance) + 1);

    /// <summary>Since when the display has shown what this frame has left on the screen.</summary>
    internal double Shown => LastPicture >= frameBegan ? LastPicture : Time.Played;

    internal void BeginFrame(double refreshRate)
    {
        Refresh = 1 / refreshRate;
        frameBegan = Time.Played;
    }

    /// <param name="age">For how many seconds the display has shown the picture.</param>
    internal void EndPicture(double age, PictureTimes times) => (LastPicture, Times) = (Time.Played - age, times);
}
