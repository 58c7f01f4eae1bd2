using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>
/// A stream of one channel whose samples carry their quadrature companion as imaginary part: the magnitude is the
/// envelope, and turning a sample turns the phase. Lengths and reading are those of <see cref="IQuarlStream"/>.
/// </summary>
public interface IAnalyticStream : ISampleSource<Complex64>, IDisposable
{
    /// <summary>The length, or <see cref="IQuarlStream.Endless"/>.</summary>
    int Samples { get; }

    double SamplingRate { get; }

    /// <summary>The RMS of the real part.</summary>
    double GetRMS();

    PresentationConstraints? GetPresentationConstraints();
}
