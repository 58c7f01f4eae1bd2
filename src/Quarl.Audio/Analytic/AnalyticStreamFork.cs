/*
 * Gives two readers their own positions in one stream through a SharedSource that both hold. Each
 * branch reads and seeks under its own number, 0 or 1, and leaves the other's position to the
 * source.
 */
using Quarl.Audio.Filters;
using Quarl.Mathematics;

namespace Quarl.Audio.AnalyticStreams;

/// <summary>Lets one stream feed two branches. The fork itself is the first, <see cref="ForkedStream"/> the second.</summary>
public sealed class AnalyticStreamFork : SimpleAnalyticFilter
{
    private readonly SharedSource<Complex64> source;
    private readonly int branch;

    public AnalyticStreamFork(IAnalyticStream stream) : this(stream, new(stream, 1), 0)
    {
        stream.Reset();
        ForkedStream = new AnalyticStreamFork(stream, source, 1);
    }

    public AnalyticStreamFork(IAnalyticStream stream, out IAnalyticStream forkedStream) : this(stream) => forkedStream = ForkedStream;

    private AnalyticStreamFork(IAnalyticStream stream, SharedSource<Complex64> source, int branch) : base(stream)
    {
        this.source = source;
        this.branch = branch;
        // The second branch keeps this reference to itself; for the first, the public constructor
        // replaces it with the second.
        ForkedStream = this;
    }

    public IAnalyticStream ForkedStream { get; }

    public override int Read(Complex64[] data, int offset, int count) => source.Read(branch, data, offset, count);

    public override void Reset() => source.Seek(branch, 0);

    public override void Seek(int position) => source.Seek(branch, position);

    public override double GetRMS()
    {
        var rms = stream.GetRMS();
        // Asking for the RMS may make a stream read itself through and rewind, so the source has
        // to find its place again.
        source.SeekAgain();
        return rms;
    }
}
