/*
 * Holds what a battery can set for the contour task and describes each setting through attributes:
 * its title, initial value, limits and help text. GaborContourPanel reads the values while it
 * runs, for the shape, the staircase, the time limits and the end of the task. The static methods
 * at the end supply the choices for the dropdowns, and FindFault warns of a shape with too few
 * patches.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The settings of the contour task.</summary>
[PropertyChoiceTitle("Vision: Contour Task", "GaborContourTask")]
[PropertyChoiceInfo("Vision contour task. Find a shape hidden in a field of gabors.")]
[FoundBy("visual perception, contour integration, grouping, attention")]
[StringFieldDisplay("StageLabel", "Stage Label", "Contour Task")]
public sealed class GaborContourTaskStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Gabor Contour Task";

    /// <summary>
    /// An attribute takes only constants, so the dropdown gets the name of the method that lists
    /// the choices. The same holds for the other dropdowns.
    /// </summary>
    [EnumDropdownDisplay("Contour", ContourClass.Circle_General, nameof(GetContourClass))]
    [FieldInfo("Which shape is hidden.")]
    public ContourClass Contour { get; set; }

    /// <summary>
    /// Also decides the range and direction of the staircase. With None the staircase still runs,
    /// but its value changes nothing on the screen.
    /// </summary>
    [EnumDropdownDisplay("Parameter", ContourAdaptiveParameter.None, nameof(GetContourAdaptiveParameter))]
    [FieldInfo("What makes the shape harder to see: its patches turn away, lie beside its line, or become fewer. None: it stays the same.")]
    public ContourAdaptiveParameter Parameter { get; set; }

    [EnumDropdownDisplay("Regeneration", ContourRegeneration.None, nameof(GetContourRegenerationParameter))]
    [FieldInfo("What is new in each trial: nothing, how the shape is turned, or the shape itself.")]
    public ContourRegeneration Regeneration { get; set; }

    /// <summary>
    /// One of three limits, with ReversalCount and MaxTrials; whichever is reached first ends the
    /// task. It counts from the end of the guide.
    /// </summary>
    [DoubleFieldDisplay("Duration", initial: 300, minimum: 1, postfix: "s")]
    [FieldInfo("After this time no further trial begins. Usually 300 s.")]
    public double Duration { get; set; }

    [IntFieldDisplay("Reversal Count", initial: 5, minimum: 1, postfix: "reversals")]
    [FieldInfo("The task ends after so many changes between harder and easier, in its small steps. Usually 5.")]
    public int ReversalCount { get; set; }

    /// <summary>
    /// Limits the loop in the panel and is also given to the staircase as its MaxTrialCount.
    /// </summary>
    [IntFieldDisplay("Max Trials", initial: 60, minimum: 1, postfix: "trials")]
    [FieldInfo("How many trials there are at most. Usually 60.")]
    public int MaxTrials { get; set; }

    /// <summary>How many patches the shape has, as a multiple of what it usually has.</summary>
    [RunsWith(atMost: 10)]
    [DoubleFieldDisplay("Inducer Multiplier", initial: 1, minimum: 0, postfix: "x")]
    [FieldInfo("How many patches the shape has. More make it easier to find. Usually 1.6: with 1, nobody finds it by eye.")]
    public double InducerMultiplier { get; set; }

    [BoolDisplay("Auto Advance Guide", initial: false)]
    [FieldInfo("The explanation at the beginning goes on by itself.")]
    public bool AutoAdvanceGuide { get; set; }

    /// <summary>
    /// When off, the panel asks for 0 distractor patches, and no tap can count as one on the
    /// distractor.
    /// </summary>
    [BoolDisplay("Enable Distractor", initial: false)]
    [FieldInfo("Another shape is hidden beside the one to find, where there is room.")]
    public bool EnableDistractor { get; set; }

    [EnumDropdownDisplay("Between the Patches", DistractorType.None, nameof(GetDistractorType))]
    [FieldInfo("What takes the place of every second patch around the shape.")]
    public DistractorType DistractorType { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Fade In Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo("Is added to the time for gold. The patches themselves always take half a second to appear. Usually 0.5 s.")]
    public double FadeInTime { get; set; }

    /// <summary>
    /// The limit is measured from the start of the trial and includes FadeInTime: 0.5 and 2.5 s
    /// give gold until 3 s.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Gold Time", initial: 2.5, minimum: 0, postfix: "s")]
    [FieldInfo("Who taps the shape within this time earns gold. Usually 2.5 s.")]
    public double GoldTime { get; set; }

    /// <summary>
    /// Follows on the time for gold, so 3 s more make silver last until 6 s.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Silver Time", initial: 3, minimum: 0, postfix: "s")]
    [FieldInfo("So much later it is still silver. Usually 3 s.")]
    public double SilverTime { get; set; }

    /// <summary>
    /// Only lengthens the trial. With the usual values it ends after 10 s, and a hit between 6 and
    /// 10 s is bronze.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Miss Time", initial: 4, minimum: 0, postfix: "s")]
    [FieldInfo("And so much later bronze. Then the trial is missed. Usually 4 s.")]
    public double MissTime { get; set; }

    /// <summary>
    /// A multiplier of exactly 1 is reported as well, and that is the initial value, so a new stage
    /// has this fault until somebody raises it; 1.6 passes. LetsRun is set, and Field names the
    /// setting that the fault is about.
    /// </summary>
    public override SettingsFault? FindFault() => InducerMultiplier > 1
        ? null
        : new("Nobody can find a shape of so few patches. Set \"Inducer Multiplier\" to 1.6, as in \"Find the shape\".")
        {
            Field = GetType().GetProperty(nameof(InducerMultiplier)), LetsRun = true,
        };

    /// <summary>
    /// The attribute on Contour refers to this by nameof, so it has to stay a static method of this
    /// class.
    /// </summary>
    public static List<ValueNamePair> GetContourClass() => ContourChoices.Contours();

    public static List<ValueNamePair> GetContourAdaptiveParameter() => ContourChoices.AdaptiveParameters();

    public static List<ValueNamePair> GetContourRegenerationParameter() => ContourChoices.Regenerations();

    public static List<ValueNamePair> GetDistractorType() => DistractorTypes.Choices();
}
