/*
 * Runs every filter named in two tables through the same checks: reading in blocks, reading
 * without allocation, endless sources and refusal. The tables map a name to a recipe, the names go
 * to xunit as theory data, and Make turns a name back into a new stream. Filters in Placing must
 * also go on from any frame after a seek, while those in Remembering are spared that check. A
 * filter joins the checks by one entry in either table, and by its name in WantingAnEnd if it
 * can't work on an endless source. The last test stands apart and uses Probe to record the order
 * of preparation and disposal.
 */
using Quarl.Audio.Envelopes;
using Quarl.Audio.Filters;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

/// <summary>What every filter owes to whoever reads it.</summary>
public class FilterContractTests
{
    /// <summary>
    /// Recipes whose output at a frame depends on the frame alone, however the reader got there. A
    /// filter that carries state from earlier samples belongs in Remembering, or the seek test
    /// fails. A name may stand in only one of the two tables, since Make looks here first and would
    /// hide the other entry.
    /// </summary>
    private static readonly Dictionary<string, Func<Source, IQuarlStream>> Placing = new()
    {
        ["padded"] = source => source().PadBy(100, 50),
        ["centred"] = source => source(2).Center(0.1),
        ["truncated"] = source => source(2).Truncate(1000, 300),
        ["ahead"] = source => source().SampleShift(200),
        ["delayed"] = source => source(2).SampleShift(-200),
        ["rotated"] = source => source(2).CyclicalRotate(700),
        ["windowed"] = source => source(2).Window(Windowing.Function.Hann, Windowing.Function.Linear, 100, 200, 50, 2000),
        ["enveloped"] = source => source(2).ApplyEnvelope(new LinearEnvelope(0.04)),
        ["cached"] = source => source(2).StreamCache(),
        ["scaled"] = source => source(2).Scale(0.5),
        ["levelled"] = source => source().Normalize((50, 60)),
        ["standardized"] = source => source().StandardizeRMS(),
        ["ahead and levelled"] = source => source().SampleShift(200).Normalize(60),
        ["rotated and levelled"] = source => source().CyclicalRotate(700).StandardizeRMS().PadBy(10, 10).Normalize(60),
        ["fitted"] = source => source(2).SlowRangeFitter(),
        ["clipped"] = source => source(2).HardClip(),
        ["isolated"] = source => source(2).IsolateChannel(1),
        ["for one ear"] = source => source().SelectiveUpChannel(AudioChannel.Right),
        ["three channels"] = source => source().UpChannel(3),
        ["added"] = source => source(2).AddWith(source(2).Truncate(500)),
        ["in sequence"] = source => new StreamConcatenator(source(), source().Truncate(500), source()),
        ["merged"] = source => StreamMergeFilter.SafeMerge(source(), source().Truncate(500)),
        ["split"] = source => source(2).Split(out _),
        ["shifted phases"] = source => source().SinglePassPhaseReencode(0.0003, 0),
        ["shuffled"] = source => source().CarlileShuffle(randomizer: new(1)),
        ["prepared elsewhere"] = source => source(2).ParallelInitialize(),
    };

    /// <summary>Filters for which the past matters: after a seek, they start anew.</summary>
    private static readonly Dictionary<string, Func<Source, IQuarlStream>> Remembering = new()
    {
        ["looped"] = source => source(2).Loop(),
        ["low-passed"] = source => source().BiQuadLowpassFilter(1000),
        ["swept"] = source => source().ContinuousFilter(new LinearEnvelope(0.1), ContinuousFilter.FilterType.BandPass, 100, 5000),
        ["all-passed"] = source => source().AllPass(new Complex64(0.3, 0.2), 30),
        ["convolved"] = source => source(2).Convolve([1, 0.5, 0.25]),
        ["spread by convolution"] = source => source().MultiConvolve([1, 0.5, 0.25], [0, 0, 1.0]),
        ["frequency modulated"] = source => source().FrequencyModulation(10, 20),
        ["slower"] = source => source(2).PhaseVocode(0.7),
        ["delayed by frames"] = source => new FramedPhaseReencoder(source(2), 0.001, 0.0),
    };

    /// <summary>
    /// Must repeat the keys of the tables letter by letter. A name that matches no key has no
    /// effect, and its filter is then expected to deliver sound from an endless source.
    /// </summary>
    private static readonly string[] WantingAnEnd =
        ["padded", "centred", "cached", "fitted", "merged", "looped", "rotated and levelled", "shifted phases", "shuffled"];

    /// <summary>
    /// Names are handed over instead of delegates, because xunit can serialise strings and so list
    /// and run each filter as a case of its own.
    /// </summary>
    public static TheoryData<string> NamesOfPlacing => [.. Placing.Keys];

    public static TheoryData<string> NamesOfAll => [.. Placing.Keys, .. Remembering.Keys];

    /// <summary>
    /// A delegate type of its own, because Func can't have an optional parameter: the recipes write
    /// source() for one channel and source(2) for two.
    /// </summary>
    private delegate IQuarlStream Source(int channels = 1);

    /// <summary>
    /// Each call builds a new source, so recipes that call it several times get streams with
    /// positions of their own. The tests compare sounds of separately made streams, which works
    /// only as long as the noise is the same at every call.
    /// </summary>
    private static IQuarlStream Noise(int channels = 1) => Sounds.Noise(3000, channels).Unmeasured();

    /// <summary>
    /// Without a source the recipe gets Noise. A name in neither table ends in a
    /// KeyNotFoundException from the second lookup.
    /// </summary>
    private static IQuarlStream Make(string name, Source? source = null) =>
        (Placing.TryGetValue(name, out var make) ? make : Remembering[name])(source ?? Noise);

    /// <summary>
    /// One stream read in blocks is compared with a second one read at a single stroke, in two
    /// passes with a reset between them. State left over from the first pass shows up as a
    /// difference in the second.
    /// </summary>
    [Theory, MemberData(nameof(NamesOfAll))]
    public void A_sound_is_the_same_in_any_blocks_and_again_after_a_reset(string name)
    {
        var stream = Make(name);
        // Endless streams are judged by their first 12000 samples, a number that one, two and
        // three channels divide evenly.
        var length = stream.TotalSamples == IQuarlStream.Endless ? 12000 : stream.TotalSamples;
        // TotalSamples and ChannelSamples must tell the same length: a stereo stream of 1000
        // frames has 2 * Math.Min(6000, 1000) = 2000 samples. A finite stream of more than 12000
        // samples would fail here, so new entries have to stay below that.
        Assert.Equal(length, stream.Channels * Math.Min(12000 / stream.Channels, stream.ChannelSamples));
        var whole = Make(name).ReadNext(length);
        Assert.Equal(length, whole.Length);
        Assert.Contains(whole, sample => sample != 0);
        for (var pass = 0; pass < 2; pass++)
        {
            var position = 0;
            // At the end the request shrinks to what is left and then to 0, which also stops an
            // endless stream. In mono, 12000 samples make 155 blocks of 77 and one of 65.
            while (stream.ReadNext(Math.Min(length - position, stream.Channels * 77)) is { Length: > 0 } block)
            {
                Assert.Equal(whole[position..(position + block.Length)], block);
                position += block.Length;
            }

            // The comparison in the loop sees only what was delivered; a stream that ends too
            // early is caught here.
            Assert.Equal(length, position);
            stream.Reset();
        }
    }

    /// <summary>
    /// The frames end with 0, so that the last seek leads backwards to the start. Where a stream is
    /// shorter than 1999 frames, Skip leaves nothing, and a read after a seek beyond the end must
    /// be empty too.
    /// </summary>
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
                // Asking for the constraints between seek and read must not move the stream.
                stream.GetPresentationConstraints();
                // ReadAll delivers from the present position, so this compares everything from the
                // frame to the end.
                Assert.Equal(whole.Skip(frame * stream.Channels), stream.ReadAll());
            }
        }
    }

    [Theory, MemberData(nameof(NamesOfAll))]
    public void Reading_a_prepared_stream_allocates_nothing(string name)
    {
        var stream = Make(name);
        var block = new float[stream.Channels * 64];
        // Twenty blocks are more than the eleven that Measure reads, so buffers that are made once
        // exist before anything is counted.
        stream.ReadNext(block.Length * 20);

        long Measure()
        {
            stream.Reset();
            // This read isn't counted: it takes up whatever a stream has to set up again after a
            // reset.
            stream.Read(block, 0, block.Length);
            // The counter covers the current thread only. Read fills the same block again and
            // again, so the test adds no arrays of its own.
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < 10; i++) stream.Read(block, 0, block.Length);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // A garbage collection in between, for the sake of another test, adds a little.
        Assert.Equal(0, Enumerable.Range(0, 3).Min(_ => Measure()));
    }

    /// <summary>Most sounds are made without an end, shaped, and cut to their length last.</summary>
    [Theory, MemberData(nameof(NamesOfAll))]
    public void An_endless_source_is_cut_to_its_length_or_refused(string name)
    {
        float[] Hear()
        {
            var sound = Make(name, channels => Sounds.Noise(3000, channels).Loop());
            // Channels - 1 is a valid index for any stream, 0 for mono, and picks the right ear of
            // "for one ear", the one that was asked for.
            var cut = sound.IsolateChannel(sound.Channels - 1).Truncate(900).Normalize(60);
            Assert.Equal(900, cut.ChannelSamples);
            return cut.ReadAll();
        }

        if (WantingAnEnd.Contains(name))
        {
            // The refusal may come while composing, cutting or reading, as all of that happens in
            // Hear. Assert.Throws wants exactly this type, so a failed assertion in Hear isn't
            // taken for a refusal.
            Assert.Throws<StreamCompositionException>(Hear);
            return;
        }

        var heard = Hear();
        // The 900 frames of one channel come out as 1800 samples because Normalize makes two
        // channels of one.
        Assert.Equal(1800, heard.Length);
        // The last 100 frames must still sound, which exposes a filter that falls silent before
        // the cut.
        Assert.Contains(heard[^200..], sample => sample != 0);
    }

    /// <summary>A recording may be cut away whole. And nobody can tell how loud an endless sound is that was filtered.</summary>
    [Theory, MemberData(nameof(NamesOfAll))]
    public void Any_source_is_heard_or_refused(string name)
    {
        // StreamCompositionException is the one accepted way to refuse; other exceptions and wrong
        // samples fail the test.
        try
        {
            // An empty result passes as well as silence, since Assert.All has nothing to object to
            // in an empty sequence.
            Assert.All(Make(name, channels => new SimpleAudioClip([], channels)).ReadNext(6000), sample => Assert.Equal(0, sample));
            var endless = Make(name, channels => Sounds.Noise(3000, channels).Loop().Convolve([1, 0.5]));
            Assert.Contains(endless.IsolateChannel(endless.Channels - 1).Truncate(900).Normalize(60).ReadAll(), sample => sample != 0);
        }
        catch (StreamCompositionException)
        {
        }
    }

    [Fact]
    public void Streams_are_prepared_once_from_the_inside_out_and_disposed_with_their_filter()
    {
        var events = new List<string>();
        var stream = new Probe(new Probe(Noise(), "inner", events), "outer", events);
        stream.Initialize();
        stream.Read(new float[10], 0, 10);
        stream.Initialize();
        stream.Dispose();
        // Initialize ran twice directly and again through Read, yet each probe may appear only
        // once as prepared.
        Assert.Equal(["inner prepared", "outer prepared", "outer disposed", "inner disposed"], events);
    }

    /// <summary>
    /// Both probes write to the same list, which makes their order comparable.
    /// </summary>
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
            // Noted before the base class passes the call on to the inner stream; the other way
            // round, the inner probe would come first.
            events.Add($"{name} disposed");
            base.Dispose();
        }
    }
}
