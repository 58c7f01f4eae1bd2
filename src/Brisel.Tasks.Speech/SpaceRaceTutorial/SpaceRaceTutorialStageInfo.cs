/*
 * Holds what the chief says in the tutorial and tells which recordings it uses.
 * SpaceRaceTutorialPanel reads the texts in the order of the list and puts the practice before the
 * last, so moving an entry changes what is said when.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>The chief explains the race, and lets the player try it.</summary>
[PropertyChoiceTitle("Duvuz Uded Tutorial", "SpaceRaceTutorial")]
[PropertyChoiceInfo("Tutorial for the Duvuz Uded Task", Plainly = "the chief explains the race with the pipes, and participants try it.")]
[FoundBy("speech in noise, listening")]
public sealed class SpaceRaceTutorialStageInfo : GeneralBatteryStageInfo
{
    /// <summary>Stored batteries have it.</summary>
    [StringFieldDisplay("Dialogue Instructions")]
    [NoEffect]
    public string DialogueInstructions { get; set; } = "";

    /// <inheritdoc cref="DialogueInstructions"/>
    [BoolDisplay("DialogueLayout", "Use Dialogue Layout", true)]
    [NoEffect]
    public bool DialogueLayout { get; set; }

    [PropertyGroupList("Dialogue")]
    [AppendAddition(typeof(SpaceRaceDialogueStageElement))]
    [PropertyGroupInfo("What the chief says. Before the last of it, people try the game.")]
    public List<SpaceRaceDialogueStageElement> DialogueTexts { get; set; } = [];

    /// <summary>
    /// Only the number of entries is checked: one with an empty text passes.
    /// </summary>
    public override SettingsFault? FindFault() => DialogueTexts.Count == 0 ? Unseen("Please add what the chief says.") : null;

    /// <summary>
    /// The practice plays English sentences only. Where they are missing, the panel skips it and
    /// still tells all texts.
    /// </summary>
    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.CoordinateResponse_EN);
}

/// <summary>
/// One entry is one text for the chief. The panel takes DialogueText alone, so the title has no
/// effect on the player.
/// </summary>
[PropertyGroupTitle("Dialogue Stage Element")]
[PropertyChoiceTitle("Dialogue Title")]
public sealed class SpaceRaceDialogueStageElement : CommonPropertyGroup
{
    [PropertyGroupItemTitle("DialogueTitle")]
    [FieldInfo("A short name, for you alone.")]
    public string DialogueTitle { get; set; } = "";

    [StringFieldDisplay("Dialogue Text")]
    [FieldInfo("What the chief says.")]
    public string DialogueText { get; set; } = "";
}
