using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Recording", "Recording")]
[PropertyChoiceInfo("Use the default microphone to record whatever the user says.")]
[FoundBy("free recall, delayed recall, speech, voice, verbal fluency")]
public sealed class WordListRecallStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "Word List Recall";

    [StringFieldDisplay("Title Text", "Recording")]
    [FieldInfo(Explained.Title)]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Instructions", "Say the words")]
    [FieldInfo("Stands in the middle of the sheet.")]
    public string InstructionsText { get; set; } = "";

    [IntFieldDisplay("Strict Time Limit", initial: 90, minimum: 0, postfix: "s")]
    [FieldInfo("After this time people read that time is up. They may still finish. 0: as soon as they can go on. Usually 90 s.")]
    public int RecallTimeLimit { get; set; }

    [RunsWith(atMost: Doable.Seconds)]
    [IntFieldDisplay("Show Continue Button Delay", initial: 30, minimum: 0, postfix: "s")]
    [FieldInfo("After this time people can go on. Usually 30 s.")]
    public int ShowDoneButtonDelay { get; set; }

    [AppendSelection(typeof(NoCountdown), typeof(Countdown))]
    public ICountdownType CountdownType { get; set; } = null!;
}
