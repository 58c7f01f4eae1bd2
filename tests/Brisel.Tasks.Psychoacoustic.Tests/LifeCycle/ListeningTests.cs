using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.Transforms;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>A hearing task, and somebody whose hearing is known.</summary>
public abstract class ListeningTests<TTask, TPanel> : IDisposable
    where TTask : ITaskConfiguration where TPanel : StagePanel, IPlays<LocalAssessmentStageInfo>, new()
{
    private const string Name = "Tried";

    private readonly TaskHost task = new TaskHost().Register(HearingTask.Of<TTask, TPanel>());

    protected ListeningTests() => Listener = new(Host) { Headphones = Testing.Listener.UsualHeadphones };

    protected HeadlessHost Host => task.Host;

    protected Listener Listener { get; }

    protected static JsonArray Trials => TaskHost.Records(Name);

    /// <summary>What the log says about itself.</summary>
    protected static JsonNode Headers => TaskHost.Headers(Name);

    /// <summary>What the battery's log says about the whole task.</summary>
    protected static JsonNode Outcome => TaskHost.Records("BatteryLog").Single()!;

    /// <summary>The threshold in the battery's log.</summary>
    protected static double Result => double.Parse($"{Outcome["Thresholds"]![0]!["Threshold"]}");

    /// <summary>When the engine's clock stood at 0, in seconds since 1970.</summary>
    protected static double ClockStart => (Time.UtcNow - DateTimeOffset.UnixEpoch).TotalSeconds - Time.Real;

    public void Dispose() => task.Dispose();

    protected static double LevelOf(JsonNode? trial) => double.Parse($"{trial!["Parameters"]!["Target"]![0]!["Value"]}");

    /// <summary>Begins a task with a tone of 1000 Hz for 300 ms, whose level is led in steps. Standards have 60 dB SPL.</summary>
    /// <param name="first">The level of the first step, in dB SPL.</param>
    /// <param name="step">How much softer each further step is.</param>
    /// <param name="leader">What leads the level; empty if it stays as it is.</param>
    /// <param name="highest">The maximum of the steps.</param>
    protected void Begin(Action<TTask> change, double first = 60, double step = 1, string leader = "Task Configuration.Algorithm", double highest = 85)
    {
        var assessment = Assessments.New();
        assessment.Choose("TaskConfiguration", change);
        var level = Assessments.Complete<LevelRegulatorTransform>();
        level.Choose<ControlledStimulusLevel>("StimulusLevel");
        var standard = Assessments.Level(60);
        (level.ApplyToStandardInterval, standard.ApplyToTargetInterval) = (false, false);
        assessment.StimulusCollection.AddTone(1000, 300, level, standard);

        var template = (ControlledDoubleParameterTemplate)assessment.Templates.Synchronize().Single();
        template.Controller = leader;
        var steps = (SimpleDoubleLinearSteps)template.StepTemplate;
        (steps.BaseValue, steps.BaseStepSize, steps.DecreaseParameter) = (first, Math.Abs(step), step > 0);
        (steps.Minimum, steps.Maximum) = (0, highest);
        Begin(assessment);
    }

    protected void Begin(AssessmentInfo assessment)
    {
        assessment.Name = Name;
        task.Begin(assessment);
        Host.Run(0.5);
    }

    protected void PlayToTheEnd()
    {
        Listener.Play(() => !BatteryManager.IsRunning);
        Host.Run(0.5);
    }
}
