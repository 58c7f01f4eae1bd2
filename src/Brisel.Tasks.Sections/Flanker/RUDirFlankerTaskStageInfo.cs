/*
 * Holds what can be set for the flanker task, and answers what other code asks of such a stage:
 * its title, its number of trials and its picture in the hub. The attributes carry the label,
 * default and limits of a setting, while the methods compute from the settings or overwrite some
 * of them. In the hub, a press on the island calls SetForHub just before the stage is played, so
 * its values replace whatever four of the settings held.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the flanker task in sections.</summary>
[PropertyChoiceTitle("RUDir Flanker Task", "RUDirFlankerTask")]
[PropertyChoiceInfo("Participants say which way the middle one looks, with demonstration and practice.")]
[FoundBy("selective attention, inhibition, conflict, interference, cognitive control, executive functions, reaction time, response time")]
public sealed class RUDirFlankerTaskStageInfo : GeneralBatteryStageInfo, IIslandTask, IPlansTrials
{
    /// <summary>
    /// RUDirTaskPanel puts this at the head of the title page, and the hub makes it the label of
    /// the island.
    /// </summary>
    public string TaskTitle => "Flanker";

    [BoolDisplay("Task Only", initial: false)]
    [FieldInfo(Explained.TaskOnly)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("EnableTutorial", initial: true)]
    [FieldInfo(Explained.Tutorial)]
    public bool EnableTutorial { get; set; }

    [BoolDisplay("EnablePractice", initial: true)]
    [FieldInfo(Explained.Practice)]
    public bool EnablePractice { get; set; }

    [BoolDisplay("EnableRemedial", initial: true)]
    [FieldInfo(Explained.Remedial)]
    public bool EnableRemedial { get; set; }

    [EnumDropdownDisplay("Stim Type", StimType.Shapes, nameof(GetStimType))]
    [FieldInfo("What looks to the left or to the right.")]
    public StimType StimType { get; set; }

    [RunsWith(atMost: Doable.Trials / 4)]
    [IntFieldDisplay("Practice Rounds per Stim", initial: 1, minimum: 1)]
    [FieldInfo("How often each kind of trials comes in each of the three parts of the practice. Usually 1.")]
    public int PracticeRoundsPerStim { get; set; }

    /// <summary>
    /// CountTrials multiplies this by four, so a quarter of Doable.Trials as the limit keeps the
    /// product within Doable.Trials.
    /// </summary>
    [RunsWith(atMost: Doable.Trials / 4)]
    [IntFieldDisplay("Assessment Rounds per Stim", initial: 16, minimum: 1)]
    [FieldInfo("How often each of the four kinds of trials comes: left and right, with and without conflict. 16 make 64 trials.")]
    public int AssessmentRoundsPerStim { get; set; }

    [BoolDisplay("Using Jitter", initial: true)]
    [FieldInfo("The row shows in a different place each time, so that nobody can keep their eyes on the middle.")]
    public bool UsingJitter { get; set; }

    [DoubleFieldDisplay("Jitter Amount", initial: 0.4, minimum: 0)]
    [FieldInfo("How far these places lie apart, in widths of a picture. Usually 0.4.")]
    public double JitterAmount { get; set; }

    /// <remarks>The task has no end screen. Stored batteries keep the setting.</remarks>
    [BoolDisplay("Skip End Screen", initial: true)]
    [NoEffect("this task has no last page.")]
    public bool SkipEndScreen { get; set; }

    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.ResponseTime)]
    public double ResponseTime { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Feedback Time", initial: 1.5, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.FeedbackTime)]
    public double FeedbackTime { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("ITI Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.Pause)]
    public double ITITime { get; set; }

    [RunsWith(atLeast: Doable.Glimpse)]
    [DoubleFieldDisplay("Stim Display Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo("How long the pictures stay. Answers count after that too. Usually 0.5 s.")]
    public double StimDisplayTime { get; set; }

    /// <remarks>Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting.</remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    [NoEffect(Explained.UsingRemedial)]
    public bool UsingRemedial { get; set; }

    /// <summary>
    /// RUDirTaskPanel compares errors with a block's limit by &gt;=, so a limit of 4 lets three
    /// mistakes pass and fails the practice at the fourth. A limit of 0 is met before anything goes
    /// wrong.
    /// </summary>
    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 4)]
    [FieldInfo("With so many mistakes the practice has failed. With 0, everybody practises twice. Usually 4.")]
    public int PracticeErrorsForRemedial { get; set; }

    /// <summary>
    /// Counts the assessment alone, without practice. The factor is a long, so the product is
    /// computed in 64 bits and no int can overflow it.
    /// </summary>
    public long CountTrials() => 4L * AssessmentRoundsPerStim;

    /// <summary>
    /// The attribute on StimType refers to this method by name for the dropdown's choices.
    /// </summary>
    public static List<ValueNamePair> GetStimType() => StimTypes.Offered;

    /// <summary>
    /// The picture stretches over the node it is given, so the caller decides the size; both hubs
    /// hand over a square.
    /// </summary>
    public void AddEmblem(Node island)
    {
        var arrow = island.Image(Drawings.Arrow);
        arrow.Tint = Theme.Accent;
        arrow.Node.Fill();
    }

    /// <summary>
    /// Shortens the assessment to 4 rounds, which make 16 trials where the default makes 64. It
    /// assigns constants, so the hub can call it before each play of the same object with the same
    /// outcome.
    /// </summary>
    public void SetForHub() =>
        (PracticeRoundsPerStim, AssessmentRoundsPerStim, UsingJitter, StimDisplayTime) = (2, 4, false, 1);
}
