namespace Quarl.Host;

/// <summary>How it is known since when a picture can be seen.</summary>
public enum PictureTimes
{
    /// <summary>The system tells when the display has shown it.</summary>
    Reported,

    /// <summary>The program waits until the display has taken it. Who puts the windows of several programs together may add a refresh.</summary>
    Awaited,

    /// <summary>Nobody tells. The display takes what was handed over at one of the next refreshes.</summary>
    Assumed,
}
