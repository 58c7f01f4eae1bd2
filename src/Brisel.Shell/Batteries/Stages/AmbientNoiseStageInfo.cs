using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Audio.Visualization;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Measures how loud the room is.</summary>
[PropertyChoiceTitle("Ambient Noise Measurement", "AmbientNoise")]
[PropertyChoiceInfo("Measures with the microphone how loud the room is.")]
[FoundBy("sound level, decibel, background noise")]
[StringFieldDisplay("StageLabel", "Stage Label", "Ambient Noise Measurement")]
public sealed class AmbientNoiseStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "AmbientNoise";

    [DoubleFieldDisplay("Recording Duration", initial: 3, minimum: 0, maximum: 60, postfix: "s")]
    [FieldInfo("How long the microphone listens. Usually 3 s.")]
    public double Duration { get; set; }

    [AppendSelection(typeof(BroadMonitorBand), typeof(NarrowMonitorBand))]
    public IMonitorBand MonitorBand { get; set; } = null!;

    /// <summary>The measured level in dB.</summary>
    [OutputField(MayBeNegative = true)]
    public double Power { get; set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Power")]
    [FieldInfo("How loud the room was, in dB.")]
    public string PowerKey { get; set; } = "";
}

/// <summary>The frequencies whose noise counts.</summary>
[PropertyGroupTitle("Band")]
[PropertyGroupInfo("The frequencies whose noise counts.")]
public interface IMonitorBand : IPropertyGroup
{
    /// <summary>The level of a recording in dB, as the calibrated microphone has it.</summary>
    /// <param name="samples">One channel.</param>
    double GetPower(ReadOnlySpan<float> samples);
}

/// <summary>The frequencies that matter for speech and tones.</summary>
[PropertyChoiceTitle("Broadband")]
[PropertyChoiceInfo("All that matters for speech and tones.")]
public sealed class BroadMonitorBand : CommonPropertyGroup, IMonitorBand
{
    public double GetPower(ReadOnlySpan<float> samples) => AudiometricCalibration.GetCorrectedMicLevel(GetUncalibratedPower(samples));

    /// <summary>What microphones are calibrated by. Those of headsets have nothing above these frequencies.</summary>
    public static double GetUncalibratedPower(ReadOnlySpan<float> samples) => samples.MeanPower(500, 8000);
}

[PropertyChoiceTitle("Narrowband")]
[PropertyChoiceInfo("A band around one frequency.")]
public sealed class NarrowMonitorBand : CommonPropertyGroup, IMonitorBand
{
    [DoubleFieldDisplay("Center Frequency", initial: 2000, minimum: 1, maximum: 100000, postfix: "Hz")]
    [FieldInfo("The middle of the band that is measured. Usually 2000 Hz.")]
    public double Frequency { get; set; }

    [DoubleFieldDisplay("Bandwidth", initial: 1, minimum: 0, maximum: 100000, postfix: "octaves")]
    [FieldInfo("How broad that band is. Usually 1 octave.")]
    public double Bandwidth { get; set; }

    public double GetPower(ReadOnlySpan<float> samples)
    {
        var halfBand = Math.Pow(2, Bandwidth / 2);
        return AudiometricCalibration.GetCorrectedMicLevel(samples.MeanPower(Frequency / halfBand, Frequency * halfBand), Frequency);
    }
}

file static class Spectra
{
    /// <summary>The mean of a band's levels in dB; not a number when there is only silence.</summary>
    public static double MeanPower(this ReadOnlySpan<float> samples, double from, double to)
    {
        var spectrum = PowerSpectralDensity.Decompose(samples);
        // The two lowest frequencies hold the constant offset that microphones add.
        var first = (int)Math.Clamp(Math.Floor(Position(from)), 2, spectrum.Length - 1);
        var end = (int)Math.Clamp(Math.Ceiling(Position(to)), first + 1, spectrum.Length);
        return spectrum[first..end].Where(double.IsFinite).DefaultIfEmpty(double.NaN).Average();

        double Position(double frequency) => FrequencyDomain.GetComplexFrequencySample(2 * spectrum.Length, frequency);
    }
}
