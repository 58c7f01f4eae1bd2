/*
 * Runs the serial addition: pages of explanation, then for each of two blocks a practice, a second
 * one after too many errors, and a run that counts. PlayRun draws numbers from a NumberChain,
 * shows each for a while, asks for the sum through the buttons and writes a trial to the log. It
 * leaves its count of wrong answers in errors, which Play reads before the next run sets it back
 * to 0. AddScreen must come before the first run, as it makes the label and the buttons.
 */
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Numbers appear one at a time, and each is added to the one before it, not to the last sum. Whoever does that holds a number in mind
/// while they work with it.
/// </summary>
public sealed class PasatPlusPanel : TaskPanel<PasatPlusStageInfo>
{
    private const int NumbersInPractice = 6;
    private const int NumbersInAssessment = 10;
    private const int MostPracticeErrors = 2;

    // In seconds.
    private const double StimPrepTime = 1;
    private const double CueTime = 3;
    private const double ResponseTime = 30;
    /// <summary>
    /// Shorter than CueTime, so the mark is gone before the next answer is asked for.
    /// </summary>
    private const double MarkTime = 0.5;

    /// <summary>
    /// The sums of both blocks, 6 to 10 and 11 to 15, are together the buttons that AddScreen
    /// makes. Another range needs other buttons.
    /// </summary>
    private static readonly Block[] Blocks =
    [
        new(
            MinSum: 6, MaxSum: 10,
            "Let's start with some practice! When you see a number on the screen, add it to the number you saw right before it. Then, tap the "
            + "box on the bottom with the right answer. You won't have an answer for the very first number.",
            "Now you will play a few rounds for real!"),
        new(
            MinSum: 11, MaxSum: 15,
            "Let's do another practice round. Remember, you won't answer when the very first number appears.",
            "Now you will play a few rounds for real again!"),
    ];

    private PasatPlusLog log = null!;
    private NumberButtons buttons = null!;
    private Label number = null!;

    /// <summary>Wrong and missing answers of the last run.</summary>
    private int errors;

    public enum CueType { Single, Divided }

    public enum ResponseType { NumPad, MultipleChoice }

    protected override IEnumerator<Wait?> Play()
    {
        if (!PlayerData.GlobalData.IsLocked) yield return Explain("PASAT Plus", "Keep a number in mind, and add it to the next.", "Start");
        log = new(StageInfo, ScriptContext);
        AddScreen();
        yield return Explain(
            "Add the last two numbers", "Numbers appear one at a time. Add each of them to the one right before it.", "Next",
            page => AddExample(page, numbers: 2));
        yield return Explain(
            "Forget the sum, keep the number", "When the next number appears, add it to the last number that you saw, not to your answer.",
            "Next", page => AddExample(page, numbers: 3));

        foreach (var block in Blocks)
        {
            yield return Explain("", block.PracticeText, "Let's Practice!");
            yield return Wait.For(PlayRun(block, isPractice: true));
            // Three or more wrong of the five sums lead to a second practice. Its errors aren't
            // tested, so the block goes on either way.
            if (errors > MostPracticeErrors)
            {
                yield return Explain("", "It looks like you had a few wrong. Let's try another practice!", "Let's Practice!");
                yield return Wait.For(PlayRun(block, isPractice: true));
            }
            yield return Explain("", block.AssessmentText, "Let's Play!");
            yield return Wait.For(PlayRun(block, isPractice: false));
        }
    }

    /// <summary>
    /// The log is still null if the panel ends on the title page.
    /// </summary>
    protected override void WriteResults() => log?.Finish();

    /// <summary>Shows numbers as they follow each other, and below them their sums.</summary>
    private static void AddExample(Node page, int numbers)
    {
        int[] shown = [3, 4, 2];
        var row = page.Row("Example", 0, Margins.All(Theme.Gap), Align.Center);
        for (var i = 0; i < numbers; i++)
        {
            var column = row.Column("Number", Theme.SmallGap, alignment: Align.UpperCenter);
            column.Text($"{shown[i]}", 150, bold: true, Align.Center).Node.Sized(width: 420);
            // With 3, 4, 2 the third column says 4 + 2 = 6 and not 7 + 2, which is the point of
            // the second page. The array holds three numbers, so more can't be asked for.
            var sum = i == 0 ? "" : $"{shown[i - 1]} + {shown[i]} = <b>{shown[i - 1] + shown[i]}</b>";
            column.Text(sum, Theme.HeadingSize, alignment: Align.Center).Tint = Theme.Accent;
        }
    }

    private void AddScreen()
    {
        number = Room.Text("", 480, bold: true, Align.Center);
        number.Node.Fill(0, 300, 0, 0);
        buttons = new(Room, first: 6, last: 15, columns: 10, buttonSize: new(160, 220));
        buttons.Node.Anchor(default, new(1, 0), default, new(0, 220));
    }

    private IEnumerator<Wait?> PlayRun(Block block, bool isPractice)
    {
        errors = 0;
        var chain = new NumberChain(block.MinSum, block.MaxSum);
        yield return Wait.Shown(StimPrepTime);
        for (var i = 0; i < (isPractice ? NumbersInPractice : NumbersInAssessment); i++)
        {
            chain.Next();
            var (presentationTime, responseTime, reactionTime, response) = (default(Moment), default(Moment), 0.0, default(int?));
            yield return InOneGo(Present);
            // A missing answer is null, which equals no sum, so it counts as an error too. The
            // first number has no sum and is no error.
            var isCorrect = !chain.IsFirst && response == chain.Sum;
            if (!chain.IsFirst && !isCorrect) errors++;
            log.Write(new(
                isPractice ? errors : null, i, chain.Current, chain.Previous, $"{buttons.Options}, ", presentationTime, responseTime,
                reactionTime, isCorrect, IsTimeOut: !chain.IsFirst && response is null));
            // The next number doesn't wait for it.
            if (isPractice && response is { } pressed) Run(Mark(pressed, isCorrect));

            IEnumerator<Wait?> Present(bool wasAway)
            {
                // After an absence the number before is shown once more, since the sum can't be
                // known without it.
                if (wasAway && !chain.IsFirst) yield return Wait.For(Show(chain.Previous));
                yield return Wait.For(Show(chain.Current));
                if (chain.IsFirst) yield break;
                yield return buttons.Answers.Ask(ResponseTime);
                // Show has left the end of the cue in responseTime and the milliseconds since the
                // onset in reactionTime; their difference is the onset. With 13000 and 3000 it is
                // 10000, and an UndisturbedTime of 14200 gives 4200 ms. This must be worked out
                // before responseTime is overwritten.
                var reaction = buttons.Answers.Reaction;
                // Somebody may have been away while the number was shown, too.
                reactionTime = reaction.UndisturbedTime - (responseTime - reactionTime);
                (responseTime, response) = (reaction.ResponseTime, reaction.Response);
            }

            IEnumerator<Wait?> Show(int shown)
            {
                number.Text = $"{shown}";
                try
                {
                    var onset = new Onset();
                    yield return onset;
                    presentationTime = Epoch.Time - onset.Milliseconds;
                    yield return onset.After(CueTime);
                    (responseTime, reactionTime) = (Epoch.Time, onset.Milliseconds);
                }
                finally
                {
                    number.Text = "";
                }
            }
        }
    }

    /// <summary>
    /// An enumerator of its own, so that Run can play it beside the next number.
    /// </summary>
    private IEnumerator<Wait?> Mark(int pressed, bool isCorrect)
    {
        yield return buttons.Mark(MarkTime, (pressed, isCorrect));
    }

    private sealed record Block(int MinSum, int MaxSum, string PracticeText, string AssessmentText);
}
