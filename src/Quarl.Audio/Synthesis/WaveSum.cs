namespace Quarl.Audio.Synthesis;

/// <summary>
/// An endless sum of any number of waves. Each takes as long as it has corners, not samples, so that thousands can be a noise.
/// </summary>
public sealed class WaveSum(IEnumerable<TwoPartWave> waves) : EndlessStream
{
    /// <summary>Frames that are added up at a time, few enough for the processor's nearest memory.</summary>
    private const int PieceLength = 1470;

    private readonly TwoPartWave[] waves = [.. waves];

    /// <summary>The pieces of the first second, as far as they have been needed: they are heard, and tell the level.</summary>
    private readonly float[]?[] beginning = new float[]?[IQuarlStream.StandardRate / PieceLength];
    private (long Number, float[] Samples) latest = (-1, []);
    private long position;

    public override int Read(float[] data, int offset, int count)
    {
        for (var read = 0; read < count;)
        {
            var (number, start) = Math.DivRem(position, PieceLength);
            var part = (int)Math.Min(count - read, PieceLength - start);
            Array.Copy(GetPiece(number), start, data, offset + read, part);
            position += part;
            read += part;
        }

        return count;
    }

    public override void Reset() => position = 0;

    public override void Seek(int position) => this.position = position;

    /// <summary>Harmonics of one wave can meet those of another, so it takes a second to know how loud they are together.</summary>
    public override IReadOnlyList<double> GetChannelRMS() =>
        [Math.Sqrt(Enumerable.Range(0, beginning.Length).Average(number => GetPiece(number).Average(sample => (double)sample * sample)))];

    private float[] GetPiece(long number)
    {
        if (number < beginning.Length) return beginning[number] ??= Render(number);
        if (number != latest.Number) latest = (number, Render(number));
        return latest.Samples;
    }

    private float[] Render(long number)
    {
        var (jumps, bends) = (new double[PieceLength], new double[PieceLength]);
        foreach (var wave in waves) wave.AddChanges(number * PieceLength, jumps, bends);
        var samples = new float[PieceLength];
        var (value, growth) = (0.0, 0.0);
        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] = (float)(value += growth + jumps[i]);
            growth += bends[i];
        }

        return samples;
    }
}
