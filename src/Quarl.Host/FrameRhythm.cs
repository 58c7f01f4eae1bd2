namespace Quarl.Host;

/// <summary>
/// Says when the next frame begins: just early enough for its picture to be ready when the display takes it. A loop that
/// began earlier would stand still in the drawing library until then, deaf to every press.
/// </summary>
internal sealed class FrameRhythm
{
    /// <summary>Time to spare before the display takes the picture.</summary>
    private const double Margin = 0.001;

    /// <summary>A display of 75 Hz is no reason to draw half of the 60 pictures that somebody has asked for.</summary>
    private const double Excess = 0.34;

    private double longestWork;

    /// <param name="due">When the last frame was due.</param>
    /// <param name="began">When it began.</param>
    /// <param name="ended">When its picture had been handed over.</param>
    /// <param name="waited">How much of that went into waiting for the display; null when there was no new picture.</param>
    /// <param name="wantedRate">Frames a second; null for one in each refresh, with as much time for it as there is.</param>
    /// <param name="refreshRate">Pictures a second that the display shows.</param>
    public double Next(double due, double began, double ended, double? waited, double? wantedRate, double refreshRate)
    {
        // A display can only be kept up with in whole steps: every picture, every second one, and so on.
        var interval = Math.Max(1, Math.Ceiling(refreshRate / (wantedRate ?? refreshRate) - Excess)) / refreshRate;
        var work = ended - began - (waited ?? 0);
        longestWork = Math.Max(work, longestWork * 0.95 + work * 0.05);
        if (waited is null) return Math.Max(due + interval, ended);
        // The frame has ended as the display took its picture.
        return wantedRate is null ? ended : ended + Math.Max(0, interval - longestWork - Margin);
    }
}
