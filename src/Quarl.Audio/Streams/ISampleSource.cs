namespace Quarl.Audio;

/// <summary>
/// Samples that are pulled block by block: interleaved ones of a sound, complex ones, or values of a curve. A position
/// counts frames, that is one sample of each channel.
/// </summary>
public interface ISampleSource<T>
{
    /// <summary>Does the expensive part ahead of the first read. Later calls do nothing.</summary>
    void Initialize();

    /// <summary>
    /// Writes the next <paramref name="count"/> samples (whole frames) and returns how many there were: fewer only at the end.
    /// </summary>
    int Read(T[] data, int offset, int count);

    void Reset();

    /// <summary>Makes <paramref name="position"/> the next frame to be read.</summary>
    void Seek(int position);
}
