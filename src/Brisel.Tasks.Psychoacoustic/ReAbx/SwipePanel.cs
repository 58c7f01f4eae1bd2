/*
 * Runs the swipe task block by block. PlayTrials deals out the targets of a block, has Present
 * play each card and wait for its swipe, logs it, and submits one pass or fail when the block
 * ends. The fields block and card are the position from which Sound, ReferenceCount and
 * ComingCards work, so they have to be set before those are read. SwipeView reports back by its
 * Answer and by ReplayWanted, whose handler leaves the wanted sound in a field for Present to pick
 * up.
 */
using Brisel.Shell;
using Quarl.Audio;
using Quarl.DataStructures.Generic;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>
/// Blocks of sounds, each a card that is swiped to the side of the targets or to the other. References of both may open a block. Who
/// sorts enough cards of a block as they should has passed it, and that is what the procedure learns.
/// </summary>
public sealed class SwipePanel : AssessmentPanel<IREABXTask>
{
    /// <summary>
    /// These number the sounds of a trial. The highest is 2, so SoundsInTrial has to be 3.
    /// </summary>
    private const int TargetReference = 0;
    private const int StandardReference = 1;
    private const int CardSound = 2;

    private static readonly LogRecord<SwipePanel> Record = new("Hearing tasks", "Swiped cards, after each card:")
    {
        { "Block", "Number of the block, from 0.", task => task.block },
        { "Trial", "Number of the card in its block, from 0. References come before that, and have -2 and -1.", task => task.card - task.ReferenceCount },
        { "StimulusCategory", "0 for a target, 1 for a standard.", task => task.isTarget ? 0 : 1 },
        { "ResponseCategory", "0 if the card was swiped to the side of the targets, 1 if to the other.", task => task.SaidTarget ? 0 : 1 },
        { "CorrectResponse", "Whether that was right.", task => task.SaidTarget == task.isTarget },
        { "PresentationTime", "ms since 1970", "When the card's sound began.", task => task.presentationTime },
        { "ResponseTime", "ms since 1970", "When the card was let go.", task => task.view.Answer!.Value.Time },
        { "Sound", "How the sound was made: what was drawn by chance, the calibration, and the volume of the device (1 is full).", task => task.Measurement.DescribeSound(task.Sound) },
    };

    private SwipeView view = null!;
    private int block;
    private int card;
    private bool isTarget;
    private double presentationTime;
    private int? wanted;

    protected override int SoundsInTrial => 3;

    /// <summary>
    /// Can be read only after a swipe, because ShowCard sets the answer to null and Value would
    /// then throw.
    /// </summary>
    private bool SaidTarget => view.Answer!.Value.IsTarget;

    private int ReferenceCount => CardsOf(block).Count(type => type != CardType.Trial);

    /// <summary>Which sound belongs to the card.</summary>
    private int Sound => CardsOf(block).ElementAt(card) switch
    {
        CardType.TargetCue => TargetReference,
        CardType.StandardCue => StandardReference,
        _ => CardSound,
    };

    /// <summary>All cards from the present one on, over the ends of blocks.</summary>
    private IEnumerable<CardType> ComingCards
    {
        get
        {
            // Has no end, so the reader has to stop by itself, as SwipeView does after its few
            // previews. Only the present block skips cards that are already dealt.
            for (var next = block; ; next++)
                foreach (var type in CardsOf(next).Skip(next == block ? card : 0)) yield return type;
        }
    }

    protected override IEnumerator<Wait?> PlayTrials()
    {
        view = new(Room, Task);
        view.ReplayWanted += reference => wanted = reference switch
        {
            true => TargetReference,
            false => StandardReference,
            null => Sound,
        };
        for (; ; block++)
        {
            var targetCount = Task.TargetsPerBlock;
            // One entry for each card to sort, true for targets: 5 of 10 by default. A target
            // count above the number of cards makes them all targets.
            var targets = new DepletableBag<bool>(Enumerable.Range(0, Task.TrialsPerBlock).Select(trial => trial < targetCount));
            BeginTrial(true, false, true);
            var correct = 0;
            for (card = 0; card < CardsOf(block).Count(); card++)
            {
                // Drawn here and not in Present, so that a card that comes again after an
                // interruption keeps its kind.
                isTarget = Sound == CardSound ? targets.PopNext() : Sound == TargetReference;
                yield return InOneGo(Present);
                // There may be no answer to log by now, and an unfinished block is not submitted.
                if (IsDone) yield break;
                Measurement.LogTrial(Record, this);
                if (Sound == CardSound && SaidTarget == isTarget) correct++;
            }
            Task.GetAlgorithm().SubmitTrialResult(correct >= Task.CorrectTrialThreshold);
        }
    }

    private static bool IsShown(PrecursorDisplay frequency, int block) =>
        frequency == PrecursorDisplay.Always || frequency == PrecursorDisplay.FirstBlock && block == 0;

    private IEnumerable<CardType> CardsOf(int block)
    {
        // This order is the order of play, and the logged numbers follow from it: with both
        // references, cards 0 and 1 become -2 and -1.
        if (IsShown(Task.ShowStandardCue, block)) yield return CardType.StandardCue;
        if (IsShown(Task.ShowTargetCue, block)) yield return CardType.TargetCue;
        for (var i = 0; i < Task.TrialsPerBlock; i++) yield return CardType.Trial;
    }

    /// <summary>The deck moves on, and then the next card is heard until it is swiped, if there is another.</summary>
    private IEnumerator<Wait?> Present(bool wasAway)
    {
        view.SetDirection(Task.SwipeTargetDirection, wasAway);
        if (Sound == CardSound) Measurement.RebuildSound(isTarget, CardSound);
        ShowParameters();
        var (begin, seconds) = (Time.Now, Task.InterStimulusInterval);
        // With a pause of 0 the loop is skipped, and with it the division by zero.
        while (Time.Now < begin + seconds)
        {
            view.Advance(ComingCards, (float)((Time.Now - begin) / seconds));
            yield return Wait.NextFrame;
        }
        if (AskWhetherDone(Task.GetAlgorithm())) yield break;

        yield return Wait.For(PrepareCentered(Sound));
        view.ShowCard(ComingCards);
        Player.Play();
        yield return Wait.Until(() => !double.IsNaN(Player.Onset) || !Player.IsPlaying);
        // Set once for the card, so replays leave the logged time alone.
        presentationTime = Player.Onset;
        while (true)
        {
            wanted = null;
            yield return Wait.Until(() => view.Answer is not null || wanted is not null);
            Player.Stop();
            if (!WasHeardWhole() || view.Answer is not null) yield break;
            yield return Wait.For(PrepareCentered(wanted!.Value));
            // The card can be swiped while the replay is being prepared. Then nothing is played,
            // and the next turn of the loop leaves at once.
            if (view.Answer is null) Player.Play();
        }
    }

    private IEnumerator<Wait?> PrepareCentered(int sound) =>
        Prepare(() => Measurement.GetSound(sound).Center(Task.MinimumStimulusInterval));
}
