namespace Quarl.Mathematics;

/// <summary>
/// The transform of any length, as a convolution with a chirp (Bluestein's): since 2kn = k² + n² - (k - n)², the sum
/// over e^(-i2πkn/N) is one, and convolutions can be done with transforms of a handier length.
/// </summary>
internal sealed class ChirpTransform
{
    /// <summary>Transforms come in rows of the same few lengths, so the latest tables are kept, whatever lengths came before.</summary>
    private static readonly ChirpTransform?[] Latest = new ChirpTransform?[4];

    /// <summary>The latest long one, until its memory is needed.</summary>
    private static readonly WeakReference<ChirpTransform?> LatestLong = new(null);

    /// <summary>Counts the tables that were kept, to replace the oldest.</summary>
    private static uint kept;

    private readonly PowerOfTwoTransform transform;

    /// <summary>e^(-iπk²/N)</summary>
    private readonly Complex64[] chirp;

    /// <summary>The spectrum of the opposite chirp, with the scale of the convolution.</summary>
    private readonly Complex64[] filter;

    private ChirpTransform(int length)
    {
        chirp = new Complex64[length];
        filter = new Complex64[GeneralMath.CeilingToPowerOfTwo(2 * length - 1)];
        transform = PowerOfTwoTransform.For(filter.Length);
        for (var k = 0; k < length; k++)
        {
            // The angle repeats every 2N; a remainder of whole numbers keeps it exact for long transforms.
            chirp[k] = Complex64.FromPolarCoordinates(1, -Math.PI * ((long)k * k % (2L * length)) / length);
            filter[k] = filter[(filter.Length - k) % filter.Length] = chirp[k].Conjugate() * (1.0 / filter.Length);
        }

        transform.Run(filter, inverse: false);
    }

    public static ChirpTransform For(int length)
    {
        foreach (var recent in Latest)
        {
            if (recent?.chirp.Length == length) return recent;
        }

        if (LatestLong.TryGetTarget(out var known) && known.chirp.Length == length) return known;
        known = new(length);
        if (known.filter.Length > Fourier.LongestKept) LatestLong.SetTarget(known);
        else Latest[Interlocked.Increment(ref kept) % Latest.Length] = known;
        return known;
    }

    public void Run(Span<Complex64> values, bool inverse)
    {
        var rented = Fourier.Rent(filter.Length);
        var work = rented.AsSpan(0, filter.Length);
        work.Clear();

        // The inverse is the forward transform of the conjugates, conjugated.
        for (var i = 0; i < values.Length; i++) work[i] = (inverse ? values[i].Conjugate() : values[i]) * chirp[i];
        transform.Run(work, inverse: false);
        for (var i = 0; i < work.Length; i++) work[i] *= filter[i];
        transform.Run(work, inverse: true);
        for (var i = 0; i < values.Length; i++)
        {
            var value = work[i] * chirp[i];
            values[i] = inverse ? value.Conjugate() : value;
        }

        Fourier.Return(rented);
    }
}
