namespace Brisel.Shell;

/// <summary>Something that a stage does with a variable, and for whom.</summary>
/// <param name="Way">The stages that play batteries around it, from the outermost, and then the stage itself.</param>
internal sealed record VariableUse(UseKind Kind, string Name, Stop[] Way, Audience Audience)
{
    public BatteryStageInfo Stage => Way[^1].Stage;

    /// <summary>The stage of the battery itself that plays this one.</summary>
    public BatteryStageInfo Shown => Way[0].Stage;

    /// <summary>The outermost stage that repeats this one; null where everybody comes only once.</summary>
    public BatteryStageInfo? Loop => Array.Find(Way, stop => stop.IsLoop)?.Stage;

    /// <summary>How many others come before.</summary>
    public int Place { get; init; }

    /// <summary>What the stage takes the variable for. Forms and reports have any type.</summary>
    public Type? Type { get; init; }

    /// <summary>
    /// All texts that the variable may get there, null where nobody can know; or those with which a script compares it, of which one has to fit.
    /// </summary>
    public IEnumerable<string>? Texts { get; init; }

    /// <summary>What becomes of those who come without a variable that is needed; null if nothing is wrong then.</summary>
    public string? Lack { get; init; }

    /// <summary>Whether the variable is there from now on.</summary>
    public bool Provides => Kind is UseKind.Makes or UseKind.Writes;
}

/// <summary>A stage on the way to another one, and those who come to it.</summary>
internal sealed record Stop(BatteryStageInfo Stage, Audience Audience)
{
    public bool IsLoop => Stage is ConditionalSubBatteryStageInfo { LoopBattery: true };
}

internal enum UseKind
{
    /// <summary>The variable should be there.</summary>
    Needs,

    /// <summary>Its text decides who gets the stage: those who have come by the last branch of the audience.</summary>
    Compares,

    /// <summary>A script compares it with texts.</summary>
    ComparesInScript,

    /// <summary>A script names it, and may give it a value.</summary>
    MayChange,

    /// <summary>Its value is taken.</summary>
    Reads,

    /// <summary>A script makes it, unless it is there already.</summary>
    Makes,

    /// <summary>It gets a result.</summary>
    Writes,
}
