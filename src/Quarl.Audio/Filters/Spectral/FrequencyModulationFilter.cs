using Quarl.Audio.AnalyticStreams;

namespace Quarl.Audio.Filters;

/// <summary>Lets the frequencies of a mono sound swing up and down. It comes 64 samples late.</summary>
public class FrequencyModulationFilter : SimpleQuarlFilter
{
    private readonly IQuarlStream modulated;

    /// <param name="stream">The source.</param>
    /// <param name="modRate">How often a second.</param>
    /// <param name="modDepth">How far up and down, in Hz.</param>
    public FrequencyModulationFilter(IQuarlStream stream, double modRate, double modDepth)
        : base(
            Require(1, stream, $"FrequencyModulationFilter requires a mono input stream.  Input stream has {stream.Channels} channels")) =>
        modulated = stream.ToAnalyticStream().FrequencyModulation(modRate, modDepth).ToQuarlStream();

    protected override void OnInitialize() => modulated.Initialize();

    public override int Read(float[] data, int offset, int count) => modulated.Read(data, offset, count);

    public override void Reset() => modulated.Reset();

    public override void Seek(int position) => modulated.Seek(position);
}
