/*
 * Holds what can be set for the comparison of animals, with labels, defaults and limits in the
 * attributes. RUDirStroopPanel itself reads just the number of trials, for both the practice and
 * the assessment. The type of stimuli and UsingRemedial are kept for stored batteries alone.
 * AddEmblem draws the picture of the task.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the task that asks for the side with more animals.</summary>
[PropertyChoiceTitle("RUDir Numerical Stroop Task", "RUDirStroopTask")]
[PropertyChoiceInfo("Participants say which side has more animals, however large they are, with demonstration and practice.")]
[FoundBy("attention, inhibition, conflict, interference, numerosity, number sense, maths, mathematics, reaction time")]
public sealed class RUDirStroopTaskStageInfo : GeneralBatteryStageInfo, IComparisonTask, IPlansTrials
{
    /// <summary>
    /// The names double as the texts of the dropdown, through GetStimType, so renaming one changes
    /// what is offered.
    /// </summary>
    public enum Stimuli { Animals, Dots, Numbers }

    public string TaskTitle => "More Animals";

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

    /// <remarks>The task always shows animals. Stored batteries keep the setting, which changes nothing.</remarks>
    [EnumDropdownDisplay("Stim Type", Stimuli.Animals, nameof(GetStimType))]
    [NoEffect("participants always see animals.")]
    public Stimuli StimType { get; set; }

    /// <summary>
    /// Despite its name this is the total, not a number for each condition: 20 gives 20 trials,
    /// spread over the three types. The minimum of 1 keeps the assessment from being empty.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("NumTrialsPerCondition", "Number of Trials", initial: 20, minimum: 1)]
    [FieldInfo("How many trials there are in all. Usually 20.")]
    public int NumberOfTrialsPerCondition { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Highlight Time", initial: 0.5, postfix: "s")]
    [FieldInfo(Explained.HighlightTime)]
    public double HighlightTime { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Feedback Time", initial: 1.5, postfix: "s")]
    [FieldInfo(Explained.FeedbackTime)]
    public double FeedbackTime { get; set; }

    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    [FieldInfo(Explained.ResponseTime)]
    public double ResponseTime { get; set; }

    [BoolDisplay("Use Submit Button", initial: true)]
    [FieldInfo(Explained.SubmitButton)]
    public bool UseSubmitButton { get; set; }

    /// <remarks>
    /// Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting, which changes nothing.
    /// </remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    [NoEffect(Explained.UsingRemedial)]
    public bool UsingRemedial { get; set; }

    /// <summary>
    /// The number of mistakes in the practice that calls for the second one, provided
    /// EnableRemedial is on.
    /// </summary>
    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 1)]
    [FieldInfo(Explained.OneErrorForRemedial)]
    public int PracticeErrorsForRemedial { get; set; }

    /// <summary>
    /// The assessment alone. The practice of up to three trials is left out.
    /// </summary>
    public long CountTrials() => NumberOfTrialsPerCondition;

    public static List<ValueNamePair> GetStimType() => [.. Enum.GetValues<Stimuli>().Select(stimuli => new ValueNamePair(stimuli, $"{stimuli}"))];

    public void AddEmblem(Node island)
    {
        // Each dog takes 0.52 of the island both ways. The upper one spans 0.24 to 0.76 across and
        // ends at 0.98, and the lower right one ends at 0.48 + 0.52 = 1, so all stay inside. The
        // lower two overlap by 0.04, and the upper one dips 0.06 into their row.
        foreach (var (left, bottom) in new[] { (0.24f, 0.46f), (0f, 0f), (0.48f, 0f) })
            island.Image(Drawings.Dog).Node.Anchor(new(left, bottom), new(left + 0.52f, bottom + 0.52f), default, default);
    }
}
