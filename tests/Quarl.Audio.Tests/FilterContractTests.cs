using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

/// <summary>What every filter owes to whoever reads it.</summary>
public class FilterContractTests
{
    private static readonly Dictionary<string, Func<IQuarlStream>> Placing = new()
    {
        ["padded"] = () => Source().PadBy(100, 50),
        ["centred"] = () => Source(2).Center(0.1),
        ["truncated"] = () => Source(2).Truncate(1000, 300),
        ["ahead"] = () => Source().SampleShift(200),
        ["delayed"] = () => Source(2).SampleShift(-200),
        ["rotated"] = () => Source(2).CyclicalRotate(700),
        ["windowed"] = () => Source(2).Window(Windowing.Function.Hann, Windowing.Function.Linear, 100, 200, 50, 2000),
        ["enveloped"] = () => Source(2).ApplyEnvelope(new LinearEnvelope(0.04)),
        ["cached"] = () => Source(2).StreamCache(),
        ["scaled"] = () => Source(2).Scale(0.5),
        ["levelled"] = () => Source().Normalize((50, 60)),
        ["standardized"] = () => Source().StandardizeRMS(),
        ["ahead and levelled"] = () => Source().SampleShift(200).Normalize(60),
        ["rotated and levelled"] = () => Source().CyclicalRotate(700).StandardizeRMS().PadBy(10, 10).Normalize(60),
        ["fitted"] = () => Source(2).SlowRangeFitter(),
        ["clipped"] = () => Source(2).HardClip(),
        ["isolated"] = () => Source(2).IsolateChannel(1),
        ["for one ear"] = () => Source().SelectiveUpChannel(AudioChannel.Right),
        ["three channels"] = () => Source().UpChannel(3),
        ["added"] = () => Source(2).AddWith(Source(2).Truncate(500)),
        ["in sequence"] = () => new StreamConcatenator(Source(), Source().Truncate(500), Source()),
        ["merged"] = () => StreamMergeFilter.SafeMerge(Source(), Source().Truncate(500)),
        ["split"] = () => Source(2).Split(out _),
        ["shifted phases"] = () => Source().SinglePassPhaseReencode(0.0003, 0),
        ["shuffled"] = () => Source().CarlileShuffle(randomizer: new(1)),
        ["prepared elsewhere"] = () => Source(2).ParallelInitialize(),
    };

    /// <summary>Filters for which the past matters: after a seek, they start anew.</summary>
    private static readonly Dictionary<string, Func<IQuarlStream>> Remembering = new()
    {
        ["looped"] = () => Source(2).Loop(),
        ["low-passed"] = () => Source().BiQuadLowpassFilter(1000),
        ["swept"] = () => Source().ContinuousFilter(new LinearEnvelope(0.1), ContinuousFilter.FilterType.BandPass, 100, 5000),
        ["all-passed"] = () => Source().AllPass(new Complex64(0.3, 0.2), 30),
        ["convolved"] = () => Source(2).Convolve([1, 0.5, 0.25]),
        ["spread by convolution"] = () => Source().MultiConvolve([1, 0.5, 0.25], [0, 0, 1.0]),
        ["frequency modulated"] = () => Source().FrequencyModulation(10, 20),
        ["slower"] = () => Source(2).PhaseVocode(0.7),
        ["delayed by frames"] = () => new FramedPhaseReencoder(Source(2), 0.001, 0.0),
    };

    public static TheoryData<string> NamesOfPlacing => [.. Placing.Keys];

    public static TheoryData<string> NamesOfAll => [.. Placing.Keys, .. Remembering.Keys];

    private static IQuarlStream Source(int channels = 1) => Sounds.Noise(3000, channels).Unmeasured();

    private static IQuarlStream Make(string name) => Placing.TryGetValue(name, out var make) ? make() : Remembering[name]();

    [Theory, MemberData(nameof(NamesOfAll))]
    public void A_sound_is_the_same_in_any_blocks_and_again_after_a_reset(string name)
    {
        var stream = Make(name);
        var length = stream.TotalSamples == IQuarlStream.Endless ? 12000 : stream.TotalSamples;
        Assert.Equal(length, stream.Channels * Math.Min(12000 / stream.Channels, stream.ChannelSamples));
        var whole = Make(name).ReadNext(length);
        Assert.Equal(length, whole.Length);
        Assert.Contains(whole, sample => sample != 0);
        for (var pass = 0; pass < 2; pass++)
        {
            var position = 0;
            while (stream.ReadNext(Math.Min(length - position, stream.Channels * 77)) is { Length: > 0 } block)
            {
                Assert.Equal(whole[position..(position + block.Length)], block);
                position += block.Length;
            }

            Assert.Equal(length, position);
            stream.Reset();
        }
    }

    [Theory, MemberData(nameof(NamesOfPlacing))]
    public void A_sound_goes_on_from_any_frame(string name)
    {
        var whole = Make(name).ReadAll();
        foreach (var frame in (int[])[1, 99, 350, 1999, 0])
        {
            // A new stream is prepared by its first read: that must not take it back to its beginning.
            foreach (var stream in (IQuarlStream[])[Make(name), Make(name)])
            {
                stream.Seek(frame);
                Assert.Equal(whole.Skip(frame * stream.Channels).Take(600), stream.ReadNext(600));
                stream.Seek(frame);
                stream.GetPresentationConstraints();
                Assert.Equal(whole.Skip(frame * stream.Channels), stream.ReadAll());
            }
        }
    }

    [Theory, MemberData(nameof(NamesOfAll))]
    public void Reading_a_prepared_stream_allocates_nothing(string name)
    {
        var stream = Make(name);
        var block = new float[stream.Channels * 64];
        stream.ReadNext(block.Length * 20);

        long Measure()
        {
            stream.Reset();
            stream.Read(block, 0, block.Length);
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < 10; i++) stream.Read(block, 0, block.Length);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // A garbage collection in between, for the sake of another test, adds a little.
        Assert.Equal(0, Enumerable.Range(0, 3).Min(_ => Measure()));
    }

    [Fact]
    public void Streams_are_prepared_once_from_the_inside_out_and_disposed_with_their_filter()
    {
        var events = new List<string>();
        var stream = new Probe(new Probe(Source(), "inner", events), "outer", events);
        stream.Initialize();
        stream.Read(new float[10], 0, 10);
        stream.Initialize();
        stream.Dispose();
        Assert.Equal(["inner prepared", "outer prepared", "outer disposed", "inner disposed"], events);
    }

    private sealed class Probe(IQuarlStream stream, string name, List<string> events) : SimpleQuarlFilter(stream)
    {
        protected override void OnInitialize() => events.Add($"{name} prepared");

        public override int Read(float[] data, int offset, int count)
        {
            Initialize();
            return stream.Read(data, offset, count);
        }

        public override void Dispose()
        {
            events.Add($"{name} disposed");
            base.Dispose();
        }
    }
}
