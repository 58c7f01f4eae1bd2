using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Goes through a battery as participants do, also through those that it plays, and lists what they meet.</summary>
internal static class BatteryWalk
{
    /// <summary>All stages that are played, in their order. A loop comes once more behind them.</summary>
    /// <param name="playing">The batteries that are being played, and so aren't gone into.</param>
    public static IEnumerable<PlayedStage> FindPlayed(IEnumerable<BatteryStageInfo> stages, params string[] playing) =>
        stages.SelectMany(stage => FindPlayed([new Stop(stage, new())], playing));

    /// <summary>What the stages do with variables.</summary>
    public static IEnumerable<VariableUse> FindUses(string battery, IEnumerable<BatteryStageInfo> stages) => FindPlayed(stages, battery)
        .SelectMany(FindUses)
        .Where(use => use.Name.Length > 0)
        .Select((use, place) => use with { Place = place });

    private static IEnumerable<PlayedStage> FindPlayed(Stop[] way, string[] playing)
    {
        var stage = way[^1].Stage;
        // Stored batteries lack what their files leave out.
        stage.BuildPartialPropertyGroup();
        if (stage.IsLeftOut) yield break;
        var inner = stage.SubBattery;
        // A stage that plays a battery has no variables but those of its condition.
        var asked = inner is not null ? BatteryVariables.Find(stage.UpdateStateVarRectifier)
            : stage.Condition is { } condition ? BatteryVariables.Find(condition.UpdateStateVarRectifier)
            : new();
        PlayedStage played = new(way, asked, Branch.Of(stage, asked));
        yield return played;
        if (inner is null || playing.Contains(inner.Name)) yield break;
        foreach (var part in inner.Stages.SelectMany(part => FindPlayed([.. way, new(part, played.Audience)], [.. playing, inner.Name]))) yield return part;
        if (way[^1].IsLoop) yield return played with { HasPassed = true };
    }

    private static IEnumerable<VariableUse> FindUses(PlayedStage played)
    {
        var (stage, asked) = (played.Stage, played.Asked);
        var used = stage.SubBattery is not null ? asked : BatteryVariables.Find(stage.UpdateStateVarRectifier);
        var reads =
            from name in used.UnsatisfiedVariables.Except(used.ScriptVariables).Union(used.ReadInScripts)
            select Use(UseKind.Reads, name, asked.UnsatisfiedVariables.Contains(name) || asked.ReadInScripts.Contains(name));
        var comparisons =
            from comparison in used.ComparedInScripts
            let isAsked = asked.ScriptVariables.Contains(comparison.Variable)
            select Use(UseKind.ComparesInScript, comparison.Variable, isAsked) with { Texts = comparison.Texts };
        if (played.HasPassed)
        {
            foreach (var use in reads.Concat(comparisons)) yield return use;
            yield break;
        }

        foreach (var name in used.UnsatisfiedVariables)
        {
            var isAsked = asked.UnsatisfiedVariables.Contains(name);
            yield return Use(UseKind.Needs, name, isAsked) with { Lack = FindLack(name, isAsked) };
        }
        if (played.Branch is { Comparison: not null } branch) yield return Use(UseKind.Compares, branch.Fork);
        foreach (var name in used.ScriptVariables) yield return Use(UseKind.MayChange, name) with { Texts = used.GivenInScripts[name] };
        // Where a script decides about another pass, the first one has changed what it compares.
        if (!played.Way[^1].IsLoop) foreach (var comparison in comparisons) yield return comparison;
        foreach (var read in reads) yield return read;
        foreach (var (_, name) in used.ProvidedVariables)
        {
            var kind = used.ScriptVariables.Contains(name) ? UseKind.Makes : UseKind.Writes;
            yield return Use(kind, name, asked.ProvidedVariables.Exists(made => made.Key == name)) with
            {
                Texts = used.Results.Contains(name) ? stage.GetPossibleTexts(name) : [],
            };
        }

        // Whoever skips the stage has been asked, too.
        VariableUse Use(UseKind kind, string name, bool isAsked = false) => new(kind, name, played, isAsked ? played.Way[^1].Audience : played.Audience)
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
