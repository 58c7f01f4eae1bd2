/*
 * Asks which of two planets a caller lives on, scores the answers and keeps them until they can be
 * logged. Ask draws a question, shows it, waits for the answer and appends a Signal to the list.
 * Write later logs the signals from `written` onward together with their section, while Rewind
 * drops just those. The counts and the percentage run over the whole list, logged or not, so they
 * carry on from section to section for as long as the same object is used.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.DataStructures.Generic;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>
/// Somebody calls for help from space, an astronaut or an alien: on which of two planets do they live? It is easy, and yet it keeps
/// people from repeating to themselves what they have to remember.
/// </summary>
internal sealed class DistressSignals
{
    /// <summary>
    /// Compared with "less than": 4 right of 5 gives 80 and keeps the normal color, 3 of 4 gives 75
    /// and is shown in the danger color.
    /// </summary>
    private const int EnoughPercent = 80;

    /// <summary>
    /// The last entry reads the signal's section, which is null in the list. Log a signal only
    /// through Write, which fills it in.
    /// </summary>
    private static readonly LogRecord<Signal> Trial = new("RUDirComplexCorsiDistractionTrial", "After each question:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "Trial", "During which sequence of the section it was asked, from 0.", signal => signal.SequenceNumber },
        { "StimNumber", "After which of its places, from 0.", signal => signal.PlaceNumber },
        { "IsAlien", "Whether it was about the alien.", signal => signal.Question.IsAlien },
        { "AlienPlanetOnLeftSide", "Whether the alien's planet was on the left.", signal => signal.Question.IsAlienPlanetLeft },
        { "StartTime", "ms since 1970", "When the display showed the question.", signal => signal.Reaction.PresentationTime },
        {
            "FirstClickTime", "ms since 1970", "When a planet was pressed; -1 without an answer.",
            signal => signal.IsAnswered ? signal.Reaction.ResponseTime : -1, signal => signal.IsAnswered
        },
        { "ResponseTime", "ms since 1970", "The same; without an answer, when its time was up.", signal => signal.Reaction.ResponseTime },
        {
            "DwellTime", "ms", "From the press until the question was gone; -1 without an answer.",
            signal => signal.IsAnswered ? signal.GoneTime - signal.Reaction.ResponseTime : -1, signal => signal.IsAnswered
        },
        { "TimeOut", "Whether there was no answer in time.", signal => !signal.IsAnswered },
        { "CorrectlyAnswered", "Whether it was the right planet.", signal => signal.IsCorrect },
        { "AccuracyAfterAnswer", "Per cent of right answers so far, this one among them.", signal => signal.Accuracy },
        signal => signal.Section!,
    };

    /// <summary>
    /// Caller and side come from two separate bags, so each is balanced by itself but their
    /// combinations aren't.
    /// </summary>
    private readonly DepletableBag<bool> aliens = new([true, true, true, false, false, false], autoRefill: true);

    private readonly DepletableBag<Direction> homes = new(
        [Direction.Left, Direction.Left, Direction.Left, Direction.Right, Direction.Right, Direction.Right], autoRefill: true);

    /// <summary>
    /// In the order they were asked. Those before index `written` are in the log already.
    /// </summary>
    private readonly List<Signal> signals = [];
    /// <summary>
    /// Never more than the list holds: Write stops at its end, and Rewind removes only what lies
    /// behind this index.
    /// </summary>
    private int written;

    /// <param name="Home">Where the right planet is.</param>
    public readonly record struct Question(bool IsAlien, Direction Home)
    {
        /// <summary>
        /// True when the alien calls and lives on the left, or when the astronaut calls and lives
        /// on the right. An astronaut with Home Right gives false == false, so Earth is on the
        /// right and the alien's planet on the left.
        /// </summary>
        public bool IsAlienPlanetLeft => IsAlien == (Home == Direction.Left);
    }

    public int Hits => signals.Count(signal => signal.IsCorrect);

    /// <summary>
    /// Wrong presses only. Hits, Misses and NoResponses don't overlap and add up to the number of
    /// signals.
    /// </summary>
    public int Misses => signals.Count(signal => signal is { IsAnswered: true, IsCorrect: false });

    public int NoResponses => signals.Count(signal => !signal.IsAnswered);

    /// <summary>Whether some aren't written down yet.</summary>
    public bool AreWaiting => written < signals.Count;

    /// <summary>
    /// Whole-number division rounds down, so 2 of 3 gives 66. Before the first answer it is 100,
    /// which also avoids a division by zero.
    /// </summary>
    private int Accuracy => signals is [] ? 100 : 100 * Hits / signals.Count;

    /// <summary>Puts a question on the screen, without its answers taking anything yet.</summary>
    public static ChoiceScreen Show(Node room, Question question, bool isExample)
    {
        var (earth, planet) = (new AnswerLook(Pictures.Earth, Color.White), new AnswerLook(Pictures.AlienPlanet, Color.White));
        var (left, right) = question.IsAlienPlanetLeft ? (planet, earth) : (earth, planet);
        var screen = new ChoiceScreen(room, left, right, isExample);
        AddCaller(screen.Stimulus, question.IsAlien).At(Align.Center, new(0, -40), new(460));
        return screen;
    }

    /// <summary>Shows on a page who lives where.</summary>
    public static void AddExample(Node page)
    {
        var row = page.Row("Homes", Theme.Edge * 2, Margins.All(Theme.Gap), Align.Center);
        foreach (var isAlien in new[] { false, true })
        {
            var home = row.Row("Home", Theme.Gap, alignment: Align.Center);
            AddCaller(home, isAlien).Sized(200, 200);
            var arrow = home.Image(Drawings.Arrow, "Arrow");
            arrow.Tint = Theme.Muted;
            // The negative width mirrors the arrow left to right.
            arrow.Node.Sized(80, 80).Scale = new(-1, 1);
            home.Image(isAlien ? Pictures.AlienPlanet : Pictures.Earth, "Planet").Node.Sized(200, 200);
        }
    }

    /// <summary>Forgets the questions that weren't written down: what they belonged to begins anew.</summary>
    public void Rewind() => signals.RemoveRange(written, signals.Count - written);

    /// <param name="sequenceNumber">Which sequence is interrupted.</param>
    /// <param name="placeNumber">After which of its places.</param>
    public IEnumerator<Wait?> Ask(Node room, double seconds, int sequenceNumber = 0, int placeNumber = 0)
    {
        // Drawn when the iterator starts to run, not when Ask is called. Rewind doesn't put the
        // draws back.
        var question = new Question(aliens.PopNext(), homes.PopNext());
        // The question and the score hang on this one node, so that a single Destroy removes them.
        var place = room.Add("Signal").Fill();
        try
        {
            var screen = Show(place, question, isExample: false);
            var score = place.Text($"{Accuracy}%", Theme.HeadingSize, bold: true, Align.Center);
            score.Node.At(Align.UpperCenter, new(0, -50), new(400, 100));
            score.Tint = Accuracy < EnoughPercent ? Theme.Danger : Theme.Text;
            yield return screen.Answers.Ask(seconds);
            // Added only after the wait, so a question broken off midway leaves no entry. The time
            // taken here counts as when the question was gone, as its node is destroyed right
            // after.
            signals.Add(new(question, sequenceNumber, placeNumber, screen.Answers.Reaction, Epoch.Time));
            // The percentage has to include this answer, so the signal must be in the list before
            // it is worked out. One right and then one wrong store 100 and 50.
            signals[^1] = signals[^1] with { Accuracy = Accuracy };
        }
        finally
        {
            place.Destroy();
        }
    }

    /// <param name="section">To which the latest questions belong.</param>
    public void Write(SectionLog log, SectionLog section)
    {
        // The index moves on after each signal is logged, so a second call doesn't repeat any. The
        // section goes into a copy, and the list stays as it was.
        for (; written < signals.Count; written++) log.Write(Trial, signals[written] with { Section = section });
    }

    private static Node AddCaller(Node parent, bool isAlien) =>
        isAlien ? Alien.Add(parent, isYellow: false) : parent.Image(Pictures.Astronaut, "Astronaut").Node;

    private sealed record Signal(Question Question, int SequenceNumber, int PlaceNumber, Reaction<Direction> Reaction, Moment GoneTime)
    {
        public int Accuracy { get; init; }

        public SectionLog? Section { get; init; }

        public bool IsAnswered => Reaction.Response is not null;

        /// <summary>
        /// Without an answer Response is null, which equals neither side, so it counts as not
        /// correct.
        /// </summary>
        public bool IsCorrect => Reaction.Response == Question.Home;
    }
}
