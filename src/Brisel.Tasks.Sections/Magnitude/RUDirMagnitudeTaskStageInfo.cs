/*
 * Holds what can be set for the task that compares two numbers. The properties have no
 * initializers, so their starting values stand only in the attributes, beside the captions and
 * limits. RUDirMagnitudePanel reads NumberType for its examples, its pairs and the largest value
 * in its summary, so this one setting changes all of them together.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the task that asks for the larger of two numbers.</summary>
[PropertyChoiceTitle("RUDir Magnitude Task", "RUDirMagnitudeTask")]
[PropertyChoiceInfo("Participants say which of two numbers is larger, with demonstration and practice.")]
[FoundBy("comparison, distance effect, number sense, arithmetic, maths, mathematics, reaction time")]
public sealed class RUDirMagnitudeTaskStageInfo : GeneralBatteryStageInfo, IComparisonTask
{
    public string TaskTitle => "Larger Number";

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

    /// <summary>
    /// The choices come from GetNumberType, which the attribute knows only by its name. A set that
    /// is added there also needs pairs for practice and assessment, a largest number and fitting
    /// examples in the panel, which treats whatever isn't WholeNumbers as fractions.
    /// </summary>
    [EnumDropdownDisplay("Number Type", NumberSetLabel.WholeNumbers, nameof(GetNumberType))]
    [FieldInfo(Explained.NumberType)]
    public NumberSetLabel NumberType { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Highlight Time", initial: 0.5, postfix: "s")]
    [FieldInfo(Explained.HighlightTime)]
    public double HighlightTime { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Feedback Time", initial: 1.5, postfix: "s")]
    [FieldInfo(Explained.FeedbackTime)]
    public double FeedbackTime { get; set; }

    /// <summary>
    /// This time has a lower limit where the two display times above have an upper one, since here
    /// it is too short a time that would spoil a trial.
    /// </summary>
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

    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 1)]
    [FieldInfo(Explained.OneErrorForRemedial)]
    public int PracticeErrorsForRemedial { get; set; }

    public static List<ValueNamePair> GetNumberType() => NumberSets.Offered;

    public void AddEmblem(Node island)
    {
        // The smaller number gets the smaller area, 0.4 wide and 0.55 high, and the 8 the full
        // height. They overlap between 0.35 and 0.4 of the width.
        new WrittenNumber("3").AddEmblem(island, new(0, 0), new(0.4f, 0.55f));
        new WrittenNumber("8").AddEmblem(island, new(0.35f, 0), new(1, 1));
    }
}
