/*
 * Plays the first word of each pair and records the participant saying the second. For each pair,
 * Present starts a recording, plays the cue and leaves time to answer, then keeps the recording
 * before it goes on. The field `recordings` gathers what was played and what was recorded, in the
 * order in which it happened, and `expected` holds the second word of the current pair.
 * WriteRecord puts them into the log with the settings.
 */
using Quarl.Utility;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>The participant hears the first word of each pair, and says the second.</summary>
public sealed class WordPairRecallPanel : SpeakingPanel<WordListWordPairRecallStageInfo>
{
    /// <summary>
    /// The array is cloned because a JSON node can have only one parent: put into a record itself,
    /// it couldn't be put into another.
    /// </summary>
    private static readonly LogRecord<WordPairRecallPanel> Battery =
        new("BatteryLog", "`WordPairRecall`: the participant has said the second words of word pairs.")
        {
            { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
            {
                "Recordings", "What was played and then recorded. Whoever was interrupted before the answer was over heard the word again: see below.",
                panel => panel.recordings.DeepClone()
            },
        };

    private static readonly LogRecord<(string Word, double Start, double End)> Played =
        new("BatteryLog", "In a record of `WordPairRecall`, the `Recordings` tell first which word was played:")
        {
            { "Type", "\"Play\".", _ => "Play" },
            { "StartTime", "ms since 1970", "When the word began.", played => played.Start },
            { "EndTime", "ms since 1970", "When it ended.", played => played.End },
            { "Word", "The first word of the pair.", played => played.Word },
        };

    private static readonly LogRecord<(SpokenAnswer Answer, string Expected)> Recorded = new("BatteryLog", "And then what was recorded:")
    {
        { "Type", "\"Record\".", _ => "Record" },
        {
            "StartTime", "ms since 1970", "When the first sample was taken, before the word was played.",
            recorded => recorded.Answer.StartTime
        },
        { "EndTime", "ms since 1970", "When the last one was taken.", recorded => recorded.Answer.EndTime },
        { "Name", "The Ogg file, below `Logs/Permanent`.", recorded => recorded.Answer.FileName },
        { "ExpectedWord", "The second word of the pair.", recorded => recorded.Expected },
        recorded => recorded.Answer,
    };

    /// <summary>
    /// PlayCue adds the "Play" entries and KeepRecording the "Record" entries. After an
    /// interruption, several "Play" entries can come before one "Record".
    /// </summary>
    private readonly JsonArray recordings = [];

    /// <summary>The word that is to be said.</summary>
    private string expected = "";

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(StageInfo.TitleText);
        yield return NeedMicrophone();
        // Null for any other behaviour. This one test decides both whether to wait for the button
        // and whether to pause afterwards.
        var button = StageInfo.BetweenPairsBehavior as BetweenPairsBehaviorContinueButton;
        foreach (var (cue, second) in ACTLibrary.GetRecallWords(StageInfo.WordPairOrder))
        {
            // Without a first word there is nothing to play, so the pair is passed over. A missing
            // second word doesn't stop it.
            if (cue is null) continue;
            expected = ACTLibrary.GetContent(second ?? "");
            // Recording starts before the cue, so the silence and the cue belong to the recorded
            // time. `expected` is set first, as it is part of the name here and of the log entry
            // later.
            yield return Record($"{ACTLibrary.GetContent(cue.FileName)} - {expected}");
            // Takes a function and not a running sequence, so that the cue and the answer can
            // start afresh after an interruption.
            yield return InOneGo(() => PlayCueAndListen(cue, waits: button is not null));
            Word.SetText("");
            KeepRecording();
            KeepDraft();
            // The pause comes only with a button, after the answer was kept, and after the last
            // pair too.
            yield return button is null ? null : Wait.Seconds(button.PostContinueWaitTime / 1000.0);
        }
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("WordPairRecall", startTime, Battery, this);

    private protected override void KeepRecording()
    {
        // The base method goes first, as Recorder.Answer must be there by the next line.
        // `expected` must still be that of the same pair.
        base.KeepRecording();
        recordings.Add(Recorded.Of((Recorder.Answer!, expected)));
    }

    /// <summary>Whoever was interrupted before the answer hears the word again, too.</summary>
    /// <param name="waits">Whether the participant says when they are done.</param>
    private IEnumerator<Wait?> PlayCueAndListen(ACTLibrary.Word cue, bool waits)
    {
        OfferToContinue(false);
        Word.SetText(StageInfo.PlaybackText);
        yield return Wait.For(PlayCue(cue));
        Word.SetText(StageInfo.RecordingText);
        // Counted from the end of the cue. Without a button this is the whole time to answer; with
        // one, the participant can go on only afterwards.
        yield return Wait.Seconds(StageInfo.RecordTime / 1000.0);
        if (waits) yield return Continued();
    }

    private IEnumerator<Wait?> PlayCue(ACTLibrary.Word cue)
    {
        var word = cue.Stream;
        // The silence takes its channels and rate from the word it is joined to. At 44100 samples
        // per second, 500 ms make 22050 samples; a fraction of a sample is cut off.
        var silence = new SilenceStream(word.Channels, (int)(StageInfo.PlaybackSilenceTime / 1000.0 * word.SamplingRate));
        yield return Play(new StreamConcatenator(silence, word), begun =>
        {
            // Playback begins with the silence, so the word starts later than `begun`. With
            // `begun` at 10000 ms, 0.5 s of silence and a word of 0.8 s, the entry says 10500 to
            // 11300.
            var start = begun + silence.Duration() * 1000;
            recordings.Add(Played.Of((ACTLibrary.GetContent(cue.FileName), start, start + word.Duration() * 1000)));
        });
    }
}
