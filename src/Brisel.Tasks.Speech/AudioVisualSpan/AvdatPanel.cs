/*
 * Runs the whole test as nested iterators that yield what to wait for. Play prepares texts,
 * levels, view and recordings, then goes through the lengths; for each trial Present draws the
 * sequences, ShowItems plays and shows them, and TakeAnswer collects the keys until Submit or the
 * time limit. These share the field `trial`: Present replaces it, the keyboard's handlers and
 * TakeAnswer fill it, and Play logs it when Present is over.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>
/// Digits are heard, letters are seen, or both at once, and those that are asked for are to be typed in their order. The sequences become
/// longer until too few come back right.
/// </summary>
public sealed partial class AvdatPanel : ListeningPanel<AvdatStageInfo>
{
    /// <summary>In dB SPL.</summary>
    private const double Level = 65;

    /// <summary>What there is to see while digits are only heard.</summary>
    private const char Placeholder = 'X';

    /// <summary>10 ms.</summary>
    private const int FadeFrames = IQuarlStream.StandardRate / 100;

    private readonly Dictionary<char, IQuarlStream> voice = [];
    private ConfigurationOptions texts = null!;
    private AvdatView view = null!;
    /// <summary>
    /// Null until the levels are settled; leaving before that writes no results, as WriteResults
    /// then does nothing.
    /// </summary>
    private AvdatLog? log;
    private AvdatTrial trial = null!;

    private bool IsDual => StageInfo.AvdatModalityType is AvdatDualModalityType;

    private double ShowTime => StageInfo.ItemShowTimeMS / 1000.0;

    private double BlankTime => StageInfo.ItemBlankTimeMS / 1000.0;

    protected override IEnumerator<Wait?> Play()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(texts.QuitButtonText);
        var isHeard = AvdatSequenceGenerator.Kinds.Any(kind => StageInfo.AvdatModalityType.CountTrials(kind) > 0 && Hears(kind));
        if (isHeard) yield return Wait.For(AwaitLevels());
        log = new(StageInfo, ScriptContext);
        view = new(Room, texts.DeleteButtonText, texts.SubmitButtonText);
        // Attached once for the session. The handlers read the field when a key comes, so they
        // reach the trial that is current then.
        view.Keyboard.Typed += character => Edit(() => trial.Type(character));
        view.Keyboard.Deleted += () => Edit(trial.Delete);
        view.Keyboard.Done += () => trial.End(timedOut: false);
        if (isHeard) yield return Work.Run(LoadVoice);

        var number = 0;
        for (var length = StageInfo.StartingLength; length <= StageInfo.MaximumLength; length++)
        {
            var (hits, misses) = (0, 0);
            foreach (var kind in AvdatSequenceGenerator.Generate(StageInfo.AvdatModalityType))
            {
                number++;
                // The function makes a new Present at each call, and with it new sequences and a
                // new trial under the same number. What the field holds afterwards is logged.
                yield return InOneGo(() => Present(number, kind, length, pauses: number > 1));
                log.LogTrial(trial);
                if (trial is { IsCorrect: true, TimedOut: false }) hits++;
                else misses++;
            }
            // With a minimum length of 5, one hit needed and 3 trials, three misses at length 4
            // still lead to 5; three at 5 end the test. A length without misses leads on, whatever
            // number of hits is asked for.
            if (length >= StageInfo.MinimumLength && misses > 0 && hits < StageInfo.AvdatModalityType.MinimumCorrectTrials) break;
        }
    }

    protected override void WriteResults() => log?.LogEnd();

    /// <summary>Each digit as it is spoken. A key whose text is no digit speaks its place on the pad.</summary>
    private void LoadVoice()
    {
        foreach (var (index, key) in texts.Numbers.Index())
        {
            // Key `7` gives 7 wherever it stands; key `B` in second place gives 2.
            var digit = char.IsAsciiDigit(key) ? key - '0' : index + 1;
            var track = AVDATLibrary.GetDigitTrack(digit, StageInfo.AvdatLanguage)
                ?? throw new StreamCompositionException($"The recording of the digit {digit} is missing or can't be read.");
            voice[key] = FinishedSound.AtLevel(track, Level);
        }
    }

    private bool Hears(AvdatTrialKind kind) => IsDual || kind.StimulusType == AvdatStimulusType.Auditory;

    private bool Sees(AvdatTrialKind kind) => IsDual || kind.StimulusType == AvdatStimulusType.Visual;

    private IEnumerator<Wait?> Present(int number, AvdatTrialKind kind, int length, bool pauses)
    {
        var digits = Hears(kind) ? Draw(texts.Numbers, length) : "";
        var letters = Sees(kind) ? Draw(texts.Letters, length) : "";
        var isAuditory = kind.StimulusType == AvdatStimulusType.Auditory;
        // What is asked for comes first, then the distractor, which is empty with one modality.
        trial = isAuditory ? new(number, kind, digits, letters) : new(number, kind, letters, digits);
        // The screen is cleared also when the trial breaks off or the iterator is disposed while
        // it waits.
        try
        {
            if (pauses) yield return Wait.Shown(ShowTime + BlankTime);
            if (digits.Length > 0) yield return Wait.For(Prepare(() => new StreamConcatenator(digits.Select(GetSlot))));
            view.ShowCue(isAuditory || !kind.IsCued, !isAuditory || !kind.IsCued, texts.GetHelpLine(nameof(texts.SubmitButtonText)));
            yield return Wait.Shown(ShowTime + 2 * BlankTime);
            yield return Wait.For(ShowItems(letters.Length > 0 ? letters : new(Placeholder, length), isHeard: digits.Length > 0));
            yield return Wait.Until(() => !Player.IsPlaying);
            if (digits.Length > 0 && !WasHeardWhole()) yield break;
            yield return Wait.For(TakeAnswer());
        }
        finally
        {
            view.Clear();
        }
    }

    /// <summary>All digits are one sound, so that they come at their times, whatever the screen does.</summary>
    private IEnumerator<Wait?> ShowItems(string items, bool isHeard)
    {
        var distance = ShowTime + BlankTime;
        var first = new Onset();
        for (var i = 0; i < items.Length; i++)
        {
            view.ShowItem($"{items[i]}");
            if (i == 0)
            {
                if (isHeard) Player.Play();
                yield return first;
            }
            // Counted from the first onset, so that late frames don't add up. At 500 ms each for
            // item and pause, the third item goes at 2.5 s and the fourth comes at 3 s.
            yield return first.After(i * distance + ShowTime);
            view.ShowItem("");
            yield return first.After((i + 1) * distance);
        }
        trial.LastItemTime = (isHeard ? Player.Onset : first.EpochTime()) + (items.Length - 1) * distance * 1000;
    }

    private IEnumerator<Wait?> TakeAnswer()
    {
        var isAuditory = trial.Kind.StimulusType == AvdatStimulusType.Auditory;
        view.ShowCue(isAuditory, !isAuditory);
        // The rows are `123 ACE`, `456 FHI` and `789 LOR` by default. Substring needs nine
        // characters of each sort, which ConfigurationOptions.FindFault checks.
        view.Keyboard.Open([.. Enumerable.Range(0, 3).Select(row => $"{texts.Numbers.Substring(3 * row, 3)} {texts.Letters.Substring(3 * row, 3)}")]);
        // Changes nothing, but shows the empty answer and sets the allowed keys for this trial.
        Edit(() => { });
        var onset = new Onset();
        yield return onset;
        trial.InputPresentTime = onset.EpochTime();
        var limit = StageInfo.GetTimeLimit(trial.Expected.Length);
        yield return Wait.Until(() => trial.HasEnded || onset.IsOld(limit));
        if (!trial.HasEnded) trial.End(timedOut: true);
    }

    private void Edit(Action edit)
    {
        edit();
        view.ShowAnswer(trial.Input);
        var keys = trial.Kind.StimulusType == AvdatStimulusType.Auditory ? texts.Numbers : texts.Letters;
        view.Keyboard.Allow(keys, trial.Input.Length > 0, trial.Input.Length > 0);
    }

    /// <summary>A digit, and the silence until the next. One that is longer fades out for it.</summary>
    private IQuarlStream GetSlot(char digit)
    {
        // Slots of equal length keep the digits in step with the letters, however long a recording
        // is.
        var frames = (int)Math.Round((ShowTime + BlankTime) * IQuarlStream.StandardRate);
        var sound = voice[digit];
        return sound.ChannelSamples <= frames
            ? sound.Center(0, frames - sound.ChannelSamples)
            : sound.Window(ShowTime + BlankTime, Windowing.Function.Sine, Math.Min(frames / 2, FadeFrames));
    }

    /// <summary>
    /// No character comes twice, as this takes the first ones of a shuffled copy. Asking for more
    /// than there are would throw; the maximum length of 9 matches the nine keys.
    /// </summary>
    private static string Draw(string characters, int length)
    {
        var all = characters.ToCharArray();
        Chance.Shared.Shuffle(all);
        return new(all, 0, length);
    }
}
