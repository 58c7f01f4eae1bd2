using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>
/// The base of tasks in sections. They open with their title. Then each <see cref="Block"/> has a demonstration, a practice, a
/// second practice for those who failed the first, and an assessment.
/// </summary>
public abstract class RUDirTaskPanel<TStage> : TaskPanel<TStage> where TStage : GeneralBatteryStageInfo, IIslandTask
{
    /// <summary>Whether only the last assessment is played, without a word before it.</summary>
    protected abstract bool TaskOnly { get; }

    /// <summary>What went wrong in this section so far. From some number on a practice has failed.</summary>
    protected int Errors { get; set; }

    /// <summary>Takes the records of this section.</summary>
    protected SectionLog SectionLog { get; private set; } = null!;

    /// <summary>Says below the title in one sentence what one does.</summary>
    protected abstract string Subtitle { get; }

    protected abstract IReadOnlyList<Block> CreateBlocks();

    /// <summary>Shows below the title what a trial looks like.</summary>
    protected abstract void AddExample(Node page);

    protected sealed override IEnumerator<Wait?> Play()
    {
        var blocks = CreateBlocks();
        if (TaskOnly)
        {
            yield return Wait.For(Play(blocks[^1], blocks[^1].Assessment, SectionLog.Assessment, isExplained: false));
            yield break;
        }
        yield return Explain("", "", "Let's Go!", AddTitle);
        foreach (var block in blocks)
        {
            if (block.Demonstration.Enabled) yield return Wait.For(Play(block, block.Demonstration, "Demonstration"));
            if (block.Practice.Enabled)
            {
                yield return Wait.For(Play(block, block.Practice, "Practice"));
                if (Errors >= block.ErrorsForRemedial && block.Remedial.Enabled) yield return Wait.For(Play(block, block.Remedial, "Second practice"));
            }
            if (block.Assessment.Enabled) yield return Wait.For(Play(block, block.Assessment, SectionLog.Assessment));
        }
    }

    /// <summary>The sections that were played are written down. One may be under way.</summary>
    protected override void WriteResults() => SectionLog?.End();

    private void AddTitle(Node page)
    {
        page.Text(StageInfo.TaskTitle, Theme.TitleSize, bold: true, Align.Center);
        page.Reading(Subtitle, alignment: Align.Center);
        AddExample(page);
    }

    private IEnumerator<Wait?> Play(Block block, Section section, string name, bool isExplained = true)
    {
        var startTime = Epoch.Time;
        if (isExplained && section.HasTrials) yield return Explain(section.Title, section.Text, section.Button, section.AddMore);
        Errors = 0;
        SectionLog = new(StageInfo.Serialize(), ScriptContext.Serialize(), startTime, name, block.Rule);
        yield return Wait.For(section.Play());
        SectionLog.End();
        Room.DestroyChildren();
    }
}
