/*
 * Shows a page of text before a task with words, and logs that it was shown. The stage holds the
 * text and how long it stays, and the panel's Present hands both to Instruct as its single step.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Word List Instructions", "WordListInstructions")]
[PropertyChoiceInfo("Display Instructions to the user.")]
[FoundBy("learning")]
public sealed class WordListInstructionsStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "Word List Instructions";

    [MultiLineStringFieldDisplay("Instructions", "", IsMain = true)]
    [FieldInfo("What participants read.")]
    public string Instructions { get; set; } = "";

    /// <summary>
    /// Zero is a case of its own and not a very short page: it means that no time limit applies.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Timeout", initial: 0, minimum: 0, postfix: "ms")]
    [FieldInfo("How long the page stays. 0: until participants go on. Usually 0.")]
    public int Timeout { get; set; }
}

/// <summary>A page to read before a task with words.</summary>
public sealed class WordListInstructionsPanel : WordListPanel<WordListInstructionsStageInfo>
{
    /// <summary>
    /// Reads from the stage and not from the panel, as the settings are all that this record tells.
    /// </summary>
    private static readonly LogRecord<WordListInstructionsStageInfo> Record =
        new("BatteryLog", "`WordListInstructions`: a page of instructions has been shown.")
        {
            { "Parameters", "The stage's settings.", stage => stage.Serialize() },
        };

    protected override IEnumerator<Wait?> Present()
    {
        // Instruct takes seconds. Dividing by 1000.0 keeps fractions: 1500 ms become 1.5 s, where
        // whole numbers would give 1.
        yield return Instruct(Texts.InstructionsTitleText, StageInfo.Instructions, StageInfo.Timeout / 1000.0);
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("WordListInstructions", startTime, Record, StageInfo);
}
