/*
 * Draws a spectrogram of seeded noise between two stretches of zeros and checks that the lower end
 * of its colour range stays between -100 and -20, however low the zeros would pull it.
 */
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;
using ScottPlot.Plottables;

namespace Brisel.Laboratory.Tests;

public sealed class SoundPlotsTests
{
    [Fact]
    public void Silence_around_a_sound_leaves_it_the_colors()
    {
        using var host = new HeadlessHost();
        var random = new Random(1);
        float[] silence = new float[20000], noise = [.. Enumerable.Range(0, 20000).Select(_ => random.NextSingle() - 0.5f)];
        var plot = SoundPlots.Draw(new SimpleAudioClip([.. silence, .. noise, .. silence], 2), PlotType.Spectrogram, AudioChannel.Left);
        Assert.InRange(plot.GetPlottables<Heatmap>().Single().ManualRange!.Value.Min, -100, -20);
    }
}
