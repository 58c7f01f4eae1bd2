namespace Quarl.Host.Platform;

/// <summary>What takes finished pictures to a display.</summary>
internal interface IDisplayQueue
{
    /// <summary>Seconds on the platform's clock.</summary>
    double Now { get; }

    /// <summary>Whether the driver says that it waits for the display.</summary>
    bool Waits { get; }

    void WaitUntil(double time);

    /// <summary>Hands the picture over. Some drivers take the next one before the display has this.</summary>
    void Swap();

    /// <summary>Returns when nothing is left to be done for the pictures that were handed over.</summary>
    void Finish();

    /// <summary>For how many seconds the display has shown the picture; null where the system doesn't tell.</summary>
    double? AskAge();
}

/// <summary>Shows one picture after the other, and finds out since when each is to be seen.</summary>
internal sealed class PictureTimer(IDisplayQueue queue)
{
    /// <summary>How much of a refresh pictures may follow each other too quickly, in the long run, if the display sets the pace.</summary>
    private const double LargestHaste = 0.03;

    /// <summary>After a pause, some displays take the first picture at any time, so what follows sooner is no haste until so many have been shown.</summary>
    private const int PicturesToSettle = 5;

    private bool waits = queue.Waits;
    private double due;

    /// <summary>The mean distance of successive pictures, in refreshes.</summary>
    private double pace = 1;

    /// <summary>How many pictures have followed each other without a pause.</summary>
    private int inRow;

    public PictureTimes Source { get; private set; } = queue.Waits ? PictureTimes.Awaited : PictureTimes.Assumed;

    /// <summary>When the display began to show the last picture.</summary>
    public double Shown { get; private set; }

    /// <summary>How long the last picture had to wait until it could be shown.</summary>
    public double Waited { get; private set; }

    /// <summary>Shows the picture that is ready.</summary>
    public void Show(double refreshRate)
    {
        var refresh = 1 / refreshRate;
        var (ready, before) = (queue.Now, Shown);
        if (!waits)
        {
            // The display takes what is there at each refresh. Who hands over at even intervals misses none and fills none twice.
            if (due < ready) due += Math.Ceiling((ready - due) / refresh) * refresh;
            queue.WaitUntil(due);
        }
        queue.Swap();
        queue.Finish(); // or pictures would queue up, and be seen later than anybody knows
        var age = queue.AskAge();
        var now = queue.Now;
        (Source, Shown, Waited) = age is { } seconds ? (PictureTimes.Reported, now - seconds, now - ready)
            : waits ? (PictureTimes.Awaited, now, now - ready)
            // Copying the picture takes its time, too.
            : (PictureTimes.Assumed, now - due < refresh / 2 ? due : now, due - ready);
        if (Source == PictureTimes.Awaited) Watch((now - before) / refresh);
    }

    /// <summary>Some drivers say that they wait, and don't.</summary>
    private void Watch(double refreshes)
    {
        inRow = refreshes < 1.5 ? inRow + 1 : 1;
        if (inRow > PicturesToSettle) pace += 0.02 * (refreshes - pace);
        waits = pace > 1 - LargestHaste;
    }
}
