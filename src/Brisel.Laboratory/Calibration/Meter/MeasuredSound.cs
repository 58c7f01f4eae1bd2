using Brisel.Stimuli;
using Brisel.Stimuli.CustomCalibration;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Laboratory;

/// <summary>
/// A kind of sound that headphones are measured with: how it is played, read and stored. How loud it is sent is told for all kinds alike,
/// in dB below the loudest sine.
/// </summary>
/// <param name="Name">What the operator reads.</param>
/// <param name="Set">The part of the calibration that it belongs to; none for the oscillator.</param>
internal sealed record MeasuredSound(string Name, CalibrationSet? Set)
{
    private const double ReadingSeconds = 5;
    private const double ToneMS = 30000;

    /// <summary>Enough for a reading. To make more of it takes longer than to play it again.</summary>
    private const double NoiseSeconds = 10;

    /// <summary>What stands for a broadband noise where one frequency is needed, and the band that it fills, in Hz.</summary>
    public const double BroadbandFrequency = 2000, BroadbandEnd = 14000;

    public static MeasuredSound Tone { get; } = new("tone", CalibrationSet.PureTone);

    public static MeasuredSound BroadbandNoise { get; } = new("broadband noise", CalibrationSet.Broadband);

    /// <summary>In the order in which they are measured.</summary>
    public static IReadOnlyList<MeasuredSound> All { get; } =
    [
        new("oscillator", null),
        Tone,
        new("narrowband noise", CalibrationSet.Narrowband),
        BroadbandNoise,
    ];

    public bool IsBroadband => Set == CalibrationSet.Broadband;

    /// <summary>How far, as a ratio of levels in dB, a reading may lie from what is wanted.</summary>
    public double GetTolerance(double frequency) => frequency >= 8000 && !IsBroadband ? 1.02 : 1.01;

    public string Describe(double frequency) => IsBroadband ? Name : $"{Name} {frequency} Hz";

    public Task<double> Read(SoundLevelMeter meter, double frequency, CancellationToken cancel)
    {
        var (lower, upper) = BandAround(frequency);
        return Set switch
        {
            CalibrationSet.Broadband => meter.GetBroadBandLevelSPL(ReadingSeconds, cancel),
            CalibrationSet.Narrowband => meter.GetNarrowBandLevelSPL(lower, upper, ReadingSeconds, cancel),
            _ => meter.GetToneLevelSPL(frequency, ReadingSeconds, cancel),
        };
    }

    /// <summary>Prepares the sound for one earphone. Noise takes a while to make, and is made once.</summary>
    public async Task<Playable> Build(double frequency, AudioChannel ear)
    {
        if (Set is null)
        {
            return new(0, (player, attenuation) => player.PlayOscillatorStimulusAsync(
                new OscillatorPresentation.Builder(frequency).DurationMS(ToneMS).Attenuation(ear, attenuation).Build()));
        }

        var (lower, upper) = BandAround(frequency);
        var loudest = ConvertOscillatorAttenuationToRMS(0);
        StimulusBase stimulus = Set == CalibrationSet.PureTone
            ? new PodCalibrationTone { Frequency = frequency, PresentationChannel = ear, TargetRMS = loudest }
            : new PodCalibrationBand
            {
                CenterFrequency = IsBroadband ? double.NaN : frequency,
                LowerFrequency = lower,
                UpperFrequency = upper,
                PresentationChannel = ear,
                TargetRMS = loudest,
                Duration = NoiseSeconds,
            };
        (stimulus.ApplyToTargetInterval, stimulus.TransformCollection) = (true, new());
        var sound = stimulus.ConstructSound();
        var stream = await Work.Run(() =>
        {
            var built = sound.BuildStream(true, 0)!;
            return built.ChannelSamples == IQuarlStream.Endless ? built : built.Cache();
        });
        // Noise has peaks far above its level, and would be clipped there.
        var peak = stream.ChannelSamples == IQuarlStream.Endless ? 1 : await Work.Run(stream.FindPeak);
        return new(Math.Max(0, RMSToDB(peak)), (player, attenuation) =>
        {
            stream.Reset();
            return player.PlayStreamAsync(stream.Scale(Math.Pow(10, -attenuation / 20)));
        });
    }

    /// <summary>What a calibration expects to give a level.</summary>
    public double Estimate(Source source, double frequency, double levelHL, AudioChannel ear) => Set is { } set
        ? ConvertOscillatorRMSToAttenuation(EstimateRMS(source, set, frequency, levelHL, ear))
        : EstimateOscillatorAttenuation(source, frequency, levelHL, ear);

    public void Store(double frequency, double levelHL, AudioChannel ear, double attenuation)
    {
        if (Set is { } set) PushCalibrationValue(levelHL, set, frequency, ear, ConvertOscillatorAttenuationToRMS(attenuation));
        else PushOscillatorCalibrationValue(levelHL, frequency, ear, attenuation);
    }

    public void StoreCheck(double frequency, double levelHL, AudioChannel ear, double attenuation, double measuredHL)
    {
        if (Set is { } set) PushValidationValue(levelHL, set, frequency, ear, ConvertOscillatorAttenuationToRMS(attenuation), measuredHL);
        else PushOscillatorValidationValue(levelHL, frequency, ear, attenuation, measuredHL);
    }

    /// <summary>The attenuation that was measured for each level.</summary>
    public Dictionary<double, double> GetMeasured(CalibrationProfile? profile, double frequency, AudioChannel ear)
    {
        var frequencies = Set switch
        {
            null => profile?.Oscillator,
            CalibrationSet.PureTone => profile?.PureTone,
            _ => profile?.Narrowband,
        };
        LevelCollection? levels = null;
        if (IsBroadband) levels = profile?.Broadband;
        else frequencies?.TryGetLevelCollection(frequency, out levels);
        return (levels?.Points ?? []).Where(point => double.IsFinite(point.GetRMS(ear)))
            .ToDictionary(point => point.LevelHL, point => ConvertOscillatorRMSToAttenuation(point.GetRMS(ear)));
    }

    private (double Lower, double Upper) BandAround(double frequency)
    {
        if (IsBroadband) return (BroadbandFrequency, BroadbandEnd);
        var edge = Math.Pow(2, frequency < 8000 ? 1 / 6.0 : 1 / 12.0);
        return (frequency / edge, frequency * edge);
    }

    /// <summary>A sound that is ready to be played at any level.</summary>
    /// <param name="LeastAttenuation">Louder, it would be clipped.</param>
    /// <param name="Play">Begins to play it, attenuated by so many dB, until the player stops.</param>
    public sealed record Playable(double LeastAttenuation, Func<QuarlClipPlayer, double, Task> Play);
}
