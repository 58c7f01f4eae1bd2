namespace Quarl.Host.Tests;

public class FrameRhythmTests
{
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
            var taken = Math.Ceiling(now * refresh) / refresh;
            var waited = taken - now;
            now = taken;
            if (frames > 10) waitedInAll += waited;
            next = rhythm.Next(next, began, now, waited, rate, refresh);
        }
        Assert.InRange(waitedInAll / frames, 0, 0.0015);
        Assert.InRange(frames / 10.0, rate - 1, rate + 1);
    }

    [Fact]
    public void Without_a_display_to_wait_for_the_wanted_rate_holds()
    {
        var rhythm = new FrameRhythm();
        double next = 0;
        for (var i = 0; i < 60; i++) next = rhythm.Next(next, next, next + 0.002, 0, 60, 0);
        Assert.Equal(1, next, 1e-9);
    }
}
