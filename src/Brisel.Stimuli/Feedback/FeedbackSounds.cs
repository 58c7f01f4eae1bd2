using Quarl.Audio;
using Quarl.Audio.AnalyticStreams;
using Quarl.Host;

namespace Brisel.Stimuli;

/// <summary>The notes from which feedback takes its pitches.</summary>
public enum NoteProgression
{
    Chromatic = 0,
    Scale = 1,
    Arpeggio = 2,
    MAX = 3,
}

/// <summary>
/// Short musical sounds that tell participants how they are doing. Each call makes one whole, ready for
/// <see cref="QuarlClipPlayer.PlayStream"/>. One that these headphones can't play as it should be is silent: no task ends for want of
/// applause.
/// </summary>
public static class FeedbackSounds
{
    /// <summary>In Hz.</summary>
    private const double LowestPitch = 65.406, LowPitch = 130.812, MiddlePitch = 261.624, HighPitch = 523.248;

    /// <summary>In dB SPL.</summary>
    private const double Level = 70, TapLevel = 55, MusicLevel = 50;

    /// <summary>In seconds.</summary>
    private const double TapDuration = 0.025;

    private static readonly double[] Chromatic = [.. Enumerable.Range(0, 12).Select(key => Math.Pow(2, key / 12.0))];
    private static readonly double[] Scale = [1, 1.125, 1.25, 4 / 3.0, 1.5, 5 / 3.0, 1.875];
    private static readonly double[] Arpeggio = [1, 1.25, 1.5];
    private static readonly double[] PositiveChord = [1, 1.25, 1.5, 2];
    private static readonly double[] NegativeChord = [1, 1.2, 1.5, 1.875];

    /// <param name="softerBy">In dB.</param>
    public static IQuarlStream TwoToneSuccess(double softerBy = 0) =>
        TwoTone([0.06, 0.15], [HighPitch, HighPitch * Math.Pow(2, 7 / 12.0)], 0.08, 10 - softerBy);

    /// <inheritdoc cref="TwoToneSuccess"/>
    public static IQuarlStream TwoToneFailure(double softerBy = 0) => TwoTone([0.06, 0.25], [LowPitch, LowPitch], 0.15, 15 - softerBy);

    public static IQuarlStream MedalFanfare() => Fanfare(0.1, 0.5, [.. Arpeggio.Select(ratio => ratio * MiddlePitch), HighPitch]);

    public static IQuarlStream LevelCompleteFanfare() => Fanfare(0.125, 0.5, [.. Arpeggio.Select(ratio => ratio * MiddlePitch), HighPitch]);

    public static IQuarlStream MaxScoreFanfare() => Fanfare(0.1, 0.3, [MiddlePitch, 1.5 * MiddlePitch, HighPitch]);

    public static IQuarlStream StaticSpawnFanfare() =>
        Fanfare(0.05, 0.3, [.. new[] { 1, 1.25, 1.5, 2, 2.5, 3, 4 }.Select(ratio => ratio * LowestPitch)]);

    /// <summary>The tick of a key on the screen; a deeper one where something is taken back.</summary>
    public static IQuarlStream KeyTap(bool takesBack = false) => Finish(() =>
        new AnalyticWave(1, takesBack ? HighPitch : 2 * HighPitch, 0).ToQuarlStream()
            .Window(TapDuration, smoothingSamples: (int)(TapDuration * IQuarlStream.StandardRate / 2)).Cache().Normalize(TapLevel));

    /// <summary>One note, for instance one that climbs with every right answer.</summary>
    /// <param name="tone">Which note of the progression, counted on through the octaves.</param>
    /// <param name="octaveOffset">Octaves from the lowest pitch to the first note.</param>
    /// <param name="octaveSpan">Octaves from the first note to the last.</param>
    /// <param name="duration">In seconds.</param>
    public static IQuarlStream HarmonicComplex(
        int tone, NoteProgression progression, int octaveOffset, int octaveSpan, double duration = 0.25) =>
        Chord([GetPitch(tone, progression, octaveOffset, octaveSpan)], duration);

    /// <summary>A short major chord, or a longer minor one.</summary>
    /// <inheritdoc cref="HarmonicComplex"/>
    public static IQuarlStream FeedbackChord(bool major, int tone, NoteProgression progression, int octaveOffset, int octaveSpan)
    {
        var pitch = GetPitch(tone, progression, octaveOffset, octaveSpan);
        return Chord([.. (major ? PositiveChord : NegativeChord).Select(ratio => ratio * pitch)], major ? 0.2 : 0.4);
    }

    /// <summary>Soft music to play beside a game, over and over: notes of the scale, one for each beat.</summary>
    /// <param name="beat">In seconds.</param>
    public static IQuarlStream Melody(double beat, params ReadOnlySpan<int> tones)
    {
        int[] notes = [.. tones];
        var beatSamples = (int)(beat * IQuarlStream.StandardRate);
        return Finish(() =>
            notes.Select((tone, i) =>
            {
                var note = GetNote(GetPitch(tone, NoteProgression.Scale, 1, 3), beat).Truncate(beatSamples).Window().Cache();
                return note.PadBy(i * beatSamples, (notes.Length - 1 - i) * beatSamples);
            }).AddTogether().Cache().Normalize(MusicLevel)).Loop();
    }

    /// <summary>The tone at a part of the way from the first to the last.</summary>
    public static int GetTone(double part, NoteProgression progression, int octaveSpan)
    {
        var last = octaveSpan * GetSequence(progression).Length;
        return (int)Math.Clamp(Math.Floor((last + 1) * part), 0, last);
    }

    /// <summary>Notes that begin one after the other and end together.</summary>
    private static IQuarlStream Fanfare(double noteDuration, double endSustain, double[] frequencies) => Finish(() =>
        frequencies.Select((frequency, i) =>
        {
            var note = GetNote(frequency, (4 - i) * noteDuration + endSustain).Window();
            return note.Center((int)(i * noteDuration * IQuarlStream.StandardRate), 0).Cache().Normalize(GetLevelForFrequency(frequency));
        }).AddTogether());

    /// <summary>Notes that sound together, as loud as the first of them should be.</summary>
    private static IQuarlStream Chord(double[] frequencies, double duration) => Finish(() =>
        frequencies.Select(frequency => GetNote(frequency, duration)).AddTogether().Window().Cache()
            .Normalize(GetLevelForFrequency(frequencies[0])));

    /// <summary>Notes one after the other.</summary>
    private static IQuarlStream TwoTone(double[] durations, double[] frequencies, double pause, double levelBoost) => Finish(() =>
        frequencies.Select((frequency, i) =>
        {
            var start = durations.Take(i).Sum() + i * pause;
            return GetNote(frequency, durations[i]).PadBy((int)(start * IQuarlStream.StandardRate), 0);
        }).AddTogether().Normalize(Level + levelBoost));

    /// <summary>Renders the sound, and sees to it that it is safe as a whole: notes that are may add up to more.</summary>
    private static IQuarlStream Finish(Func<IQuarlStream> compose)
    {
        try
        {
            var sound = FinishedSound.Soften(compose().Cache());
            FinishedSound.Check(sound, [sound]);
            return sound;
        }
        catch (StreamCompositionException failure)
        {
            Log.Warning($"A feedback sound was left out: {failure.Message}");
            return new SimpleAudioClip([], 2);
        }
    }

    private static IQuarlStream GetNote(double frequency, double duration) =>
        new AnalyticWave(1, frequency, 0).FrequencyModulation(frequency * 0.5, 20).ToQuarlStream().StandardizeRMS()
            .ADSR(0.05, 0.0625, Math.Max(0.01, duration - 0.1125), 1, 0.125, 0.05);

    /// <summary>Low notes need more dB to be heard as loud as high ones.</summary>
    private static double GetLevelForFrequency(double frequency) => Level + 13.714285714 - 0.0131049576 * frequency;

    private static double GetPitch(int tone, NoteProgression progression, int octaveOffset, int octaveSpan)
    {
        var sequence = GetSequence(progression);
        var (octave, note) = Math.DivRem(Math.Clamp(tone, 0, octaveSpan * sequence.Length), sequence.Length);
        return Math.Pow(2, octaveOffset + octave) * LowestPitch * sequence[note];
    }

    private static double[] GetSequence(NoteProgression progression)
    {
        switch (progression)
        {
            case NoteProgression.Chromatic: return Chromatic;
            case NoteProgression.Scale: return Scale;
            case NoteProgression.Arpeggio: return Arpeggio;
            default:
                Log.Error($"Unexpected NoteProgression: {progression}");
                return Scale;
        }
    }
}
