/*
 * Holds what can be set for the number-line task. Starting values stand only in the attributes, as
 * the properties have no initializers. RUDirNumberLinePanel reads the settings while it builds its
 * phases and plays them: the Enable switches each govern one phase, while the assessment has no
 * switch here. NumberType decides the numbers, the ends of the line and the example together.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the number-line task.</summary>
[PropertyChoiceTitle("RUDir Number Line Task", "RUDirNumberLineTask")]
[PropertyChoiceInfo("Participants drag numbers to their places on a line, with demonstration and practice.")]
[FoundBy("arithmetic, number sense, maths, mathematics, estimation")]
public sealed class RUDirNumberLineTaskStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => "Place the Number";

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

    [EnumDropdownDisplay("Number Type", NumberSetLabel.WholeNumbers, nameof(GetNumberType))]
    [FieldInfo(Explained.NumberType)]
    public NumberSetLabel NumberType { get; set; }

    [BoolDisplay("Use Submit Button", initial: true)]
    [FieldInfo("On: the number can be moved again until a button is pressed. Off: it stays where it is dropped.")]
    public bool UseSubmitButton { get; set; }

    /// <summary>
    /// Counts for each card by itself. A card without an answer by then is logged as timed out and
    /// counts as an error.
    /// </summary>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Time to Respond", initial: 15, postfix: "s")]
    [FieldInfo(Explained.ResponseTime)]
    public double ResponseTimeoutTime { get; set; }

    /// <summary>
    /// In a practice this is part of the Mark Display Time and not added to it. If it is as long or
    /// longer, no further wait follows.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Highlight Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo("How long the number is marked when its time was up. Usually 0.5 s.")]
    public double HighlightTime { get; set; }

    /// <summary>
    /// The assessment shows no marks, so this changes nothing there.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Mark Display Time", initial: 2, minimum: 0, postfix: "s")]
    [FieldInfo("How long a practice shows where the number belongs. Usually 2 s.")]
    public double MarkDisplayTime { get; set; }

    /// <remarks>
    /// Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting, which changes nothing.
    /// </remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    [NoEffect(Explained.UsingRemedial)]
    public bool UsingRemedial { get; set; }

    /// <summary>
    /// Cards whose time ran out count here as well, not only answers that are too far off.
    /// </summary>
    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 1)]
    [FieldInfo("So many answers that are more than a tenth of the line off, and the practice has failed. Usually 1.")]
    public int PracticeErrorsForRemedial { get; set; }

    public static List<ValueNamePair> GetNumberType() => NumberSets.Offered;

    public void AddEmblem(Node island)
    {
        // The number stands on the line: its area begins at 0.2 of the height, where the bar from
        // 0.16 ends.
        new WrittenNumber("7").AddEmblem(island, new(0, 0.2f), Vector2.One);
        island.Add("Line").Anchor(new(0, 0.16f), new(1, 0.2f), default, default).Add(new Box { Tint = Theme.Text });
    }

    /// <summary>
    /// Replaces whatever was set before. Without the button the first drop is the answer, so a card
    /// can't be corrected.
    /// </summary>
    public void SetForHub() => UseSubmitButton = false;
}
