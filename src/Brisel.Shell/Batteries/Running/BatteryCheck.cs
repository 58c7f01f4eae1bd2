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
    /// <param name="isTrial">Whether somebody tries stages out, without those that would provide the values.</param>
    public static bool PreprocessAndVerifyBattery(BatteryInfo battery, out List<BatteryStageInfo> before, bool isTrial = false)
    {
        before = [];
        if (battery.StageCount == 0) return Refuse("Invalid Battery", "This battery cannot run as it has no stages.");
        if (RunsForever(battery, []))
        {
            return Refuse(
                "Battery Loop Error",
                "There appears to be a circular loop of subbatteries in this battery.  Execution will never end.");
        }

        var rectifier = new InputRectificationContainer();
        var stage = "";
        try
        {
            Rectify(battery, rectifier, ref stage);
        }
        catch (Exception failure) when (Describe(failure, stage) is { } fault)
        {
            return Refuse(fault.Header, fault.Reason);
        }

        if (DownloadStageInfo.For(battery) is { } download) before.Add(download);
        var volume = Engine.Current.Sound.DeviceVolume;
        if (volume > 1 || volume < 1 && BaseSettingsMenu.GetSettingBool("RequireMaxVolume"))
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
        if (rectifier.UnsatisfiedVariables.Count > 0)
        {
            var form = isTrial
                ? new InputStageInfo("Results to Try It With", "This stage needs results from earlier stages. Type some to try it.")
                : new InputStageInfo("Unsatisfied Variables", "Enter the following values");
            form.HandleUnsatisfiedVariables(rectifier);
            before.Add(form);
        }
        return true;
    }

    /// <summary>What keeps a stage from running, wherever it stands; null when nothing does.</summary>
    public static string? FindFault(BatteryStageInfo stage)
    {
        try
        {
            stage.UpdateStateVarRectifier(new());
            stage.Verify();
            return null;
        }
        catch (Exception failure) when (Describe(failure, stage.DisplayText) is { } fault)
        {
            return fault.Reason;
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

    private static string PlaceOf(string? path)
    {
        // List elements stand in a path behind an asterisk.
        var steps = (path ?? "").Split('.').Select(step => step.TrimStart('*')).Where(step => step.Length > 0);
        return steps.Any() ? $"\nYou find it at: {string.Join(" › ", steps)}" : "";
    }

    /// <summary>Whether a battery runs itself, at whatever depth. To run another one twice is fine.</summary>
    private static bool RunsForever(BatteryInfo battery, HashSet<string> around)
    {
        foreach (var inner in battery.Stages.Select(stage => stage.SubBattery).OfType<BatteryInfo>())
        {
            if (!around.Add(inner.Name) || RunsForever(inner, around)) return true;
            around.Remove(inner.Name);
        }
        return false;
    }

    /// <summary>
    /// Walks through the stages from the last to the first, so that what one provides is there for those after it.
    /// </summary>
    private static void Rectify(BatteryInfo battery, InputRectificationContainer rectifier, ref string current)
    {
        // Reading leaves out what a file doesn't have, so that thousands of batteries load quickly.
        battery.BuildPartialPropertyGroup();
        foreach (var stage in Enumerable.Reverse(battery.Stages))
        {
            if (stage.SubBattery is { } inner) Rectify(inner, rectifier, ref current);
            current = stage.DisplayText;
            stage.UpdateStateVarRectifier(rectifier);
            stage.Verify();
        }
    }

    private static bool LacksLevelRegulation(BatteryInfo battery) =>
        battery.Stages.Exists(stage => stage.LacksLevelRegulation || stage.SubBattery is { } inner && LacksLevelRegulation(inner));

    private static bool Refuse(string header, string reason)
    {
        Fault.Show(header, reason, "These tasks can't be started.");
        return false;
    }
}
