/*
 * Puts a row of numbered buttons under the question and records which one was pressed. Begin
 * builds the row with the continue button disabled; Choose stores the answer, enables that button
 * and keeps a draft. Whether the continue button is enabled also serves as the mark that there is
 * an answer, which WriteResults relies on when the stage ends.
 */
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>A question with a scale from 1 to 5 between two descriptions.</summary>
public sealed class SurveyPanel : StagePage<SurveyStageInfo>
{
    private const int Points = 5;

    private static readonly LogRecord<SurveyStageInfo> Answer = new("BatteryLog", "`Survey`: a question with a scale was answered.")
    {
        { "Name", "The stage's name.", stage => stage.DisplayName },
        { "Question", "The question.", stage => stage.QuestionText },
        { "LowerBound", "What stood at the scale's lower end.", stage => stage.LowerBoundText },
        { "UpperBound", "What stood at its upper end.", stage => stage.UpperBoundText },
        { "Response", "The answer, from 1 to 5.", stage => stage.Response },
    };

    private readonly List<Button> points = [];
    private Moment startTime;

    protected override void Begin()
    {
        startTime = Epoch.Time;
        AddTexts(StageInfo.HeaderText, StageInfo.QuestionText);
        var scale = Content.Row("Scale", Theme.Gap);
        for (var point = 1; point <= Points; point++)
        {
            // The lambda needs a copy of its own: a for loop has one variable for all rounds, so
            // without it every button would answer 6.
            var chosen = point;
            var button = scale.Button($"{point}", () => Choose(chosen));
            button.Node.Sized(height: 160).Flexible();
            button.Label!.Size = Theme.HeadingSize;
            points.Add(button);
        }

        var ends = Content.Row("Ends", Theme.Gap);
        // A text that runs from right to left would leave its end of the scale, if it had more room than it needs.
        ends.Row("Lower").Flexible().Text(StageInfo.LowerBoundText, Theme.SmallestReadingSize);
        ends.Text(StageInfo.UpperBoundText, Theme.SmallestReadingSize, alignment: Align.MiddleRight).Node.Flexible();
        Content.AddHelp("Press one of the numbers to go on.", Align.Center);
        ContinueButton.Interactable = false;
    }

    protected override void WriteResults()
    {
        // An interruption can come before any number was pressed. Then nothing is handed over or
        // logged.
        if (!ContinueButton.Interactable) return;
        HandOver();
        LogManager.GetBatteryLog().Write("Survey", startTime, Answer, StageInfo);
    }

    private void Choose(int point)
    {
        StageInfo.Response = point;
        // The button for a point lies one place lower in the list: choosing 3 marks index 2 and
        // clears the other four.
        for (var i = 0; i < Points; i++) points[i].SetButtonState(i + 1 == point);
        // Must come before the draft, since WriteResults returns at once while the button is
        // disabled.
        ContinueButton.Interactable = true;
        KeepDraft();
    }
}
