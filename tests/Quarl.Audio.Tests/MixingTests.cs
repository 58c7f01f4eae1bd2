/*
 * Checks filters that join several streams into one and those that let two readers share one
 * source. Small clips show the joined result sample by sample. For the branches, the ramp from
 * Sounds is used: each sample tells its own position, so a reader that was moved by the other is
 * noticed at once. CountingFilter sits between source and fork to count how much is really read.
 */
using Quarl.Audio.AnalyticStreams;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Mathematics;

namespace Quarl.Audio.Tests;

public class MixingTests
{
    private static SimpleAudioClip Mono(params float[] samples) => new(samples, 1);

    [Fact]
    public void Sounds_add_up_follow_each_other_or_lie_side_by_side()
    {
        // The sum is as long as the longest part; a part that has ended adds nothing.
        Assert.Equal([11, 22, 3], Mono(1, 2, 3).AddWith(Mono(10, 20)).ReadAll());

        var sequence = new StreamConcatenator(Mono(1, 2), Mono(3), Mono(4, 5));
        // One read crosses both joints and returns the 5 samples there are, not the 9 asked for.
        // Frame 3 below is the first of the third clip.
        Assert.Equal([1, 2, 3, 4, 5], sequence.ReadNext(9));
        sequence.Seek(3);
        Assert.Equal([4, 5], sequence.ReadNext(9));

        // The same sound may come twice, also when reading begins in its first turn.
        var tone = Mono(1, 2);
        var pulses = new StreamConcatenator(tone, Mono(0), tone);
        pulses.Seek(1);
        // The one clip stands at its end after its first turn, so it must be taken back to its
        // beginning for the second, whatever the seek did.
        Assert.Equal([2, 0, 1, 2], pulses.ReadNext(9));

        // SafeMerge fills the shorter sound with silence, which the plain StreamMergeFilter
        // refuses to do, and interleaves both.
        Assert.Equal([1, 10, 2, 20, 3, 0], StreamMergeFilter.SafeMerge(Mono(1, 2, 3), Mono(10, 20)).ReadAll());
    }

    [Fact]
    public void Sounds_that_do_not_go_together_are_refused()
    {
        var stereo = Sounds.Ramp(10, 2);
        Assert.Equal("StreamAdder Channel Count Mismatch.", Complaint(() => Mono(1).AddWith(stereo)));
        Assert.Equal(
            "StreamConcatenator requires all streams have the same channel count.",
            Complaint(() => new StreamConcatenator(Mono(1), stereo)));
        Assert.Equal(
            "StreamMergeFilter requires all streams have one channel each.", Complaint(() => new StreamMergeFilter(stereo, stereo)));
        Assert.Equal(
            "StreamMergeFilter requires all streams have the same number of samples.",
            Complaint(() => new StreamMergeFilter(Mono(1), Mono(1, 2))));
        Assert.Equal(
            "StreamCenterer cannot operate on infinite streams.", Complaint(() => StreamMergeFilter.SafeMerge(Mono(1), Mono(1).Loop())));
        // An adder without streams is an empty mono sound, not an error.
        Assert.Equal((1, 0, 0), (new StreamAdder().Channels, new StreamAdder().TotalSamples, new StreamAdder().ReadNext(5).Length));

        // Only composes and never reads, so the refusal has to come while the filter is being
        // built.
        static string Complaint(Func<object> compose) => Assert.Throws<StreamCompositionException>(compose).Message;
    }

    [Fact]
    public void Levels_add_by_power()
    {
        // A sine has its amplitude divided by the root of 2 as its level, which makes these 0.3
        // and 0.4. Different frequencies add by power: the root of 0.09 + 0.16 is 0.5.
        IQuarlStream[] tones = [new SineWave(0.3 * Math.Sqrt(2), 500), new SineWave(0.4 * Math.Sqrt(2), 700)];
        Assert.Equal(0.5, tones.AddTogether().GetChannelRMS()[0], 1e-9);
        Assert.Equal(0.5, new AnalyticWave(0.3, 500, 0).Add(new AnalyticWave(0.4, 700, 0)).GetRMS() * Math.Sqrt(2), 1e-9);
        // One endless part makes the whole sequence endless.
        Assert.Equal(IQuarlStream.Endless, new StreamConcatenator(Mono(1), tones[0]).ChannelSamples);
    }

    /// <summary>Whatever two branches do, each hears what it would hear of a source of its own.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Two_branches_hear_the_same_source_each_at_its_own_pace(int seed)
    {
        // The seed fixes the sequence of seeks and reads, so a failure can be repeated.
        var random = new Random(seed);
        IQuarlStream[] branches = [Sounds.Ramp(9000, 2).Fork(out var second), second];
        IQuarlStream[] ears = [Sounds.Ramp(9000, 2).Split(out var right), right];
        IAnalyticStream[] analytic = [new AnalyticWave(1, 1000, 0).Fork(out var other), other];
        var positions = new int[2];
        for (var i = 0; i < 300; i++)
        {
            var reader = random.Next(2);
            if (random.Next(8) == 0)
            {
                // Roughly every eighth turn is a seek, to at most frame 17998. The source has
                // 9000, so seeks beyond its end are among them.
                positions[reader] = random.Next(3) * random.Next(9000);
                branches[reader].Seek(positions[reader]);
                ears[reader].Seek(positions[reader]);
                analytic[reader].Seek(positions[reader]);
                continue;
            }

            // Never more than is left: at position 17000 the remainder is -8000 and becomes 0, and
            // the read must be empty.
            var frames = Math.Clamp(9000 - positions[reader], 0, random.Next(1000));
            // Sample n of the ramp, counted from 0, is (n + 1) / 65536, so stereo frame 100 begins
            // with 201 / 65536.
            var expected = Enumerable.Range(2 * positions[reader] + 1, 2 * frames).Select(sample => sample / 65536f).ToArray();
            Assert.Equal(expected, branches[reader].ReadNext(2 * frames));
            // The reader's number is also its channel: 0 hears the even samples and 1 the odd
            // ones.
            Assert.Equal(expected.Where((_, sample) => sample % 2 == reader), ears[reader].ReadNext(frames));
            var samples = new Complex64[frames];
            Assert.Equal(frames, analytic[reader].Read(samples, 0, frames));
            // The wave is a cosine by its real part, so the first sample tells the position. With
            // no frames there is no first sample to look at.
            if (frames > 0) Assert.Equal(Math.Cos(2 * Math.PI * 1000 * positions[reader] / 44100), samples[0].Real, 1e-9);
            positions[reader] += frames;
        }
    }

    /// <summary>A branch may ask for the level while the other is under way.</summary>
    [Fact]
    public void Measuring_the_source_moves_no_branch()
    {
        var first = Sounds.Ramp(9000).Unmeasured().Fork(out var second);
        first.ReadNext(600);
        // The level isn't known beforehand, so the source must be read for it, the very source in
        // which the first branch stands at 600.
        second.GetChannelRMS();
        Assert.Equal(Sounds.Ramp(9000).Samples[600..700], first.ReadNext(100));

        // A wave of frequency 0 is constant, so the window alone shapes it: it rises by 1/10000 a
        // sample and reaches 0.06 after the 600 samples read before the measurement.
        var ramp = new AnalyticStreamWindower(
            new AnalyticWave(1, 0, 0), Windowing.Function.Linear, 1, 10001, 0, TransformRMSBehavior.Recalculate).Fork(out var other);
        var samples = new Complex64[100];
        for (var i = 0; i < 6; i++) ramp.Read(samples, 0, 100);
        other.GetRMS();
        ramp.Read(samples, 0, 100);
        Assert.Equal(0.06, samples[0].Real, 1e-9);
    }

    [Fact]
    public void Branches_in_step_read_the_source_once()
    {
        var source = new CountingFilter(Sounds.Noise(40000));
        var first = source.Fork(out var second);
        for (var pass = 0; pass < 2; pass++)
        {
            foreach (var branch in (IQuarlStream[])[first, second]) branch.Reset();
            while (first.ReadNext(512) is { Length: > 0 } block) Assert.Equal(block, second.ReadNext(512));
        }

        // Two passes over 40000 samples. If each branch read the source for itself, it would be
        // twice as much.
        Assert.Equal(80000, source.Delivered);
    }

    private sealed class CountingFilter(IQuarlStream stream) : SimpleQuarlFilter(stream)
    {
        public int Delivered { get; private set; }

        public override int Read(float[] data, int offset, int count)
        {
            var read = stream.Read(data, offset, count);
            // Adds what was delivered, not what was requested, so reads at the end of the source
            // don't count.
            Delivered += read;
            return read;
        }
    }
}
