using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Finds what would go wrong in a battery before a participant sits in front of it.</summary>
public static class BatteryCheck
{
    /// <summary>Whether a battery can run. If not, a dialog has said why.</summary>
    /// <param name="before">Stages to run before the battery's own: warnings, and a form for values that nothing provides.</param>
    /// <param name="isPart">Whether the stages before it are left out that would provide its variables.</param>
    /// <param name="atLowVolume">Whether it may begin at less than the full volume.</param>
    public static bool PreprocessAndVerifyBattery(BatteryInfo battery, out List<BatteryStageInfo> before, bool isPart = false, bool atLowVolume = false)
    {
        before = [];
        if (battery.StageCount == 0) return Refuse("Invalid Battery", "This battery cannot run as it has no stages.");
        if (RunsForever(battery, []))
        {
            return Refuse(
                "Battery Loop Error",
                "There appears to be a circular loop of subbatteries in this battery.  Execution will never end.");
        }

        var variables = new SharedVariables();
        foreach (var stage in InReverse(battery))
        {
            try
            {
                variables.Enter(stage);
                stage.Verify();
            }
            catch (Exception failure) when (Describe(failure, stage.DisplayText) is { } fault)
            {
                var other = variables.FindClash(failure) is var (variable, user)
                    ? "\n" + (AdviseOnComparison(variable, stage, user)
                        ?? $"The other stage that uses it is \"{user.DisplayText}\". {AdviseOnType(variable, stage, user)}")
                    : "";
                return Refuse(fault.Header, fault.Reason + other);
            }
        }

        if (DownloadStageInfo.For(battery) is { } download) before.Add(download);
        var volume = Engine.Current.Sound.DeviceVolume;
        if (volume > 1 || volume < 1 && !atLowVolume && StandardSettings.RequireMaxVolume.IsOn)
        {
            before.Add(new InstructionsStageInfo(
                "Volume Warning",
                (volume > 1 ? "This device makes sounds louder than they should be.\n" : "The volume is not currently set to maximum.\n")
                + "Brisel is intended to be run at maximum volume.  Please set the volume to 100% before proceeding."));
        }
        if (LacksLevelRegulation(battery))
        {
            before.Add(new InstructionsStageInfo(
                "Level Regulation Warning",
                "Some stimuli being run did not have any level regulation set.\nThis has been added at 50 dB SPL"));
        }
        if (variables.Check.UnsatisfiedVariables.Count > 0)
        {
            var form = isPart
                ? new InputStageInfo("Results to Try It With", "This stage needs results from earlier stages. Type some to try it.")
                : new InputStageInfo("Unsatisfied Variables", "Enter the following values");
            form.HandleUnsatisfiedVariables(variables.Check);
            before.Add(form);
        }
        return true;
    }

    /// <summary>
    /// What is wrong with each of the stages of a battery: all that keeps it from beginning, and what only participants would find.
    /// </summary>
    /// <param name="name">Under which the battery is stored, or will be.</param>
    public static Dictionary<BatteryStageInfo, SettingsFault> FindFaults(string name, IReadOnlyList<BatteryStageInfo> stages) =>
        FindFaults(name, stages, new(name, stages));

    /// <inheritdoc cref="FindFaults(string, IReadOnlyList{BatteryStageInfo})"/>
    /// <param name="course">What the variables of these stages hold.</param>
    public static Dictionary<BatteryStageInfo, SettingsFault> FindFaults(
        string name, IReadOnlyList<BatteryStageInfo> stages, BatteryVariables course)
    {
        Dictionary<BatteryStageInfo, SettingsFault> faults = [];
        Dictionary<BatteryStageInfo, BatteryStageInfo> shown = [];
        var variables = new SharedVariables();
        foreach (var stage in Enumerable.Reverse(stages))
        {
            var inner = stage.SubBattery;
            if (inner is not null && (inner.Name == name || RunsForever(inner, [name, inner.Name])))
            {
                faults[stage] = new("This battery would play itself, and never end.") { LetsRun = stage.IsLeftOut };
                continue;
            }
            foreach (var played in (inner is null ? [] : InReverse(inner)).Append(stage))
            {
                shown[played] = stage;
                var fault = FindFault(played, stage.IsLeftOut ? new() : variables, out var clash);
                if (fault is null && course.FindFault(played) is { } surprise) fault = new(surprise) { LetsRun = true };
                if (fault is null && !stage.IsLeftOut) fault = Rehearsals.FindFault(played);
                if (stage.IsLeftOut && fault is not null) fault = fault with { LetsRun = true };
                if (fault is null || faults.TryGetValue(stage, out var known) && !known.LetsRun) continue;
                faults[stage] = played == stage ? fault : fault with { Message = $"In \"{inner!.Name}\": {fault.Message}" };
                if (clash is var (variable, other)) faults.TryAdd(shown[other], DescribeClash(variable, other, stage));
            }
        }
        foreach (var stage in FindSharedConditions(stages))
        {
            if (faults.TryGetValue(stage, out var known) && !known.LetsRun) continue;
            faults[stage] = new(
                "Both places have the same condition: the one that was set last. If each is to have its own, remove this stage, add the test again with "
                + "\"Copy As Local\", and set the conditions of both.") { LetsRun = true };
        }
        // All else comes first: what a script means matters once it gets what it reads.
        foreach (var stage in stages.Where(stage => !stage.IsLeftOut && !faults.ContainsKey(stage) && !course.Unwritten.ContainsKey(stage)))
        {
            if (FindMisreading(stage) is { } misreading) faults[stage] = new(misreading) { LetsRun = true };
        }
        return faults;
    }

    /// <summary>Says which script of a stage, or of those that it plays, comes out otherwise than it reads.</summary>
    private static string? FindMisreading(BatteryStageInfo stage)
    {
        if (BatteryVariables.Find(stage.UpdateStateVarRectifier).FindMisreading() is { } misreading) return $"Line {misreading.Position.ShownLine} of the script: {misreading.Advice}";
        if (stage.SubBattery is not { } inner) return null;
        inner.BuildPartialPropertyGroup();
        return inner.PlayedStages.Select(FindMisreading).FirstOrDefault(found => found is not null) is { } below ? $"In \"{inner.Name}\": {below}" : null;
    }

    /// <summary>The places of shared tests with a condition that stand more than once: whoever changes it in one place changes it in all.</summary>
    private static IEnumerable<BatteryStageInfo> FindSharedConditions(IEnumerable<BatteryStageInfo> stages) => stages
        .OfType<SharedAssessmentStageInfo>().Where(stage => stage.Condition is not (null or NoStagePrecursor))
        .GroupBy(stage => stage.AssessmentName).Where(places => places.Count() > 1).SelectMany(places => places);

    private static string DescribeClash(string variable, BatteryStageInfo stage, BatteryStageInfo other) =>
        AdviseOnComparison(variable, stage, other)
        ?? $"The variable \"{variable}\" is of another type in the stage \"{other.DisplayText}\". {AdviseOnType(variable, stage, other)}";

    /// <summary>The type of a setting is as it is, so a script has to follow it.</summary>
    private static string AdviseOnType(string variable, BatteryStageInfo stage, BatteryStageInfo other)
    {
        var uses = new[] { stage, other }.Select(user => BatteryVariables.Find(user.UpdateStateVarRectifier));
        return uses.Where(use => !use.ScriptVariables.Contains(variable)).ToArray() is [var settings]
            && settings.TypeMapping.TryGetValue(variable, out var setting)
            ? $"Declare it as \"{ClassRegistrar.NameOf(setting.ValueType)}\" in the script, or give it another name there."
            : "Give it another name in one of them.";
    }

    /// <summary>Says what to do where one of two stages compares a result of the other as a text, and it is a number.</summary>
    private static string? AdviseOnComparison(string variable, BatteryStageInfo stage, BatteryStageInfo other)
    {
        var (reader, writer) = Compares(stage) ? (stage, other) : (other, stage);
        if (!Compares(reader)) return null;
        var type = BatteryVariables.Find(writer.UpdateStateVarRectifier).ProvidedVariables.Find(result => result.Key == variable).ValueType;
        if (type is not { IsPrimitive: true } || type == typeof(bool)) return null;
        return $"\"{variable}\" is a number, and the stage \"{reader.DisplayText}\" compares it with a text. Set its \"Stage Precursor\" to "
            + $"\"Script Conditional\", with a script like this one:\nextern {ClassRegistrar.NameOf(type)} {variable};\n"
            + $"bool RunStage()\n{{\n    return {variable} > 3;\n}}";

        bool Compares(BatteryStageInfo reading) =>
            reading.Condition is StringComparisonStagePrecursor comparison && (comparison.ValueAKey == variable || comparison.ValueBKey == variable);
    }

    private static SettingsFault? FindFault(BatteryStageInfo stage, SharedVariables variables, out (string Variable, BatteryStageInfo Other)? clash)
    {
        clash = null;
        try
        {
            variables.Enter(stage);
            stage.Verify();
            // Where a test's sounds are only looked at, nobody meets what would be wrong with its course.
            return stage.FindFaults().FirstOrDefault(fault => !fault.LetsRun || stage is not VisualizationStageInfo);
        }
        catch (Exception failure) when (Describe(failure, stage.DisplayText) is { } fault)
        {
            clash = variables.FindClash(failure);
            return clash is var (variable, other) ? DescribeClash(variable, stage, other) : fault.Reason;
        }
    }

    private static (string Header, string Reason)? Describe(Exception failure, string stage)
    {
        return failure switch
        {
            KeyEmptyException fault => Parsing($"because a non-optional parameter in {fault.KeyPath} was left blank."),
            KeyMismatchException fault => Parsing($"on parameter \"{fault.KeyName}\" at \"{fault.KeyPath}\" with Error: {fault.Message}."),
            ScriptParsingException fault =>
                Parsing($"on line {fault.Position.ShownLine} column {fault.Position.ShownColumn} with error: {fault.Reason}."),
            ParameterizedCompositionException fault =>
                ("Invalid Settings", $"The stage \"{stage}\" can't run. {fault.Message}{PlaceOf(fault.Source)}"),
            _ => null,
        };

        (string, string) Parsing(string fault) => ("Parsing Error", $"Parsing assessment stage \"{stage}\" failed {fault}");
    }

    internal static string PlaceOf(string? path)
    {
        // List elements stand in a path behind an asterisk.
        var steps = (path ?? "").Split('.').Select(step => step.TrimStart('*')).Where(step => step.Length > 0);
        return steps.Any() ? $"\nYou find it at: {string.Join(" › ", steps)}" : "";
    }

    /// <summary>Whether a battery runs itself, at whatever depth. To run another one twice is fine.</summary>
    private static bool RunsForever(BatteryInfo battery, HashSet<string> around)
    {
        foreach (var inner in battery.PlayedStages.Select(stage => stage.SubBattery).OfType<BatteryInfo>())
        {
            if (!around.Add(inner.Name) || RunsForever(inner, around)) return true;
            around.Remove(inner.Name);
        }
        return false;
    }

    /// <summary>
    /// All stages that are played, from the last to the first, so that what one provides is there for those after it.
    /// </summary>
    private static IEnumerable<BatteryStageInfo> InReverse(BatteryInfo battery)
    {
        // Reading leaves out what a file doesn't have, so that thousands of batteries load quickly.
        battery.BuildPartialPropertyGroup();
        return battery.PlayedStages.Reverse().SelectMany(stage => (stage.SubBattery is { } inner ? InReverse(inner) : []).Append(stage));
    }

    private static bool LacksLevelRegulation(BatteryInfo battery) =>
        battery.PlayedStages.Any(stage => stage.LacksLevelRegulation || stage.SubBattery is { } inner && LacksLevelRegulation(inner));

    private static bool Refuse(string header, string reason)
    {
        Fault.Show(header, reason, "These tasks can't be started.");
        return false;
    }

    /// <summary>The variables of a battery, and which stage has decided what each of them is.</summary>
    private sealed class SharedVariables
    {
        private readonly Dictionary<string, BatteryStageInfo> users = [];

        public InputRectificationContainer Check { get; } = new();

        public void Enter(BatteryStageInfo stage)
        {
            try
            {
                stage.UpdateStateVarRectifier(Check);
            }
            finally
            {
                foreach (var variable in Check.TypeMapping.Keys) users.TryAdd(variable, stage);
            }
        }

        /// <summary>The variable that has two types, and the stage that has used it with the other one.</summary>
        public (string Variable, BatteryStageInfo Other)? FindClash(Exception failure) =>
            failure is KeyMismatchException clash && users.TryGetValue(clash.KeyName, out var other) ? (clash.KeyName, other) : null;
    }
}
