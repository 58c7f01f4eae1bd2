using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>What hearing tasks ask of the procedure that leads them.</summary>
public sealed class ProcedureTests
{
    private const string End = "int asked = 0; bool End() { asked = asked + 1; return asked > 6; } double CalculateThreshold() { return 0.0; }";

    /// <summary>An answer would be lost if the time ran out between it and another question. A script that counts the questions shows them.</summary>
    [Fact]
    public void A_task_asks_once_for_each_trial_whether_it_is_over()
    {
        using var host = SweptDevice.Open();
        // Games go on when the procedure is done.
        foreach (var kind in SweptKind.Wanted.Where(kind => !kind.Name.EndsWith("Pipes")))
        {
            var stage = kind.CreateStage();
            if (!LeadByScript(kind.FindSettings(stage))) continue;
            SweptDevice.Provide(host, stage);
            var before = FindLogs();
            var (act, _) = SweptDevice.Begin(host, stage);
            for (var end = host.Engine.Clock.Real + 3600; BatteryManager.IsRunning && host.Engine.Clock.Real < end; host.StepFrame()) act();
            host.Run(0.5);
            var trials = JsonNode.Parse(File.ReadAllText(Assert.Single(FindLogs().Except(before))))!["data"]!.AsArray();
            // A dial is set up at the beginning of the pause, if there is another trial.
            Assert.Equal($"{kind.Name} {(kind.Name == "DialTask" ? 3 : 6)}", $"{kind.Name} {trials.Count}");
        }
    }

    private static string[] FindLogs() =>
    [
        .. Directory.CreateDirectory(Path.Combine(Folders.Data, "Logs", "Converted")).GetFiles("*", SearchOption.AllDirectories)
            .Select(file => file.FullName).Where(file => !file.Contains("_BatteryLog_")),
    ];

    /// <returns>Whether the task has a procedure.</returns>
    private static bool LeadByScript(IPropertyGroup task)
    {
        foreach (var property in task.GetPropertyGroupProperties())
        {
            var script = property.GetSelectionTypes().SingleOrDefault(type => type == typeof(ScriptedAlgorithm) || type == typeof(ScriptedCollectionAlgorithm));
            if (script is null) continue;
            ((ScriptedProcedure)PropertyGroupExtensions.Build(script, task, property)).Script = script == typeof(ScriptedAlgorithm)
                ? $"int Initialize() {{ return 0; }} int Step(bool isRight) {{ return 0; }} {End}"
                : $"void Initialize() {{ }} void SubmitResult(int step) {{ }} {End}";
            return true;
        }
        return false;
    }
}
