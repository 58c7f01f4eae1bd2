using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>A question with some answers, of which the participant chooses one.</summary>
public sealed partial class QuestionPanel : PaperPanel<QuestionSingleStageInfo>
{
    /// <summary>How long the participant sees whether they were right, in seconds.</summary>
    private const double FeedbackTime = 2;

    private Moment startTime;
    private int chosen = -1;

    private AnsweredQuestion Answer
    {
        get
        {
            var question = new AnsweredQuestion(0, title: null, StageInfo.QuestionText);
            if (chosen >= 0)
            {
                var answer = StageInfo.Answers[chosen];
                question = question with { AnswerIndex = chosen, AnswerTitle = answer.AnswerTitle, AnswerText = answer.AnswerText };
            }
            return StageInfo.AnswerCheckType is CorrectAnswerCheckType check
                ? question with { IsCorrect = chosen >= 0 && question.AnswerTitle == check.CorrectAnswerTitle }
                : question;
        }
    }

    protected override IEnumerator<Wait?> Play()
    {
        startTime = Epoch.Time;
        var texts = BatteryManager.GetConfiguration<ConfigurationOptions>();
        LayOut(texts.ContinueButtonText, texts.TapArrowText, texts.Landscape);
        Title.SetText(StageInfo.TitleText);
        if (StageInfo.Answers.Count > 0)
        {
            var page = Sheet.Add("Page").Fill(Theme.Edge).Scroll(Theme.Edge, givesWay: true);
            DoneButton.Passes = page.GetAbove<ScrollView>();
            page.Reading("").SetText(StageInfo.QuestionText);
            var answers = new AnswerList(page, [.. StageInfo.Answers.Select(answer => answer.AnswerText)], place =>
            {
                chosen = place;
                KeepDraft();
                OfferToContinue();
            });
            AskFor(texts.WaitingText);
            yield return Wait.Until(() => IsDone);
            OfferToContinue(false);
            StageInfo.Answer = StageInfo.Answers[chosen].AnswerTitle;
            if (Answer.IsCorrect is { } isCorrect)
            {
                answers.Interactable = false;
                answers.Mark(chosen, isCorrect);
                yield return Wait.Seconds(FeedbackTime);
            }
        }
    }

    protected override void WriteResults() => QuestionLog.Write(StageInfo, startTime, [Answer]);
}
