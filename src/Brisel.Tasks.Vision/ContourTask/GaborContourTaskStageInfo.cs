using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The settings of the contour task.</summary>
[PropertyChoiceTitle("Vision: Contour Task", "GaborContourTask")]
[PropertyChoiceInfo("Vision contour task. Find a shape hidden in a field of gabors.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Contour Task")]
public sealed class GaborContourTaskStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Gabor Contour Task";

    [EnumDropdownDisplay("Contour", ContourClass.Circle_General, nameof(GetContourClass))]
    public ContourClass Contour { get; set; }

    [EnumDropdownDisplay("Parameter", ContourAdaptiveParameter.None, nameof(GetContourAdaptiveParameter))]
    public ContourAdaptiveParameter Parameter { get; set; }

    [EnumDropdownDisplay("Regeneration", ContourRegeneration.None, nameof(GetContourRegenerationParameter))]
    public ContourRegeneration Regeneration { get; set; }

    [DoubleFieldDisplay("Duration", initial: 300, minimum: 1, postfix: "s")]
    public double Duration { get; set; }

    [IntFieldDisplay("Reversal Count", initial: 5, minimum: 1, postfix: "reversals")]
    public int ReversalCount { get; set; }

    [IntFieldDisplay("Max Trials", initial: 60, minimum: 1, postfix: "trials")]
    public int MaxTrials { get; set; }

    /// <summary>How many patches the shape has, as a multiple of what it usually has.</summary>
    [DoubleFieldDisplay("Inducer Multiplier", initial: 1, minimum: 0, postfix: "x")]
    [FieldInfo("How many patches the shape has. With 1, nobody finds it by eye; 1.6 works, as in \"Find the shape\".")]
    public double InducerMultiplier { get; set; }

    [BoolDisplay("Auto Advance Guide", initial: false)]
    public bool AutoAdvanceGuide { get; set; }

    /// <summary>Hides another shape beside the one to be found.</summary>
    [BoolDisplay("Enable Distractor", initial: false)]
    public bool EnableDistractor { get; set; }

    /// <summary>What takes the place of every second patch around the shape.</summary>
    [EnumDropdownDisplay("Between the Patches", DistractorType.None, nameof(GetDistractorType))]
    public DistractorType DistractorType { get; set; }

    /// <summary>Added to the time for gold. The patches themselves always take half a second to appear.</summary>
    [DoubleFieldDisplay("Fade In Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double FadeInTime { get; set; }

    [DoubleFieldDisplay("Gold Time", initial: 2.5, minimum: 0, postfix: "s")]
    public double GoldTime { get; set; }

    [DoubleFieldDisplay("Silver Time", initial: 3, minimum: 0, postfix: "s")]
    public double SilverTime { get; set; }

    [DoubleFieldDisplay("Miss Time", initial: 4, minimum: 0, postfix: "s")]
    public double MissTime { get; set; }

    public static List<ValueNamePair> GetContourClass() => ContourChoices.Contours();

    public static List<ValueNamePair> GetContourAdaptiveParameter() => ContourChoices.AdaptiveParameters();

    public static List<ValueNamePair> GetContourRegenerationParameter() => ContourChoices.Regenerations();

    public static List<ValueNamePair> GetDistractorType() => DistractorTypes.Choices();
}
