/*
 * Runs the task as one coroutine, Play, from the title page through the optional examples and
 * practice to the timed test. While a problem is shown, the view calls Choose, GoBack and LeadOn,
 * which change the shared fields; the coroutine waits until isDone is set or, in the test, the
 * time is up. Practice and test use the same fields, so Open has to set stage, problems and
 * choices before Show or a press can use them. WriteResults counts from the same choices at the
 * end.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Utility;
using static Brisel.Tasks.Cognitive.MatrixReasoningLog;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Which picture belongs into the empty cell? To see it, one has to find out by which rules pictures change in rows and columns. How
/// many problems somebody solves in ten minutes tells how well they reason with what is new to them.
/// </summary>
public sealed partial class MatrixReasoningPanel : TaskPanel<MatrixReasoningStageInfo>
{
    // In seconds.
    private const double Duration = 600;
    private const double ReadingTime = 1;

    /// <summary>
    /// FormNumber is a position in this list: 1 loads MSetB.txt. Another order would give existing
    /// settings other problems.
    /// </summary>
    private static readonly string[] Forms = ["MSetA.txt", "MSetB.txt", "MSetC.txt", "MSetD.txt"];

    private ConfigurationOptions texts = null!;
    private MatrixReasoningLog log = null!;
    private MatrixReasoningView view = null!;

    private Stage stage;
    private MatrixSet problems = null!;
    private int problem;

    /// <summary>The chosen alternative of each problem, or -1.</summary>
    private int[] choices = [];

    /// <summary>Whether the task has put the right answer in the place of the participant's. Pressing that doesn't take it back.</summary>
    private bool isCorrected;

    private int practiceErrors;
    private Moment testStart;

    /// <summary>In the practice: the button that leads on was pressed. In the test: the answers are final.</summary>
    private bool isDone;

    /// <summary>The task's name in the colours of all screens.</summary>
    private static string TaskName
    {
        get
        {
            var accent = Theme.Accent.ToBytes();
            // X2 pads each channel to two digits, so 10 becomes 0A; without it the colour code
            // could come out too short.
            return $"<b><color=#{accent.Red:X2}{accent.Green:X2}{accent.Blue:X2}>Os</color>trel</b>";
        }
    }

    protected override IEnumerator<Wait?> Play()
    {
        texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        // Called before the title page but awaited after it, so that what the call starts can go
        // on while the page is read.
        var preparation = MatrixLibrary.Prepare();

        yield return Explain(TaskName, texts.EstimatedTime, texts.BeginButton);
        yield return preparation;
        // The log says whose problems they are, so they must be there.
        log = new(StageInfo, ScriptContext);
        // Loaded before the tutorial, so a wrong form number fails here and not after the
        // practice. ElementAtOrDefault gives null for a negative number as well as for 4 and
        // above.
        var form = MatrixLibrary.Load(Forms.ElementAtOrDefault(StageInfo.FormNumber)
            ?? throw new InvalidDataException($"There is no form {StageInfo.FormNumber}. They are numbered from 0 to {Forms.Length - 1}."));
        if (StageInfo.ShowTutorial)
        {
            yield return Explain(
                texts.InstructionsTitle,
                Paragraphs(texts.InstructionsLine1, texts.InstructionsLine2, texts.InstructionsLine3),
                texts.NextButton);
            // Each example has two pages: example 1 uses pictures 1 and 2, example 2 uses 3 and 4.
            for (var example = 1; example <= 2; example++)
            {
                yield return ShowExample(example, 2 * example - 1, texts.ExampleText1, texts.ExampleText2);
                yield return ShowExample(example, 2 * example, texts.ExampleText3);
            }

            yield return Wait.For(Practise("TutSet1.txt", texts.PracticeText1));
            // With 3 allowed, three errors still lead to the test and four to the second practice.
            // Errors in the second are counted but not looked at: the test follows anyway.
            if (practiceErrors > StageInfo.TutorialAllowedErrors) yield return Wait.For(Practise("TutSet2.txt", texts.PracticeText2));
        }

        yield return Wait.For(Assess(form));
    }

    /// <summary>
    /// Empty texts are dropped, so a line that a battery leaves blank makes no gap.
    /// </summary>
    private static string Paragraphs(params IEnumerable<string> texts) => string.Join("\n\n", texts.Where(text => text.Length > 0));

    private Wait ShowExample(int example, int picture, params string[] explanations) => Explain(
        texts.InstructionsTitle, "", texts.NextButton,
        page => MatrixReasoningView.AddExample(
            page, MatrixLibrary.LoadExample(picture), texts.ExampleImageText1, texts.ExampleImageText2,
            texts.ExampleTitle.Replace("{N}", $"{example}"), explanations));

    /// <summary>
    /// Each problem waits twice: for the answer, then for the button that leads on from the
    /// solution. LeadOn sets isDone both times, so it must be reset before each wait, or the next
    /// one would end at once.
    /// </summary>
    private IEnumerator<Wait?> Practise(string list, string introduction)
    {
        yield return Explain(
            texts.InstructionsTitle, Paragraphs(introduction, texts.PracticeText3, texts.PracticeText4, texts.PracticeText5),
            texts.BeginPracticeButton, seconds: ReadingTime);
        string[] explanations =
        [
            texts.ExplanationText1, texts.ExplanationText2, texts.ExplanationText3,
            texts.ExplanationText4, texts.ExplanationText5, texts.ExplanationText6,
        ];
        Open(Stage.Practice, MatrixLibrary.Load(list));
        practiceErrors = 0;
        for (var i = 0; i < problems.Count; i++)
        {
            Show(i);
            isDone = false;
            yield return Wait.Until(() => isDone);
            // Explanations go by position in the list; a seventh problem would get an empty one.
            Correct(explanations.ElementAtOrDefault(i) ?? "");
            isDone = false;
            yield return Wait.Until(() => isDone);
        }
    }

    private void Correct(string explanation)
    {
        var (choice, answer) = (choices[problem], problems.GetAnswer(problem));
        // A problem without an answer has -1 here and so counts as an error too.
        if (choice != answer)
        {
            practiceErrors++;
            // From here on the log reports the right alternative as the current response, unless
            // another is pressed.
            choices[problem] = answer;
            isCorrected = true;
        }
        // With choice 2 and answer 5 this passes 5 and 2. The second is -1 if the choice was right
        // or missing.
        view.ShowSolution(answer, choice == answer ? -1 : choice, explanation);
        view.ShowWays(texts.PreviousButton, mayGoBack: false, "", texts.NextButton);
    }

    private IEnumerator<Wait?> Assess(MatrixSet form)
    {
        yield return Explain(
            texts.InstructionsTitle,
            Paragraphs(
                texts.AssessmentText1, texts.AssessmentText2.Replace("{N}", $"{form.Count}"), texts.AssessmentText3,
                texts.AssessmentText4, texts.AssessmentText5, texts.AssessmentText6),
            texts.BeginTestButton, seconds: ReadingTime);

        Open(Stage.Assessment, form);
        Show(0);
        isDone = false;
        testStart = Epoch.Time;
        // Looks once per turn of the coroutine whether the answers are final or the 600 seconds
        // are over, and updates the clock.
        for (var end = Time.Now + Duration; !isDone && Time.Now < end;)
        {
            view.ShowTime(end - Time.Now);
            yield return null;
        }
        view.ShowTime(null);
        // The time is up while the participant still thinks about whether to submit.
        if (RunsOn) ModalDialog.CloseCurrentModal();
        RunsOn = false;

        // Also written when the time runs out. After a confirmed submission it follows the record
        // that LeadOn made for the button.
        LogPress(Way.On);
        var (_, hits, misses, noResponses) = CountAnswers();
        var score = $"{texts.StatsHits}: {hits}\n{texts.StatsMisses}: {misses}\n{texts.StatsNoResponse}: {noResponses}";
        yield return Conclude(
            texts.FinishedTitle,
            Paragraphs(texts.FinishedText.Replace("{S}", TaskName), StageInfo.ShowEndingScore ? score : ""),
            texts.ContinueButton);
    }

    protected override void WriteResults()
    {
        // The stage is Practice until Open starts the test, so a task that ends earlier writes no
        // summary.
        if (stage == Stage.Assessment) LogEnd(testStart, CountAnswers());
    }

    /// <summary>
    /// For choices 2, -1, 5 and answers 2, 4, 1 this gives one hit, one miss and one without
    /// response.
    /// </summary>
    private Result CountAnswers()
    {
        var answers = choices.Index().Where(choice => choice.Item >= 0).ToArray();
        var hits = answers.Count(choice => choice.Item == problems.GetAnswer(choice.Index));
        return new(problems.Name, hits, Misses: answers.Length - hits, NoResponses: problems.Count - answers.Length);
    }

    private void Open(Stage stage, MatrixSet problems)
    {
        (this.stage, this.problems) = (stage, problems);
        // Practice and test each start without choices, one place per problem.
        choices = [.. Enumerable.Repeat(-1, problems.Count)];
        // Between the pages before, quick fingers would press what can't be answered yet.
        view ??= new(Room, Room.Parent!.Find("Top")!, Choose, GoBack, LeadOn);
    }

    private void Show(int index)
    {
        problem = index;
        isCorrected = false;
        view.ShowProblem(problems, index);
        view.ShowChoice(choices[index]);
        var isTest = stage == Stage.Assessment;
        // In the practice each problem has the submit button, no count and no way back. In a test
        // of three, the first shows 1/3 without a way back, and the last 3/3 with the submit
        // button.
        view.ShowWays(
            texts.PreviousButton, mayGoBack: isTest && index > 0, isTest ? $"{index + 1}/{problems.Count}" : "",
            isTest && index + 1 < problems.Count ? texts.NextButton : texts.SubmitButton);
    }

    /// <summary>Chooses an alternative, or takes the choice back.</summary>
    private void Choose(int alternative)
    {
        // Pressing the chosen alternative 4 again gives -1. If the task put the 4 there, the first
        // press keeps it and only a second one takes it back.
        choices[problem] = alternative == choices[problem] && !isCorrected ? -1 : alternative;
        isCorrected = false;
        view.ShowChoice(choices[problem]);
        LogPress(Way.Stay);
    }

    private void GoBack()
    {
        // Logged before Show changes the problem, so the record names the one that is left.
        // Show(0) withholds the way back, which keeps the index from falling below 0.
        LogPress(Way.Back);
        Show(problem - 1);
    }

    private void LeadOn()
    {
        LogPress(Way.On);
        if (stage == Stage.Practice) isDone = true;
        else if (problem + 1 < problems.Count) Show(problem + 1);
        else AskToSubmit();
    }

    /// <summary>
    /// The countdown in Assess goes on behind the dialog. Cancelling leaves isDone as it was, so
    /// the test continues with all choices kept.
    /// </summary>
    private void AskToSubmit()
    {
        RunsOn = true;
        ModalDialog.ShowCustomSimpleModal(
            texts.SubmitButton, texts.SubmitConfirmation, texts.SubmitButton, texts.CancelButton, buttonCLabel: null, answer =>
            {
                RunsOn = false;
                isDone |= answer == ModalDialog.Response.A;
            });
    }

    private void LogPress(Way way) => log.LogPress(new(stage, problem, choices[problem], problems.GetAnswer(problem), way));
}
