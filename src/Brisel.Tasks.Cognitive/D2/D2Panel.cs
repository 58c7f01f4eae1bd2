/*
 * Plays the whole test as nested coroutines: Play goes through the blocks, each block through its
 * sections, and each section through practice, a page with a sample and a timed run of rows. A row
 * is built by Show, which ties the stimuli, the view and the trial together; handlers on the row
 * then mark, log and end it. Rows run through InOneGo, so one that is interrupted can begin anew.
 * Since coroutines return no values, they pass results on in fields: rowErrors from a practice
 * row, finished from an assessed one. The texts, view and log must exist before any section
 * starts.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Row after row, the participant taps a certain dog, a certain monkey or the letter d with two marks, and nothing else. How much they
/// get through in the time of a block, and how few mistakes they make, tells how well they concentrate.
/// </summary>
public sealed partial class D2Panel : TaskPanel<CancellationTaskStageInfo>
{
    /// <summary>With less time left in a block, no row begins. In seconds.</summary>
    public const double LeastTimeForRow = 1;

    /// <summary>
    /// In an assessment the pause is cut short when the block has less time left than this.
    /// </summary>
    private const double BlankTime = 1;
    private const double TimeAfterLastRow = 0.5;
    private const double FaceTime = 2;

    private const int PracticeRows = 3;
    /// <summary>
    /// Of the three rows in a round, one may go wrong; two wrong ones bring the round again.
    /// </summary>
    private const int ImperfectRowsToRepeat = 2;

    private const int PressesToReveal = 5;

    /// <summary>It lies in the lower left corner, where nobody taps by chance.</summary>
    private const float HiddenButtonSize = 100;

    private const float TargetWidth = 300;
    private const float TargetHeight = 330;
    private const float CaptionWidth = 480;

    private readonly D2TrialBuilder trialBuilder = new();
    private ConfigurationOptions texts = null!;
    private D2View view = null!;
    private D2Log log = null!;

    /// <summary>The last row of an assessment, and how long it took.</summary>
    private (D2Trial Trial, double Seconds) finished;

    /// <summary>How often practice is still to come. All sections share it.</summary>
    private int practiceBlocks;

    /// <summary>
    /// Set only when a practice row has run to its end, so a first row that is interrupted is still
    /// a demonstration when it begins anew.
    /// </summary>
    private bool hasPractised;
    /// <summary>
    /// Counts within one practice row and goes back to 0 when a row begins, also when it begins
    /// anew.
    /// </summary>
    private int rowErrors;

    /// <summary>Whether the introduction or a face comes before the next page. Without instructions, that page is then passed over.</summary>
    private bool mayPassOver = true;

    public enum StimSet { Letters, DogsAndMonkeys, MonkeysOnly }

    /// <summary>What stands in the rows of a section.</summary>
    public enum StimulusType { Dog, Monkey, Letter, Mixed }

    protected override IEnumerator<Wait?> Play()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        log = new(StageInfo, ScriptContext);
        view = new(Room);
        QuitButton.SetText(texts.QuitButton);
        // Set once for the whole test. Repeated blocks find it used up, so the sections they
        // practise get a single round unless too many rows go wrong.
        practiceBlocks = StageInfo.PracticeBlockAmount;

        var sections = D2Section.Of(StageInfo.StimSet, texts);
        // The first round is played in any case, so 0 counts like 1. With 3, the first is followed
        // by rounds 2 and 3, and only the third is the last block.
        var blocks = StageInfo.StimSet == StimSet.DogsAndMonkeys ? StageInfo.MixedBlockAmount : StageInfo.SingleBlockAmount;
        yield return Wait.For(PlaySections(sections, blocks <= 1));
        for (var block = 2; block <= blocks; block++) yield return Wait.For(PlaySections(sections, block == blocks, isRepeated: true));

        StageInfo.NotifyStats(log.Score);
        yield return Conclude("", "", texts.ContinueButton, AddResults);
    }

    protected override void WriteResults() => log.LogEnd();

    /// <summary>Only the last section is scored. To repeat it, all come again, except what dogs and letters need no more.</summary>
    private IEnumerator<Wait?> PlaySections(D2Section[] sections, bool isLastBlock, bool isRepeated = false)
    {
        foreach (var section in sections)
        {
            var isScored = section == sections[^1];
            if (section == sections[0] && !(isRepeated && section.Type == StimulusType.Letter)) yield return Wait.For(Introduce());
            // In a repeated block, monkeys and the mixed game are practised again, while dogs and
            // letters go straight to the sample page.
            if (!isRepeated || section.Type is not (StimulusType.Dog or StimulusType.Letter)) yield return Wait.For(Practise(section));
            yield return Wait.For(ShowSample(section.GameTitle, section.GameInstructions, section.GameButton, section.Announcement));
            yield return Wait.For(Assess(section, isScored, isLastBlock));
            // No face comes between scored blocks. That leaves mayPassOver false, so the next
            // block opens with a page even when instructions are off.
            if (!isScored || isLastBlock) yield return ShowFace(true);
        }
    }

    private IEnumerator<Wait?> Introduce()
    {
        if (PassesOver()) yield break;
        var text = StageInfo.StimSet switch
        {
            StimSet.Letters => texts.IntroDescLetters,
            StimSet.MonkeysOnly => texts.IntroDescMonkeyOnly,
            _ => texts.IntroDescPets,
        };
        yield return Explain(texts.IntroTitle, text, texts.NextButton, AddTargets);
        mayPassOver = true;
    }

    /// <summary>Each page that promises practice is followed by it.</summary>
    private IEnumerator<Wait?> Practise(D2Section section)
    {
        // One count serves all sections. Starting from 2, the first section practises twice, 2 to
        // 1 to 0; a later one finds nothing left, yet still gets one round because the count is
        // checked only after it. Dogs alone are turned away here beforehand.
        if (section.Type == StimulusType.Dog && practiceBlocks <= 0) yield break;
        while (true)
        {
            yield return Wait.For(ShowSample(section.PracticeTitle, section.Tap, texts.PracticeBegin, section.Film, section.Steps));
            while (true)
            {
                var imperfectRows = 0;
                for (var number = 0; number < PracticeRows; number++)
                {
                    yield return InOneGo(() => PractiseRow(section, number));
                    if (rowErrors > 0) imperfectRows++;
                    yield return Wait.Seconds(BlankTime);
                }
                // A failed round uses up one as well: with 2, a failed round and a good one leave
                // 0, and no further practice follows.
                practiceBlocks--;
                if (imperfectRows < ImperfectRowsToRepeat) break;
                yield return ShowFace(false);
                yield return Wait.For(ShowSample(section.PracticeTitle, section.TapAgain, texts.PracticeBegin, section.Film, section.Steps));
            }
            if (practiceBlocks <= 0) break;
            yield return Wait.For(Introduce());
        }
        yield return ShowFace(true);
    }

    /// <summary>Shows a page with a row in which the targets are marked.</summary>
    /// <param name="steps">Lets a hand do that while the participant looks on.</param>
    private IEnumerator<Wait?> ShowSample(string title, string text, string button, string signs, double[]? steps = null)
    {
        // Comes before the check, so the builder is refreshed even if the page is passed over.
        trialBuilder.Refresh();
        if (PassesOver()) yield break;
        D2Sample sample = null!;
        // The sample is made in the callback that builds the page and is used right below, so
        // Explain must have called it by the time it returns. The last argument is the length of
        // the film, the sum of its steps, or 0 without one.
        var reading = Explain(title, text, button, page => sample = new(page, signs), steps?.Sum() ?? 0);
        var arrow = Run(sample.AskForArrow(Continue));
        var film = steps is null ? null : Run(sample.Play(steps));
        if (film is null) sample.ShowAll();
        yield return reading;
        // The arrow and the film run beside the page and don't end with it, so they are stopped
        // here.
        arrow.Stop();
        film?.Stop();
    }

    /// <summary>
    /// Asking uses up the permission, so of two pages in a row only the first is passed over. With
    /// instructions off, the introduction is skipped but the practice page after it is shown; the
    /// happy face then allows the page before the game to be skipped.
    /// </summary>
    private bool PassesOver()
    {
        var passesOver = mayPassOver && !StageInfo.EnableInstructions;
        mayPassOver = false;
        return passesOver;
    }

    private Wait ShowFace(bool isHappy)
    {
        mayPassOver = true;
        return view.Face.Show(isHappy, FaceTime);
    }

    private IEnumerator<Wait?> PractiseRow(D2Section section, int number)
    {
        rowErrors = 0;
        var trial = Show(section.Type, section.Practice, number, isDemonstration: !hasPractised);
        trial.Row.Tapped += place => TapInPractice(section, trial, place);
        // In practice the arrow ends the row only when no target is left. Pressed too early, it
        // counts as an error and points at the next target instead.
        trial.Row.NextPressed += () =>
        {
            log.LogNext(trial);
            if (trial.NextTarget is { } next) Correct(section.Unfinished, trial.Row.NodeOf(next));
            else trial.Row.End();
        };
        try
        {
            yield return trial.Row.Ask();
            hasPractised = true;
        }
        finally
        {
            // In a finally block, so the row is also cleared away when the coroutine is disposed
            // before its end.
            view.Clear();
        }
    }

    private void TapInPractice(D2Section section, D2Trial trial, int place)
    {
        // Null when no target is left. Comparisons with null are false, so such a tap falls
        // through to the last three cases. With the last mark at 2 and the next target at 5: 5 is
        // marked as right; 8 is an error and stays unmarked; 2 and 1 bring only a message; 3 is
        // marked as a mistake.
        var next = trial.NextTarget;
        if (place == next)
        {
            trial.Mark(place, log);
            trial.Row.ShowFace(place, isHappy: true);
            view.StopPointing();
            view.Say("");
        }
        else if (place > next)
        {
            Correct(section.Missed, trial.Row.NodeOf(next.Value));
        }
        else if (trial.IsMarked(place))
        {
            view.Say(texts.PracticeEraseMarkedMessage);
        }
        else if (place < trial.LastPlace)
        {
            view.Say(texts.PracticeEraseMessage);
        }
        else
        {
            rowErrors++;
            trial.Mark(place, log);
            trial.Row.ShowFace(place, isHappy: false);
            view.Say(section.Mistaken);
            if (next is { } target) D2View.Emphasize(trial.Row.NodeOf(target));
        }

        // Asks for the next target again, since the tap may just have marked the last one. Only
        // dogs' practice then points out the arrow, and its message replaces any set above.
        if (section.Type != StimulusType.Dog || trial.NextTarget is not null) return;
        view.Say(texts.PracticeContinueInstruction);
        view.PointAt(trial.Row.NextNode);
    }

    /// <summary>
    /// Can be called several times in one row; Practise still counts that row as imperfect only
    /// once.
    /// </summary>
    private void Correct(string message, Node target)
    {
        rowErrors++;
        view.Say(message);
        view.PointAt(target);
    }

    private IEnumerator<Wait?> Assess(D2Section section, bool isScored, bool isLastBlock)
    {
        log.BeginBlock();
        view.Countdown.Start(isScored ? StageInfo.MixedBlockLength : StageInfo.SingleBlockLength);
        for (var number = 0; view.Countdown.TimeLeft > LeastTimeForRow; number++)
        {
            // Kept outside the lambda, so that each new attempt at the row starts from the same
            // time left.
            var timeLeft = view.Countdown.TimeLeft;
            yield return InOneGo(() =>
            {
                // A row that was broken off has taken no time.
                view.Countdown.Start(timeLeft);
                return AssessRow(section, number);
            });
            var (trial, seconds) = finished;
            // The block's time may run out during a row, which still gets its full time. That row
            // is scored only in the last block. If it was done after 4 s of 6, the wait is 6 - 4 +
            // 0.5 = 2.5 s; if it timed out, 0.5 s.
            var isTimeUp = !view.Countdown.IsRunning;
            if (isScored && (isLastBlock || !isTimeUp)) log.LogRow(trial, seconds * 1000);
            // The block ends when the time of its last row does, even if that row was done sooner.
            yield return Wait.Seconds(
                isTimeUp ? StageInfo.TimePerRow - seconds + TimeAfterLastRow : Math.Min(BlankTime, view.Countdown.TimeLeft));
        }
        // The loop stops while up to 1 s may be left, too little for a row; the rest is waited out
        // so that the block keeps its length.
        yield return Wait.Until(() => !view.Countdown.IsRunning);
    }

    private IEnumerator<Wait?> AssessRow(D2Section section, int number)
    {
        var trial = Show(section.Type, section.Assessment, number);
        // Stays at the full time when the row times out; the arrow replaces it with the row's age,
        // which is in milliseconds.
        var seconds = StageInfo.TimePerRow;
        trial.Row.Tapped += place =>
        {
            // A second tap on a marked place is neither marked nor logged.
            if (!trial.IsMarked(place)) trial.Mark(place, log);
        };
        trial.Row.NextPressed += () =>
        {
            seconds = trial.Row.Age / 1000;
            log.LogNext(trial);
            trial.Row.End();
        };
        try
        {
            yield return trial.Row.Ask(StageInfo.TimePerRow);
            if (trial.Row.TimedOut) log.LogTimeOut(trial);
            finished = (trial, seconds);
        }
        finally
        {
            view.Clear();
        }
    }

    /// <summary>
    /// The trial and the view get the same stimuli, so a place means the same in both.
    /// </summary>
    private D2Trial Show(StimulusType type, string state, int number, bool isDemonstration = false)
    {
        var stimuli = trialBuilder.BuildTrial(type, isDemonstration);
        return new(state, number, stimuli, view.ShowRow(stimuli));
    }

    private void AddTargets(Node page)
    {
        var row = page.Row("Targets", Theme.Gap * 1.5f, alignment: Align.Center);
        if (StageInfo.StimSet == StimSet.Letters)
        {
            foreach (var letter in D2Stimulus.TargetLetters) Add(D2Stimulus.Of(letter));
            return;
        }

        if (StageInfo.StimSet == StimSet.DogsAndMonkeys)
        {
            AddCaption(texts.IntroDogDesc, Align.MiddleRight);
            Add(D2Stimulus.Of(D2Stim.DogTarget));
        }
        Add(D2Stimulus.Of(D2Stim.MonkeyTarget));
        AddCaption(texts.IntroMonkeyDesc, Align.MiddleLeft);
        // The help line is looked up by the name of the text, not by its content.
        var caption = StageInfo.StimSet == StimSet.MonkeysOnly ? nameof(texts.IntroMonkeyDesc) : nameof(texts.IntroDogDesc);
        page.AddHelp(texts.GetHelpLine(caption), Align.Center);

        void Add(D2Stimulus stimulus) => stimulus.AddTo(row.Add(stimulus.Name).Sized(TargetWidth, TargetHeight));

        void AddCaption(string text, Vector2 alignment) =>
            row.Text(text, Theme.ReadingSize, alignment: alignment).Node.Sized(CaptionWidth, TargetHeight);
    }

    private void AddResults(Node page)
    {
        var score = log.Score;
        // Made in any case, since the hidden button shows it even when the score is turned off.
        var rows = texts.StatsDesc.Replace("{S}", $"{score.PerfectRows}").Replace("{T}", $"{score.Rows}");
        page.Reading(texts.StatsTitle, isHeading: true);
        var results = page.Reading(StageInfo.ShowScore ? rows : texts.StatsDescNoScore);

        // For the examiner: it shows the score in any case, and in the end more than participants need.
        var hidden = Node.Add("Hidden button").Anchor(default, default, default, new(HiddenButtonSize));
        hidden.Add(new Box { Tint = Color.Clear });
        var presses = 0;
        hidden.Add<Touchable>().Clicked += _ =>
        {
            results.Text = rows;
            // Presses 1 to 4 show only the rows; the fifth shows the full result and removes the
            // button.
            if (++presses < PressesToReveal) return;
            results.Text = texts.StatsDescHidden.Replace("{C}", $"{score.ConcentrationPerformance}")
                .Replace("{T}", $"{score.TotalPerformance}").Replace("{P}", $"{score.PerfectRows}");
            hidden.Destroy();
        };
    }
}
