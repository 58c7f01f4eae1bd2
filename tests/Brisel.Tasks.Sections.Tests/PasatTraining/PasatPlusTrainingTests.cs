/*
 * Plays the training with a simulated player who reads the numbers from the screen and answers in
 * whatever way it offers. The tests start it from the hub or directly, and judge it mainly by the
 * number of sums answered, because too many errors add practice. The host calls on the player
 * through Act, which first lets Look note new numbers and then answers if an answer is due. Both
 * share the lists of numbers seen and shown, which Forget empties to imitate a long break.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

public sealed class PasatPlusTrainingTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<RUDirHubTaskStageInfo, RUDirHubPanel>(), StageKind.Of<PasatPlusTrainingStageInfo, PasatPlusTrainingPanel>());

    public void Dispose() => task.Dispose();

    /// <summary>
    /// Two errors leave the usual 16 sums, while a third adds six more and makes 22. Both runs must
    /// end back in the hub.
    /// </summary>
    [Theory]
    [InlineData(2, 16)]
    [InlineData(3, 22)]
    public void It_is_played_from_its_island(int errors, int sums)
    {
        Player player = new(task.Host) { Errors = errors };
        task.Begin(new RUDirHubTaskStageInfo());
        task.Host.Press("Meteor Sums");
        task.Host.Run(0.5);
        player.Play();
        Assert.Equal(sums, player.Sums);
        Assert.Equal("RUDirHubTask", MenuManager.Current);
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>
    /// The cue decides which branch of Look reads the numbers, and the response which branch of Act
    /// answers.
    /// </summary>
    [Theory]
    [InlineData(TrainingCueType.Divided, TrainingResponseType.NumPad)]
    [InlineData(TrainingCueType.Cards, TrainingResponseType.NumberLine)]
    public void Players_choose_how_numbers_come_and_how_they_answer(TrainingCueType cue, TrainingResponseType response)
    {
        Player player = new(task.Host);
        task.Play(player.Play, new PasatPlusTrainingStageInfo { CueType = cue, ResponseType = response });
        Assert.Equal(16, player.Sums);
        Assert.Empty(task.Host.Problems);
    }

    /// <summary>Who errs too often practises once more.</summary>
    [Theory]
    [InlineData(TrainingCueType.Single)]
    [InlineData(TrainingCueType.Divided)]
    [InlineData(TrainingCueType.Cards)]
    public void Whoever_forgets_all_numbers_in_a_break_still_adds_them_up(TrainingCueType cue)
    {
        Player player = new(task.Host);
        task.Begin(new PasatPlusTrainingStageInfo { CueType = cue });
        // Each turn adds one sum and has one break. With an even count the break follows the
        // answer, with an odd one it comes while the answer is due.
        while (player.Sums < 6)
        {
            var sums = player.Sums;
            player.PlayUntil(() => task.Host.Scenes.Find("Numbers/6")?.Get<Button>() is { Usable: true });
            // Every other time the answer has just been given.
            if (sums % 2 == 0) player.PlayUntil(() => player.Sums > sums);
            task.Host.Press("Quit");
            task.Host.Run(5);
            // From here the player knows only what the task shows after the break. Without two
            // numbers they would answer 0, and enough wrong sums would bring more practice and a
            // count above 16.
            player.Forget();
            task.Host.Press("No, go on");
            player.PlayUntil(() => player.Sums > sums);
        }
        player.Play();
        Assert.Equal(16, player.Sums);
    }

    /// <summary>Somebody who remembers each number that they see, and adds it to the next.</summary>
    private sealed class Player(HeadlessHost host) : Participant(host, "PasatPlusTraining")
    {
        /// <summary>
        /// The numbers in the order they came. Act adds the last two.
        /// </summary>
        private readonly List<int> seen = [];
        /// <summary>
        /// What was on the screen together at an earlier look. Look needs it to tell which number
        /// is new.
        /// </summary>
        private int[] shown = [];

        /// <summary>
        /// How many answers are still to be wrong. Act counts it down with each answer, and at zero
        /// or below the answers are right.
        /// </summary>
        public int Errors { get; set; }

        public int Sums { get; private set; }

        public void Forget()
        {
            seen.Clear();
            shown = [];
        }

        /// <summary>
        /// Looks on every call, also when no answer is due, because numbers may be gone by the time
        /// the answer is asked for. Which nodes exist decides between buttons, number pad and
        /// number line.
        /// </summary>
        protected override void Act(Node task)
        {
            if (task.Find("Trials") is not { } trials) return;
            Look(trials);
            // With 4, 7 and 2 seen the sum is 9. With fewer than two numbers it is 0.
            var sum = seen is [.., var first, var second] ? first + second : 0;
            // Differs from the right sum in every case: 9 becomes 6, and 6 becomes 7.
            if (Errors > 0) sum = sum == 6 ? 7 : 6;
            if (trials.Find("Numbers") is { } buttons)
            {
                if (!buttons.Find("6")!.Get<Button>()!.Usable) return;
                Host.Press($"{sum}");
            }
            else if (trials.Find("Pad") is not null)
            {
                // The pad takes digit by digit, so 14 is pressed as 1 and then 4, and Done hands
                // it in.
                foreach (var digit in $"{sum}") Host.PressKey(Key.Digit0 + (digit - '0'));
                Host.Run(0.5);
                Host.Press("Done");
            }
            else if (trials.Find("Line/Card") is { } card && card.GetAll<Label>().Any(label => label.Text == "?"))
            {
                // The line is taken to run from 0 to 25, so a sum of 10 lies at 0.4 of its width.
                // The float divisor keeps the fraction.
                var line = trials.Find("Line")!.WorldCorners();
                Host.Drag(card.WorldPosition, new(float.Lerp(line[0].X, line[1].X, sum / 25f), card.WorldPosition.Y - 200));
            }
            else
            {
                return;
            }
            // Reached only when an answer was given. The other paths have returned, so Sums counts
            // answers and not calls.
            Errors--;
            Sums++;
            Host.Run(0.3);
        }

        /// <summary>Notes the numbers that have come.</summary>
        private void Look(Node trials)
        {
            if (trials.Find("Equation") is { } equation)
            {
                // The meteor hides the other, from the second sum on.
                if (equation.Find("Meteor") is null) Note(NumberAt(equation, "Left"));
                Note(NumberAt(equation, "Right"));
            }
            else if (trials.GetAll<Box>().FirstOrDefault(box => box.EdgeWidth == 16 && box.Edge == Theme.Accent) is { } frame)
            {
                // The frame marks one of the two numbers seen before: with 3 and 8 shown and a
                // frame right of the middle, 8 is noted. Emptying shown afterwards keeps the same
                // frame from counting again on the next look.
                if (shown.Length == 2) Note(shown[frame.Node.Position.X < 0 ? 0 : 1]);
                shown = [];
            }
            else if (trials.Find("Card") is not null)
            {
                // A change in the number of cards means that a card has come, and the last label
                // is the new one.
                var cards = trials.Find("Task")!.GetAll<Label>().Select(label => int.Parse(label.Text)).ToArray();
                if (cards.Length != shown.Length) Note(cards[^1]);
                shown = cards;
            }
            else
            {
                // Only a full pair is kept. When the labels vanish, shown still holds both numbers
                // until the frame tells which counts.
                int[] numbers = [.. trials.Find("Task")!.GetAll<Label>().Where(label => label.Text != "").Select(label => int.Parse(label.Text))];
                if (numbers.Length == 2) shown = numbers;
            }
        }

        /// <summary>
        /// Gives null while the place is blank, which Note passes over.
        /// </summary>
        private static int? NumberAt(Node equation, string place) =>
            int.TryParse(equation.Find(place)!.Get<Label>()!.Text, out var number) ? number : null;

        private void Note(int? number)
        {
            // The same number stays on the screen for many looks, so it is added only if it
            // differs from the last: 5, 5, 5 is noted as one 5.
            if (number is { } seenNow && (seen is [] || seen[^1] != seenNow)) seen.Add(seenNow);
        }
    }
}
