/*
 * Plays one question or story and then records what the participant says. Present runs through the
 * stage in a fixed order: microphone, loading, playback, answer, closing text. The settings come
 * from StageInfo, and the answer ends up in Recorder, from which the log record reads it when
 * WriteRecord is called.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>The participant hears a question and answers it, or a story and tells it again.</summary>
public sealed class VerbalQuestionPanel : SpeakingPanel<WordListPlayAudioStageInfo>
{
    /// <summary>
    /// Recorder.Answer can be null, so the readers have fallbacks: the times fall back to default,
    /// and the name to "(none)".
    /// </summary>
    private static readonly LogRecord<VerbalQuestionPanel> Battery =
        new("BatteryLog", "`VerbalQuestion`: a question has been answered, or a story told again.")
        {
            {
                "RecordingStartTime", "ms since 1970", "When the first sample was taken; 0 without a recording.",
                panel => panel.Recorder.Answer?.StartTime ?? default, panel => panel.Recorder.Answer is not null
            },
            {
                "RecordingEndTime", "ms since 1970", "When the last one was taken.",
                panel => panel.Recorder.Answer?.EndTime ?? default, panel => panel.Recorder.Answer is not null
            },
            {
                "RecordingName", "The Ogg file, below `Logs/Permanent`, or \"(none)\".",
                panel => panel.Recorder.Answer?.FileName ?? "(none)"
            },
            { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
            panel => panel.Recorder.Answer,
        };

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(StageInfo.TitleText);
        yield return NeedMicrophone();
        // Loading has begun here, but the text about it appears only if the track isn't there yet.
        // Waiting for the task comes before Result is read, which would otherwise block.
        var track = StageInfo.AudioType.Load();
        if (!track.IsCompleted) Word.SetText(Texts.InitializingStoryText);
        yield return track;
        if (track.Result is not { } sound)
        {
            throw new InvalidDataException($"The recording of \"{StageInfo.AudioType.Name}\" is missing, or can't be read.");
        }

        Word.SetText(StageInfo.PlaybackText);
        yield return Play(sound);
        // Both times go on in whole seconds, the minimum before the maximum; as both are plain
        // integers, the compiler wouldn't notice a swap.
        yield return TakeAnswer(
            StageInfo.AudioType.Name, StageInfo.CountdownType, StageInfo.RecordingText, StageInfo.MinimumRecordingTime,
            StageInfo.MaximumRecordingTime);
        // The recorder ends before the closing text appears. If the stage is done by then, that
        // text is left out.
        Recorder.End();
        if (!IsDone) Word.SetText(StageInfo.CompletedText);
        yield return Wait.Until(() => IsDone);
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("VerbalQuestion", startTime, Battery, this);
}
