using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>The chief explains the race, and lets the player try it.</summary>
[PropertyChoiceTitle("Duvuz Uded Tutorial", "SpaceRaceTutorial")]
[PropertyChoiceInfo("Tutorial for the Duvuz Uded Task")]
public sealed class SpaceRaceTutorialStageInfo : GeneralBatteryStageInfo
{
    /// <summary>Stored batteries have it.</summary>
    [StringFieldDisplay("Dialogue Instructions")]
    public string DialogueInstructions { get; set; } = "";

    /// <inheritdoc cref="DialogueInstructions"/>
    [BoolDisplay("DialogueLayout", "Use Dialogue Layout", true)]
    public bool DialogueLayout { get; set; }

    /// <summary>What the chief says. Before the last of it, the player tries the game.</summary>
    [PropertyGroupList("Dialogue")]
    [AppendAddition(typeof(SpaceRaceDialogueStageElement))]
    public List<SpaceRaceDialogueStageElement> DialogueTexts { get; set; } = [];

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.CoordinateResponse_EN);
}

[PropertyGroupTitle("Dialogue Stage Element")]
[PropertyChoiceTitle("Dialogue Title")]
public sealed class SpaceRaceDialogueStageElement : CommonPropertyGroup
{
    [PropertyGroupItemTitle("DialogueTitle")]
    public string DialogueTitle { get; set; } = "";

    [StringFieldDisplay("Dialogue Text")]
    public string DialogueText { get; set; } = "";
}
