using Quarl.Utility;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>The participant says the words that they remember, or whatever they are asked for.</summary>
public sealed class RecallPanel : SpeakingPanel<WordListRecallStageInfo>
{
    private static readonly LogRecord<RecallPanel> Battery = new("BatteryLog", "`Recording`: the participant has said what they remember.")
    {
        { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
        { "Summary", "The recording: see below.", panel => panel.Recording },
    };

    private static readonly LogRecord<SpokenAnswer?> Summary = new("BatteryLog", "In a record of `Recording`, the `Summary` holds:")
    {
        {
            "RecordingStart", "ms since 1970", "When the first sample was taken; 0 without a recording.",
            answer => answer?.StartTime ?? default, answer => answer is not null
        },
        { "RecordingEnd", "ms since 1970", "When the last one was taken.", answer => answer?.EndTime ?? default, answer => answer is not null },
        {
            "RecordingLength", "ms", "From the one to the other.",
            answer => answer is null ? 0 : answer.EndTime - answer.StartTime, answer => answer is not null
        },
        { "RecordingFilename", "The Ogg file, below `Logs/Permanent`.", answer => answer?.FileName ?? "" },
        answer => answer,
    };

    private JsonObject Recording => Summary.Of(Recorder.Answer);

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(StageInfo.TitleText);
        yield return NeedMicrophone();
        yield return TakeAnswer(
            StageInfo.TitleText, StageInfo.CountdownType, StageInfo.InstructionsText, StageInfo.ShowDoneButtonDelay,
            StageInfo.RecallTimeLimit);
        if (!IsDone) Word.SetText(Texts.TimesUpText);
        yield return Wait.Until(() => IsDone);
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("Recording", startTime, Battery, this);
}
