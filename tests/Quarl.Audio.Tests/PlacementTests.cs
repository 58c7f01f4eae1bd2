/*
 * Checks the filters that pad, cut, shift, rotate, repeat, window and cache a sound. The table in
 * Places pairs composed streams with the exact samples expected, and one theory reads them all.
 * The other tests cover refusals, ramps and what a cache remembers. Offsets count samples per
 * channel, so one step in a stereo clip moves two numbers.
 */
using Quarl.Audio.Filters;
using static Quarl.Audio.Filters.StreamPadder.StimulusPlacement;

namespace Quarl.Audio.Tests;

public class PlacementTests
{
    /// <summary>To find its level, the filter is heard from its beginning; what it remembered of the sound is gone then.</summary>
    [Fact]
    public void A_filtered_sound_that_is_kept_has_no_hole_where_its_level_was_asked_for()
    {
        // Builds a fresh filter per call, so the expected samples come from one whose level was
        // never asked for.
        IQuarlStream Filtered() => Sounds.Cosine(100, 4000).BiQuadLowpassFilter(50);
        var kept = Filtered().StreamCache();
        kept.Seek(1777);
        kept.GetChannelRMS();
        Assert.Equal(Filtered().ReadAll()[1777..], kept.ReadAll());
    }

    /// <summary>
    /// A new clip on each access, so that no row of the table inherits another's position.
    /// </summary>
    private static SimpleAudioClip Four => new([1, 2, 3, 4], 1);

    private static SimpleAudioClip Pairs => new([1, -1, 2, -2, 3, -3], 2);

    /// <summary>
    /// Front, Center and Back say where the silence goes; of three spare samples Center puts two in
    /// front. Times become whole samples: 2.5 in front gives 2 and 3.5 behind gives 4, yet a
    /// centred length of 6.5 gives 7. A length of -1 reads to the end, and NaN leaves the sound
    /// whole, whatever the offset. A positive shift drops samples, a negative one adds silence. In
    /// a loop of four, offset 7 starts at 7 - 4 = 3, the last sample.
    /// </summary>
    public static TheoryData<IQuarlStream, float[]> Places => new()
    {
        { Four.PadTo(7 / 44100.0, Front), [0, 0, 0, 1, 2, 3, 4] },
        { Four.PadTo(7 / 44100.0, Center), [0, 0, 1, 2, 3, 4, 0] },
        { Four.PadTo(7 / 44100.0, Back), [1, 2, 3, 4, 0, 0, 0] },
        { Four.PadBy(2.5 / 44100, 3.5 / 44100), [0, 0, 1, 2, 3, 4, 0, 0, 0, 0] },
        { Pairs.PadBy(1, 1), [0, 0, 1, -1, 2, -2, 3, -3, 0, 0] },
        { Four.Center(6.5 / 44100), [0, 0, 1, 2, 3, 4, 0] },
        { Four.Center(1, 0), [0, 1, 2, 3, 4] },
        { Four.Truncate(2, 1), [2, 3] },
        { Four.Truncate(-1, 1), [2, 3, 4] },
        { Four.Truncate(2.5 / 44100, 1), [2, 3] },
        { Four.Truncate(double.NaN, 5), [1, 2, 3, 4] },
        { Pairs.SampleShift(1), [2, -2, 3, -3] },
        { Pairs.SampleShift(-1), [0, 0, 1, -1, 2, -2, 3, -3] },
        { Four.SampleShift(9), [] },
        { Four.TimeShift(-1.5 / 44100), [0, 0, 1, 2, 3, 4] },
        { Pairs.CyclicalRotate(1), [2, -2, 3, -3, 1, -1] },
        { Four.CyclicalRotateRatio(0.5), [3, 4, 1, 2] },
        { Four.Loop().Truncate(6), [1, 2, 3, 4, 1, 2] },
        { Four.Loop().Truncate(3, 7), [4, 1, 2] },
        { Four.Loop().PadBy(1, 0).Truncate(3), [0, 1, 2] },
    };

    [Theory, MemberData(nameof(Places))]
    public void A_sound_lies_where_it_was_put(IQuarlStream stream, float[] expected)
    {
        // The announced length counts the samples of all channels and must match what is really
        // read.
        Assert.Equal(expected.Length, stream.TotalSamples);
        Assert.Equal(expected, stream.ReadAll());
    }

    [Fact]
    public void What_has_no_room_or_no_end_is_refused()
    {
        Assert.Equal("Stimulus exceeds targeted padding length", Complaint(() => Four.PadTo(3 / 44100.0, Back)));
        Assert.Equal("Cannot prepend negative durations", Complaint(() => Four.PadBy(-1, 0)));
        Assert.Equal("Cannot append padding to an infinite stream", Complaint(() => Four.Loop().PadBy(0, 1)));
        Assert.Equal("StreamCenterer cannot operate on infinite streams.", Complaint(() => Four.Loop().Center(0, 1)));
        Assert.Equal("Cannot apply a StreamRepeater to an infinite stream.", Complaint(() => Four.Loop().Loop()));
        Assert.Equal("CyclicalRotatorFilter requires fractionalRotation between 0 and 1", Complaint(() => Four.CyclicalRotateRatio(1.5)));

        // The exception has to come while the stream is composed; nothing is read here.
        static string Complaint(Func<object> compose) => Assert.Throws<StreamCompositionException>(compose).Message;
    }

    [Fact]
    public void Windows_fade_all_channels_at_both_ends()
    {
        // Ten stereo pairs with ramps of three: the gain is 0, 0.5 and 1, the same for both halves
        // of a pair.
        var ones = new SimpleAudioClip([.. Enumerable.Repeat(1f, 20)], 2);
        Assert.Equal(
            [0, 0, 0.5f, 0.5f, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 0.5f, 0.5f, 0, 0], ones.Window(Windowing.Function.Linear, 3).ReadAll());

        // Ramps that are too long for the sound shrink in proportion.
        var mono = new SimpleAudioClip([.. Enumerable.Repeat(1f, 8)], 1);
        // 12 + 4 = 16 samples of ramp in a sound of 8 are halved to 6 and 2, which gives steps of
        // 0.2 going up and a drop from 1 to 0.
        var uneven = mono.Window(Windowing.Function.Linear, Windowing.Function.Linear, 12, 4).ReadAll();
        Assert.Equal([0, 0.2f, 0.4f, 0.6f, 0.8f, 1, 1, 0], uneven);
    }

    [Fact]
    public void A_cached_sound_is_read_once()
    {
        var source = new SimpleAudioClip([1, 2, 3, 4], 1);
        var cached = source.StreamCache();
        Assert.Equal([1, 2], cached.ReadNext(2));
        // Asking for the level halfway must not move the position: the next read goes on with 3.
        cached.GetChannelRMS();
        Assert.Equal([3, 4], cached.ReadNext(5));
        // Wiping the source shows that the replay comes from the cache.
        Array.Clear(source.Samples);
        cached.Reset();
        Assert.Equal([1, 2, 3, 4], cached.ReadAll());
    }
}
