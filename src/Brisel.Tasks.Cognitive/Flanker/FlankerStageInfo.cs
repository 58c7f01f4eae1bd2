using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the flanker task.</summary>
[PropertyChoiceTitle("Flanker")]
[PropertyChoiceInfo("Five arrows or animals in a row. Participants say which way the middle one looks.")]
public sealed class FlankerStageInfo : GeneralBatteryStageInfo, IVerifiedGroup
{
    /// <summary>Already a whole day without a break.</summary>
    private const int MostRounds = 5000;

    [EnumDropdownDisplay("Stim Type", FlankerEngine.StimType.Arrows, nameof(GetStimType))]
    public FlankerEngine.StimType StimType { get; set; }

    /// <summary>How long the pictures stay. The participant may answer after that too.</summary>
    [DoubleFieldDisplay("Cue Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double CueTime { get; set; }

    /// <summary>How often each of the four kinds of trials comes: both directions, with and without conflict.</summary>
    [IntFieldDisplay("Assessment Rounds per Stim", initial: 16, minimum: 1)]
    public int AssessmentRoundsPerStim { get; set; }

    /// <summary>Whether the pictures show in a different place each time.</summary>
    [BoolDisplay("Using Jitter", initial: true)]
    public bool UsingJitter { get; set; }

    [BoolDisplay("Skip End Screen", initial: true)]
    public bool SkipEndScreen { get; set; }

    public string? FindFault() =>
        AssessmentRoundsPerStim > MostRounds ? $"{AssessmentRoundsPerStim} rounds are more than anybody can do. At most {MostRounds} make a task." : null;

    public static List<ValueNamePair> GetStimType() =>
        [new(FlankerEngine.StimType.Arrows, "Arrows"), new(FlankerEngine.StimType.CatsAndDogs, "Cats and Dogs")];
}
