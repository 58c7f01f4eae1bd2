/*
 * Checks the declared stage settings, the text of a break's length and the power that a monitor
 * band finds in a sound, with a headless host created for each test and disposed of after it.
 */
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell.Tests;

public sealed class StageTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_settings_of_all_stages_are_declared_without_slips() =>
        Assert.Empty(GroupDeclarations.FaultsIn(typeof(BatteryInfo).Assembly));

    /// <summary>
    /// 125 seconds are 2 * 60 + 5; a whole minute drops the seconds, and the unit stays plural even
    /// at 1.
    /// </summary>
    [Theory]
    [InlineData(45, "Break (45 seconds)")]
    [InlineData(60, "Break (1 minutes)")]
    [InlineData(125, "Break (2 minutes 5 seconds)")]
    public void A_break_tells_how_long_it_is(int seconds, string text) =>
        Assert.Equal(text, new BreakStageInfo { BreakDuration = seconds }.DisplayText);

    [Theory]
    [InlineData(2000, 1, true)]
    [InlineData(2000, 0, true)]
    [InlineData(4000, 0.5, false)]
    [InlineData(40000, 3, false)]
    public void A_noise_band_hears_only_its_own_frequencies(double centre, double octaves, bool heard)
    {
        // A fixed seed repeats the same faint noise in each run, which keeps the bands without the
        // tone from being quite empty.
        var hiss = new Random(1);
        var room = Enumerable.Range(0, 44100)
            .Select(i => (float)(Math.Sin(2 * Math.PI * 2000 * i / 44100) + 0.001 * hiss.NextDouble())).ToArray();
        // The band around 8000 lies two octaves above the 2000 Hz tone, so its power is the
        // measure of silence.
        var quiet = new NarrowMonitorBand { Frequency = 8000, Bandwidth = 1 }.GetPower(room);
        Assert.Equal(heard, new NarrowMonitorBand { Frequency = centre, Bandwidth = octaves }.GetPower(room) > quiet + 1);
    }
}
