/*
 * Drives the screen that visualizes an assessment on a headless host, as somebody at the mouse
 * would, and checks what is shown, played and saved. The constructor registers the task and builds
 * an assessment with one tone whose level the task's algorithm controls. The tests start it with
 * Visualize, press buttons by their captions, and let the host's time run on so that the screen
 * can follow. LevelNow measures the loudness from the samples that the host has played, so the
 * tests notice a level that changes on the screen alone.
 */
using System.Text.Json.Nodes;
using Brisel.Laboratory;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.Transforms;
using Brisel.Testing;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class VisualizationTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<VisualizationStageInfo>());
    private readonly HeadlessHost host;
    private readonly AssessmentInfo assessment = Assessments.New();

    public VisualizationTests()
    {
        host = task.Host;
        LaboratoryScreens.Register(host.Scenes);
        task.Register(HearingTask.Of<YesNoTask, YesNoPanel>());
        assessment.Name = "Pure tones";
        assessment.Choose<YesNoTask>("TaskConfiguration");
        var level = Assessments.Complete<LevelRegulatorTransform>();
        level.Choose<ControlledStimulusLevel>("StimulusLevel");
        assessment.StimulusCollection.AddTone(1000, 1000, level);
        // Synchronize comes after the tone is added, and Single holds it to exactly one template.
        // With the algorithm as its controller, answers change the level.
        assessment.Templates.Synchronize().Single().Controller = "Task Configuration.Algorithm";
    }

    private PlotView Plot => host.Scenes.GetAll<PlotView>().Single();

    public void Dispose() => task.Dispose();

    [Fact]
    public void Sounds_are_seen_heard_and_saved_trial_by_trial()
    {
        Visualize();
        Press("Parameters");
        Assert.True(host.Shows("Trial: 1\n1 - Stimulus Level: 50"));
        var before = LevelNow();
        Press("Correct");
        Assert.True(host.Shows("Trial: 2"));
        // The lower bound rules out silence, and the upper one asks for a drop of at least 0.9 dB
        // (20 log10 0.9).
        Assert.InRange(LevelNow(), float.Epsilon, before * 0.9f);
        // However fast somebody answers.
        for (var answer = 0; answer < 4; answer++) host.PressAfter(0.1, "Correct");
        host.Run(0.3);
        // Trial 2 and four more answers make 6, so none of the quick presses was lost.
        Assert.True(host.Shows("Trial: 6"));
        Press("Restart");
        // Compared without a tolerance: the first trial has to come back with the very same peak.
        Assert.Equal(before, LevelNow());

        foreach (var type in new[] { "Spectrogram (Full)", "Waveform", "Envelope", "Power Spectrum" })
        {
            host.Press(host.Scenes.GetAll<DropDown>().First().Node);
            Press(type);
            host.Await(() => Plot.Plot is not null);
        }
        // A plot that failed while it was drawn would have left a problem with the host.
        Assert.Empty(host.Problems);

        Press("Save WAV", "Ok");
        var folder = Assert.Single(Directory.GetDirectories(Path.Combine(Folders.Data, "Stimuli")));
        // The file names lose the space of "Pure tones", while the JSON keeps it. Sorting is
        // needed because GetFiles promises no order.
        Assert.Equal(
            ["Puretones.json", "Puretones_Standard.wav", "Puretones_Target.wav"], Directory.GetFiles(folder).Select(Path.GetFileName).Order());
        Assert.True(WaveEncoding.LoadQuarlStream(Path.Combine(folder, "Puretones_Target.wav"), out var saved));
        // The file peaks at full scale, whatever level the trial was played at.
        Assert.Equal(1, saved.FindPeak(), 1e-4);
        Assert.Equal("Pure tones", (string?)JsonNode.Parse(File.ReadAllText(Path.Combine(folder, "Puretones.json")))!["Name"]);

        Press("Close");
        Assert.False(BatteryManager.IsRunning);
    }

    [Fact]
    public void Sounds_that_cant_be_built_say_why()
    {
        // Only together they are too loud.
        for (var tone = 0; tone < 2; tone++) assessment.StimulusCollection.AddTone(1000, 200, Assessments.Level(89));
        Visualize();
        Assert.True(host.Shows("The sound would reach"));
        Press("Ok");
        var usable = host.Scenes.GetAll<Button>().Where(button => button is { Running: true, Interactable: true }).Select(button => button.Label!.Text);
        // The order counts too. Play, Save WAV or an answer button would fail the comparison if it
        // could still be pressed.
        Assert.Equal(["Parameters", "Close", "Regenerate"], usable);
    }

    private void Press(params string[] buttons)
    {
        foreach (var button in buttons)
        {
            host.Press(button);
            host.Run(0.3);
        }
    }

    private void Visualize()
    {
        BatteryManager.VisualizeAssessment(assessment);
        host.Run(0.5);
    }

    /// <summary>The peak of what is heard.</summary>
    private float LevelNow()
    {
        // Press lets 0.3 s pass after "Play", more than the 0.2 s looked at, so the peak comes
        // from this playback and not from an earlier one.
        host.Await(() => Plot.Plot is not null);
        Press("Play");
        return host.PlayedWithin(0.2).Max();
    }
}
