using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A stage that participants come to.</summary>
/// <param name="Way">The stages that play batteries around it, from the outermost, and then the stage itself.</param>
/// <param name="Asked">The variables by which its condition decides.</param>
/// <param name="Branch">The condition; null where everybody who comes gets the stage.</param>
internal sealed record PlayedStage(Stop[] Way, InputRectificationContainer Asked, Branch? Branch)
{
    public BatteryStageInfo Stage => Way[^1].Stage;

    /// <summary>The stage of the battery itself that plays this one.</summary>
    public BatteryStageInfo Shown => Way[0].Stage;

    /// <summary>The outermost stage that repeats this one; null where everybody comes only once.</summary>
    public BatteryStageInfo? Loop => Array.Find(Way, stop => stop.IsLoop)?.Stage;

    /// <summary>Those who get it.</summary>
    public Audience Audience { get; } = Branch is null ? Way[^1].Audience : Way[^1].Audience.On(Branch);

    /// <summary>Whether it is a loop that has been played, and decides about another pass.</summary>
    public bool HasPassed { get; init; }
}

/// <summary>A stage on the way to another one, and those who come to it.</summary>
internal sealed record Stop(BatteryStageInfo Stage, Audience Audience)
{
    public bool IsLoop => Stage is ConditionalSubBatteryStageInfo { LoopBattery: true };
}
