using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech.Tests;

/// <summary>A speech task, and somebody who understands its recordings.</summary>
public abstract class SpeechTests<TTask, TEngine> : IDisposable
    where TTask : ITaskConfiguration where TEngine : StagePanel<LocalAssessmentStageInfo>, new()
{
    private readonly TaskHost task = new TaskHost().Register(HearingTask.Of<TTask, TEngine>());

    protected SpeechTests() => Listener = new(Host) { Headphones = (91, 91) };

    protected HeadlessHost Host => task.Host;

    protected Listener Listener { get; }

    protected static JsonArray Trials => TaskHost.Records("Custom_Speech");

    protected static JsonNode Outcome => TaskHost.Records("BatteryLog").Single()!;

    /// <summary>The threshold in the battery's log.</summary>
    protected static double Result => double.Parse($"{Outcome["Thresholds"]![0]!["Threshold"]}");

    public void Dispose() => task.Dispose();

    /// <param name="lead">Sets how the values of the stimulus follow the procedure.</param>
    protected void Begin<TStimulus>(Action<TTask> change, Action<TStimulus> fill, Action<ControlledParameterTemplate>? lead = null)
        where TStimulus : StimulusBase
    {
        var assessment = Assessments.New(stimuli => stimuli.Add("Speech", fill));
        assessment.Choose("TaskConfiguration", change);
        foreach (var template in assessment.Templates.Synchronize())
        {
            template.Controller = "Task Configuration.Algorithm";
            lead?.Invoke(template);
        }
        Assert.True(assessment.StimulusCollection.GetHasRequiredModules());
        task.Begin(assessment);
        Host.Run(0.5);
    }

    protected void PlayToTheEnd()
    {
        Listener.Play(() => !BatteryManager.IsRunning);
        Host.Run(0.5);
    }
}

internal static class Recordings
{
    /// <summary>Writes noise in the place of a recording. No two are alike.</summary>
    public static void Record(string path, double seconds = 0.2)
    {
        var random = new Random(path.Sum(character => character) * 31 + path.Length + path[^5] * 977 + path[^7] * 7919);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        WaveEncoding.SaveFile(path, 1, 44100, [.. Enumerable.Range(0, (int)(seconds * 44100)).Select(_ => random.NextSingle() - 0.5f)]);
    }

    public static string FolderOf(ModuleType module) => Directory.CreateDirectory(ModuleLibrary.Get(module).Location).FullName;
}
