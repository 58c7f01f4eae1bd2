namespace Quarl.Host;

/// <summary>How it is known when somebody has pressed something.</summary>
public enum PressTimes
{
    /// <summary>The system tells when it has received the press.</summary>
    Reported,

    /// <summary>The program notes when it hears of the press, since the system's own clock for them is too coarse, as on Windows.</summary>
    Noticed,
}
