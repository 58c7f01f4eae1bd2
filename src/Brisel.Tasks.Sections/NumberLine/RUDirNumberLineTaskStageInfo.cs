using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the number-line task.</summary>
[PropertyChoiceTitle("RUDir Number Line Task", "RUDirNumberLineTask")]
[PropertyChoiceInfo("Participants drag numbers to their places on a line, with demonstration and practice.")]
public sealed class RUDirNumberLineTaskStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => "Place the Number";

    [BoolDisplay("Task Only", initial: false)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("EnableTutorial", initial: true)]
    public bool EnableTutorial { get; set; }

    [BoolDisplay("EnablePractice", initial: true)]
    public bool EnablePractice { get; set; }

    [BoolDisplay("EnableRemedial", initial: true)]
    public bool EnableRemedial { get; set; }

    [EnumDropdownDisplay("Number Type", NumberSetLabel.WholeNumbers, nameof(GetNumberType))]
    public NumberSetLabel NumberType { get; set; }

    /// <summary>Whether the card can be moved again until a button is pressed.</summary>
    [BoolDisplay("Use Submit Button", initial: true)]
    public bool UseSubmitButton { get; set; }

    /// <summary>How long there is an answer to be given.</summary>
    [DoubleFieldDisplay("Time to Respond", initial: 15, postfix: "s")]
    public double ResponseTimeoutTime { get; set; }

    /// <summary>How long the card is marked when its time is up.</summary>
    [DoubleFieldDisplay("Highlight Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double HighlightTime { get; set; }

    /// <summary>How long the practice shows where the number belongs.</summary>
    [DoubleFieldDisplay("Mark Display Time", initial: 2, minimum: 0, postfix: "s")]
    public double MarkDisplayTime { get; set; }

    /// <remarks>
    /// Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting, which changes nothing.
    /// </remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    public bool UsingRemedial { get; set; }

    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 1)]
    public int PracticeErrorsForRemedial { get; set; }

    public static List<ValueNamePair> GetNumberType() => NumberSets.Offered;

    public void AddEmblem(Node island)
    {
        new WrittenNumber("7").AddEmblem(island, new(0, 0.2f), Vector2.One);
        island.Add("Line").Anchor(new(0, 0.16f), new(1, 0.2f), default, default).Add(new Box { Tint = Theme.Text });
    }

    public void SetForHub() => UseSubmitButton = false;
}
