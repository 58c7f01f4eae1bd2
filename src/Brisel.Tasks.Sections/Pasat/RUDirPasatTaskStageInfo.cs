/*
 * Holds what a battery can set for the serial addition: which sections run, how many numbers they
 * show and how long an answer may take. RUDirPasatPanel reads these values as its StageInfo, while
 * attributes give the labels, initial values and limits for editing. The class also draws the
 * task's emblem and tells how many sums the assessment plans.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the serial addition in sections. Of its four times only one does anything; stored batteries keep the others.</summary>
[PropertyChoiceTitle("RUDir PASAT+ Task", "RUDirPasatTask")]
[PropertyChoiceInfo("Participants always add the last two numbers, with demonstration and practice.")]
[FoundBy("attention, working memory, serial addition, mental arithmetic, sums")]
public sealed class RUDirPasatTaskStageInfo : GeneralBatteryStageInfo, IIslandTask, IPlansTrials
{
    /// <summary>
    /// PasatLog.Summary writes the same name from a text of its own, so changing it here leaves the
    /// log as it was.
    /// </summary>
    public string TaskTitle => "Number Chain";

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

    [DoubleFieldDisplay("Stim Prep Duration", initial: 1, minimum: 0, postfix: "s")]
    [NoEffect]
    public double StimPrepDuration { get; set; }

    [DoubleFieldDisplay("Cue Duration", initial: 3, minimum: 0, postfix: "s")]
    [NoEffect]
    public double CueDuration { get; set; }

    /// <summary>
    /// Limits the wait for a button only; the movement of the numbers before it takes no time from
    /// it.
    /// </summary>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Response Time", initial: 30, minimum: 0, postfix: "s")]
    [FieldInfo("After this time a sum goes by unanswered. Usually 30 s.")]
    public double ResponseTime { get; set; }

    [DoubleFieldDisplay("Highlight Duration of Practice Answers", initial: 0.5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double PracticeResponseHighlightTime { get; set; }

    /// <remarks>Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting.</remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    [NoEffect(Explained.UsingRemedial)]
    public bool UsingRemedial { get; set; }

    /// <summary>
    /// Wrong and unanswered sums both count towards this.
    /// </summary>
    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 3)]
    [FieldInfo("With so many mistakes the practice has failed. With 0, everybody practises twice. Usually 3.")]
    public int PracticeErrorsForRemedial { get; set; }

    /// <summary>
    /// Six numbers make five sums. With 0, the panel reports both practices as having no trials.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Num Practice Trials", initial: 6)]
    [FieldInfo("How many numbers a practice shows. The first has nothing to be added to. Usually 6.")]
    public int NumPracticeTrials { get; set; }

    /// <summary>
    /// At least 2, as a single number makes no sum.
    /// </summary>
    [RunsWith(atLeast: 2, atMost: Doable.Trials)]
    [IntFieldDisplay("Num Assessment Trials", initial: 21)]
    [FieldInfo("How many numbers the assessment shows. The first has nothing to be added to: 21 make 20 sums.")]
    public int NumAssessmentTrials { get; set; }

    public void AddEmblem(Node island)
    {
        // Without wrapping, the sum stays on one line, and its type may shrink to 20 to fit a
        // small island.
        var sum = island.Text("4 + 5", 200, bold: true, Align.Center);
        (sum.SmallestSize, sum.Wrap, sum.Tint) = (20, false, Theme.Accent);
        sum.Node.Fill();
    }

    /// <summary>
    /// Stricter than the initial 3: one wrong or unanswered practice sum is enough for a second
    /// practice.
    /// </summary>
    public void SetForHub() => PracticeErrorsForRemedial = 1;

    /// <summary>
    /// Counts sums, not numbers, and leaves out practice: 21 numbers give 20. The maximum keeps a
    /// setting of 0 from giving -1.
    /// </summary>
    public long CountTrials() => Math.Max(0, NumAssessmentTrials - 1);
}
