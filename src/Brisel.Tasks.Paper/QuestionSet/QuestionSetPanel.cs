using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>Several questions that have the same answers: all on one sheet, or one after the other.</summary>
public sealed class QuestionSetPanel : PaperPanel<QuestionMultiStageInfo>
{
    /// <summary>Narrower windows, as a share of their height, show one question at a time.</summary>
    private const float NarrowestGrid = 0.7f;

    private const double TurnTime = 0.3;

    private Moment startTime;
    private MultiQuestionStageElement[] questions = [];
    private MultiAnswerStageElement[] answers = [];

    /// <summary>The place of the answer to each question; -1 without one.</summary>
    private int[] chosen = [];

    private IEnumerable<AnsweredQuestion> Answers => questions.Select((question, place) =>
    {
        var open = new AnsweredQuestion(place, question.QuestionTitle, question.QuestionText);
        if (chosen[place] < 0) return open;
        var answer = answers[chosen[place]];
        return open with { AnswerIndex = chosen[place], AnswerTitle = answer.AnswerTitle, AnswerText = answer.AnswerText };
    });

    protected override IEnumerator<Wait?> Play()
    {
        startTime = Epoch.Time;
        questions = [.. StageInfo.QuestionsAndAnswers.OfType<MultiQuestionStageElement>()];
        answers = [.. StageInfo.QuestionsAndAnswers.OfType<MultiAnswerStageElement>()];
        chosen = [.. questions.Select(_ => -1)];
        var texts = BatteryManager.GetConfiguration<QuestionPanel.ConfigurationOptions>();
        var together = StageInfo.GridLayout && Node.Width / Node.Height >= NarrowestGrid;
        LayOut(texts.ContinueButtonText, texts.TapArrowText, texts.Landscape, fillsRoom: together);
        Title.SetText(StageInfo.TitleText);
        if (questions.Length > 0 && answers.Length > 0)
        {
            yield return Wait.For(together ? AskTogether(texts.WaitingText) : AskOneByOne(texts.WaitingText));
            StageInfo.QuestionTexts = [.. questions.Select(question => question.QuestionText)];
            StageInfo.AnswerTexts = [.. Answers.Select(answer => answer.AnswerText)];
        }
    }

    protected override void WriteResults() => QuestionLog.Write(StageInfo, startTime, Answers);

    private void Choose(int question, int answer)
    {
        chosen[question] = answer;
        KeepDraft();
    }

    private IEnumerator<Wait?> AskTogether(string waitingText)
    {
        var page = Sheet.Column("Page", Theme.Gap, Margins.All(Theme.Gap)).Fill().Stretched();
        var introduction = page.Add("Introduction");
        introduction.Scroll(givesWay: true).Reading("").SetText(StageInfo.GridInstructions);
        var grid = page.Add("Grid");
        grid.Add(new AnswerGrid(
            grid, [.. questions.Select(question => question.QuestionText)],
            [.. answers.Select(answer => (answer.AnswerTitle, answer.AnswerText))], (question, answer) =>
            {
                Choose(question, answer);
                if (!chosen.Contains(-1)) OfferToContinue();
            }));
        Engine.Arrange();
        if (introduction.Get<ScrollView>()!.Range > 0)
        {
            // What has no room above the questions is read before them.
            introduction.Active = page.Active = false;
            yield return Instruct(StageInfo.TitleText, StageInfo.GridInstructions);
            page.Active = true;
        }
        AskFor(waitingText == "" ? "" : "Answer every question to go on.");
        yield return Wait.Until(() => IsDone);
    }

    private IEnumerator<Wait?> AskOneByOne(string waitingText)
    {
        if (!string.IsNullOrWhiteSpace(StageInfo.GridInstructions)) yield return Instruct(StageInfo.TitleText, StageInfo.GridInstructions);
        Sheet.Add<Clip>();
        for (var i = 0; i < questions.Length; i++)
        {
            var place = i;
            var page = Sheet.Add("Page").Fill(Theme.Edge);
            var content = page.Scroll(Theme.Edge, givesWay: true);
            content.Reading(questions[place].QuestionText);
            _ = new AnswerList(content, [.. answers.Select(answer => answer.AnswerText)], answer =>
            {
                Choose(place, answer);
                OfferToContinue();
            });
            AskFor(waitingText);
            // All questions have the same answers.
            if (place == 0) DoneButton.Passes = page.Get<ScrollView>();
            if (place > 0)
            {
                page.Position = new(Sheet.Width, 0);
                yield return page.Get<Box>()!.Move(default, TurnTime);
            }
            yield return Wait.Until(() => IsDone);
            OfferToContinue(false);
            page.Destroy();
        }
    }
}
