/*
 * Asks one word after another and keeps what was chosen for the battery log. Present fetches the
 * words and runs Ask for each, which builds a page and waits until the participant goes on.
 * Meanwhile Choose handles each choice and keeps the open one in latest, while finished ones lie
 * in answers. WriteRecord reads both through Answers.
 */
using Quarl.Utility;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>Which word means the same? How many words somebody knows hardly changes with age.</summary>
public sealed class MultipleChoicePanel : WordListPanel<WordListMultipleChoiceStageInfo>
{
    /// <summary>
    /// Three words, one of them missed once in practice and then all answered rightly, give
    /// NumAnswers 4, NumCorrect 3 and PercentCorrect 0.75.
    /// </summary>
    private static readonly LogRecord<MultipleChoicePanel> Battery =
        new("BatteryLog", "`WordListMultipleChoice`: the participant has chosen words that mean the same.")
        {
            { "NumCorrect", "The right answers.", panel => panel.Answers.Count(answer => answer.IsCorrect) },
            { "NumAnswers", "All answers; in practice every wrong try is one.", panel => panel.Answers.Length },
            {
                "PercentCorrect", "The share of right answers, from 0 to 1; 0 without any.",
                panel => panel.Answers is [_, ..] answers ? (double)answers.Count(answer => answer.IsCorrect) / answers.Length : 0,
                panel => panel.Answers.Length > 0
            },
            { "Parameters", "The stage's settings.", panel => panel.StageInfo.Serialize() },
            { "Answered", "One for each answer: see below.", panel => panel.Answered },
        };

    private static readonly LogRecord<Answer> Entry =
        new("BatteryLog", "In a record of `WordListMultipleChoice`, each entry of `Answered` holds:")
        {
            { "Prompt", "The word that was asked about.", answer => answer.Item.Prompt },
            { "Answer", "The word that was chosen.", answer => answer.Word },
            { "AnswerTime", "ms", "From the word's appearance to the answer.", answer => answer.Time },
            { "IsCorrect", "Whether it was right.", answer => answer.IsCorrect },
        };

    private readonly List<Answer> answers = [];

    /// <summary>The word that is chosen, until the participant goes on: they may still choose another one.</summary>
    private Answer? latest;

    /// <summary>
    /// The open choice counts too, so a record written before the participant goes on still holds
    /// it.
    /// </summary>
    private Answer[] Answers => latest is null ? [.. answers] : [.. answers, latest];

    private JsonArray Answered => [.. Answers.Select(Entry.Of)];

    protected override IEnumerator<Wait?> Present()
    {
        Title.SetText(StageInfo.TitleText);
        ShowInstructions(StageInfo.InstructionsText, StageInfo.GetHelpLine(nameof(StageInfo.TitleText)));
        var file = new FetchedFile<VocabularyItem[]>(StageInfo.WordsJsonURL, VocabularyItem.ReadAll);
        yield return Wait.For(file.Fetch(Node));
        // Without content no word is asked, and Present ends with no answers.
        foreach (var item in file.Content ?? []) yield return Wait.For(Ask(item));
    }

    protected override void WriteRecord(BatteryLog log, Moment startTime) => log.Write("WordListMultipleChoice", startTime, Battery, this);

    private IEnumerator<Wait?> Ask(VocabularyItem item)
    {
        var onset = new Onset();
        var page = Sheet.Column("Page", Theme.Edge, Margins.All(Theme.Edge), Align.Center).Fill().Stretched();
        page.Text(item.Prompt, 120, bold: true, Align.Center).SmallestSize = Theme.TextSize;
        // Choose uses the list, so the compiler wants it assigned before Choose can be handed to
        // its constructor.
        AnswerList list = null!;
        list = new(page, item.Choices, Choose);
        yield return onset;
        yield return Wait.Until(() => IsDone);
        // Replaces the time of the choice by that of going on: shown at 10 s and done at 12.5 s
        // gives 2500 ms. Wrong tries in practice keep the time of their choice.
        answers.Add(latest! with { Time = (DoneTime - onset.Time) * 1000 });
        // Must follow the Add and come before the draft, or Answers would hold this answer twice.
        latest = null;
        KeepDraft();
        OfferToContinue(false);
        page.Destroy();

        void Choose(int place)
        {
            latest = new(item, item.Choices[place], onset.Milliseconds);
            // Outside practice a wrong choice stays in latest like a right one, and can be
            // replaced.
            var isWrongTry = StageInfo.Practice && !latest.IsCorrect;
            OfferToContinue(!isWrongTry);
            if (isWrongTry)
            {
                list.Mark(place, isRight: false);
                // The place is found, since VocabularyItem.ReadAll keeps only words whose right
                // answer is among the choices.
                list.Mark(Array.IndexOf(item.Choices, item.Correct), isRight: true);
                answers.Add(latest);
                latest = null;
            }
            KeepDraft();
        }
    }

    private sealed record Answer(VocabularyItem Item, string Word, double Time)
    {
        public bool IsCorrect => Word == Item.Correct;
    }
}
