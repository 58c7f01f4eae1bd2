using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A stage that participants come to.</summary>
/// <param name="Shown">The stage of the battery itself that plays this one.</param>
/// <param name="Loop">The outermost stage that may play this one again; null where none does.</param>
internal sealed record PlayedStage(BatteryStageInfo Stage, BatteryStageInfo Shown, Audience Audience, BatteryStageInfo? Loop);

/// <summary>Goes through a battery as participants do, also through those that it plays, and lists what they meet.</summary>
internal static class BatteryWalk
{
    /// <summary>All stages that are played, in their order.</summary>
    /// <param name="playing">The batteries that are being played, and so aren't gone into.</param>
    public static IEnumerable<PlayedStage> FindPlayed(IEnumerable<BatteryStageInfo> stages, params string[] playing) =>
        stages.SelectMany(stage => FindPlayed(stage, stage, new(), null, playing));

    /// <summary>What the stages do with variables.</summary>
    public static IEnumerable<VariableUse> FindUses(string battery, IEnumerable<BatteryStageInfo> stages) => stages
        .SelectMany(stage => FindUses(stage, stage, new(), [battery]))
        .Where(use => use.Name.Length > 0)
        .Select((use, place) => use with { Place = place });

    private static IEnumerable<PlayedStage> FindPlayed(
        BatteryStageInfo stage, BatteryStageInfo shown, Audience around, BatteryStageInfo? loop, string[] playing)
    {
        stage.BuildPartialPropertyGroup();
        if (stage.IsLeftOut) yield break;
        var players = Branch.Of(stage, FindAsked(stage)) is { } branch ? around.On(branch) : around;
        yield return new(stage, shown, players, loop);
        if (stage.SubBattery is not { } inner || playing.Contains(inner.Name)) yield break;
        if (stage is ConditionalSubBatteryStageInfo { LoopBattery: true }) loop ??= stage;
        foreach (var played in inner.Stages.SelectMany(part => FindPlayed(part, shown, players, loop, [.. playing, inner.Name]))) yield return played;
    }

    /// <summary>The variables by which a stage's condition decides. One that plays a battery has no others.</summary>
    private static InputRectificationContainer FindAsked(BatteryStageInfo stage) =>
        stage.SubBattery is not null ? BatteryVariables.Find(stage.UpdateStateVarRectifier)
        : stage.Condition is { } condition ? BatteryVariables.Find(condition.UpdateStateVarRectifier)
        : new();

    /// <param name="shown">The stage of the battery itself that plays this one.</param>
    /// <param name="around">Those who come to the stage.</param>
    /// <param name="playing">The batteries that are being played.</param>
    private static IEnumerable<VariableUse> FindUses(BatteryStageInfo stage, BatteryStageInfo shown, Audience around, string[] playing)
    {
        // Stored batteries lack what their files leave out.
        stage.BuildPartialPropertyGroup();
        if (stage.IsLeftOut) yield break;
        var inner = stage.SubBattery;
        var used = BatteryVariables.Find(stage.UpdateStateVarRectifier);
        var asked = FindAsked(stage);
        var branch = Branch.Of(stage, asked);
        var players = branch is null ? around : around.On(branch);

        foreach (var name in used.UnsatisfiedVariables)
        {
            var isAsked = asked.UnsatisfiedVariables.Contains(name);
            yield return Use(UseKind.Needs, name, isAsked) with { Lack = FindLack(name, isAsked) };
        }
        if (branch?.Comparison is not null) yield return Use(UseKind.Compares, branch.Fork);
        foreach (var name in used.ScriptVariables) yield return Use(UseKind.MayChange, name) with { Texts = used.GivenInScripts[name] };
        VariableUse[] comparisons =
        [
            .. from comparison in used.ComparedInScripts
               let isAsked = asked.ScriptVariables.Contains(comparison.Variable)
               select Use(UseKind.ComparesInScript, comparison.Variable, isAsked) with { Texts = comparison.Texts },
        ];
        // Where a script decides about another pass, the first one has changed what it compares.
        var isLoop = stage is ConditionalSubBatteryStageInfo { LoopBattery: true };
        if (!isLoop) foreach (var comparison in comparisons) yield return comparison;
        VariableUse[] reads =
        [
            .. from name in used.UnsatisfiedVariables.Except(used.ScriptVariables).Union(used.ReadInScripts)
               select Use(UseKind.Reads, name, asked.UnsatisfiedVariables.Contains(name) || asked.ReadInScripts.Contains(name)),
        ];
        foreach (var read in reads) yield return read;
        foreach (var (_, name) in used.ProvidedVariables)
        {
            var kind = used.ScriptVariables.Contains(name) ? UseKind.Makes : UseKind.Writes;
            yield return Use(kind, name, asked.ProvidedVariables.Exists(made => made.Key == name)) with
            {
                Texts = used.Results.Contains(name) ? stage.GetPossibleTexts(name) : [],
            };
        }

        if (inner is null || playing.Contains(inner.Name)) yield break;
        foreach (var use in inner.Stages.SelectMany(played => FindUses(played, shown, players, [.. playing, inner.Name]))) yield return use;
        // Its script decides after each pass whether another one follows.
        if (!isLoop) yield break;
        foreach (var use in reads.Concat(comparisons)) yield return use;

        // Whoever skips the stage has been asked, too.
        VariableUse Use(UseKind kind, string name, bool isAsked = false) => new(kind, name, stage, shown, isAsked ? around : players)
        {
            Type = used.TypeMapping.TryGetValue(name, out var variable) ? variable.ValueType : null,
        };

        string? FindLack(string name, bool isAsked)
        {
            var isInScript = used.ScriptVariables.Contains(name);
            // Conditions take a variable that isn't there for an empty one, unless they are scripts.
            return isAsked && !isInScript ? null
                : stage is ReportStageInfo ? "reads \"Value not found\" here"
                : isInScript ? "reads \"Something went wrong here\" in the place of this stage"
                : "gets this stage with 0 or an empty text";
        }
    }
}
