/*
 * Checks that a stage steered by an adaptive procedure can be cloned, run and logged. The one test
 * names the template's controller on the original stage, then works on the clone: it initializes
 * the algorithm, then the stage, prepares a trial, submits answers and collects the outputs before
 * logging. LevelStageInfo supplies what this needs, a level to be controlled and an algorithm to
 * control it.
 */
using System.Text.Json.Nodes;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell.Tests;

public sealed class ControlledStageTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_procedure_leads_the_settings_of_a_stage_and_its_outcome_is_logged()
    {
        var stage = new LevelStageInfo { StageLabel = "Soft tones", Level = new ControlledStimulusLevel() };
        stage.BuildPartialPropertyGroup();
        // Single also asserts that the controlled level yields exactly one template. Its
        // controller is given by name and matches the Algorithm property of LevelStageInfo.
        stage.Templates.Synchronize().Single().Controller = "Algorithm";

        var run = (LevelStageInfo)stage.Clone();
        Assert.Equal(stage.Serialize().ToJsonString(), run.Serialize().ToJsonString());
        run.Algorithm.Initialize(taskGuessRate: 0.5);
        run.Initialize();
        run.PrepareTrial();
        var first = run.Level.GetStimulusLevel();
        // Three correct answers must be enough to move the level, which shows that results given
        // to the algorithm reach the stimulus.
        for (var i = 0; i < 3; i++) run.Algorithm.SubmitTrialResult(correct: true);
        Assert.NotEqual(first, run.Level.GetStimulusLevel());
        run.PopulateOutputs(new GlobalRuntimeContext());

        LogManager.LogControlled(run, startTime: default, null, new() { ["Extra"] = 1 });
        LogManager.ClearBatteryLogs();
        var log = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default")).Single();
        // The joined members are separated by blanks, so the line ending inside the expected text
        // has to become a blank too. Members such as the times and the system volume are left out
        // of the comparison.
        Assert.Equal(
            """
            "StageType":"Controlled" "Name":"Soft tones" "TaskType":"LevelTask" "Thresholds":[{"Parameter":"Stimulus Level","Threshold":"48","Unit":"dB SPL","Path":"Stimulus Level"}]
            "ScriptContext":{} "AdditionalData":{"Extra":1}
            """.ReplaceLineEndings(" "),
            string.Join(' ',
                from value in JsonNode.Parse(File.ReadAllText(log))!["data"]![0]!.AsObject()
                where value.Key is not ("Run" or "StagePlace" or "StageName" or "StartTime" or "EndTime" or "Duration" or "EndSystemVolume")
                select $"\"{value.Key}\":{value.Value!.ToJsonString()}"));
    }

    [PropertyChoiceTitle("Level Task", "LevelTask")]
    [StringFieldDisplay("StageLabel", "Stage Label", "Level Task")]
    private sealed class LevelStageInfo : ControlledStageInfo
    {
        public override string DisplayStageTypeText => "Level Task";

        [AppendSelection(typeof(FixedStimulusLevel), typeof(ControlledStimulusLevel))]
        public IStimulusLevel Level { get; set; } = null!;

        [AppendSelection(typeof(SimpleStaircaseAlgorithm))]
        public IBinaryOutcomeAlgorithm Algorithm { get; set; } = null!;

        public override bool Run(BaseBatteryStageRunner runner) => runner.Show(this);

        protected override IAlgorithm GetAlgorithm() => Algorithm;
    }
}
