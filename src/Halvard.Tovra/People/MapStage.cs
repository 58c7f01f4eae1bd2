namespace Halvard.Tovra;

/// <summary>How far somebody's playthrough has come, as the guide sees it. Stored by number.</summary>
public enum MapStage
{
    /// <summary>The guide has yet to say what there is to do.</summary>
    Starting = 0,

    /// <summary>The guide speaks about the games that were played.</summary>
    Playing = 1,

    /// <summary>The last one is over. Whoever comes back is welcomed.</summary>
    Ended = 2,
}
