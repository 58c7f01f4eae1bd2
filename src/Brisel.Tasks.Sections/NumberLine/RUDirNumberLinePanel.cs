/*
 * Lets people drag numbers to their places on a line, after an optional demonstration and
 * practice. CreateBlocks sets up the phases; practice, its repetition and the assessment all run
 * through PlayTrials, which shows the cards in random order, waits for each answer, logs it and
 * lets Respond show the outcome. The line reports grabs and drops by events, which PlayTrials
 * gathers in variables that Ask resets for each card. ShowHow plays the demonstration on a line of
 * its own that takes no answers.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>Where on the line does a number belong?</summary>
public sealed class RUDirNumberLinePanel : RUDirTaskPanel<RUDirNumberLineTaskStageInfo>
{
    private const string Instructions = "Drag the number to its spot on the line.";

    protected override bool TaskOnly => StageInfo.TaskOnly;

    protected override string Subtitle => Instructions;

    /// <summary>
    /// Both examples belong in the middle of their line, which the last step of ShowHow relies on.
    /// </summary>
    private WrittenNumber Example => new(StageInfo.NumberType == NumberSetLabel.WholeNumbers ? "500" : "1/2");

    protected override IReadOnlyList<Block> CreateBlocks() =>
    [
        new()
        {
            Demonstration = new(Instructions, "I'll show you.", ShowHow)
            {
                AddExample = AddExample, Button = "Let's Go!", Enabled = StageInfo.EnableTutorial,
            },
            Practice = new("Your turn to practice!", Instructions, Practice) { AddExample = AddExample, Enabled = StageInfo.EnablePractice },
            Remedial = new("Let’s try this again", Instructions, Practice) { AddExample = AddExample, Enabled = StageInfo.EnableRemedial },
            ErrorsForRemedial = StageInfo.PracticeErrorsForRemedial,
            Assessment = new("Your turn!", Instructions, () => PlayTrials(StageInfo.NumberType.ToPlace(), isPractice: false))
            {
                AddExample = AddExample,
            },
        },
    ];

    protected override void AddExample(Node page) => page.AddSmallScreen(room => CreateLine(room).Show(Example), height: 900);

    /// <summary>
    /// The ends must be the bounds that Placement.Target reckons with, or the labels and the
    /// scoring would disagree.
    /// </summary>
    private NumberLine CreateLine(Node room) => new(room, StageInfo.NumberType.Smallest(), StageInfo.NumberType.Largest());

    private IEnumerator<Wait?> Practice() => PlayTrials(StageInfo.NumberType.ToPractisePlacing(), isPractice: true);

    private IEnumerator<Wait?> PlayTrials(WrittenNumber[] numbers, bool isPractice)
    {
        var line = CreateLine(Room.Add("Trials").Fill(0, TrialBars.SubmitHeight, 0, TrialBars.ProgressHeight));
        var answers = Room.Add<Answers<float>>();
        if (StageInfo.UseSubmitButton) Room.AddSubmit(answers);
        var progress = Room.AddProgress();
        progress.Node.Active = !isPractice;

        List<float> drops = [];
        double? firstClick = null;
        // Only the first grab of a card counts; taking it up again leaves the time as it is.
        line.Grabbed += () => firstClick ??= Epoch.Time;
        line.Dropped += drops.Add;
        // Comes after the subscription of drops, as handlers run in the order they were added: a
        // drop that is at once the answer is then already in the list.
        line.AnswerBy(answers);

        List<Placement> trials = [];
        // Reads the list only when it is called, so it covers the trials added by then.
        SectionLog.Summary =
            () => SectionLog.Summarize("NumberLine", NumberLineLog.Summary, new(SectionLog.ScriptContext, StageInfo.NumberType, trials));
        foreach (var number in numbers.Shuffled())
        {
            yield return InOneGo(() => Ask(number));
            var reaction = answers.Reaction;
            var isAnswered = reaction.Response is not null;
            // The drops are copied because Ask empties the list for the next card, which would
            // turn earlier placements into unanswered ones. If time ran out, drops that were never
            // made an answer are left out too. The count is taken before adding, so trials are
            // numbered from 0.
            var placement = new Placement(
                trials.Count, number, StageInfo.NumberType, isAnswered ? [.. drops] : [], isAnswered ? firstClick!.Value : -1,
                reaction.PresentationTime, reaction.ResponseTime) { ReactionTime = reaction.ReactionTime };
            trials.Add(placement);
            SectionLog.Write(NumberLineLog.Trial, placement);
            // Running out of time is an error too, as is an answer more than 10 % off: for a
            // target of 0.5, 0.58 is still right and 0.65 is not.
            if (!placement.IsCorrect) Errors++;
            progress.Share = (float)trials.Count / numbers.Length;
            yield return Wait.For(Respond(placement, line, isPractice));
        }

        IEnumerator<Wait?> Ask(WrittenNumber number)
        {
            drops.Clear();
            firstClick = null;
            line.Show(number);
            yield return answers.Ask(StageInfo.ResponseTimeoutTime);
        }
    }

    /// <summary>Marks a card whose time was up. A practice also shows where the number belongs.</summary>
    private IEnumerator<Wait?> Respond(Placement placement, NumberLine line, bool isPractice)
    {
        if (isPractice)
        {
            if (placement.IsAnswered) line.MarkAnswer(placement.Answers[^1], StageInfo.MarkDisplayTime);
            line.MarkRightPlace(placement.Target, StageInfo.MarkDisplayTime);
        }
        // The marks run on their own clocks while the card is outlined, so that time is taken off:
        // of 2 s, 0.5 s of outline leave 1.5 s. An answered card in the assessment needs no wait
        // at all.
        var marksLeft = StageInfo.MarkDisplayTime;
        if (placement.IsAnswered)
        {
            line.ShowsCard = false;
        }
        else
        {
            line.Place = NumberLine.Home;
            line.Outline(isTimeUp: true);
            yield return Wait.Shown(StageInfo.HighlightTime);
            line.Outline(isTimeUp: false);
            marksLeft -= StageInfo.HighlightTime;
        }
        if (isPractice && marksLeft > 0) yield return Wait.Shown(marksLeft);
        line.ClearMarks();
    }

    private IEnumerator<Wait?> ShowHow()
    {
        var room = Room.Add("Demonstration").Fill();
        // These answers only serve the button. The line is never joined to them by AnswerBy, so
        // its card can't be dragged during the demonstration.
        var submit = StageInfo.UseSubmitButton ? room.AddSubmit(room.Add<Answers<float>>()) : null;
        var line = CreateLine(room.Add("Screen").Fill(0, submit is null ? 0 : TrialBars.SubmitHeight, 0, Guide.Height));
        var guide = new Guide(room);
        line.Show(Example);
        yield return Wait.Seconds(1);
        yield return guide.PointAt(line.Card);
        foreach (var (share, thought) in new[] { (0.2f, "Too small"), (0.8f, "Too big"), (0.5f, "Just right!") })
        {
            // The motion isn't waited for, so the hand sets out while the card is moving.
            line.MoveTo(new(share, 0), PointingHand.WayTime);
            yield return guide.PointAt(line.AddRest(share));
            yield return guide.Say(thought);
        }
        if (submit is not null) yield return guide.Submit(submit);
    }
}
