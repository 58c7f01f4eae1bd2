using Quarl.IO;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// Follows the variables of a battery from stage to stage: which stages write each of them, on which conditions, and what those find there
/// that read it.
/// </summary>
public sealed class BatteryVariables
{
    private readonly List<KeyInfo> writtenAround = [];
    private readonly Dictionary<string, List<Turn>> writers = [];

    /// <summary>The results that each variable has held, and those who have read them, in the order in which they had their turns.</summary>
    private readonly Dictionary<string, List<Turn>> results = [];

    /// <summary>Scripts have brought these in, and may have changed them.</summary>
    private readonly HashSet<string> inScripts = [];

    /// <summary>What scripts and settings take each variable for. Forms and reports have any type.</summary>
    private readonly Dictionary<string, Type> types = [];

    private readonly Dictionary<BatteryStageInfo, HashSet<string>> unwritten = [];
    private readonly Dictionary<BatteryStageInfo, Surprise> faults = [];

    /// <param name="battery">The name of the battery. Others may play it, and write variables before.</param>
    /// <param name="stages">Its stages, or the first of them.</param>
    public BatteryVariables(string battery, IEnumerable<BatteryStageInfo> stages) : this(battery, stages, [battery])
    {
    }

    /// <param name="inside">The batteries that this one plays, down to the one in question.</param>
    private BatteryVariables(string battery, IEnumerable<BatteryStageInfo> stages, string[] inside)
    {
        foreach (var name in BatterySerialization.FindBatteriesAround(battery).Except(inside))
        {
            var outer = BatterySerialization.GetBattery(name)!.Stages;
            var before = outer.Take(outer.FindLastIndex(stage => stage.SubBattery?.Name == battery));
            writtenAround.AddRange(new BatteryVariables(name, before, [.. inside, name]).Written);
        }
        foreach (var stage in stages) Follow(stage, [], [battery], stage);
    }

    /// <summary>All that is there after the stages.</summary>
    public IReadOnlyList<KeyInfo> Written =>
        [.. writtenAround, .. from variable in writers from writer in variable.Value select new KeyInfo(TypeOf(variable.Key, writer), variable.Key)];

    /// <summary>What a stage reads, or one inside it, although none before writes it. Participants are asked for the values.</summary>
    public IReadOnlyDictionary<BatteryStageInfo, HashSet<string>> Unwritten => unwritten;

    /// <summary>What participants meet at a stage because a variable isn't there, or isn't what the stage takes it for.</summary>
    public string? FindFault(BatteryStageInfo stage)
    {
        if (!faults.TryGetValue(stage, out var surprise)) return null;
        return surprise.Lacking is { } name
            ? $"{surprise.Text} {Advise(name)}"
            : surprise.Text;
    }

    /// <param name="around">The conditions on which the stage has its turn.</param>
    /// <param name="playing">The batteries that are being played.</param>
    /// <param name="shown">The stage of the battery itself that plays this one.</param>
    private void Follow(BatteryStageInfo stage, Condition[] around, HashSet<string> playing, BatteryStageInfo shown)
    {
        // Stored batteries lack what their files leave out.
        stage.BuildPartialPropertyGroup();
        if (stage.IsLeftOut) return;
        var used = Find(stage.UpdateStateVarRectifier);
        var asked = stage.Condition is { } precursor ? Find(precursor.UpdateStateVarRectifier) : new();
        foreach (var (name, use) in used.TypeMapping) types.TryAdd(name, use.ValueType);
        var condition = FindCondition(stage, stage.SubBattery is null ? asked : used);
        Condition[] conditions = condition is null ? around : [.. around, condition];
        var asking = new Turn(stage, around);
        var turn = stage.SubBattery is null ? asking with { Conditions = conditions } : asking;
        foreach (var name in used.UnsatisfiedVariables.Where(name => name.Length > 0))
        {
            if (!IsWrittenAround(name) && !writers.ContainsKey(name))
            {
                if (!unwritten.TryGetValue(shown, out var names)) unwritten.Add(shown, names = []);
                names.Add(name);
                continue;
            }
            // Conditions take a variable that isn't there for an empty one, unless they are scripts.
            var isAsked = asked.UnsatisfiedVariables.Contains(name);
            var isInScript = used.ScriptVariables.Contains(name);
            if ((isInScript || !isAsked) && FindLack(name, isAsked ? asking : turn, isInScript) is { } lack) faults.TryAdd(stage, lack);
        }
        if (condition is not null && FindImpossible(condition) is { } impossible) faults.TryAdd(stage, new(impossible));

        inScripts.UnionWith(used.ScriptVariables);
        Read();
        foreach (var variable in used.ProvidedVariables.Where(variable => variable.Key.Length > 0))
        {
            // The script that decides whether the stage runs makes its variables also for those who skip it.
            var isMadeByCondition = asked.ProvidedVariables.Exists(made => made.Key == variable.Key);
            var writer = (isMadeByCondition ? asking : turn) with { Type = variable.ValueType, HasResult = !used.ScriptVariables.Contains(variable.Key) };
            Add(writers, variable.Key, writer);
            if (writer.HasResult) Add(results, variable.Key, writer);
        }

        if (stage.SubBattery is not { } inner || !playing.Add(inner.Name)) return;
        foreach (var played in inner.Stages) Follow(played, conditions, playing, shown);
        playing.Remove(inner.Name);
        // Its script decides after each pass whether another one follows.
        if (stage is ConditionalSubBatteryStageInfo { LoopBattery: true }) Read();

        void Read()
        {
            foreach (var name in used.UnsatisfiedVariables.Except(used.ScriptVariables).Union(used.ReadInScripts))
            {
                // Whoever skips the stage has been asked, too.
                var reader = asked.UnsatisfiedVariables.Contains(name) || asked.ReadInScripts.Contains(name) ? asking : turn;
                var fault = FindOtherResult(name, reader);
                if (fault is not null) faults.TryAdd(stage, fault);
                Add(results, name, reader with { Met = fault });
            }
        }
    }

    private static void Add(Dictionary<string, List<Turn>> turns, string variable, Turn turn)
    {
        if (!turns.TryGetValue(variable, out var those)) turns.Add(variable, those = []);
        those.Add(turn);
    }

    /// <summary>The variables that something reads and writes, as far as they can be told.</summary>
    /// <param name="enter">Names them.</param>
    public static InputRectificationContainer Find(Action<InputRectificationContainer> enter)
    {
        InputRectificationContainer variables = new();
        try
        {
            enter(variables);
        }
        catch (Exception failure) when (failure is ScriptParsingException or KeyEmptyException or KeyMismatchException)
        {
            // The stage's own row says what is wrong with it.
        }
        return variables;
    }

    /// <param name="asked">What it decides by.</param>
    private static Condition? FindCondition(BatteryStageInfo stage, InputRectificationContainer asked)
    {
        var variables = string.Join(", ", asked.UnsatisfiedVariables.Order());
        // A loop is played at least once.
        if (stage is ConditionalSubBatteryStageInfo { LoopBattery: false, AlwaysRuns: false } sub) return new(sub.ScriptText, variables);
        if (stage.Condition is null or NoStagePrecursor) return null;
        return new(stage.Condition.Serialize().ToJsonText(), variables)
        {
            Comparison = stage.Condition is StringComparisonStagePrecursor comparison && asked.UnsatisfiedVariables.Count == 1
                ? ((comparison.ValueAKey == "" ? comparison.ValueA : comparison.ValueB) ?? "", comparison.RunOnEquality)
                : null,
        };
    }

    private bool IsWrittenAround(string name) => writtenAround.Exists(variable => variable.Key == name);

    /// <summary>Says what becomes of those for whom nothing has written the variable.</summary>
    private Surprise? FindLack(string name, Turn reader, bool isInScript)
    {
        var turns = writers.GetValueOrDefault(name) ?? [];
        if (IsWrittenAround(name) || unwritten.Values.Any(names => names.Contains(name))) return null;
        // Where the reading stage has a condition of its own, it may let in just those for whom the variable is there.
        if (reader.Conditions.Except(turns.SelectMany(turn => turn.Conditions)).Any()) return null;
        if (IsForAll([.. turns.Select(turn => turn with { Conditions = [.. turn.Conditions.Except(reader.Conditions)] })])) return null;

        var skipped = Quote(turns.Select(turn => turn.Stage.TypedName).Distinct(), " and ");
        var met = reader.Stage is ReportStageInfo ? "reads \"Value not found\" here"
            : isInScript ? "reads \"Something went wrong here\" in the place of this stage"
            : "gets this stage with 0 or an empty text";
        return new($"Whoever skips {skipped} {met}, since nothing else writes \"{name}\".") { Lacking = name };
    }

    /// <summary>Gives the line of a script that makes a variable, so that all stages can go on with it.</summary>
    private string Advise(string name)
    {
        var type = TypeOf(name, writers[name][0]);
        var empty = type == typeof(string) ? "\"\"" : type == typeof(bool) ? "false" : type.IsPrimitive ? "0" : $"new {ClassRegistrar.NameOf(type)}()";
        return $"Add a stage \"Script\" before, with this line at its top: global {ClassRegistrar.NameOf(type)} {name} = {empty}; "
            + $"Later stages then take this {empty} for a result.";
    }

    private Type TypeOf(string name, Turn writer) => types.GetValueOrDefault(name, writer.Type);

    /// <summary>Whether one of the stages has its turn for every participant.</summary>
    private bool IsForAll(Turn[] turns) =>
        turns.Any(turn => turn.Conditions.Length == 0)
        || turns.GroupBy(turn => turn.Conditions[0].Variables).Any(fork =>
        {
            var branches = fork.GroupBy(turn => turn.Conditions[0]).ToArray();
            return branches.Length > 1
                && (FindTexts(fork.Key)?.All(text => branches.Any(branch => branch.Key.IsMetBy(text))) ?? true)
                && branches.All(branch => IsForAll([.. branch.Select(turn => turn with { Conditions = turn.Conditions[1..] })]));
        });

    /// <summary>Says whose result a variable holds where it has replaced that of another stage before anybody has read it.</summary>
    private Surprise? FindOtherResult(string name, Turn reader)
    {
        var turns = results.GetValueOrDefault(name) ?? [];
        List<Turn> later = [];
        for (var i = turns.Count - 1; i > 0; i--)
        {
            var last = turns[i];
            // Nothing has come since the same participants have read it.
            if (later.Count == 0 && !last.HasResult && last.Conditions.SequenceEqual(reader.Conditions)) return last.Met;
            // Each group of participants may have it from another stage.
            if (!last.HasResult || last.Excludes(reader) || later.Exists(turn => turn.Includes(last.Conditions))) continue;
            later.Add(last);
            if (FindLost(turns, i, reader) is not { } other) continue;
            return new($"\"{other.Stage.TypedName}\" and \"{last.Stage.TypedName}\" both write \"{name}\". Here it is the result of the later one, "
                + $"\"{last.Stage.TypedName}\". If you need the other one, give one of the two results another name.");
        }
        return null;
    }

    /// <summary>Finds the latest result of another stage that nobody had read when the one at this place came.</summary>
    private static Turn? FindLost(List<Turn> turns, int place, Turn reader)
    {
        var last = turns[place];
        Condition[] concerned = [.. last.Conditions, .. reader.Conditions];
        List<Turn> readers = [];
        for (var i = place - 1; i >= 0; i--)
        {
            var turn = turns[i];
            if (turn.Excludes(last) || turn.Excludes(reader)) continue;
            if (turn.HasResult)
            {
                if (turn.Stage != last.Stage && readers.TrueForAll(turn.Excludes)) return turn;
                continue;
            }
            // Whatever came before, everybody concerned has read it here.
            if (turn.Includes(concerned)) return null;
            if (!readers.Exists(known => known.Includes(turn.Conditions))) readers.Add(turn);
        }
        return null;
    }

    /// <summary>Says who sees a stage whose condition waits for an answer that nobody can give.</summary>
    private string? FindImpossible(Condition condition)
    {
        if (condition.Comparison is not ({ Length: > 0 } text, var runsOnEquality)) return null;
        return FindTexts(condition.Variables) is not { } texts || texts.Contains(text) ? null
            : $"{(runsOnEquality ? "Nobody" : "Everybody")} gets to see this stage, since no answer has the name \"{text}\". "
                + $"These names can be in \"{condition.Variables}\": {Quote(texts)}.";
    }

    /// <summary>All that a variable can hold, or null where nobody can know.</summary>
    private string[]? FindTexts(string variable)
    {
        if (IsWrittenAround(variable) || inScripts.Contains(variable) || !writers.TryGetValue(variable, out var turns)) return null;
        var texts = turns.ConvertAll(turn => turn.Stage.GetPossibleTexts(variable));
        return texts.Contains(null) ? null : [.. texts.SelectMany(text => text!).Distinct()];
    }

    private static string Quote(IEnumerable<string> names, string between = ", ") => string.Join(between, names.Select(name => $"\"{name}\""));

    /// <summary>What participants meet at a stage.</summary>
    private sealed record Surprise(string Text)
    {
        /// <summary>The variable that is missing there for some of them.</summary>
        public string? Lacking { get; init; }
    }

    /// <summary>A stage that writes a variable, or reads it.</summary>
    private sealed record Turn(BatteryStageInfo Stage, Condition[] Conditions)
    {
        public Type Type { get; init; } = typeof(string);

        /// <summary>Whether it puts a value of its own there. A script may only make the variable.</summary>
        public bool HasResult { get; init; }

        /// <summary>What a reader has met: the result of another stage than they may think.</summary>
        public Surprise? Met { get; init; }

        /// <summary>Whether it is for all who meet these conditions.</summary>
        public bool Includes(Condition[] conditions) => Array.TrueForAll(Conditions, conditions.Contains);

        /// <summary>Whether each participant has one of the two at most.</summary>
        public bool Excludes(Turn other) =>
            Conditions.Any(mine => other.Conditions.Any(theirs => mine.Variables == theirs.Variables && mine != theirs));
    }

    /// <summary>On what a stage waits. Different conditions that decide by the same variables are taken for the branches of a fork.</summary>
    private sealed record Condition(string Text, string Variables)
    {
        /// <summary>With what the variable is compared, and whether it must be the same.</summary>
        public (string Text, bool RunsOnEquality)? Comparison { get; init; }

        public bool IsMetBy(string text) => Comparison is not var (compared, runsOnEquality) || text == compared == runsOnEquality;
    }
}
