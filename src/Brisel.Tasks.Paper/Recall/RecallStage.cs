using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Recording", "Recording")]
[PropertyChoiceInfo("Use the default microphone to record whatever the user says.")]
public sealed class WordListRecallStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "Word List Recall";

    [StringFieldDisplay("Title Text", "Recording")]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Instructions", "Say the words")]
    public string InstructionsText { get; set; } = "";

    /// <summary>After how long the participant reads that the time is up. It stops nothing: they may finish what they say.</summary>
    [IntFieldDisplay("Strict Time Limit", initial: 90, minimum: 0, postfix: "s")]
    public int RecallTimeLimit { get; set; }

    [IntFieldDisplay("Show Continue Button Delay", initial: 30, minimum: 0, postfix: "s")]
    public int ShowDoneButtonDelay { get; set; }

    [AppendSelection(typeof(NoCountdown), typeof(Countdown))]
    public ICountdownType CountdownType { get; set; } = null!;
}
