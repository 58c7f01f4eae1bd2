/*
 * Runs the serial addition as one block of demonstration, practice, repeated practice and
 * assessment. The practices and the assessment share PlayNumbers, which takes numbers from a
 * NumberChain, moves them through a MovingEquation, waits for a button and logs the result. The
 * demonstration uses the same equation and buttons but follows a fixed script with a guide, and
 * writes no trials. The chain must move on before a number is shown, and the reaction must be read
 * before the next question.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>
/// The serial addition in sections: each number is added to the one before it, which has just slid under a meteor.
/// </summary>
public sealed class RUDirPasatPanel : RUDirTaskPanel<RUDirPasatTaskStageInfo>
{
    private const string Instructions = "Quickly solve sums. One of the numbers will always be hidden.";
    /// <summary>
    /// These limits go both to the NumberChain and to the buttons. Changed for one alone, a sum
    /// could be left without its button. The demonstration also needs buttons for 6, 8 and 9.
    /// </summary>
    private const int LeastSum = 6;
    private const int LargestSum = 14;

    // In seconds.
    private const double FirstNumberTime = 0.5;
    private const double SlideTime = 0.35;
    private const double DropTime = 0.5;
    private const double FeedbackTime = 0.5;

    protected override string Subtitle => Instructions;

    protected override bool TaskOnly => StageInfo.TaskOnly;

    /// <summary>
    /// The repeated practice plays the same routine and count as the first, with a different title.
    /// With 0 practice trials, HasTrials is false for both.
    /// </summary>
    protected override IReadOnlyList<Block> CreateBlocks() =>
    [
        new()
        {
            Demonstration = Section(Instructions, "I'll show you.", ShowHow) with { Enabled = StageInfo.EnableTutorial, Button = "Let's Go!" },
            Practice = Section("Ok, now for some practice", Instructions, Practice)
                with { Enabled = StageInfo.EnablePractice, HasTrials = StageInfo.NumPracticeTrials > 0 },
            Remedial = Section("Let’s try this again", Instructions, Practice)
                with { Enabled = StageInfo.EnableRemedial, HasTrials = StageInfo.NumPracticeTrials > 0 },
            ErrorsForRemedial = StageInfo.PracticeErrorsForRemedial,
            Assessment = Section(
                "Great, now you get to do the real thing!", Instructions, () => PlayNumbers(StageInfo.NumAssessmentTrials, isPractice: false)),
        },
    ];

    /// <summary>
    /// A still picture for the pages before the sections: 4 + 5 with the first number hidden, as
    /// players will meet it.
    /// </summary>
    protected override void AddExample(Node page)
    {
        const float scale = 0.7f;
        var frame = page.Add("Example").Sized(height: 260);
        var place = frame.Add("Place").At(Align.Center, default, new(MovingEquation.Width, 260));
        place.Scale = new(scale);
        var equation = new MovingEquation(place);
        equation.Show(4, 5);
        equation.IsHidden = true;
    }

    private Section Section(string title, string text, Func<IEnumerator<Wait?>> play) => new(title, text, play) { AddExample = AddExample };

    private IEnumerator<Wait?> Practice() => PlayNumbers(StageInfo.NumPracticeTrials, isPractice: true);

    private IEnumerator<Wait?> PlayNumbers(int count, bool isPractice)
    {
        var screen = new SumsScreen(Room.Add("Trials").Fill());
        var (equation, buttons) = (new MovingEquation(screen.Task), screen.AddButtons(LeastSum, LargestSum));
        var chain = new NumberChain(LeastSum, LargestSum);
        var counts = new PasatCounts(SectionLog.ScriptContext);
        // Set before the first number, so that a summary can be made at any point of the loop; it
        // reads the counts only when called.
        SectionLog.Summary = () => SectionLog.Summarize("Pasat", PasatLog.Summary, counts);
        for (var number = 0; number < count; number++)
        {
            // Read before the chain moves on, since these are the numbers already on the screen.
            // With 2 and 4 there and 5 coming next, Ask starts from 2 and 4, and the sum to find
            // is 4 + 5 = 9. A negative Previous is shown as 0, the same value that ShowFirst uses.
            var (first, second) = (Math.Max(0, chain.Previous), chain.Current);
            // Outside InOneGo, so that showing a question again keeps its numbers.
            chain.Next();
            if (chain.IsFirst)
            {
                yield return InOneGo(ShowFirst);
                continue;
            }

            yield return InOneGo(Ask);
            var sum = new PasatSum(number, chain.Previous, chain.Current, buttons.Options, buttons.Answers.Reaction);
            SectionLog.Write(PasatLog.Trial, sum);
            sum.Reaction.CountIn(sum.IsCorrect, counts.Sums);
            // Time-outs count as errors too.
            if (!sum.IsCorrect) Errors++;
            // The assessment pauses for half a second without telling what was right. Practice
            // marks the pressed button as wrong and then the right one as right; if they are the
            // same button, the right mark comes last. A practice sum without an answer gets
            // neither mark nor pause.
            if (!isPractice) yield return Wait.Shown(FeedbackTime);
            else if (sum.Reaction.Response is { } pressed) yield return buttons.Mark(FeedbackTime, (pressed, false), (sum.Sum, true));

            IEnumerator<Wait?> Ask(bool wasAway)
            {
                equation.Show(first, second);
                // At number 1 the left side is not yet a number to remember, so it stays open.
                // From number 2 on it is hidden.
                equation.IsHidden = number > 1;
                // After an absence the number to remember stays in view for 0.5 + 0.5 = 1 s before
                // it slides away.
                if (wasAway) yield return Wait.Shown(FirstNumberTime + FeedbackTime);
                equation.Fall();
                // The old number has to reach the left side before the new one drops into the
                // place on the right.
                yield return equation.Slide(SlideTime);
                yield return equation.Drop(chain.Current, DropTime);
                yield return buttons.Answers.Ask(StageInfo.ResponseTime);
            }
        }

        IEnumerator<Wait?> ShowFirst()
        {
            equation.Show(0, chain.Current);
            var onset = new Onset();
            yield return onset;
            // Takes the time since the onset off the present clock: at 5000 with 12 ms gone, the
            // number appeared at 4988.
            var presentationTime = Epoch.Time - onset.Milliseconds;
            yield return onset.After(FirstNumberTime + FeedbackTime);
            // Written last, so if the routine is cut off before this point, nothing is logged for
            // that showing.
            SectionLog.Write(PasatLog.First, new(chain.Current, presentationTime));
        }
    }

    private IEnumerator<Wait?> ShowHow()
    {
        var room = Room.Add("Demonstration").Fill();
        // Keeps the player's touches off the demonstration's buttons; the guide does the pressing.
        room.Add<Group>().Touchable = false;
        var screen = new SumsScreen(room.Add("Screen").Fill(0, 0, 0, Guide.Height));
        var (equation, buttons) = (new MovingEquation(screen.Task), screen.AddButtons(LeastSum, LargestSum));
        var guide = new Guide(room);
        equation.Show(2, 4);

        yield return guide.Say("Let's add these up!");
        yield return guide.Say("2 + 4 = ?");
        yield return Wait.For(Answer(6, "2 + 4 = 6"));
        yield return guide.PointAt(equation.RightNumber);
        yield return guide.Say("Remember the 4");
        equation.Answer = "?";
        equation.Fall();
        // The demonstration moves at half the speed of the task, here and in the drop below.
        yield return equation.Slide(SlideTime * 2);
        yield return guide.Say("Watch out!");
        yield return equation.Drop(5, DropTime * 2);
        yield return guide.PointAt(equation.LeftNumber);
        yield return guide.Say("I think this was 4");
        yield return guide.Say("4 + 5 = ?");
        // A wrong guess on purpose: the guide considers 8, says "More!" and then goes to 9.
        yield return guide.PointAt(buttons.Answers.ButtonFor(8).Node);
        yield return guide.Say("More!");
        yield return Wait.For(Answer(9, "4 + 5 = 9"));

        IEnumerator<Wait?> Answer(int sum, string thought)
        {
            yield return guide.PointAt(buttons.Answers.ButtonFor(sum).Node);
            // Holds a harmless wait until the press replaces it with the marking. The marking runs
            // while the guide speaks, and the last step waits for its end, so that it doesn't
            // reach into the next scene.
            Wait marked = Wait.NextFrame;
            yield return guide.Press(() => marked = Run(Mark(sum)));
            equation.Answer = $"{sum}";
            yield return guide.Say(thought);
            yield return marked;
        }

        IEnumerator<Wait?> Mark(int sum)
        {
            yield return buttons.Mark(2, (sum, true));
        }
    }
}
