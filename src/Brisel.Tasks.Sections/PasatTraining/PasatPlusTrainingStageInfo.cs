/*
 * Keeps the two choices of the training game, how numbers come and how they are answered, which
 * PasatPlusTrainingPanel offers on its first page, writes back here and then reads to build its
 * screens.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>What players choose before the training game begins. No battery offers it: its island in the hub leads to it.</summary>
[PropertyChoiceTitle("PASAT Plus Training", "PasatPlusTraining")]
[PropertyChoiceInfo("PASAT Plus Training")]
[StringFieldDisplay("StageLabel", "Stage Label", "PASAT Plus Training")]
public sealed class PasatPlusTrainingStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public override string DisplayStageTypeText => "PASAT Plus Training Task";

    public string TaskTitle => "Meteor Sums";

    [EnumDropdownDisplay("Cue Type", TrainingCueType.Single, nameof(GetCueType))]
    public TrainingCueType CueType { get; set; }

    [EnumDropdownDisplay("Response Type", TrainingResponseType.MultipleChoice, nameof(GetResponseType))]
    public TrainingResponseType ResponseType { get; set; }

    /// <summary>
    /// Must follow the order of TrainingCueType, because the panel uses an enum value as the
    /// position in this list and casts the chosen position back.
    /// </summary>
    public static List<ValueNamePair> GetCueType() =>
    [
        new(TrainingCueType.Single, "An equation"), new(TrainingCueType.Divided, "Two at a time, and one counts"),
        new(TrainingCueType.Cards, "Cards on a pile"),
    ];

    /// <summary>
    /// Bound to the order of TrainingResponseType in the same way: position 0 is NumPad, 2 is
    /// NumberLine.
    /// </summary>
    public static List<ValueNamePair> GetResponseType() =>
    [
        new(TrainingResponseType.NumPad, "Type it"), new(TrainingResponseType.MultipleChoice, "Press it"),
        new(TrainingResponseType.NumberLine, "Find it on a line"),
    ];

    public void AddEmblem(Node island) => island.Image(Pictures.Meteor, "Meteor").Node.Fill();
}
