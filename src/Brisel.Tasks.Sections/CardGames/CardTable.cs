using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>The cards of one run through a game, and what people do with them.</summary>
internal abstract class CardTable
{
    /// <summary>How long there is an answer to a card, in seconds. It includes what is shown between two cards.</summary>
    private const double Patience = 15;

    protected double TimeLeft => Patience - Pause;

    /// <summary>How much of the next card's time is over before anybody can answer.</summary>
    protected double Pause { get; set; }

    public abstract int Cards { get; }

    /// <summary>Whether the last answer was right; null if there was none.</summary>
    public bool? WasRight { get; protected set; }

    /// <summary>Shows a card, and takes the answer.</summary>
    public abstract IEnumerator<Wait?> Play(int card);

    /// <summary>Shows what became of it.</summary>
    public abstract IEnumerator<Wait?> Respond(int card);
}
