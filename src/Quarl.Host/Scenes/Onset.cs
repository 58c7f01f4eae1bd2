namespace Quarl.Host;

/// <summary>
/// The moment at which the display shows what has just been put on the screen. Yield it, and then ask for times: before that
/// there are none.
/// </summary>
/// <example>
/// <code>
/// ShowPicture();
/// var onset = new Onset();
/// yield return onset;
/// yield return onset.After(0.2);
/// HidePicture();
/// </code>
/// </example>
public sealed class Onset : Wait
{
    private double? time;

    /// <summary>On the clock of <see cref="Quarl.Host.Time.Played"/>.</summary>
    public double Time => time ?? throw new InvalidOperationException("Yield the onset first: the picture isn't on the screen yet.");

    /// <summary>Milliseconds from the onset until now, or until the press that is being handled; to the microsecond.</summary>
    public double Milliseconds => Math.Round((Quarl.Host.Time.Played - Time) * 1000, 3);

    internal override RoutinePhase Phase => RoutinePhase.EndOfFrame;

    /// <summary>
    /// Goes on in the frame whose picture follows after this many seconds, so that what is hidden then has been seen for the
    /// nearest number of refreshes.
    /// </summary>
    public Wait After(double seconds) => Until(() => IsOld(seconds));

    /// <summary>Whether the picture of this frame comes so many seconds after the onset, as near as refreshes allow.</summary>
    public bool IsOld(double seconds)
    {
        var display = Engine.Current.Display;
        return display.NextPicture - Time >= seconds - display.Refresh / 2;
    }

    internal override bool IsOver()
    {
        time ??= Engine.Current.Display.Shown;
        return true;
    }
}
