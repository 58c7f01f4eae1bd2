using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>Words to be learned by heart, one after the other.</summary>
public sealed partial class ShowWordsPanel : WordListPanel<WordListShowWordsStageInfo>
{
    private static readonly LogRecord<ShowWordsPanel> Record =
        new("BatteryLog", "`WordListShowWords`: words to be learned have been shown.")
        {
            { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
            { "WordList", "What was shown, in its order, also what a question has interrupted: see below.", panel => panel.WordList },
        };

    private static readonly LogRecord<ShownWord> Entry =
        new("BatteryLog", "In a record of `WordListShowWords`, each entry of the `WordList` holds:")
        {
            { "Word", "The word.", word => word.Text },
            { "StartTime", "ms since 1970", "When it appeared.", word => word.Start },
            { "EndTime", "ms since 1970", "When it went.", word => word.End },
        };

    private readonly List<ShownWord> shown = [];
    private string[] words = [];
    private int learned;
    private Onset onset = new();

    private JsonArray WordList => [.. shown.Select(Entry.Of)];

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(Texts.ShowWordsTitleText);
        DoneButton.SetText(Texts.NextWordButtonText);
        words = [.. StageInfo.GetWords()];
        if (words.Length == 0) Log.Error("Show words task had empty word list, so it was skipped.");
        yield return InOneGo(ShowRest);
    }

    protected override void OnPaused() => EndWord(Epoch.Time);

    protected override void Close() => EndWord(Epoch.Time);

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("WordListShowWords", startTime, Record, this);

    /// <summary>Shows the words that are left. Each comes with the refresh in which the last one's time is over.</summary>
    private IEnumerator<Wait?> ShowRest()
    {
        OfferToContinue(false);
        while (learned < words.Length)
        {
            yield return Put(words[learned]);
            yield return onset.After(StageInfo.WordShowTime / 1000.0);
            if (!StageInfo.AutoProgress) yield return Continued();
            learned++;
            var isLast = learned == words.Length;
            if (StageInfo.WordBlankTime == 0 && !isLast) continue;
            yield return Put("");
            if (!isLast) yield return onset.After(StageInfo.WordBlankTime / 1000.0);
        }
    }

    /// <summary>Puts a word on the sheet, or clears it, and notes when the display has done so.</summary>
    private Wait Put(string word)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            Word.SetText(word);
            yield return onset = new();
            var now = onset.EpochTime();
            EndWord(now);
            if (word != "") shown.Add(new(word, now));
        }
    }

    private void EndWord(double time)
    {
        if (shown is [.., { End: 0 } last]) last.End = time;
    }

    private sealed record ShownWord(string Text, double Start)
    {
        public double End { get; set; }
    }
}
