/*
 * Runs the letter-number task from the first explanation to the last page, as a chain of
 * coroutines that `Play` starts in order: practice, calibration, assessment. Each phase runs its
 * trials through `Try`, which presents a sequence and then waits for the digits and the letters.
 * The phases share `trial`, which the keyboard handlers edit while the coroutine waits, and
 * `span`, which the calibration leaves behind for the assessment. Only trials that go through
 * `TryForScore` reach the score, from which the log, the outputs and the last page are filled.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Digits and letters come one by one, in a jumble, and are to be typed in order: the digits first, then the letters. So they have
/// to be kept in mind and sorted at once. The task finds out how many somebody can just do, and then tries lengths around that.
/// </summary>
public sealed partial class LetterNumberSpanPanel : TaskPanel<LetterNumberStageInfo>
{
    /// <summary>
    /// With five practice sequences, the third mistake brings the practice back. This is checked
    /// once, so the second round leads on whatever its result.
    /// </summary>
    private const int AllowedErrorsForPractice = 2;

    /// <summary>Who fails at less than this goes on all the same: it may have been a slip.</summary>
    private const int ShortestSpan = 4;

    /// <summary>
    /// Checked after the first trial of a length, so the calibration can still ask for one sequence
    /// of 15 before it stops.
    /// </summary>
    private const int LongestSpan = 14;

    // In seconds.
    private const double StartEncodingDelay = 1;
    /// <summary>
    /// With the delay below, each character takes 1.5 seconds. Six characters and the delay at the
    /// start make 1 + 6 * 1.5 = 10 seconds before the digits can be typed.
    /// </summary>
    private const double TimePerCharacter = 1;
    private const double InterCharacterDelay = 0.5;
    private const double SubmitPause = 0.5;
    private const double InterTrialInterval = 0.5;
    private const double LongIti = 2;

    private readonly LetterNumberScore score = new();
    private ConfigurationOptions texts = null!;
    private LetterNumberView view = null!;
    private LetterNumberLog log = null!;
    private QuarlClipPlayer player = null!;
    /// <summary>
    /// Replaced at each attempt. The keyboard handlers read the field anew at each key, so they act
    /// on the current trial without being attached again.
    /// </summary>
    private LetterNumberTrial trial = null!;
    private int practiceErrors;
    /// <summary>
    /// A field and not a local, because `Assess` needs the length at which `Calibrate` stopped.
    /// </summary>
    private int span;

    /// <summary>The characters as they are spoken; empty when they are shown.</summary>
    private Dictionary<char, IQuarlStream> voice = [];

    /// <summary>Whether nobody can foresee how long the next sequence of the assessment is.</summary>
    public bool ShuffleTest { get; set; } = true;

    /// <summary>
    /// Goes by the recordings that were found, not by the setting, so the texts, the log and the
    /// presentation agree when the voice falls back to showing.
    /// </summary>
    private bool IsSpoken => voice.Count > 0;

    protected override IEnumerator<Wait?> Play()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        player = Node.Add<QuarlClipPlayer>();
        // Must be over before the log is made and the first text is chosen, since both depend on
        // `IsSpoken`.
        yield return Wait.For(FindVoice());
        log = new(StageInfo, ScriptContext, IsSpoken);
        view = new(Room);
        view.Keyboard.Typed += character => Edit(() => trial.Type(character));
        view.Keyboard.Deleted += () => Edit(trial.Delete);
        // Ends the current entry, for which `Fill` is waiting. The typed text stays as it is, so
        // nothing is redrawn.
        view.Keyboard.Done += () => trial.EndEntry();

        yield return Explain(texts.IntroTitleField, IsSpoken ? texts.IntroTextFieldAudio : texts.IntroTextField, texts.IntroPlayButtonText);
        yield return Explain(texts.PracticeTitleField, texts.PracticeTextField, texts.PracticePlayButtonText);
        yield return Wait.For(Practice());
        if (practiceErrors > AllowedErrorsForPractice)
        {
            yield return Explain(
                texts.PracticeTitleField, texts.PracticeRemedialTextField + texts.PracticeTextField, texts.PracticePlayButtonText);
            yield return Wait.For(Practice());
        }

        yield return Explain(
            texts.CalibrationTitleField, IsSpoken ? texts.CalibrationTextFieldAudio : texts.CalibrationTextField,
            texts.CalibrationPlayButtonText);
        yield return Wait.For(Calibrate());

        yield return Explain(texts.AssessmentTitleField, AssessmentText, texts.AssessmentPlayButtonText);
        yield return Wait.For(Assess());

        // Comes before the last page, so the outputs are set even when that page is skipped.
        StageInfo.NotifyStats(score);
        if (!StageInfo.SkipEndScreen) yield return Conclude(texts.FinishTitleField, StageInfo.ShowScore ? FinishText : "", texts.FinishQuitButtonText);
    }

    /// <summary>
    /// The log is still null if the task is left while the recordings load; then there is nothing
    /// to write.
    /// </summary>
    protected override void WriteResults() => log?.LogEnd(score);

    protected override void OnPaused() => player.Stop();

    /// <summary>The battery goes on.</summary>
    protected override void Quit() => BatteryManager.SkipStage();

    private string AssessmentText => (ShuffleTest, IsSpoken) switch
    {
        (true, true) => texts.AssessmentShuffleTextFieldAudio,
        (true, false) => texts.AssessmentShuffleTextField,
        (false, true) => texts.AssessmentTextFieldAudio,
        (false, false) => texts.AssessmentTextField,
    };

    /// <remarks>Nobody gets on without an answer.</remarks>
    private string FinishText =>
        texts.FinishTextField.Replace("{H}", $"{score.Hits}").Replace("{M}", $"{score.Misses}").Replace("{N}", "0");

    /// <summary>Where a recording is missing, all characters are shown.</summary>
    private IEnumerator<Wait?> FindVoice()
    {
        if (!StageInfo.EnableAudio) yield break;
        var characters = string.Concat([.. LetterNumberKeyboard.Numbers, .. LetterNumberKeyboard.Letters]);
        var tracks = LetterNumberLibrary.GetTracks(characters, StageInfo.AudioGender, StageInfo.AudioSoundLevel);
        yield return tracks;
        // One missing recording is enough to give up the voice, so no sequence is half spoken and
        // half shown. `voice` is set only after this check and otherwise stays empty.
        if (tracks.Result.Count < characters.Length)
        {
            Log.Warning("Letters or numbers have no recording, so the sequences are shown instead of spoken.");
            yield break;
        }
        voice = tracks.Result;
        yield return Wait.For(AwaitSound());
    }

    /// <summary>
    /// Calls `Try` directly, so these trials are logged but do not count for the score. Only here
    /// does the participant see whether an answer was right, and a wrong one leaves the correction
    /// up for 2 seconds instead of 0.5.
    /// </summary>
    private IEnumerator<Wait?> Practice()
    {
        yield return Wait.Shown(InterTrialInterval);
        foreach (var (number, sequence) in LetterNumberSequences.Practice.Index())
        {
            yield return Wait.For(Try("Practice", number, () => sequence));
            if (!trial.IsCorrect) practiceErrors++;
            view.ShowCorrection(trial);
            yield return view.Face.Show(trial.IsCorrect, trial.IsCorrect ? InterTrialInterval : LongIti);
            view.Clear();
        }
    }

    /// <summary>Two sequences of each length, until both are wrong.</summary>
    private IEnumerator<Wait?> Calibrate()
    {
        var sequences = new LetterNumberSequences();
        var number = 0;
        yield return Wait.Shown(InterTrialInterval);
        // The loop has no condition of its own and ends only in its body. If both sequences of
        // length 6 fail, `span` stays 6 for the assessment.
        for (span = LetterNumberScore.StartingSequenceLength; ; span++)
        {
            yield return Wait.For(TryForScore("Calibration", number++, () => sequences.Next(span)));
            if (span > LongestSpan) yield break;
            var failed = !trial.IsCorrect;
            yield return Wait.For(TryForScore("Calibration", number++, () => sequences.Next(span)));
            if (failed && !trial.IsCorrect && span >= ShortestSpan) yield break;
        }
    }

    private IEnumerator<Wait?> Assess()
    {
        log.AssessmentBegins();
        // `Math.Clamp` would throw if the minimum were set above the maximum; here the maximum
        // wins. With 4 and 8, a span of 11 becomes 8.
        var target = Math.Min(Math.Max(span, StageInfo.MinSequenceLength), StageInfo.MaxSequenceLength);
        PlayerData.SetInt("LNTargetLength", target);
        // Three sequences each, from two below the target to one above: a target of 6 gives 4, 5,
        // 6 and 7, twelve in all. The clamp keeps extreme settings from overflowing `Range`, and
        // `Next` pulls lengths outside 1 to 18 back in.
        int[] lengths = [.. from length in Enumerable.Range(Math.Clamp(target, 0, LetterNumberSequences.LongestSequence + 2) - 2, 4) from _ in Enumerable.Range(0, 3) select length];
        if (ShuffleTest) lengths.Shuffle();

        var sequences = new LetterNumberSequences();
        yield return Wait.Shown(InterTrialInterval);
        foreach (var (number, length) in lengths.Index())
        {
            yield return Wait.For(TryForScore("Assessment", number, () => sequences.Next(length)));
        }
    }

    private IEnumerator<Wait?> TryForScore(string stage, int number, Func<string> nextSequence)
    {
        yield return Wait.For(Try(stage, number, nextSequence));
        // The stage name is also what the log writes, so renaming the assessment means changing
        // this comparison too.
        score.Count(trial, isAssessment: stage == "Assessment");
        yield return Wait.Shown(InterTrialInterval);
    }

    /// <param name="nextSequence">Asked again when the trial was interrupted: a sequence that was seen twice is easier.</param>
    private IEnumerator<Wait?> Try(string stage, int number, Func<string> nextSequence)
    {
        // Each attempt builds a new trial under the same number, so no keys or times of a broken
        // attempt are left over.
        yield return InOneGo(() =>
        {
            trial = new(stage, number, nextSequence());
            return PresentAndAsk();
        });
        log.LogTrial(trial);
    }

    private IEnumerator<Wait?> PresentAndAsk()
    {
        // The `finally` block also runs when the coroutine is left early or disposed, so no
        // character or pad stays on the screen.
        try
        {
            yield return Wait.Shown(StartEncodingDelay);
            for (var i = 0; i < trial.Sequence.Length; i++)
            {
                Present(trial.Sequence[i]);
                var onset = new Onset();
                yield return onset;
                if (i == 0) trial.PresentationStartTime = onset.EpochTime();
                yield return onset.After(TimePerCharacter);
                // For a spoken sequence, the time the voice began replaces the time of the frame.
                // It is read after the character's second, when the clip has had time to start.
                if (i == 0 && double.IsFinite(player.Onset)) trial.PresentationStartTime = player.Onset;
                view.HideCharacter();
                yield return Wait.Shown(InterCharacterDelay);
                // A sequence that was not heard whole is not asked for: this leaves before the pad
                // opens and before `Submit`.
                if (IsSpoken && !WasSpokenWhole(player)) yield break;
            }

            yield return Wait.For(Fill(trial.Numbers, view.OpenNumbers));
            yield return Wait.For(Fill(trial.Letters, view.OpenLetters));
            view.ClosePad();
            // `ResponseTime` includes this half second, because the trial is submitted after it.
            yield return Wait.Shown(SubmitPause);
            trial.Submit();
        }
        finally
        {
            view.Clear();
        }
    }

    private void Present(char character)
    {
        if (!IsSpoken)
        {
            view.ShowCharacter(character);
            return;
        }
        view.ShowListening();
        player.PlayAnew(voice[character]);
    }

    /// <summary>
    /// The entry becomes the current one before the pad opens, so that the first key already goes
    /// to it. An `EndTime` of 0 means that "Done" is still to come.
    /// </summary>
    private IEnumerator<Wait?> Fill(LetterNumberEntry entry, Action openPad)
    {
        trial.Begin(entry);
        openPad();
        var onset = new Onset();
        yield return onset;
        entry.StartTime = onset.EpochTime();
        yield return Wait.Until(() => entry.EndTime > 0);
    }

    private void Edit(Action edit)
    {
        edit();
        view.ShowTyped(trial);
    }
}
