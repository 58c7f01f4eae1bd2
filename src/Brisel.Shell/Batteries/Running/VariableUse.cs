namespace Brisel.Shell;

/// <summary>Something that a stage does with a variable, and for whom.</summary>
internal sealed record VariableUse(UseKind Kind, string Name, PlayedStage Played, Audience Audience)
{
    public BatteryStageInfo Stage => Played.Stage;

    public Stop[] Way => Played.Way;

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
