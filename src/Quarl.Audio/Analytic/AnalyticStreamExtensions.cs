using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>The vocabulary in which analytic streams are put together and measured.</summary>
public static class AnalyticStreamExtensions
{
    /// <summary>The sound of an analytic stream.</summary>
    public static IQuarlStream ToQuarlStream(this IAnalyticStream stream) => new QuarlStreamConverter(stream);

    /// <summary>A mono sound with its quadrature companion.</summary>
    public static IAnalyticStream ToAnalyticStream(this IQuarlStream stream) => new AnalyticStreamConverter(stream);

    /// <summary>The envelope of an analytic stream.</summary>
    public static IQuarlStream ToEnvelopeStream(this IAnalyticStream stream) => new AnalyticStreamEnvelopeConverter(stream);

    /// <summary>Seconds.</summary>
    public static double Duration(this IAnalyticStream stream) => stream.Samples / stream.SamplingRate;

    /// <summary>Measures the RMS of the real part by reading the whole stream; not a number when it never ends.</summary>
    public static double CalculateRMS(this IAnalyticStream stream)
    {
        if (stream.Samples == 0) return 0;
        if (stream.Samples == IQuarlStream.Endless) return double.NaN;

        stream.Reset();
        var (sum, heard) = (0.0, 0L);
        var block = new Complex64[512];
        while (stream.Read(block, 0, block.Length) is > 0 and var read)
        {
            heard += read;
            foreach (var sample in block.AsSpan(0, read)) sum += sample.Real * sample.Real;
        }

        stream.Reset();
        return heard == 0 ? 0 : Math.Sqrt(sum / heard);
    }

    /// <summary>Lets all frequencies swing up and down, by <paramref name="modulationDepth"/> Hz at most.</summary>
    public static IAnalyticStream FrequencyModulation(this IAnalyticStream stream, double modulationRate, double modulationDepth) =>
        new AnalyticFrequencyModulationFilter(stream, modulationRate, modulationDepth);

    /// <summary>Moves all frequencies up by the same number of Hz.</summary>
    public static IAnalyticStream FrequencyShift(this IAnalyticStream stream, double frequencyShift) =>
        new AnalyticStreamFrequencyShifter(stream, frequencyShift);

    /// <summary>Cuts the stream to seconds and fades it in and out.</summary>
    public static IAnalyticStream Window(
        this IAnalyticStream stream, double totalDuration, Windowing.Function function, int smoothingSamples) =>
        new AnalyticStreamWindower(stream, function, totalDuration, smoothingSamples, 0, TransformRMSBehavior.Passthrough);

    /// <summary>Fades the stream in and out.</summary>
    public static IAnalyticStream Window(this IAnalyticStream stream, Windowing.Function function, int smoothingSamples) =>
        stream.Window(double.NaN, function, smoothingSamples);

    /// <summary>Plays streams at the same time.</summary>
    public static IAnalyticStream Add(this IAnalyticStream stream, params IAnalyticStream[] others) =>
        new AnalyticStreamAdder([stream, .. others]);

    /// <summary>Lets two branches hear the same stream: the result and <paramref name="forkedStream"/>.</summary>
    public static IAnalyticStream Fork(this IAnalyticStream stream, out IAnalyticStream forkedStream) =>
        new AnalyticStreamFork(stream, out forkedStream);

    /// <summary>Puts the stream in the middle of at least <paramref name="minimumDuration"/> seconds.</summary>
    public static IAnalyticStream Center(this IAnalyticStream stream, double minimumDuration) =>
        new AnalyticStreamCenterer(stream, Math.Max(stream.Duration(), minimumDuration));

    /// <summary>Surrounds the stream by silence.</summary>
    public static IAnalyticStream Center(this IAnalyticStream stream, int preDelaySamples, int postDelaySamples) =>
        new AnalyticStreamCenterer(stream, preDelaySamples, postDelaySamples);

    /// <summary>Makes a note that is held until it is released, and fades then as it did before. All times are in seconds.</summary>
    public static IAnalyticStream ADSR(
        this IAnalyticStream stream, double timeToPeak, double timeToSustain, double sustainAmplitude, double sustainDecayTime) =>
        stream.ADSR(timeToPeak, timeToSustain, sustainAmplitude, sustainDecayTime, sustainDecayTime);

    /// <summary>Makes a note that is held until it is released.</summary>
    public static IAnalyticStream ADSR(
        this IAnalyticStream stream, double timeToPeak, double timeToSustain, double sustainAmplitude, double sustainDecayTime,
        double releaseDecayTime) =>
        new AnalyticADSREnvelope(stream, timeToPeak, timeToSustain, sustainAmplitude, sustainDecayTime, releaseDecayTime);

    /// <summary>Makes a note that is released after <paramref name="timeToRelease"/> of being held.</summary>
    public static IAnalyticStream ADSR(
        this IAnalyticStream stream, double timeToPeak, double timeToSustain, double timeToRelease, double sustainAmplitude,
        double sustainDecayTime, double releaseDecayTime) =>
        new AnalyticADSREnvelope(stream, timeToPeak, timeToSustain, timeToRelease, sustainAmplitude, sustainDecayTime, releaseDecayTime);
}
