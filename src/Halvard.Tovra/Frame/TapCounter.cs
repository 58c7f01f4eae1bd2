namespace Halvard.Tovra;

/// <summary>Notes the presses in games that have one button. A trial is forgiven its second press.</summary>
internal sealed class TapCounter
{
    private const int Forgiven = 2;

    private int taps;

    /// <summary>How many were needless since the game began, in practice too.</summary>
    public int Needless { get; private set; }

    public void BeginTrial() => taps = 0;

    /// <param name="counts">False for a press that only follows another.</param>
    public void Take(GameSession session, bool counts = true)
    {
        if (taps < Forgiven)
        {
            session.NotePress();
        }
        else if (taps == Forgiven)
        {
            session.NoteFurtherPress();
            Needless++;
        }
        if (counts) taps++;
    }
}
