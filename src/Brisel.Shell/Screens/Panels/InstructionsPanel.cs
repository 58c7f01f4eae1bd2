namespace Brisel.Shell;

/// <summary>Shows a text until the participant has read it.</summary>
public sealed class InstructionsPanel : StagePage<InstructionsStageInfo>
{
    protected override void Begin() => AddTexts(StageInfo.HeaderText, StageInfo.InstructionsText);
}
