/*
 * Plays a pile of number cards, each to be put in its place on a line from 0 to 1000. Play shows a
 * card, asks for a place and sets WasRight. Respond then reads the same reaction from the shared
 * answers, and either marks the place or shows that the time was up. So Respond has to follow Play
 * for the same card, before anything else is asked.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>A pile of number cards, and a line on which each has its place.</summary>
internal sealed class PlacingTable : CardTable
{
    private const int Largest = 1000;
    /// <summary>
    /// Places are shares of the line, so this allows 100 either way on a line up to 1000.
    /// </summary>
    private const float LargestErrorOfRightAnswer = 0.1f;
    private const double MarkTime = 2;
    private const double TimeUpTime = 0.5;

    private readonly IReadOnlyList<WrittenNumber> numbers;
    private readonly bool isPractice;
    private readonly NumberLine line;
    private readonly Answers<float> answers;

    public PlacingTable(Node room, IReadOnlyList<WrittenNumber> numbers, bool isPractice)
    {
        (this.numbers, this.isPractice) = (numbers, isPractice);
        line = new(room.Add("Place").Fill(0, TrialBars.SubmitHeight, 0, 0), 0, Largest, Color.White);
        answers = room.Add<Answers<float>>();
        line.Grabbed += line.ClearMarks;
        line.AnswerBy(answers);
        room.AddSubmit(answers);
    }

    public override int Cards => numbers.Count;

    public override IEnumerator<Wait?> Play(int card)
    {
        line.Show(numbers[card]);
        line.ShowBehind(numbers.Count - card - 1);
        yield return answers.Ask(TimeLeft);
        // Without an answer WasRight is null, not false.
        WasRight = answers.Reaction.Response is { } place ? Math.Abs(place - PlaceOf(card)) <= LargestErrorOfRightAnswer : null;
    }

    public override IEnumerator<Wait?> Respond(int card)
    {
        line.ClearMarks();
        if (answers.Reaction.Response is { } answer) line.MarkAnswer(answer, MarkTime);
        if (isPractice) line.MarkRightPlace(PlaceOf(card), MarkTime);
        if (answers.Reaction.Response is not null)
        {
            // The next card lies face down meanwhile.
            line.ShowsCard = card + 1 < numbers.Count;
            if (card + 1 < numbers.Count) line.Show(NumberLine.FaceDown);
            // The next card already lies in front, so this is the number that Play will show for
            // it: of 10 cards, 8 after the first.
            line.ShowBehind(numbers.Count - card - 2);
            Pause = MarkTime;
            yield return Wait.Seconds(MarkTime);
        }
        else
        {
            line.Place = NumberLine.Home;
            line.Outline(isTimeUp: true);
            Pause = TimeUpTime;
            yield return Wait.Seconds(TimeUpTime);
        }
    }

    private float PlaceOf(int card) => numbers[card].Value / Largest;
}
