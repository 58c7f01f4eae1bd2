/*
 * Plays pairs of words for the participant to learn, and logs when each word began. Present goes
 * through the pairs in the chosen order with a pause around them, and PlayPair joins two words and
 * the silence between them into one stream. Each playback that begins adds an entry to `pairs`,
 * which WriteRecord puts into the log with the settings.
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

/// <summary>The participant hears pairs of words, and learns which belong together.</summary>
public sealed class WordPairTrainingPanel : SpeakingPanel<WordListWordPairStageInfo>
{
    /// <summary>In seconds.</summary>
    private const double ShortestGap = 0.1;

    /// <summary>
    /// The array is cloned because a JSON node can't be in two parents, and the panel keeps its
    /// own.
    /// </summary>
    private static readonly LogRecord<WordPairTrainingPanel> Battery =
        new("BatteryLog", "`WordPairTraining`: word pairs to be learned have been played.")
        {
            { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
            {
                "WordPairs", "What was played, in its order, also what a question has interrupted: see below.",
                panel => panel.pairs.DeepClone()
            },
        };

    private static readonly LogRecord<(string First, string Second, double FirstTime, double SecondTime)> Pair =
        new("BatteryLog", "In a record of `WordPairTraining`, each of the `WordPairs` holds:")
        {
            { "Word1", "The first word.", pair => pair.First },
            { "Word1Timestamp", "ms since 1970", "When it began.", pair => pair.FirstTime },
            { "Word2", "The second word.", pair => pair.Second },
            { "Word2Timestamp", "ms since 1970", "When that began.", pair => pair.SecondTime },
        };

    /// <summary>
    /// Filled when a playback begins and not when it ends, so a pair that was interrupted and
    /// played again is in it twice.
    /// </summary>
    private readonly JsonArray pairs = [];

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(StageInfo.TitleText);
        Word.SetText(StageInfo.PlaybackText);
        foreach (var (cue, answer) in ACTLibrary.GetTrainingWordPairs(StageInfo.WordPairOrder))
        {
            // An incomplete pair is passed over before the pause, so it leaves no longer gap.
            if (cue is null || answer is null) continue;
            yield return Wait.Seconds(StageInfo.TimeBetweenPairsMS / 1000.0);
            // Both words are one unit: after an interruption the pair starts again from its first
            // word.
            yield return InOneGo(() => PlayPair(cue, answer));
        }
        yield return Wait.Seconds(StageInfo.TimeBetweenPairsMS / 1000.0);
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("WordPairTraining", startTime, Battery, this);

    private IEnumerator<Wait?> PlayPair(ACTLibrary.Word first, ACTLibrary.Word second)
    {
        var word = first.Stream;
        // The setting counts from the start of one word to the start of the next, so the first
        // word's length is taken off. With 2000 ms and a word of 0.8 s the gap is 1.2 s; with a
        // word of 1.95 s it would be 0.05 s, and is raised to 0.1 s.
        var gap = Math.Max(StageInfo.TimeBetweenWordsMS / 1000.0 - word.Duration(), ShortestGap);
        var silence = new SilenceStream(word.Channels, (int)(gap * word.SamplingRate));
        // In one stream the gap is a count of samples, and doesn't depend on how fast a second
        // playback would start. The second word's time is worked out from that: 0.8 s of word and
        // 1.2 s of gap put it 2000 ms after `begun`.
        yield return Play(new StreamConcatenator(word, silence, second.Stream), begun => pairs.Add(Pair.Of((
            ACTLibrary.GetContent(first.FileName), ACTLibrary.GetContent(second.FileName),
            begun, begun + (word.Duration() + gap) * 1000))));
    }
}
