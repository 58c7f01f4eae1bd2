/*
 * Plays the training game: a page of choices, a practice, a second one after too many errors, and
 * then the rounds that count as the game. The choices are written into StageInfo first, and the
 * texts and screens after that depend on them. PlayRun draws sums from one NumberChain, shows them
 * through a TrainingCue and takes answers through a TrainingAnswer, so that ways of showing and of
 * answering combine freely.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>
/// The serial addition as a game, in which players choose how numbers come and how they answer. It is for practice: there is no limit
/// to the time, and nothing is written down.
/// </summary>
public sealed partial class PasatPlusTrainingPanel : TaskPanel<PasatPlusTrainingStageInfo>
{
    private const int SumsInPractice = 6;
    private const int SumsInGame = 10;
    /// <summary>
    /// Two errors in the six sums still pass; the third brings a second practice. The game follows
    /// that one whatever its result.
    /// </summary>
    private const int MostPracticeErrors = 2;
    /// <summary>
    /// One below the smallest sum asked of the chain, so the buttons go from 5 to 10 while sums
    /// start at 6.
    /// </summary>
    private const int LeastButton = 5;
    private const int LeastSum = 6;
    private const int LargestSum = 10;

    private readonly NumberChain chain = new(LeastSum, LargestSum);
    /// <summary>
    /// Belongs to the latest run. PlayRun sets it back to 0, so it must be read before another run
    /// starts.
    /// </summary>
    private int errors;

    protected override QuitWords QuitWords => new(QuitWords.OnlyPlayed);

    protected override IEnumerator<Wait?> Play()
    {
        // Has to come first: the demonstration, the texts and the screens all read what is chosen
        // here.
        yield return Explain("", "", "Start", AddChoices);
        if (StageInfo.CueType == TrainingCueType.Single) yield return Wait.For(ShowHow());
        yield return Explain("", $"Let's start with some practice! {AboutNumbers} {AboutAnswers}", "Let's Practice!");

        // Each sum has the last number of the one before it, also from one run to the next.
        chain.Next();
        yield return Wait.For(PlayRun(SumsInPractice));
        if (errors > MostPracticeErrors)
        {
            yield return Explain("", "It looks like you had a few wrong. Let's try another practice!", "Let's Practice!");
            yield return Wait.For(PlayRun(SumsInPractice));
        }
        yield return Explain("", "Now you will play a few rounds for real!", "Let's Play!");
        yield return Wait.For(PlayRun(SumsInGame));
    }

    private string AboutNumbers => StageInfo.CueType switch
    {
        TrainingCueType.Single => "When you see a number on the screen, add it to the number behind the meteor.",
        TrainingCueType.Divided => "You see two numbers, and then a frame where one of them was. Add that one to the last that had the frame.",
        _ => "When a card falls on the pile, add its number to the one that it covers.",
    };

    private string AboutAnswers => StageInfo.ResponseType switch
    {
        TrainingResponseType.MultipleChoice => "Then, tap the button on the right with the correct answer.",
        TrainingResponseType.NumPad => "Then, type the correct answer.",
        _ => "Then, drag the card to where the correct answer lies on the line.",
    };

    private void AddChoices(Node page)
    {
        page.Text(StageInfo.TaskTitle, Theme.TitleSize, bold: true, Align.Center);
        Add(
            "How do numbers come?", PasatPlusTrainingStageInfo.GetCueType(), (int)StageInfo.CueType,
            value => StageInfo.CueType = (TrainingCueType)value);
        Add(
            "How do you answer?", PasatPlusTrainingStageInfo.GetResponseType(), (int)StageInfo.ResponseType,
            value => StageInfo.ResponseType = (TrainingResponseType)value);

        // The list gets only names, and the number it returns is cast straight to the enum: 2 from
        // the first list becomes Cards. The choices must therefore stand in the order of the
        // enum's values.
        void Add(string question, List<ValueNamePair> choices, int chosen, Action<int> choose)
        {
            var row = page.Row("Choice", Theme.Gap);
            row.Text(question, Theme.ReadingSize).Node.Sized(width: 780);
            row.DropDown([.. choices.Select(choice => choice.Name)], chosen, choose).Node.Flexible();
        }
    }

    private IEnumerator<Wait?> PlayRun(int sums)
    {
        TrainingCue cue = null!;
        TrainingAnswer answer = null!;
        errors = 0;
        for (var number = 0; number < sums; number++)
        {
            // Moves on outside InOneGo, so a question that starts over keeps its sum.
            chain.Next();
            // The first sum of a run, or one after an absence, needs a new screen with both
            // numbers. Otherwise the last number is already known and only the new one comes:
            // after 4 and 5, a 3 asks for 5 + 3 = 8. Since number 0 goes through Begin, cue and
            // answer are set before Next uses them.
            yield return InOneGo(wasAway => wasAway || number == 0 ? Begin() : Next());
            if (!answer.IsRight(chain.Sum)) errors++;
            yield return Wait.For(answer.Mark(chain.Sum));
        }
        // Clears the run's screen before the next page is explained.
        Room.DestroyChildren();

        IEnumerator<Wait?> Begin()
        {
            // Removes what an interrupted showing left behind, so that there aren't two screens on
            // top of each other.
            Room.DestroyChildren();
            (cue, answer) = AddScreen(Room.Add("Trials").Fill());
            yield return Wait.For(cue.Begin(chain.Previous, chain.Current));
            yield return Wait.For(answer.Ask());
        }

        IEnumerator<Wait?> Next()
        {
            yield return Wait.For(cue.Next(chain.Current));
            yield return Wait.For(answer.Ask());
        }
    }

    private (TrainingCue Cue, TrainingAnswer Answer) AddScreen(Node room)
    {
        if (StageInfo.ResponseType == TrainingResponseType.NumberLine)
        {
            // Room for two cards and a margin of 100. The line takes this strip at the bottom, and
            // the numbers get all that is above it.
            var lineHeight = 2 * NumberLine.CardSize + 100;
            var below = room.Add("Answer").Anchor(default, new(1, 0), default, new(0, lineHeight));
            return (AddCue(room.Add("Task").Fill(0, lineHeight, 0, 0)), new LineAnswer(below));
        }
        var screen = new SumsScreen(room);
        return (
            AddCue(screen.Task),
            StageInfo.ResponseType == TrainingResponseType.NumPad
                ? new TypedAnswer(screen.Answer)
                : new PressedAnswer(screen.AddButtons(LeastButton, LargestSum)));
    }

    private TrainingCue AddCue(Node room) => StageInfo.CueType switch
    {
        TrainingCueType.Single => new EquationCue(room),
        TrainingCueType.Divided => new DividedCue(room),
        _ => new CardsCue(room),
    };
}
