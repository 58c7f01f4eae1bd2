/*
 * Tests when pictures reach a display, on simulated time, so no run depends on the machine's
 * speed. MemoryPlatform drives a whole engine, two small IDisplayQueue classes drive a
 * PictureTimer, and the last tests feed FrameRhythm directly. Random drawing times use a fixed
 * seed and so repeat. Times are in seconds and rates in pictures per second.
 */
using Quarl.Host.Platform;

namespace Quarl.Host.Tests;

public class FrameRhythmTests
{
    /// <summary>How many pictures each display shows a second, how many its driver keeps waiting, and which part of a refresh drawing takes.</summary>
    public static TheoryData<int, int, double, double> Displays =>
    [
        .. from rate in new[] { 60, 75, 144 }
           from queue in new[] { 0, 1, 2 }
           from drawing in new[] { (0.05, 0.1), (0.85, 0.95), (0.05, 0.95) }
           select new TheoryDataRow<int, int, double, double>(rate, queue, drawing.Item1, drawing.Item2),
    ];

    [Theory]
    [MemberData(nameof(Displays))]
    public void What_is_shown_lasts_its_refreshes_unless_the_machine_stalls_and_then_its_times_say_so(int rate, int queue, double least, double most)
    {
        // Every 211th picture stalls, the first when 210 have been shown.
        const int picturesToStall = 211;
        var time = new VirtualTime(new(2026, 1, 5, 9, 0, 0, TimeSpan.Zero));
        var random = new Random(1);
        using var platform = new MemoryPlatform(time) { RefreshRate = rate, Queue = queue };
        List<double> stalls = [];
        platform.DrawingTime = () =>
        {
            if (platform.PicturesShown % picturesToStall != picturesToStall - 1) return double.Lerp(least, most, random.NextDouble()) / rate;
            // Notes when the stall began, then lets drawing take two and a half refreshes, so that
            // at least one refresh is missed.
            stalls.Add(platform.Now);
            return 2.5 / rate;
        };
        using var engine = new Engine(platform, new() { Time = time, DataFolder = Path.GetTempPath() });
        engine.Display.EveryRefresh = true;

        // Few of these are whole refreshes: 0.048 seconds at 60 a second are 2.88, to be shown as
        // 3, and a 60th of a second at 75 is 1.25, to be shown as 1.
        double[] durations = [.. Enumerable.Repeat((double[])[0.048, 0.128, 0.2, 0.45, 1 / 60.0], 20).SelectMany(each => each)];
        var shown = false;
        List<double> seen = [], noted = [];
        platform.Shown += at =>
        {
            // Entries alternate between appearing and vanishing. An even count waits for shown to
            // be true and an odd one for false, so only the first picture after each change is
            // noted. The sum carries the platform's time over to the engine's clock, in which
            // onsets are given.
            if (shown == (seen.Count % 2 == 0)) seen.Add(at - platform.Now + engine.Clock.Real);
        };
        IEnumerator<Wait?> Steps()
        {
            yield return Wait.Shown(0.1);
            foreach (var duration in durations)
            {
                foreach (var seconds in new[] { duration, 0.1 })
                {
                    shown = !shown;
                    var onset = new Onset();
                    // The coroutine goes on once the change is on screen; only then is the onset's
                    // time read and used as the start of the next wait.
                    yield return onset;
                    noted.Add(onset.Time);
                    yield return onset.After(seconds);
                }
            }
            engine.Quit();
        }

        engine.Scenes.Register("Shower", root => root.Add(new DisplayTests.Shower(Steps())));
        engine.Scenes.Load("Shower");
        engine.Run();

        Assert.Equal(seen, noted, (one, other) => Math.Abs(one - other) < 1e-6);
        // Without a stall the run would not show that noted times stay true when pictures come
        // late.
        Assert.NotEmpty(stalls);
        foreach (var (duration, times) in durations.Zip(seen.Chunk(2)))
        {
            // A stall counts from one refresh before the onset, as drawing the first picture may
            // already be late, up to the moment of vanishing.
            var stalled = stalls.Exists(stall => stall > times[0] - 1.0 / rate && stall < times[1]);
            if (!stalled) Assert.Equal(Math.Round(duration * rate), (times[1] - times[0]) * rate, 0.001);
        }
    }

    [Fact]
    public void A_window_that_the_system_takes_out_of_full_screen_comes_back_until_nobody_wants_it_there()
    {
        var time = new VirtualTime(new(2026, 1, 5, 9, 0, 0, TimeSpan.Zero));
        using var platform = new MemoryPlatform(time);
        using var engine = new Engine(platform, new() { Time = time, DataFolder = Path.GetTempPath() });
        foreach (var isWanted in new[] { true, false })
        {
            engine.FullScreen = isWanted;
            engine.StepFrame(0.1);
            // Plays the system's part, changing the window behind the engine's back. In the first
            // round the engine must restore it, in the second leave it alone.
            platform.FullScreen = false;
            time.Advance(TimeSpan.FromSeconds(1));
            engine.StepFrame(0.1);
            Assert.Equal(isWanted, platform.FullScreen);
        }
    }

    /// <summary>Software OpenGL only copies the picture. Some drivers say that they wait, and don't either.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_display_that_never_waits_gets_its_pictures_evenly_and_the_log_knows(bool claimsToWait)
    {
        var display = new CopyingDisplay { Waits = claimsToWait };
        var timer = new PictureTimer(display);
        var random = new Random(1);
        for (var i = 0; i < 300; i++)
        {
            display.Now += 0.8 * random.NextDouble() / 60;
            timer.Show(60);
        }
        Assert.Equal(PictureTimes.Assumed, timer.Source);
        // Looks only at the last 200 of 300 pictures, as the timer first has to find out that this
        // display does not wait.
        var last = display.Taken[^200..];
        Assert.All(last.Zip(last.Skip(1)), pair => Assert.Equal(1 / 60.0, pair.Second - pair.First, 1e-6));
    }

    /// <summary>As under Wayland. A page that changes now and then has many pauses.</summary>
    [Fact]
    public void A_display_that_takes_pictures_at_any_time_after_a_pause_still_sets_the_pace()
    {
        var display = new RestingDisplay();
        var timer = new PictureTimer(display);
        var random = new Random(1);
        for (var i = 0; i < 500; i++)
        {
            // Every fifth picture comes after a pause that ends at a random point within a
            // refresh.
            if (i % 5 == 0) display.Now += 0.1 + random.NextDouble() / 60;
            timer.Show(60);
        }
        Assert.Equal(PictureTimes.Awaited, timer.Source);
    }

    private sealed class RestingDisplay : IDisplayQueue
    {
        private double taken;

        public double Now { get; set; }

        public bool Waits => true;

        public void WaitUntil(double time) => Now = Math.Max(Now, time);

        public void Swap()
        {
            // Finds the first refresh after the last picture: taken at 0.02, the next is
            // floor(2.2) / 60 = 0.0333. An earlier swap waits for it, but one after a pause is
            // taken at once, between refreshes. The added millionth keeps rounding from finding
            // the same refresh again.
            var next = Math.Floor(taken * 60 + 1) / 60 + 1e-6;
            if (Now < next) Now = next;
            taken = Now;
        }

        public void Finish()
        {
        }

        public double? AskAge() => null;
    }

    private sealed class CopyingDisplay : IDisplayQueue
    {
        public List<double> Taken { get; } = [];

        public double Now { get; set; }

        public bool Waits { get; init; }

        public void WaitUntil(double time) => Now = Math.Max(Now, time);

        public void Swap()
        {
            // Notes the time and returns after 2 milliseconds whatever Waits says, so the even
            // pace must come from the timer.
            Taken.Add(Now);
            Now += 0.002;
        }

        public void Finish()
        {
        }

        public double? AskAge() => null;
    }

    /// <summary>A display that takes a picture at every 60th of a second, and a program that draws for a while.</summary>
    [Theory]
    [InlineData(60, 0.004)]
    [InlineData(30, 0.004)]
    [InlineData(60, 0.012)]
    public void A_press_hardly_ever_finds_the_loop_waiting_for_the_display(int rate, double work)
    {
        const double refresh = 60;
        var rhythm = new FrameRhythm();
        double now = 0.003, next = now, waitedInAll = 0;
        var frames = 0;
        for (; now < 10; frames++)
        {
            var began = now = Math.Max(now, next);
            now += work;
            // The display takes the picture at the next full refresh: work done at 0.007 waits
            // until 0.0167.
            var taken = Math.Ceiling(now * refresh) / refresh;
            var waited = taken - now;
            now = taken;
            // Leaves out the first frames, in which the rhythm is still settling.
            if (frames > 10) waitedInAll += waited;
            next = rhythm.Next(next, began, now, waited, rate, refresh);
        }
        Assert.InRange(waitedInAll / frames, 0, 0.0015);
        Assert.InRange(frames / 10.0, rate - 1, rate + 1);
    }

    [Fact]
    public void Without_a_new_picture_the_wanted_rate_holds()
    {
        var rhythm = new FrameRhythm();
        double next = 0;
        // A null wait means that no picture was shown, so there is nothing to adapt to, and 60
        // steps must add up to exactly one second.
        for (var i = 0; i < 60; i++) next = rhythm.Next(next, next, next + 0.002, null, 60, 60);
        Assert.Equal(1, next, 1e-9);
    }
}
