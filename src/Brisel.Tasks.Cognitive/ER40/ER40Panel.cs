/*
 * Supplies the task with faces to ChoiceTask, which runs the trials. Play sets the order of pages,
 * practice and assessment, and the overrides tell the base class how to show a face, judge an
 * answer and log it. Play has to create the log and the view before anything else, since the
 * overrides reach through these two fields, which are null until then.
 */
using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.ER40SetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>Which emotion does a face show? How often and how fast somebody sees it tells how well they read other people.</summary>
public sealed class ER40Panel : ChoiceTask<ER40StageInfo, Emotion, Emotion>
{
    private const string Reminder = "Remember: tap on the button that corresponds to the emotion of the person you see on screen.";

    private ER40View view = null!;
    private ER40Log log = null!;

    protected override Answers<Emotion> Answers => view.Answers;

    protected override FeedbackFace Face => view.Comment;

    protected override double CueTime => StageInfo.CueTime;

    protected override double ResponseTime => StageInfo.ResponseTime;

    protected override IEnumerator<Wait?> Play()
    {
        log = new(StageInfo, ScriptContext);
        view = new(Room);
        if (StageInfo.EnableTutorial)
        {
            yield return Explain(
                "ER40", "Welcome to the ER40 task! Please press Continue to learn how to play.", "Continue",
                page => page.AddHelp("You look at faces, and say what each person feels."));
            // Both pages get the function rather than a finished set, so a second practice can
            // come in a new order.
            yield return Wait.For(Practise(
                new(
                    "Practice",
                    "Tap on the button that corresponds to the emotion of the person on the screen. An example of what you will see is below. "
                    + "Press \"Continue\" to start.",
                    "Continue", ConstructPracticeSet),
                new("Practice", $"It looks like you got some wrong. {Reminder} Try to answer in time!", "Try Again", ConstructPracticeSet),
                StageInfo.PracticeNumberOfPossibleErrors));
        }

        // The assessment follows with or without the tutorial. With 16 rounds for each of the five
        // emotions its set has 80 faces.
        yield return Wait.For(Assess(
            new(
                "", $"Now you will play the task for real. {Reminder}  Try to answer in time!", "Play",
                () => ConstructSet(StageInfo.AssessmentRoundsPerStim))));
        yield return Conclude("ER40", "Congratulations! You have finished ER40.", "Continue");
    }

    protected override void WriteResults() => log.LogEnd();

    protected override void Show(Emotion trial) => view.Show(trial);

    protected override void Hide() => view.Hide();

    /// <summary>
    /// No answer in time is null, which equals no emotion and so gives false.
    /// </summary>
    protected override bool IsRight(Emotion trial, Emotion? answer) => answer == trial;

    protected override void LogTrial(Emotion trial, Reaction<Emotion> reaction) => log.LogTrial(trial, reaction);

    /// <summary>
    /// The trials aren't used: the example shows the same face whatever comes next.
    /// </summary>
    protected override void AddExample(Node page, IReadOnlyList<Emotion> trials) => ER40View.AddExample(page);

    private IReadOnlyList<Emotion> ConstructPracticeSet() => ConstructSet(StageInfo.PracticeRoundsPerStim);
}
