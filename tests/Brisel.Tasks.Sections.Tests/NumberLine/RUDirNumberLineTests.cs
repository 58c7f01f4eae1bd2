/*
 * Tests the number line, where a card is dragged to the place of its number. One test plays the
 * whole task and compares diary and logs; the others begin it without its pages and move the
 * pointer by hand to look at slips, held cards, lost touches and timeouts. Those that need the
 * logged answer abort the battery and let half a second pass before they read it. The last test
 * checks the scoring alone, without a host.
 */
using System.Numerics;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

public sealed class RUDirNumberLineTests : IDisposable
{
    private static readonly StageKind Kind = StageKind.Of<RUDirNumberLineTaskStageInfo, RUDirNumberLinePanel>();

    private readonly TaskHost task = new(Kind);

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(NumberSetLabel.WholeNumbers, true)]
    [InlineData(NumberSetLabel.WholeNumbers, false)]
    [InlineData(NumberSetLabel.Fractions, false)]
    [InlineData(NumberSetLabel.Fractions2, true)]
    [InlineData(NumberSetLabel.Fractions3, true)]
    public void The_logs_hold_where_each_card_was_let_go(NumberSetLabel numbers, bool submits)
    {
        // Turns parts of the line into numbers: with whole numbers up to 1000, a drop at 0.3 is an
        // answer of 300.
        var scale = numbers.Largest();
        // With a submit button the card is dropped twice, so that first and final answer differ.
        // Without one the first drop is the answer, and a second would have no card to move.
        var participant = new RUDirNumberLineParticipant(task.Host)
        {
            // A little too far to the right, and without an idea of the smallest numbers.
            Guess = text => new WrittenNumber(text).Value / scale is var place and > 0.1f ? submits ? [0.3f, place + 0.03f] : [place + 0.03f] : [],
        };
        task.Play(participant.Play, new RUDirNumberLineTaskStageInfo { NumberType = numbers, UseSubmitButton = submits });

        var records = TaskHost.Logs("RUDirNumberLine").SelectMany(log => log.Skip(1).SkipLast(1)).ToArray();
        Assert.Equal(25, records.Length);
        Assert.Equal(participant.Diary.Select(trial => trial.Number), records.Select(trial => $"{trial!["CardString"]}"));
        foreach (var (trial, record) in participant.Diary.Zip(records))
        {
            Assert.Equal(trial.Places is [], (bool)record!["TimedOut"]!);
            // Without a drop both answers are -1; with a single one they are the same.
            Assert.Equal(trial.Places is [var first, ..] ? first * scale : -1, (double)record["FirstAnswer"]!, scale * 1e-5);
            Assert.Equal(trial.Places is [.., var last] ? last * scale : -1, (double)record["FinalAnswer"]!, scale * 1e-5);
            // The guess lies 3 percent too far right. The tolerance is needed because whole
            // numbers start at 1, not 0, which shifts their place by up to 0.1 percent.
            Assert.Equal(trial.Places is [] ? -1 : 3, (double)record["PercentageAbsoluteError"]!, 0.2);
        }

        var summary = TaskHost.Records("BatteryLog")[^1]!;
        // The last summary covers 22 of the 25 trials; the first three come before its section.
        var unanswered = participant.Diary.TakeLast(22).Count(trial => trial.Places is []);
        // Being 3 percent off still counts as correct, so whatever was answered is correct and
        // nothing is incorrect.
        Assert.Equal((22, 22 - unanswered, 0, unanswered), (
            (int)summary["TotalTrials"]!, (int)summary["NumCorrect"]!, (int)summary["NumIncorrect"]!, (int)summary["NoResponse"]!));
        Assert.Equal(0.03 * scale, (double)summary["AverageDifference"]!, scale * 0.001);
        Assert.Empty(task.Host.Problems);
    }

    [Theory]
    [InlineData(1280, 800, -1)]
    [InlineData(800, 600, 0)]
    [InlineData(900, 1400, 3)]
    public void The_card_keeps_to_the_pointer_in_every_frame(int width, int height, int pointer)
    {
        // Hides the field of the same name, because the size of the screen has to be chosen here.
        using var task = new TaskHost(width, height).Register(Kind);
        task.Begin(new RUDirNumberLineTaskStageInfo { TaskOnly = true, UseSubmitButton = false });
        var card = task.Host.Find("Line/Card");
        var line = card.Parent!.WorldCorners();
        var quarter = float.Lerp(line[0].X, line[1].X, 0.25f);
        task.Host.PointerDown(card.WorldPosition, pointer);
        foreach (var share in Enumerable.Range(1, 30).Select(step => step / 30f))
        {
            // Starts from where the card is now, so the steps grow towards the end; the last share
            // is 1 and lands on the quarter exactly.
            var point = new Vector2(float.Lerp(card.WorldPosition.X, quarter, share), float.Lerp(card.WorldPosition.Y, line[0].Y + 400, share));
            task.Host.PointerMove(point, pointer);
            task.Host.StepFrame();
            // Compared after a single frame: a card that trails behind the pointer would fail.
            Assert.Equal(0, Vector2.Distance(point, card.WorldPosition), 0.01);
        }
        // Nobody gets beyond the end of the line, or below it.
        task.Host.PointerMove(new(-50, -50), pointer);
        task.Host.StepFrame();
        // Far outside to the lower left, the card stops at the line's left end and stays above the
        // line.
        Assert.Equal(line[0].X, card.WorldPosition.X, 0.01);
        Assert.True(card.WorldPosition.Y > line[0].Y);
        task.Host.PointerMove(new(quarter, 500), pointer);
        task.Host.PointerUp(new(quarter, 500), pointer);
        task.Host.StepFrame();
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);
        // The first record is no trial, so the first trial has index 1. A quarter of 1000 is 250,
        // whatever the screen's size.
        Assert.Equal(250, (double)TaskHost.Records("RUDirNumberLine")[1]!["FinalAnswer"]!, 0.01);
    }

    /// <summary>Fingers slip a little with each tap. Once the card lies on the line, so little may be a correction.</summary>
    [Fact]
    public void A_tap_on_the_card_is_no_answer()
    {
        task.Begin(new RUDirNumberLineTaskStageInfo { TaskOnly = true });
        var card = task.Host.Find("Line/Card");
        var line = card.Parent!.WorldCorners();
        var (slip, step) = (new Vector2(4, 0), 4000 / (line[1].X - line[0].X));
        // From its starting place the slip is too short to count as a drop, so there is nothing to
        // submit.
        task.Host.Drag(card.WorldPosition, card.WorldPosition + slip);
        task.Host.Run(0.5);
        Assert.False(task.Host.Find("Submit").GetAbove<Button>()!.Usable);
        task.Host.Drag(card.WorldPosition, new(float.Lerp(line[0].X, line[1].X, 0.25f), line[0].Y + 400));
        task.Host.Run(0.5);
        // The same slip again, now from the line, where it moves the answer.
        task.Host.Drag(card.WorldPosition, card.WorldPosition + slip);
        task.Host.Run(0.5);
        task.Host.Press("Submit");
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);
        var record = TaskHost.Records("RUDirNumberLine")[1]!;
        Assert.Equal(250, (double)record["FirstAnswer"]!, 0.01);
        // The correction changes the final answer and leaves the first one at 250.
        Assert.Equal(250 + step, (double)record["FinalAnswer"]!, 0.01);
    }

    [Fact]
    public void While_somebody_holds_the_card_their_last_answer_cannot_be_sent()
    {
        task.Begin(new RUDirNumberLineTaskStageInfo { TaskOnly = true });
        var card = task.Host.Find("Line/Card");
        var line = card.Parent!.WorldCorners();
        task.Host.Drag(card.WorldPosition, At(0.25f));
        task.Host.Run(0.5);
        task.Host.PointerDown(card.WorldPosition);
        task.Host.PointerMove(At(0.5f));
        task.Host.StepFrame();
        Assert.False(task.Host.Find("Submit").GetAbove<Button>()!.Usable);
        // Enter must be refused like the button: if it went through, the old answer of 250 would
        // be logged instead of 500.
        task.Host.PressKey(Key.Enter);
        task.Host.PointerUp(At(0.5f));
        task.Host.Run(0.5);
        task.Host.PressKey(Key.Enter);
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);
        Assert.Equal(500, (double)TaskHost.Records("RUDirNumberLine")[1]!["FinalAnswer"]!, 0.01);

        // A point well above the line. Its height doesn't matter to the answer, which comes from
        // the share along the line.
        Vector2 At(float share) => new(float.Lerp(line[0].X, line[1].X, share), line[0].Y + 400);
    }

    /// <summary>It lies again where it was before.</summary>
    [Fact]
    public void A_touch_that_the_system_takes_away_puts_the_card_nowhere()
    {
        task.Begin(new RUDirNumberLineTaskStageInfo { TaskOnly = true });
        var card = task.Host.Find("Line/Card");
        var submit = task.Host.Find("Submit").GetAbove<Button>()!;
        var home = card.WorldPosition;
        LoseTouch();
        // Nothing had been answered before, so the button stays off.
        Assert.Equal((home, false), (card.WorldPosition, submit.Usable));

        task.Host.Drag(home, home - new Vector2(300, 300));
        task.Host.Run(0.5);
        var rest = card.WorldPosition;
        LoseTouch();
        // Here an answer was given earlier. It has to survive the lost touch, together with the
        // button that sends it.
        Assert.Equal((rest, true), (card.WorldPosition, submit.Usable));

        void LoseTouch()
        {
            // Taken anew at each call, as the card lies in a different place the second time.
            var place = card.WorldPosition;
            task.Host.PointerDown(place, 0);
            task.Host.PointerMove(place - new Vector2(200, 0), 0);
            task.Host.StepFrame();
            // A cancel in place of a release: the card had followed the finger, but this must not
            // count as letting go.
            task.Host.PointerCancel(place - new Vector2(200, 0), 0);
            task.Host.Run(0.5);
        }
    }

    /// <summary>After a drop it sinks onto the line.</summary>
    [Fact]
    public void A_card_that_still_moves_can_be_taken_up_again()
    {
        task.Begin(new RUDirNumberLineTaskStageInfo { TaskOnly = true });
        var card = task.Host.Find("Line/Card");
        task.Host.Drag(card.WorldPosition, card.WorldPosition - new Vector2(200, 100));
        // No time passes after the drop, so the card is still sinking when it is taken up.
        task.Host.PointerDown(card.WorldPosition);
        task.Host.StepFrame();
        var point = card.WorldPosition - new Vector2(100, 20);
        task.Host.PointerMove(point);
        // Long enough for the sinking to end. If it weren't stopped by the new touch, it would
        // pull the card away from the pointer.
        task.Host.Run(0.5);
        Assert.Equal(0, Vector2.Distance(point, card.WorldPosition), 0.01);
    }

    [Fact]
    public void A_drag_that_is_on_when_time_is_up_answers_nothing()
    {
        task.Begin(new RUDirNumberLineTaskStageInfo { TaskOnly = true, UseSubmitButton = false, ResponseTimeoutTime = 2 });
        var card = task.Host.Find("Line/Card");
        var home = card.WorldPosition;
        task.Host.PointerDown(home);
        task.Host.StepFrame();
        task.Host.PointerMove(home - new Vector2(300, 300));
        // Together with the frame before, this goes past the two seconds, and the card goes home
        // with the pointer still down.
        task.Host.Run(2);
        Assert.Equal(home, card.WorldPosition);
        // The pointer moves on and is let go after the time is up. Neither may take hold of the
        // card again or count as an answer.
        task.Host.PointerMove(home - new Vector2(200, 300));
        task.Host.Run(0.6);
        task.Host.PointerUp(home - new Vector2(200, 300));
        task.Host.StepFrame();
        Assert.Equal(home, card.WorldPosition);
        BatteryManager.AbortBattery();
        task.Host.Run(0.5);
        var record = TaskHost.Records("RUDirNumberLine")[1]!;
        // -1 stands for no click and no answer, though the card was held for almost the whole
        // time.
        Assert.Equal((true, -1, -1), ((bool)record["TimedOut"]!, (double)record["FirstClickTime"]!, (double)record["FinalAnswer"]!));
    }

    /// <summary>
    /// The expected values fit whole numbers from 1 to 1000 spread over the full line: 500 belongs
    /// at 499 / 999 × 1000 = 499.4995. A drop at 550 misses that by 50.5005, which is 5.05005
    /// percent of 1000. For 3/8 the largest number is 1, so 0.5 misses by 0.125, or 12.5 percent,
    /// which is too much to be correct.
    /// </summary>
    [Theory]
    [InlineData("500", 0.55f, 499.4995, 5.05005, true)]
    [InlineData("3", 0, 2.002002, 0.2002, true)]
    [InlineData("3/8", 0.5f, 0.375, 12.5, false)]
    public void The_error_is_a_share_of_the_largest_number(string number, float place, double target, double error, bool isCorrect)
    {
        // A slash means a fraction; the set decides which largest number the error is measured
        // against.
        var set = number.Contains('/') ? NumberSetLabel.Fractions : NumberSetLabel.WholeNumbers;
        var placement = new Placement(0, new(number), set, [place], 0, default, default);
        Assert.Equal(target, placement.TargetValue, 1e-4);
        Assert.Equal(error, placement.Error, 1e-4);
        Assert.Equal(isCorrect, placement.IsCorrect);
    }
}
