/*
 * Plays the contour stage and its tutorial in a headless host, and judges them by the logs they
 * leave and the nodes on the screen. ContourParticipant does the tapping where a whole stage is
 * played: its Think function gets the number of the trial and says whether to hit the shape and
 * after how long. Records are read once Play has returned. Where the exact moment of a tap
 * matters, a test calls Begin instead and moves the time itself with Host.Run.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision.Tests;

public sealed class ContourTaskTests : IDisposable
{
    private readonly TaskHost task = new(
        StageKind.Of<GaborContourTaskStageInfo, GaborContourPanel>(), StageKind.Of<GaborContourTutorialStageInfo, GaborContourTutorialPanel>());

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_quicker_a_tap_finds_the_shape_the_nobler_is_the_metal()
    {
        // The patches come a quarter of a second after the trial begins.
        ContourParticipant.Thought[] thoughts =
            [new(true, 2.6), new(true, 2.9), new(true, 5.6), new(true, 5.9), new(true, 9.6), new(true, null), new(false, 1)];
        var participant = new ContourParticipant(Host, "GaborContourTask") { Think = trial => thoughts[trial] };
        Host.Resize(2400, 800); // two letters need their room
        // MaxTrials equals the number of thoughts, so that Think never reaches past the end of the
        // array.
        task.Play(participant.Play, new GaborContourTaskStageInfo
        {
            MaxTrials = thoughts.Length, Parameter = ContourAdaptiveParameter.Count, Contour = ContourClass.Letter_P, EnableDistractor = true,
        });
        var trials = TaskHost.Records("ContourLog");
        // Counted from the start of the trial, 2.6 s are 2.85 and still gold, 2.9 are 3.15 and
        // silver, 5.6 are 5.85 and still silver, and 5.9 are 6.15 and bronze. The pairs thus
        // enclose the limits between the medals.
        Assert.Equal(
            ["Target Gold", "Target Silver", "Target Silver", "Target Bronze", "Target Bronze", "TimedOut Miss", "Field Miss"],
            trials.Select(trial => $"{trial!["interaction"]} {trial["medal"]}"));
        // The log counts in milliseconds. Without a tap the trial ends 9.75 s after the patches
        // appear, which is 10 s after it began.
        Assert.All(thoughts.Zip(trials), trial => Assert.Equal(
            trial.First.Seconds ?? 9.75, ((double)trial.Second!["endTime"]! - (double)trial.Second["presentationTime"]!) / 1000, 0.03));
        // Pins the names of the fields and their order, so adding or moving one in the log fails
        // here.
        Assert.Equal(
            "trial shape inducers orientationJitter spatialJitter orientation x y w h perimeter interaction pressX pressY medal "
            + "presentationTime endTime distractor gabors",
            string.Join(' ', trials[0]!.AsObject().Select(field => field.Key)));
        Assert.Equal("Letter_B", $"{trials[0]!["distractor"]!["shape"]}");
        var patches = trials[0]!["gabors"]!.AsArray();
        Assert.Equal(16, patches.Count(patch => $"{patch!["set"]}" == "Contour"));
        Assert.Equal(0.75, (double)patches[0]!["contrast"]!, 0.0001);

        var summary = TaskHost.Records("BatteryLog").Single()!;
        // Miss counts the trial that ran out of time as well as the tap beside the shape, so 2 + 2
        // + 2 + 1 make up the seven trials.
        Assert.Equal("GaborContour 2 2 2 1", $"{summary["StageType"]} {summary["Miss"]} {summary["Bronze"]} {summary["Silver"]} {summary["Gold"]}");
        Assert.Empty(Host.Problems);
    }

    [Fact]
    public void A_shape_that_nobody_can_find_is_marked()
    {
        var stage = new GaborContourTaskStageInfo();
        stage.BuildPartialPropertyGroup();
        // With its default values the stage has a fault, and the message names the multiplier that
        // cures it; the next lines follow that advice.
        Assert.Contains("\"Inducer Multiplier\" to 1.6", BatteryCheck.FindFaults("", [stage])[stage].Message);
        stage.InducerMultiplier = 1.6;
        Assert.Empty(BatteryCheck.FindFaults("", [stage]));
    }

    [Fact]
    public void A_tap_counts_once_the_patches_are_there()
    {
        task.Begin(new GaborContourTaskStageInfo());
        // The place is remembered as a point, since the later taps go to the same spot whether or
        // not the guide is still there.
        var guide = Host.Find("Guide/Outline").ToWorld(default);
        Host.PressAt(guide);
        Host.Run(0.15);
        // This tap comes 0.15 s after the first, before the patches are due at 0.25 s, and must
        // leave no mark. The third comes at 0.35 s and leaves one.
        Host.PressAt(guide);
        Host.Run(0.2);
        Assert.NotEmpty(Host.Find("Field/Target").Children);
        Assert.Null(Host.Scenes.Find("Field/Marks/Mark"));
        Host.PressAt(guide);
        Assert.NotNull(Host.Scenes.Find("Field/Marks/Mark"));
        // The shape stands out, also after a tap on patches that were still appearing.
        Host.Run(0.5);
        // A patch has a contrast of 0.75, so an opacity of 0.1 / 0.75 = 0.133 brings the others
        // down to 0.1.
        Assert.Equal(0.1 / 0.75, Host.Find("Field/Others").Get<Group>()!.Opacity, 0.001);
    }

    [Fact]
    public void Where_nobody_can_quit_the_field_is_as_large_and_in_the_middle()
    {
        List<(float Width, float Middle)> fields = [];
        foreach (var isLocked in new[] { false, true })
        {
            PlayerData.GlobalData.IsLocked = isLocked;
            task.Begin(new GaborContourTaskStageInfo());
            var corners = Host.Find("Field").WorldCorners();
            // Corners 0 and 2 lie opposite each other, so they give both the width and the middle.
            fields.Add((corners[2].X - corners[0].X, (corners[0].X + corners[2].X) / 2));
            BatteryManager.AbortBattery();
            // Aborting takes a while, and the next round must not begin while the battery still
            // runs.
            Host.RunUntil(() => !BatteryManager.IsRunning);
        }
        Assert.Equal(fields[0].Width, fields[1].Width, 0.1f);
        // fields[1] is the locked round, the one that has to lie in the middle of the screen.
        Assert.Equal(Host.Engine.Screen.Width / 2, fields[1].Middle, 0.1f);
    }

    [Theory]
    [InlineData(ContourAdaptiveParameter.OrientationJitter, 0.4)]
    [InlineData(ContourAdaptiveParameter.SpatialJitter, 12)]
    public void The_shape_hides_better_from_those_who_find_it(ContourAdaptiveParameter parameter, double limit)
    {
        var participant = new ContourParticipant(Host, "GaborContourTask");
        // Finds the shape while the jitter is below the limit and misses it from there on, so the
        // staircase has to settle around the limit. The jitter is read anew in each trial, since
        // it changes with the answers.
        participant.Think = _ => new(Jitter() < limit, 1);
        task.Play(participant.Play, new GaborContourTaskStageInfo { Parameter = parameter, Regeneration = ContourRegeneration.Contour });
        // The tolerance grows with the limit: 0.05 for 0.4 and 1.5 for 12.
        Assert.Equal(limit, (double)TaskHost.Records("BatteryLog").Single()!["Threshold"]!, limit / 8);

        double Jitter()
        {
            var staircase = Host.Scenes.GetAll<GaborContourPanel>().Single().Camouflage;
            return parameter == ContourAdaptiveParameter.SpatialJitter ? staircase.SpatialJitter : staircase.OrientationJitter;
        }
    }

    [Fact]
    public void A_shape_that_stays_the_same_has_no_threshold()
    {
        task.Play(new ContourParticipant(Host, "GaborContourTask").Play, new GaborContourTaskStageInfo { MaxTrials = 10 });
        // No parameter is chosen here, so the summary has to name the threshold as not measured.
        Assert.Equal("""["Threshold"]""", TaskHost.Records("BatteryLog").Single()!["NotMeasured"]?.ToJsonString());
    }

    /// <summary>
    /// With 3 misses, trials 0 to 2 fail and 3 to 9 find the seven shapes, which makes 10. With
    /// 1000 none is found, and the tutorial gives up after 20 without praise.
    /// </summary>
    [Theory]
    [InlineData(3, 10, true)]
    [InlineData(1000, 20, false)]
    public void The_tutorial_ends_when_seven_shapes_are_found_or_nobody_can_see_them(int misses, int trials, bool isPraised)
    {
        var participant = new ContourParticipant(Host, "GaborContourTutorial") { Think = trial => new(trial >= misses, 0.8) };
        var isSeen = false;
        // The condition always comes out false, so it never stops the participant. It serves to
        // look for the praise along the way and remember it, as it may be gone by the end.
        task.Play(() => participant.PlayUntil(() => (isSeen |= Host.Shows("Great Job!")) && false), new GaborContourTutorialStageInfo());
        Assert.Equal(isPraised, isSeen);
        var log = TaskHost.Records("ContourLog");
        Assert.Equal(trials, log.Count);
        // At 0.8 s each find is quick enough for gold, so the gold medals count the shapes found.
        Assert.Equal(isPraised ? 7 : 0, log.Count(trial => $"{trial!["medal"]}" == "Gold"));
    }
}
