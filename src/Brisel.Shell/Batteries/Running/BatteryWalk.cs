using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Goes through a battery as participants do, also through those that it plays, and lists what the stages do with variables.</summary>
internal static class BatteryWalk
{
    public static IEnumerable<VariableUse> FindUses(string battery, IEnumerable<BatteryStageInfo> stages) => stages
        .SelectMany(stage => FindUses([new(stage, new())], [battery]))
        .Where(use => use.Name.Length > 0)
        .Select((use, place) => use with { Place = place });

    /// <param name="way">Leads to the stage.</param>
    /// <param name="playing">The batteries that are being played.</param>
    private static IEnumerable<VariableUse> FindUses(Stop[] way, string[] playing)
    {
        var (stage, around) = way[^1];
        // Stored batteries lack what their files leave out.
        stage.BuildPartialPropertyGroup();
        if (stage.IsLeftOut) yield break;
        var inner = stage.SubBattery;
        var used = BatteryVariables.Find(stage.UpdateStateVarRectifier);
        // A stage that plays a battery has no variables but those of its condition.
        var asked = inner is not null ? used : stage.Condition is { } condition ? BatteryVariables.Find(condition.UpdateStateVarRectifier) : new();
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
               select Use(UseKind.ComparesInScript, comparison.Variable, asked.ScriptVariables.Contains(comparison.Variable)) with { Texts = comparison.Texts },
        ];
        // Where a script decides about another pass, the first one has changed what it compares.
        var isLoop = way[^1].IsLoop;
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
        foreach (var use in inner.Stages.SelectMany(played => FindUses([.. way, new(played, players)], [.. playing, inner.Name]))) yield return use;
        // Its script decides after each pass whether another one follows.
        if (!isLoop) yield break;
        foreach (var use in reads.Concat(comparisons)) yield return use;

        // Whoever skips the stage has been asked, too.
        VariableUse Use(UseKind kind, string name, bool isAsked = false) => new(kind, name, way, isAsked ? around : players)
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
