/*
 * Runs Corsi blocks from the first explanation to the last page. Play sets up the shared fields,
 * then goes through Stages and calls Introduce with Practice or Assess for each. Those two play
 * their trials with PlayTrial, which shows a sequence, asks for the taps and leaves the outcome in
 * answer. Assess then logs it, asks the algorithm whether to go on and hands over the results,
 * while Practice shows a face and reports mistakes to Play.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The order matters: Full plays the stages as they stand here, and IsReverse takes all from
/// ReversePractice on as reverse.
/// </summary>
internal enum CorsiStage { ForwardPractice, ForwardSequence, ReversePractice, ReverseSequence }

/// <summary>
/// Places light up one after the other, and are then tapped in the same order, or in reverse. How long the sequence may be tells how
/// much somebody can keep in mind of what they have seen.
/// </summary>
public sealed partial class NeoCorsiBlocksPanel : TaskPanel<CorsiBlocksStageInfo>
{
    /// <summary>
    /// Practice is always two trials of three places, whatever the algorithm says.
    /// </summary>
    private const int PracticeTrials = 2;
    private const int PracticeLength = 3;

    // In seconds.
    private const double ItiDelay = 1;
    /// <summary>
    /// Waited both before and after a cue, so two cues are 0.5 + 0.5 = 1 second apart, and a
    /// sorting step comes on top of that.
    /// </summary>
    private const double BetweenCueDelay = 0.5;
    /// <summary>
    /// The sequencing task passes this to each of its two questions.
    /// </summary>
    private const double SelectionTime = 10;
    private const double DistractorTimeLimit = 5;
    private const double DefaultInstructionsTime = 5;
    private const double LongInstructionsBonusTime = 5;

    /// <summary>
    /// Play fills these fields before the first stage; the methods below rely on it.
    /// </summary>
    private ConfigurationOptions texts = null!;
    private CorsiBlocksLog log = null!;
    private CorsiBlocksView view = null!;
    private SortingDistractor distractor = null!;
    private CorsiSequences sequences = null!;
    private FeedbackFace face = null!;
    private Label indicator = null!;
    /// <summary>
    /// The outcome of the last completed trial. PlayTrial sets it as its last step, so it must only
    /// be read once a trial has ended.
    /// </summary>
    private CorsiBlocksAnswer answer = null!;

    private SequenceScreen Screen => view.Screen;

    private IEnumerable<CorsiStage> Stages
    {
        get
        {
            CorsiStage[] stages = StageInfo.CorsiMode switch
            {
                CorsiMode.Basic => [CorsiStage.ForwardPractice, CorsiStage.ForwardSequence],
                CorsiMode.BasicBackwards => [CorsiStage.ReversePractice, CorsiStage.ReverseSequence],
                _ => Enum.GetValues<CorsiStage>(),
            };
            // Drops the first practice only. Full then gives ForwardSequence, ReversePractice,
            // ReverseSequence.
            return StageInfo.EnableTutorial ? stages : stages.Skip(1);
        }
    }

    protected override QuitWords QuitWords => QuitWords.OfBattery;

    protected override IEnumerator<Wait?> Play()
    {
        // Must come before the view is made and the first text is filled, as both go by the
        // stimulus type.
        if (StageInfo.CorsiTask == CorsiTask.SequencingCorsi && StageInfo.CorsiStimulusType is CorsiStimulusType.Blocks or CorsiStimulusType.Gophers)
        {
            Log.Warning($"Nobody could tell two kinds of {StageInfo.CorsiStimulusType} apart. The task shows dogs and monkeys.");
            StageInfo.CorsiStimulusType = CorsiStimulusType.DogsAndMonkeys;
        }
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        log = new(StageInfo, ScriptContext);
        sequences = StageInfo.Sequence.Create();
        view = new(Room, StageInfo);
        face = new(Room);
        distractor = new(Room);
        indicator = Room.Text("", Theme.TextSize);
        indicator.Tint = Theme.Muted;
        indicator.Node.Anchor(new(0, 1), new(0.3f, 1), new(0, -80), default);
        QuitButton.SetText(texts.QuitButton);
        Screen.ClearButton.SetText(texts.ClearButton);
        // The view has its own handler for taps; this one lets people finish as soon as something
        // is tapped.
        Screen.Tapped += _ => AllowDone(texts.DoneButton);
        StageInfo.TimeStarted = Epoch.Time;
        StageInfo.StimulusType = $"{StageInfo.CorsiStimulusType}";
        StageInfo.CorsiTaskOutput = $"{StageInfo.CorsiTask}";
        // A direction that isn't played keeps -1, which tells it apart from a measured span.
        StageInfo.LongestForwardSequenceLength = StageInfo.LongestReverseSequenceLength = -1;

        // One repeat for the whole task, not per direction: in Full, a mistake in the forward
        // practice uses it up, and the reverse practice then comes only once. Mistakes in the
        // repeat have no effect.
        var mayRepeat = true;
        foreach (var stage in Stages)
        {
            if (!IsPractice(stage))
            {
                yield return Wait.For(Introduce(stage, again: false));
                yield return Wait.For(Assess(stage));
                continue;
            }
            var errors = 0;
            yield return Wait.For(Introduce(stage, again: false));
            yield return Wait.For(Practice(stage, () => errors++));
            if (errors == 0 || !mayRepeat) continue;
            mayRepeat = false;
            yield return Wait.For(Introduce(stage, again: true));
            yield return Wait.For(Practice(stage, () => errors++));
        }
        yield return ShowScore();
    }

    private static bool IsPractice(CorsiStage stage) => stage is CorsiStage.ForwardPractice or CorsiStage.ReversePractice;

    private static bool IsReverse(CorsiStage stage) => stage >= CorsiStage.ReversePractice;

    /// <summary>
    /// Only the sorted animals enter the results here; nothing is logged, and hits, misses and
    /// spans stay untouched.
    /// </summary>
    private IEnumerator<Wait?> Practice(CorsiStage stage, Action err)
    {
        yield return Wait.For(Pause());
        for (var trial = 0; trial < PracticeTrials; trial++)
        {
            // Gets a function rather than a running trial, so that PlayTrial can be started
            // afresh.
            yield return InOneGo(() => PlayTrial(stage, trial, PracticeLength));
            CountSorted();
            if (!answer.Correctness.IsPerfect) err();
            Screen.Visible = false;
            // The face also fills the gap between two trials, so no Pause is needed here.
            yield return face.Show(answer.Correctness.IsPerfect, ItiDelay);
            Screen.Visible = true;
        }
    }

    private IEnumerator<Wait?> Assess(CorsiStage stage)
    {
        // Starts the algorithm over, so that in Full the reverse assessment doesn't go on from the
        // forward one.
        StageInfo.Algorithm.Initialize();
        yield return Wait.For(Pause());
        var goesOn = true;
        for (var trial = 0; goesOn; trial++)
        {
            yield return InOneGo(() => PlayTrial(stage, trial, StageInfo.Algorithm.Difficulty));
            log.Write(answer);
            // Must come before Threshold is read, so that the span includes this trial. It is
            // stored after every trial, not just at the end, because HandOver follows each time.
            goesOn = StageInfo.Algorithm.SubmitTrialResult(answer.Correctness.IsPerfect);
            if (IsReverse(stage)) StageInfo.LongestReverseSequenceLength = StageInfo.Algorithm.Threshold;
            else StageInfo.LongestForwardSequenceLength = StageInfo.Algorithm.Threshold;
            CountSorted();
            Count();
            // Whoever stops after this has results.
            HandOver();
            yield return Wait.For(Pause());
        }
    }

    private IEnumerator<Wait?> Pause()
    {
        Screen.Visible = false;
        yield return Wait.Shown(ItiDelay);
        Screen.Visible = true;
    }

    /// <summary>
    /// Plays one trial and leaves its outcome in answer, as an iterator can't return one. The
    /// places shown gather in view.Cues, which the next Begin empties.
    /// </summary>
    private IEnumerator<Wait?> PlayTrial(CorsiStage stage, int number, int length)
    {
        // Drawn here, so that a trial that is repeated after an interruption has a new sequence.
        var sequence = sequences.Next(length);
        var presentationTime = 0d;
        // One entry per sorted animal: true for right, false for wrong, null for not in time. A
        // repeated trial starts with a new list.
        List<bool?> sorted = [];
        view.Begin();
        try
        {
            foreach (var place in sequence)
            {
                Screen.Title = Fill(texts.WatchStimulusDesc);
                Screen.DoneButton.SetText(texts.WatchButton);
                presentationTime = Epoch.Time;
                yield return Wait.Shown(BetweenCueDelay);
                yield return Wait.For(view.Cue(place, BetweenCueDelay));
                if (StageInfo.CorsiTask == CorsiTask.ComplexCorsi) yield return Wait.For(Distract(sorted));
            }

            var responseStartTime = Epoch.Time;
            Screen.Title = Fill(texts.YourTurnStimulusDesc);
            Screen.DoneButton.SetText(texts.YourTurnButton);
            // Makes a new list for the reverse. Reversing view.Cues in place would also turn round
            // the letters that are stored below in the order shown.
            var target = IsReverse(stage) ? Enumerable.Reverse(view.Cues).ToList() : view.Cues;
            Correctness correctness;
            IReadOnlyList<int> taps;
            if (StageInfo.CorsiTask == CorsiTask.SequencingCorsi)
            {
                view.FillOthers(sequence);
                yield return Wait.For(AskFor(dogs: false));
                // Copied before NextStep, so that the first answer is kept when the second is
                // asked for.
                var others = Screen.Taps.ToArray();
                Screen.NextStep();
                yield return Wait.For(AskFor(dogs: true));
                taps = [.. others, .. Screen.Taps];
                // Each kind is judged on its own, in the order of the target. With dog 2, monkey 5
                // and dog 7 in reverse, the right answers are 5 and then 7, 2.
                correctness = Judge(target.Where(cue => !cue.IsDog), others) + Judge(target.Where(cue => cue.IsDog), Screen.Taps);
            }
            else
            {
                view.Offer();
                yield return Screen.Ask(SelectionTime, eachAction: true);
                taps = [.. Screen.Taps];
                correctness = Judge(target, taps);
            }
            answer = new(
                StageInfo.CorsiTask, stage, number, sequence, string.Concat(view.Cues.Select(cue => view.GetLetter(cue.IsDog))), presentationTime,
                responseStartTime, taps, Screen.ClearCount, [.. Screen.Actions, Screen.End!.Value], correctness, sorted);
        }
        finally
        {
            // In finally, so that a trial that is broken off also leaves the screen ready for the
            // next. AskFor may have changed the title and the clear button.
            Screen.Title = texts.CorsiBlocksTitle;
            Screen.ClearButton.SetText(texts.ClearButton);
            Screen.Board.ClearNumbers();
            view.End();
        }
    }

    private static Correctness Judge(IEnumerable<(int Place, bool IsDog)> target, IReadOnlyList<int> taps) =>
        CorrectnessChecker.Check([.. target.Select(cue => cue.Place)], taps, stopsAtStranger: false);

    /// <summary>Asks where the animals of one kind were.</summary>
    private IEnumerator<Wait?> AskFor(bool dogs)
    {
        // Dogs or not is all the caller says; which other animal is meant follows from the
        // stimulus type.
        var (select, clear) = dogs ? (texts.SelectDogs, texts.ClearDogs)
            : StageInfo.CorsiStimulusType == CorsiStimulusType.DogsAndMonkeys ? (texts.SelectMonkeys, texts.ClearMonkeys)
            : (texts.SelectGophers, texts.ClearGophers);
        Screen.Title = select;
        Screen.DoneButton.SetText(select);
        Screen.ClearButton.SetText(clear);
        view.Offer(dogs);
        var pictures = Screen.AddBesideTitle(dogs ? Drawings.DogFace : view.OtherAnimal);
        try
        {
            yield return Screen.Ask(SelectionTime, eachAction: true);
        }
        finally
        {
            // Removed after each question, so that the dogs aren't asked for beside the picture of
            // the other animal.
            foreach (var picture in pictures) picture.Destroy();
        }
    }

    private void AllowDone(string text)
    {
        Screen.DoneButton.SetText(text);
        Screen.DoneButton.Interactable = true;
    }

    private IEnumerator<Wait?> Distract(List<bool?> sorted)
    {
        Screen.Visible = false;
        try
        {
            yield return Wait.For(distractor.Play(texts.DragButton, DistractorTimeLimit));
        }
        finally
        {
            Screen.Visible = true;
        }
        // Reached only when the sorting ran to its end, so a broken-off one adds nothing.
        sorted.Add(distractor.IsCorrect);
    }

    /// <summary>
    /// Called after practice trials as well as assessment trials, unlike Count.
    /// </summary>
    private void CountSorted()
    {
        StageInfo.DistractorHits += answer.Sorted.Count(isCorrect => isCorrect == true);
        StageInfo.DistractorMisses += answer.Sorted.Count(isCorrect => isCorrect == false);
        StageInfo.DistractorNoResponse += answer.Sorted.Count(isCorrect => isCorrect is null);
    }

    private void Count()
    {
        var (isPerfect, inPlace, outOfPlace) = answer.Correctness;
        StageInfo.NumCorrectResponsesInCorrectSpot += inPlace;
        StageInfo.NumCorrectResponsesInWrongSpot += outOfPlace;
        // Sequence 3, 7, 1 tapped as 3, 1, 7 has one place at its turn and two elsewhere: 1 + 2 =
        // 3, the full length, so it counts here and yet is a miss.
        if (inPlace + outOfPlace == answer.Sequence.Count) StageInfo.TotalImperfectSequence++;
        if (answer.Taps.Count == 0) StageInfo.TotalNoResponse++;
        if (isPerfect) StageInfo.TotalHits++;
        else StageInfo.TotalMisses++;
    }
}
