/*
 * Holds what can be set for a flanker stage, with attributes that give each setting its label, its
 * explanation and, where needed, its limits. FlankerPanel reads the values while the task runs,
 * and FlankerLog writes them down with the start and the summary. CountTrials tells from them how
 * long the assessment will be.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the flanker task.</summary>
[PropertyChoiceTitle("Flanker")]
[PropertyChoiceInfo("Five arrows or animals in a row. Participants say which way the middle one looks.")]
[FoundBy("selective attention, inhibition, conflict, interference, cognitive control, executive functions, reaction time, response time")]
public sealed class FlankerStageInfo : GeneralBatteryStageInfo, IPlansTrials
{
    [EnumDropdownDisplay("Stim Type", FlankerPanel.StimType.Arrows, nameof(GetStimType))]
    [FieldInfo("What looks to the left or to the right.")]
    public FlankerPanel.StimType StimType { get; set; }

    [RunsWith(atLeast: Doable.Glimpse)]
    [DoubleFieldDisplay("Cue Time", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo("How long the pictures stay. Answers count after that too, up to 15 s. Usually 0.5 s.")]
    public double CueTime { get; set; }

    /// <summary>
    /// The limit is a quarter of Doable.Trials because one round makes four trials.
    /// </summary>
    [RunsWith(atMost: Doable.Trials / 4)]
    [IntFieldDisplay("Assessment Rounds per Stim", initial: 16, minimum: 1)]
    [FieldInfo("How often each of the four kinds of trials comes: left and right, with and without conflict. 16 make 64 trials.")]
    public int AssessmentRoundsPerStim { get; set; }

    [BoolDisplay("Using Jitter", initial: true)]
    [FieldInfo("The row shows in a different place each time, so that nobody can keep their eyes on the middle.")]
    public bool UsingJitter { get; set; }

    [BoolDisplay("Skip End Screen", initial: true)]
    [FieldInfo("On: the battery goes on at once. Off: a last page says that the task is over.")]
    public bool SkipEndScreen { get; set; }

    /// <summary>
    /// Two directions times two types. 4L makes the product a long, so even 600 million rounds give
    /// 2.4 billion instead of overflowing an int. Practice isn't included.
    /// </summary>
    public long CountTrials() => 4L * AssessmentRoundsPerStim;

    /// <summary>
    /// The dropdown of StimType finds this method by its name. A kind added to the enum has to be
    /// listed here too.
    /// </summary>
    public static List<ValueNamePair> GetStimType() =>
        [new(FlankerPanel.StimType.Arrows, "Arrows"), new(FlankerPanel.StimType.CatsAndDogs, "Cats and Dogs")];
}
