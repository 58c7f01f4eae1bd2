/*
 * Plays assessments as stages of a battery and checks which level they are played at, when they
 * are left out, and how shared and local ones differ. The static constructor offers two kinds of
 * tasks, and each test registers a window in its own shell for one of them. The panel in that
 * window writes the assessment's name and its transforms to the shell's diary, which the tests
 * compare.
 */
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell.Tests;

public sealed class AssessmentStageTests : IDisposable
{
    private readonly TestShell shell = new();

    /// <summary>
    /// Runs once, before the first test of this class, while the windows are registered anew for
    /// each shell.
    /// </summary>
    static AssessmentStageTests() => StageKinds.Offer(new HearingTask(typeof(HumTask)), new HearingTask(typeof(WhistleTask)));

    /// <summary>
    /// WhistleTask gets no window on purpose: the test of a task without a panel depends on it.
    /// </summary>
    public AssessmentStageTests() =>
        shell.Host.Scenes.Register(HearingTask.WindowOf(typeof(HumTask)), root => root.Add(new Panel(shell.Diary)));

    public void Dispose() => shell.Dispose();

    [Fact]
    public void An_assessment_without_a_level_is_played_at_50_dB()
    {
        var assessment = NewTask("Tones");
        var regulated = NewTask("Regulated");
        // This assessment brings its own level regulation, titled "Level". It must reach the panel
        // as it is, without a second one beside it.
        PropertyGroupExtensions.Build(
            typeof(LevelRegulatorTransform), "Level", regulated.StimulusCollection.TransformCollection,
            regulated.StimulusCollection.TransformCollection.Transforms);

        var diary = shell.Play(new LocalAssessmentStageInfo(assessment), new LocalAssessmentStageInfo(regulated));

        Assert.Equal(
            [
                "Level Regulation Warning: Some stimuli being run did not have any level regulation set.\nThis has been added at 50 dB SPL",
                "Tones: Level Regulation", "Regulated: Level",
            ], diary);
        // The level is there for the run alone. The assessment's own list stays empty, so saving
        // it later wouldn't store a level that nobody chose.
        Assert.Empty(assessment.StimulusCollection.TransformCollection.Transforms);
    }

    [Fact]
    public void An_assessment_decides_itself_whether_it_runs()
    {
        var assessment = NewTask("Never");
        // The condition belongs to the assessment here, not to the stage that holds it.
        assessment.StagePrecursor = new BooleanConditionalStagePrecursor { RunStage = false };

        // Just the last entry is compared, whatever comes before it; the next line makes sure that
        // the panel never began.
        Assert.Equal(["End: "], shell.Play(new LocalAssessmentStageInfo(assessment), new InstructionsStageInfo("End", ""))[^1..]);
        Assert.DoesNotContain(shell.Diary, line => line.StartsWith("Never"));
    }

    [Fact]
    public void A_task_without_a_panel_says_so()
    {
        // The kind is known but has no window, so the battery shows a message in place of the
        // task.
        AssessmentInfo assessment = new() { Name = "Grid", TaskConfiguration = new WhistleTask() };
        Assert.Equal(["Local: Grid: This task is not available in this version."], shell.Play(new LocalAssessmentStageInfo(assessment)));
    }

    [Fact]
    public void Batteries_share_assessments_or_take_copies()
    {
        var making = new NewAssessmentStageInfo { AssessmentName = "Tones", AddAsLocal = false };
        Assert.Null(making.FindFault());
        var shared = Assert.IsType<SharedAssessmentStageInfo>(making.SubmitNewBatteryStage());
        // The first submission has taken the name, so the same settings are now at fault, and
        // submitting them regardless throws.
        Assert.NotNull(making.FindFault());
        Assert.Equal(
            "Shared assessment already exists with name Tones.",
            Assert.Throws<SubmitNewBatteryStageException>(making.SubmitNewBatteryStage).Message);

        var local = Assert.IsType<LocalAssessmentStageInfo>(
            new AddSharedAssessmentStageInfo { AssessmentName = "Tones", CopyAsLocal = true }.SubmitNewBatteryStage());
        // A change to the local copy must not reach the shared assessment, whose description stays
        // empty.
        local.AssessmentInfo!.Description = "Changed";
        Assert.Equal("", shared.GetAssessment()!.Description);

        // The stored assessment is replaced by one with a HumTask, which has a window here. The
        // copy has to be made before the deletion: it carries the assessment inside it and still
        // plays, while the shared stage finds nothing and becomes a break.
        AssessmentSerialization.AddSharedAssessment(NewTask("Tones"), replace: true);
        var copy = new BatteryInfo("Shared", shared).Clone("Alone", forceLocal: true);
        AssessmentSerialization.DeleteAssessment("Tones");
        Assert.Equal("Tones: Level Regulation", shell.Play([.. copy.Stages])[^1]);
        Assert.Equal("Break: Missing Assessment: Shared: Tones", shell.Play(shared)[^1]);
    }

    /// <summary>
    /// Makes an assessment with one tone and no transforms, and so without a level.
    /// </summary>
    private static AssessmentInfo NewTask(string name)
    {
        var assessment = new AssessmentInfo { Name = name, TaskConfiguration = new HumTask() };
        assessment.BuildPartialPropertyGroup();
        PropertyGroupExtensions.Build(
            typeof(PulsedPuretoneStimulus), "Tone", assessment.StimulusCollection, assessment.StimulusCollection.Stimuli);
        return assessment;
    }

    /// <summary>
    /// Records the transforms at the moment the task begins, which shows what was added for the run
    /// even if the assessment itself doesn't keep it.
    /// </summary>
    private sealed class Panel(List<string> diary) : StagePanel<LocalAssessmentStageInfo>
    {
        public override void BeginTask(LocalAssessmentStageInfo stageInfo, GlobalRuntimeContext scriptContext) => diary.Add(
            $"{stageInfo.AssessmentInfo!.Name}: "
            + string.Join(
                ", ",
                stageInfo.AssessmentInfo.StimulusCollection.TransformCollection.Transforms.Select(transform => transform.ItemTitle)));
    }
}
