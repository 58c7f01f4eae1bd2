namespace Quarl.Audio;

public static partial class QuarlStreamExtensions
{
    /// <summary>Places a mono sound at an azimuth in degrees, positive to the right.</summary>
    public static IQuarlStream Spatialize(this IQuarlStream stream, double angle) => stream.MultiConvolve(
        Spatial.GetFilter(angle) ?? throw new StreamCompositionException($"There is no impulse response for {angle} degrees."));
}
