namespace Quarl.Parameters;

/// <summary>How a run ended. Logs and battery variables hold the numbers.</summary>
public enum RunStatus
{
    /// <summary>The hardest trials were passed, so the threshold may lie beyond them.</summary>
    AtHardest = -1,

    Found = 0,

    /// <summary>The easiest trials were too hard.</summary>
    AtEasiest = 1,

    /// <summary>The participant had stopped paying attention.</summary>
    Lapsed = 2,

    BreakWanted = 3,

    /// <summary>Somebody left the task in the middle of the search.</summary>
    BrokenOff = 4,

    /// <summary>The task was over before the search was.</summary>
    Unfinished = 5,

    /// <summary>Somebody only looked at the task, without any sound.</summary>
    Unheard = 6,
}
