using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// Knows how things stand with the variables of a battery at each stage: whether they are there, for whom, and whose results they hold.
/// All of it follows from what stages do with them before.
/// </summary>
public sealed class BatteryVariables
{
    /// <summary>What is there before the first stage, from batteries that play this one.</summary>
    private readonly KeyInfo[] writtenAround;

    /// <summary>What scripts and settings take each variable for. Forms and reports have any type.</summary>
    private readonly Dictionary<string, Type> types;

    /// <summary>All that makes a variable, or changes it.</summary>
    private readonly ILookup<string, VariableUse> changes;

    /// <summary>The results that each variable holds, and those who read them.</summary>
    private readonly ILookup<string, VariableUse> results;

    /// <summary>Where the whole battery is played in a loop: what the batteries that play it change, of which anything may have come before.</summary>
    private readonly Lazy<HashSet<string>?> writtenInLoop;

    /// <summary>All that stages compare with texts. A battery that is played in several places has the same stages there.</summary>
    private readonly ILookup<(BatteryStageInfo, string), VariableUse> comparisons;

    /// <summary>What people are asked for before this battery begins, or one that plays it. They can type anything.</summary>
    private readonly HashSet<string> typed;

    private readonly Dictionary<BatteryStageInfo, string> faults = [];

    /// <param name="battery">The name of the battery. Others may play it, and write variables before.</param>
    /// <param name="stages">Its stages, or the first of them.</param>
    public BatteryVariables(string battery, IEnumerable<BatteryStageInfo> stages) : this(battery, stages, [battery])
    {
    }

    /// <param name="inside">The batteries that this one plays, down to the one in question.</param>
    private BatteryVariables(string battery, IEnumerable<BatteryStageInfo> stages, string[] inside)
    {
        BatteryVariables[] around =
        [
            .. from name in BatterySerialization.FindBatteriesAround(battery).Except(inside)
               let outer = BatterySerialization.GetBattery(name)!.Stages
               let before = outer.Take(outer.FindLastIndex(stage => stage.SubBattery?.Name == battery))
               select new BatteryVariables(name, before, [.. inside, name]),
        ];
        writtenAround = [.. around.SelectMany(outer => outer.Written)];
        writtenInLoop = new(() => !IsRepeated(battery, inside) ? null :
        [
            .. from name in BatterySerialization.FindBatteriesAround(battery).Except(inside)
               from use in BatteryWalk.FindUses(name, BatterySerialization.GetBattery(name)!.Stages.Where(stage => stage.SubBattery?.Name != battery))
               where use.Provides || use.Kind == UseKind.MayChange
               select use.Name,
        ]);
        VariableUse[] all = [.. BatteryWalk.FindUses(battery, stages)];
        types = all.Where(use => use.Type is not null).DistinctBy(use => use.Name).ToDictionary(use => use.Name, use => use.Type!);
        changes = all.Where(use => use.Kind is UseKind.MayChange or UseKind.Makes or UseKind.Writes).ToLookup(use => use.Name);
        results = all.Where(use => use.Kind is UseKind.Reads or UseKind.Writes).ToLookup(use => use.Name);
        comparisons = all.Where(use => use.Kind is UseKind.Compares or UseKind.ComparesInScript).ToLookup(use => (use.Stage, use.Name));
        Written =
        [
            .. writtenAround,
            .. from use in all.Where(use => use.Provides).DistinctBy(use => use.Name) select new KeyInfo(TypeOf(use.Name), use.Name),
        ];
        Unwritten = all.Where(use => use.Kind == UseKind.Needs && !IsWrittenAround(use.Name) && !FindWriters(use).Any())
            .GroupBy(use => use.Played.Shown, use => use.Name).ToDictionary(names => names.Key, names => names.ToHashSet());
        typed = [.. around.SelectMany(outer => outer.typed), .. Unwritten.Values.SelectMany(names => names)];
        foreach (var use in all)
        {
            if (FindFault(use) is { } fault) faults.TryAdd(use.Stage, fault);
        }
    }

    /// <summary>All that is there after the stages.</summary>
    public IReadOnlyList<KeyInfo> Written { get; }

    /// <summary>What a stage reads, or one inside it, although none before writes it. Participants are asked for the values.</summary>
    public IReadOnlyDictionary<BatteryStageInfo, HashSet<string>> Unwritten { get; }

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

    /// <summary>What participants meet at a stage because a variable isn't there, or isn't what the stage takes it for.</summary>
    public string? FindFault(BatteryStageInfo stage) => faults.GetValueOrDefault(stage);

    /// <summary>Whether a battery is played in a loop, by another one or by those around that.</summary>
    private static bool IsRepeated(string battery, string[] inside) => BatterySerialization.FindBatteriesAround(battery).Except(inside).Any(name =>
        BatterySerialization.GetBattery(name)!.Stages.Exists(stage => stage.SubBattery?.Name == battery && new Stop(stage, new()).IsLoop)
        || IsRepeated(name, [.. inside, name]));

    private static IEnumerable<VariableUse> FindEarlier(ILookup<string, VariableUse> uses, string name, int place) =>
        uses[name].TakeWhile(use => use.Place < place);

    private IEnumerable<VariableUse> FindWriters(VariableUse need) => FindEarlier(changes, need.Name, need.Place).Where(use => use.Provides);

    private bool IsWrittenAround(string name) => Array.Exists(writtenAround, variable => variable.Key == name);

    private Type TypeOf(string name) => types.GetValueOrDefault(name, typeof(string));

    private string? FindFault(VariableUse use) => use.Kind switch
    {
        UseKind.Needs => FindLack(use),
        UseKind.Compares => FindImpossible(use),
        UseKind.ComparesInScript => FindImpossibleInScript(use),
        UseKind.Reads => FindOtherResult(use),
        _ => null,
    };

    /// <summary>Says what becomes of those for whom nothing has written the variable.</summary>
    private string? FindLack(VariableUse need)
    {
        var name = need.Name;
        if (need.Lack is null || IsWrittenAround(name) || Unwritten.Values.Any(names => names.Contains(name))) return null;
        var writers = FindWriters(need).ToArray();
        // Where the reading stage has a condition of its own, it may let in just those for whom the variable is there.
        if (need.Audience.Branches.Except(writers.SelectMany(writer => writer.Audience.Branches)).Any()) return null;
        if (IsForAll([.. writers.Select(writer => writer.Audience.Branches.Except(need.Audience.Branches).ToArray())], need.Place)) return null;

        return $"Whoever skips {Quote(writers.Select(writer => writer.Stage.TypedName).Distinct(), " and ")} {need.Lack}, "
            + $"since nothing else writes \"{name}\". {Advise(need, writers[0])}";
    }

    /// <summary>Gives a script that empties a variable, so that all stages can go on with it, and says where it belongs.</summary>
    /// <param name="writer">The first stage that writes the variable.</param>
    private string Advise(VariableUse need, VariableUse writer)
    {
        var (name, type) = (need.Name, TypeOf(need.Name));
        var empty = type == typeof(string) ? "\"\"" : type == typeof(bool) ? "false" : type.IsPrimitive ? "0" : $"new {ClassRegistrar.NameOf(type)}()";
        // In the battery of both, or in a loop inside it, where nobody keeps the answer of an earlier pass.
        var common = Math.Min(writer.Way.Zip(need.Way).TakeWhile(stops => stops.First.Stage == stops.Second.Stage).Count(), writer.Way.Length - 1);
        var place = Enumerable.Range(0, writer.Way.Length).Last(place => place <= common
            || writer.Way[place - 1].IsLoop && writer.Way[place].Audience.Includes(need.Audience));
        // Where an earlier answer decides about a loop, some may never play it.
        var isForSome = writer.Way[common..place].Any(stop => stop.IsLoop && Find(stop.Stage.UpdateStateVarRectifier).UnsatisfiedVariables.Count > 0);
        var elsewhere = isForSome
            ? $" Add it before \"{writer.Way[common].Stage.TypedName}\", too, for those who don't get that far, "
                + "or only there if an answer is to last for later passes."
            : Array.Find(writer.Way[..place], stop => stop.IsLoop) is { } loop
                ? $" If an answer is to last for later passes, add it before \"{loop.Stage.TypedName}\" instead."
                : "";
        var battery = place > common ? $" in \"{writer.Way[place - 1].Stage.SubBattery!.Name}\"" : "";
        return $"Add a stage \"Script\" before \"{writer.Way[place].Stage.TypedName}\"{battery}, with this script:\n"
            + $"global {ClassRegistrar.NameOf(type)} {name}; void Run() {{ {name} = {empty}; }}\nLater stages and the table then take this {empty} for a result.{elsewhere}";
    }

    /// <summary>Whether every participant comes by one of these ways.</summary>
    private bool IsForAll(Branch[][] ways, int place) =>
        ways.Any(way => way.Length == 0)
        || ways.GroupBy(way => way[0].Fork).Any(fork =>
        {
            var branches = fork.GroupBy(way => way[0]).ToArray();
            return branches.Length > 1
                && (FindResults(fork.Key, place)?.All(text => branches.Any(branch => branch.Key.IsFor(text))) ?? true)
                && branches.All(branch => IsForAll([.. branch.Select(way => way[1..])], place));
        });

    /// <summary>Says who sees a stage whose condition waits for an answer that nobody can give.</summary>
    private string? FindImpossible(VariableUse comparison)
    {
        if (comparison.Audience.Branches[^1].Comparison is not ({ Length: > 0 } text, var runsOnEquality)) return null;
        return FindTexts(comparison) is not { } texts || texts.Contains(text) ? null
            : $"{(runsOnEquality ? "Nobody" : "Everybody")} gets to see this stage, since no answer has the name \"{text}\". {NameTexts(comparison, texts)}";
    }

    /// <summary>
    /// Says so where a script compares a variable with nothing that it can hold. One that knows all answers may know more: scores are often
    /// counted by the same script where a scale has fewer of them.
    /// </summary>
    private string? FindImpossibleInScript(VariableUse comparison)
    {
        if (FindTexts(comparison) is not { } texts || comparison.Texts!.Intersect(texts).Any()) return null;
        var known = comparisons[(comparison.Stage, comparison.Name)].SelectMany(use => use.Texts ?? []);
        return texts.Except(known).All(text => text.Length == 0) && texts.Any(text => text.Length > 0) ? null
            : $"The script compares \"{comparison.Name}\" with {Quote(comparison.Texts!, " and ")}, but no answer has that name. {NameTexts(comparison, texts)}";
    }

    private static string NameTexts(VariableUse comparison, IEnumerable<string> texts)
    {
        string[] names = [.. texts.Where(text => text.Length > 0)];
        return names.Length == 0 ? $"\"{comparison.Name}\" is always empty here."
            : $"These names can be in \"{comparison.Name}\": {Quote(names)}.";
    }

    /// <summary>All that a variable can hold when it is compared, or null where nobody can know.</summary>
    private string[]? FindTexts(VariableUse comparison)
    {
        var name = comparison.Name;
        if (typed.Contains(name) || IsWrittenAround(name) || writtenInLoop.Value?.Contains(name) == true) return null;
        VariableUse[] places = [.. comparisons[(comparison.Stage, name)]];
        VariableUse[] earlier = [.. changes[name].Where(use => writtenInLoop.Value is not null || Array.Exists(places, place => HasComeBefore(use, place)))];
        return !Array.Exists(earlier, use => use.Provides) || Array.Exists(earlier, use => use.Texts is null) ? null
            : [.. earlier.SelectMany(use => use.Texts!).Distinct()];
    }

    /// <summary>In a loop, what comes later has come before, too.</summary>
    private static bool HasComeBefore(VariableUse use, VariableUse other) =>
        use.Place < other.Place || other.Played.Loop is { } loop && use.Played.Loop == loop;

    /// <summary>The results that a variable can hold when somebody comes to a place for the first time, or null where nobody can know.</summary>
    private string[]? FindResults(string variable, int place)
    {
        VariableUse[] earlier = [.. FindEarlier(changes, variable, place)];
        return earlier.Length == 0 || IsWrittenAround(variable) || Array.Exists(earlier, use => use.Kind == UseKind.MayChange || use.Texts is null)
            ? null : [.. earlier.SelectMany(use => use.Texts!).Distinct()];
    }

    /// <summary>Says whose result a variable holds where it has replaced that of another stage before anybody has read it.</summary>
    private string? FindOtherResult(VariableUse read)
    {
        VariableUse[] earlier = [.. FindEarlier(results, read.Name, read.Place)];
        List<Audience> later = [];
        for (var i = earlier.Length - 1; i >= 0; i--)
        {
            var last = earlier[i];
            // Each group of participants may have it from another stage.
            if (last.Kind == UseKind.Reads || last.Audience.Excludes(read.Audience) || later.Exists(those => those.Includes(last.Audience))) continue;
            later.Add(last.Audience);
            if (FindLost(earlier.AsSpan(0, i), last, read) is not { } other) continue;
            return $"\"{other.Stage.TypedName}\" and \"{last.Stage.TypedName}\" both write \"{read.Name}\". Here it is the result of the later one, "
                + $"\"{last.Stage.TypedName}\". If you need the other one, give one of the two results another name.";
        }
        return null;
    }

    /// <summary>Finds the latest result of another stage that nobody had read when the last one came.</summary>
    private static VariableUse? FindLost(ReadOnlySpan<VariableUse> earlier, VariableUse last, VariableUse read)
    {
        var concerned = last.Audience.On(read.Audience.Branches);
        List<Audience> readers = [];
        for (var i = earlier.Length - 1; i >= 0; i--)
        {
            var use = earlier[i];
            if (use.Audience.Excludes(concerned)) continue;
            if (use.Kind == UseKind.Writes)
            {
                if (use.Stage != last.Stage && readers.TrueForAll(use.Audience.Excludes)) return use;
                continue;
            }
            // Whatever came before, everybody concerned has read it here.
            if (use.Audience.Includes(concerned)) return null;
            if (!readers.Exists(known => known.Includes(use.Audience))) readers.Add(use.Audience);
        }
        return null;
    }

    private static string Quote(IEnumerable<string> names, string between = ", ") => string.Join(between, names.Select(name => $"\"{name}\""));
}
