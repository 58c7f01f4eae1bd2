using Quarl.Audio;
using Quarl.Audio.Visualization;
using Quarl.Mathematics;
using Quarl.Parameters;
using ScottPlot;
using ScottPlot.Colormaps;
using ScottPlot.TickGenerators;
using Color = Quarl.Host.Color;

namespace Brisel.Laboratory;

/// <summary>What sounds look like.</summary>
public static class SoundPlots
{
    // The same in all plots. People who can't tell red from green can tell these, and so can a grey print.
    public static readonly Color LeftEar = Color.Rgb(0x0072B2);
    public static readonly Color RightEar = Color.Rgb(0xE69F00);

    private const double LowestFrequency = 200;
    private const double HighestFrequency = 16000;

    /// <summary>Rows of a spectrogram.</summary>
    private const int Rows = 800;

    /// <summary>The room between the pictures of both ears, as a share of one.</summary>
    private const double Gap = 0.1;

    /// <summary>Draws a stereo sound. It takes longer than a frame has time for.</summary>
    public static Plot Draw(SimpleAudioClip sound, PlotType plotType, AudioChannel channel)
    {
        Ear[] ears = [.. new[] { AudioChannel.Left, AudioChannel.Right }.Where(ear => channel is AudioChannel.Both || channel == ear)
            .Select(ear => new Ear(ear, [.. sound.Samples.Where((_, i) => i % 2 == (int)ear)]))];
        return plotType switch
        {
            PlotType.LimitedSpectrogram => DrawSpectrogram(ears, lowestLevel: -40),
            PlotType.Spectrogram => DrawSpectrogram(ears, lowestLevel: Spectrogram.Silence),
            PlotType.Waveform => DrawInTime(ears, ear => [Array.ConvertAll(ear.Samples, sample => (double)sample)]),
            PlotType.Envelope => DrawInTime(ears, GetEnvelope),
            PlotType.PowerSpectralDensity => DrawPowerSpectrum(ears),
            _ => throw new ArgumentException($"Unexpected PlotType: {plotType}"),
        };
    }

    private static Plot DrawSpectrogram(Ear[] ears, double lowestLevel)
    {
        var spectrograms = Array.ConvertAll(
            ears, ear => Spectrogram.Decompose(ear.Samples, minFreq: LowestFrequency, maxFreq: HighestFrequency));
        var levels = spectrograms.SelectMany(spectrogram => spectrogram.Levels.Cast<double>()).ToArray();
        var highest = PeakOf(levels);
        // Silence around a sound would take all colors but one.
        var lowest = levels.Where(level => level > Spectrogram.Silence).DefaultIfEmpty(highest).Min();
        var floor = Math.Max(lowestLevel, RoundDown(lowest - highest));

        var (unit, duration) = ears[0].Time;
        var plot = PlotView.NewPlot($"Time ({unit})", "Frequency (Hz)");
        var (timeTicks, names) = (new NumericManual(), new NumericManual());
        for (var i = 0; i < ears.Length; i++)
        {
            var (spectrogram, start) = (spectrograms[i], i * duration * (1 + Gap));
            var picture = new double[Rows, spectrogram.Windows];
            for (var row = 0; row < Rows; row++)
            {
                var frequency = LowestFrequency * Math.Pow(HighestFrequency / LowestFrequency, row / (Rows - 1.0));
                for (var window = 0; window < spectrogram.Windows; window++)
                {
                    picture[Rows - 1 - row, window] = spectrogram.LevelAt(window, frequency) - highest;
                }
            }

            var map = plot.Add.Heatmap(picture);
            map.Colormap = new Viridis();
            map.ManualRange = new(floor, 0);
            map.Position = new(start, start + duration, Math.Log10(LowestFrequency), Math.Log10(HighestFrequency));
            var room = i == ears.Length - 1 ? duration : duration * (1 - Gap); // the next picture begins with a 0
            foreach (var time in Steps(duration, least: 3).Where(time => time <= room)) timeTicks.AddMajor(start + time, Label(time));
            names.AddMajor(start + duration / 2, ears[i].Name);
            if (i == 0) plot.Add.ColorBar(map).Label = "10 log₁₀ (amplitude / highest)";
        }

        var end = duration * (ears.Length + Gap * (ears.Length - 1));
        plot.Axes.Bottom.TickGenerator = timeTicks;
        plot.Axes.Top.TickGenerator = names;
        plot.Axes.Top.MajorTickStyle.Length = 0; // a name is no time
        plot.Axes.SetLimitsX(0, end, plot.Axes.Top);
        plot.Axes.Left.TickGenerator = FrequencyTicks(LowestFrequency, HighestFrequency);
        plot.Axes.SetLimits(0, end, Math.Log10(LowestFrequency), Math.Log10(HighestFrequency));
        plot.HideGrid();
        return plot;
    }

    /// <summary>Draws curves that have a value for each sample, one ear below the other.</summary>
    private static Plot DrawInTime(Ear[] ears, Func<Ear, double[][]> curvesOf)
    {
        var curves = Array.ConvertAll(ears, ear => curvesOf(ear));
        var peak = curves.SelectMany(curves => curves).Max(curve => curve.Max(Math.Abs));
        if (peak == 0) peak = 1;

        var (unit, duration) = ears[0].Time;
        var plot = PlotView.NewPlot($"Time ({unit})", "Amplitude (full scale is 1)");
        var ticks = new NumericManual();
        for (var i = 0; i < ears.Length; i++)
        {
            var middle = -2 * peak * (1 + Gap) * i;
            foreach (var curve in curves[i])
            {
                var signal = plot.Add.Signal(curve, duration / curve.Length, ears[i].Color);
                signal.Data.YOffset = middle;
                if (curve == curves[i][0]) signal.LegendText = ears[i].Name;
            }
            foreach (var value in Steps(peak, least: 2))
            {
                ticks.AddMajor(middle + value, Label(value));
                if (value > 0) ticks.AddMajor(middle - value, Label(-value));
            }
        }

        plot.Axes.Left.TickGenerator = ticks;
        // A curve that stays at its peak would hide in the frame.
        plot.Axes.SetLimits(0, duration, -peak * (1 + Gap) * (2 * ears.Length - 1), peak * (1 + Gap));
        plot.ShowLegend(Edge.Top);
        return plot;
    }

    private static Plot DrawPowerSpectrum(Ear[] ears)
    {
        var spectra = Array.ConvertAll(ears, ear => PowerSpectralDensity.Decompose(ear.Samples));
        var levels = spectra.SelectMany(spectrum => spectrum).Where(double.IsFinite).DefaultIfEmpty(Spectrogram.Silence).ToArray();
        var highest = PeakOf(levels);
        var floor = RoundDown(levels.Min() - highest);

        var plot = PlotView.NewPlot("Frequency (Hz)", "Level (dB re highest)");
        var size = 2 * spectra[0].Length;
        foreach (var (ear, spectrum) in ears.Zip(spectra))
        {
            var bins = Enumerable.Range(1, spectrum.Length - 2).ToArray();
            var line = plot.Add.ScatterLine(
                Array.ConvertAll(bins, bin => Math.Log10(FrequencyDomain.GetComplexSampleFrequency(size, bin))),
                Array.ConvertAll(bins, bin => Math.Max(floor, spectrum[bin] - highest)), ear.Color);
            line.LegendText = ear.Name;
            // Often both ears hear the same: then the line of one shows on both sides of the other's.
            if (ear.Channel == AudioChannel.Left) line.LineWidth *= 3;
        }

        var (lowest, top) = (FrequencyDomain.GetComplexSampleFrequency(size, 1), IQuarlStream.StandardRate / 2.0);
        plot.Axes.Bottom.TickGenerator = FrequencyTicks(lowest, top);
        plot.Axes.SetLimits(Math.Log10(lowest), Math.Log10(top), floor, 0);
        plot.ShowLegend(Edge.Top);
        return plot;
    }

    /// <summary>The magnitude of the sound together with its quadrature companion, up and down.</summary>
    private static double[][] GetEnvelope(Ear ear)
    {
        var sound = Array.ConvertAll(ear.Samples, sample => new Complex64(sample, 0));
        Fourier.Forward(sound);
        for (var k = 1; k < sound.Length; k++) sound[k] *= 2 * k < sound.Length ? 2 : 2 * k == sound.Length ? 1 : 0;
        Fourier.Inverse(sound);
        return [Array.ConvertAll(sound, value => value.Magnitude), Array.ConvertAll(sound, value => -value.Magnitude)];
    }

    /// <summary>The highest level, to which all others refer. Silence has none, and stays at the floor.</summary>
    private static double PeakOf(double[] levels) => levels.Max() is > Spectrogram.Silence and var highest ? highest : 0;

    private static double RoundDown(double level) => Math.Min(-10, Math.Floor(level / 10) * 10);

    /// <summary>Round numbers from 0 on, in at least so many steps.</summary>
    private static IEnumerable<double> Steps(double end, int least)
    {
        var power = Math.Pow(10, Math.Floor(Math.Log10(end / least)));
        var step = power * ((end / least / power) switch { >= 5 => 5, >= 2 => 2, _ => 1 });
        for (var i = 0; i * step <= end; i++) yield return i * step;
    }

    private static string Label(double value) => value.ToString("0.#########");

    /// <summary>Ticks for an axis that shows the logarithms of frequencies.</summary>
    private static NumericManual FrequencyTicks(double lowest, double highest)
    {
        var ticks = new NumericManual();
        for (var power = 10; power < highest; power *= 10)
        {
            for (var i = 1; i < 10; i++)
            {
                if (i * power < lowest || i * power > highest) continue;
                if (i is 1 or 2 or 5) ticks.AddMajor(Math.Log10(i * power), $"{i * power}");
                else ticks.AddMinor(Math.Log10(i * power));
            }
        }

        return ticks;
    }

    private sealed record Ear(AudioChannel Channel, float[] Samples)
    {
        public string Name => $"{Channel} ear";

        /// <summary>How long the sound is, in the unit that suits it.</summary>
        public (string Unit, double Duration) Time => Samples.Length / (double)IQuarlStream.StandardRate is >= 0.2 and var seconds
            ? ("s", seconds)
            : ("ms", 1000.0 * Samples.Length / IQuarlStream.StandardRate);

        public ScottPlot.Color Color => PlotView.ToPlot(Channel == AudioChannel.Left ? LeftEar : RightEar);
    }
}
