/*
 * Plays streams through a QuarlClipPlayer in a HeadlessHost and compares what the host's device
 * took with what should be heard. Nothing is played until host.Run lets time pass, so each test
 * orders something, runs the host for some seconds and then looks at Played, Gap, Onset and the
 * count of ended notifications. Played holds interleaved stereo at 44100 frames a second, which is
 * why the left ear has the even indices and a second has 88200 samples. Most streams have values
 * that tell their position or that make a jump obvious.
 */
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Audio.Tests;

public sealed class ClipPlayerTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly QuarlClipPlayer player = new();
    /// <summary>
    /// Epoch.Time is in milliseconds, as is the player's Onset, while Run, Duration and Gap are in
    /// seconds.
    /// </summary>
    private readonly double started = Epoch.Time;
    private int ended;

    public ClipPlayerTests()
    {
        host.Show(root => root.Add(player));
        player.playbackEndedNotifier += () => ended++;
    }

    public void Dispose() => host.Dispose();

    /// <summary>What was heard, from the first sound on.</summary>
    private float[] Heard() => [.. host.Played.SkipWhile(sample => sample == 0)];

    [Theory]
    [InlineData(1, 100)]
    [InlineData(2, 100)]
    [InlineData(1, 22050)]
    [InlineData(2, 11025)]
    [InlineData(2, 60000)]
    public void A_stream_is_heard_whole_and_its_end_is_told_once(int channels, int frames)
    {
        // Every sample has a value of its own, so one that is lost, doubled or swapped is noticed.
        // They start at 1 because Heard would skip a leading zero, and the largest, 120000 /
        // 200000 = 0.6, stays below full scale.
        var samples = Enumerable.Range(1, frames * channels).Select(i => i / 200000f).ToArray();
        player.PlayStream(new SimpleAudioClip(samples, channels));
        Assert.True(player.IsPlaying);
        Assert.Equal(frames / 44100.0, player.Duration, 1e-9);

        host.Run(2);

        // A mono stream is heard on both ears, so each of its samples is expected twice in a row.
        var expected = channels == 2 ? samples : [.. samples.SelectMany(sample => new[] { sample, sample })];
        Assert.Equal(expected, Heard().Take(expected.Length));
        Assert.All(Heard().Skip(expected.Length), sample => Assert.Equal(0, sample));
        Assert.False(player.IsPlaying);
        Assert.Equal(1, ended);
    }

    [Fact]
    public void A_stopped_stream_goes_on_where_it_was_and_a_reset_one_from_its_beginning()
    {
        var samples = Enumerable.Range(1, 44100).Select(i => i / 100000f).ToArray();
        player.PlayStream(new SimpleAudioClip(samples, 1));
        host.Run(0.1);
        player.Stop();
        host.Run(0.1);
        player.Play();
        host.Run(0.1);
        // What was heard of the fade doesn't come again.
        var (stopped, faded) = (4410, 4410 + SoundOutput.FadeFrames);
        // The left ear alone. Frame n of the stream has the value (n + 1) / 100000, so a value
        // shows where in the stream it comes from.
        var heard = Heard().Where((_, i) => i % 2 == 0).ToArray();
        Assert.Equal(samples[..stopped], heard[..stopped]);
        // The stream moves on while it fades, so the first sample after the pause is the one at
        // index faded. The zeros of the pause are skipped, and 4000 of the 4410 frames are
        // compared, short of the next fade.
        Assert.Equal(samples[faded..(faded + 4000)], heard[faded..].SkipWhile(sample => sample == 0).Take(4000));

        player.Stop();
        host.Run(0.1);
        player.ResetClip();
        player.Play();
        var before = host.Played.Length;
        host.Run(0.1);
        // No zeros are skipped here: after the reset, the first frame of this run is already the
        // first of the stream.
        Assert.Equal(samples.Take(4000), host.Played.Skip(before).Where((_, i) => i % 2 == 0).Take(4000));
        // A plain Stop tells nobody. With invoke it does, but the second call finds nothing
        // playing and stays silent.
        Assert.Equal(0, ended);
        player.Stop(invoke: true);
        player.Stop(invoke: true);
        Assert.Equal(1, ended);
    }

    /// <summary>A device has some samples in reserve. So what it asks for late is heard in time, unless it asks for everything later from then on.</summary>
    [Theory]
    [InlineData(0.9, 0.05, true, 0)]
    [InlineData(0.9, 0.05, false, 0.05)]
    [InlineData(0.9, 20, false, 20)]
    [InlineData(30, 0.02, false, 0.02)]
    public void Holes_that_the_device_leaves_in_a_sound_are_gaps(double heard, double seconds, bool isMadeUpFor, double gap)
    {
        // The sound is 0.1 s longer than what is heard before the hole, so the hole lies within it
        // and the 0.3 s afterwards are enough for the rest.
        player.PlayStream(new SineWave(0.1, 1000).Truncate(heard + 0.1));
        host.Run(heard);
        Interrupt(true);
        host.Run(seconds);
        // A device that stands still for 20 s is taken for absent, one that pauses for a twentieth
        // of a second is not. It counts as present again once it goes on.
        Assert.Equal(seconds < 2, host.Engine.Sound.Present);
        Interrupt(false);
        host.Run(0.3);
        Assert.True(host.Engine.Sound.Present);
        Assert.False(player.IsPlaying);
        // A hole that was made up for must leave exactly zero. Otherwise the tolerance of 0.015 s
        // is less than the smallest hole of 0.02 s, so a missed one fails.
        Assert.Equal(gap, player.Gap, gap == 0 ? 0 : 0.015);

        player.PlayStream(new SineWave(0.1, 1000).Truncate(1.0));
        host.Run(1.1);
        // Each sound counts its own gaps; that of the one before is forgotten.
        Assert.Equal(0, player.Gap);

        void Interrupt(bool interrupt)
        {
            if (isMadeUpFor) host.SoundIsBusy = interrupt;
            else host.SoundStandsStill = interrupt;
        }
    }

    /// <summary>A small one must not hide another. The last comes just before the end.</summary>
    [Theory]
    [InlineData(0.5)]
    [InlineData(30)]
    public void A_gap_is_the_sum_of_all_holes_in_a_sound(double between)
    {
        // The holes come after one and two times "between", which leaves 0.03 s of sound behind
        // the second.
        player.PlayStream(new SineWave(0.1, 1000).Truncate(2 * between + 0.03));
        foreach (var hole in (double[])[0.02, 0.4])
        {
            host.Run(between);
            host.SoundStandsStill = true;
            host.Run(hole);
            host.SoundStandsStill = false;
        }
        host.Run(0.3);
        Assert.False(player.IsPlaying);
        // 0.02 + 0.4 = 0.42 s. The tolerance is smaller than either hole, so neither can be left
        // out.
        Assert.Equal(0.42, player.Gap, 0.015);
    }

    [Fact]
    public void A_hole_just_before_a_sound_is_none_in_it()
    {
        host.Run(0.1);
        host.SoundStandsStill = true;
        host.Run(0.05);
        host.SoundStandsStill = false;
        player.PlayStream(new SineWave(0.1, 1000).Truncate(0.5));
        host.Run(1);
        Assert.Equal(0, player.Gap);
    }

    [Fact]
    public void What_the_device_holds_in_reserve_delays_the_beginning_and_the_end()
    {
        host.SoundDelay = 0.5;
        host.Run(0.1);
        var asked = Epoch.Time;
        player.PlayStream(new SineWave(0.1, 1000).Truncate(1.0));
        host.Run(1.4);
        // Onset is when the first sample is heard, not when the device takes it, so it comes 500
        // ms after the order. The end is late as well: 1 s of sound is over after 1.5 s, between
        // the two checks of IsPlaying.
        Assert.Equal(500, player.Onset - asked, 20.0);
        Assert.True(player.IsPlaying);
        host.Run(0.2);
        Assert.False(player.IsPlaying);
        Assert.Equal(1, ended);
    }

    [Fact]
    public void A_sound_can_begin_again_before_its_end_is_heard()
    {
        host.SoundDelay = 0.5;
        player.PlayStream(new SimpleAudioClip([.. Enumerable.Repeat(0.5f, 8820)], 1));
        // The 0.2 s of sound have all been taken by now, but their end would be heard at 0.7 s.
        // The player still counts as playing, so ResetClip starts the clip again.
        host.Run(0.4);
        player.ResetClip();
        host.Run(0.4);
        // Played records what the device takes, without the delay, so both copies are in it at 0.8
        // s. The division by two is for the two ears.
        Assert.Equal(2 * 8820, Heard().Count(sample => sample == 0.5f) / 2);
        // The end of the first copy has passed at 0.7 s without a notification. The second is
        // heard until 0.4 + 0.2 + 0.5 = 1.1 s, and that end is the one that is told.
        Assert.Equal((true, 0), (player.IsPlaying, ended));
        host.Run(0.5);
        Assert.Equal((false, 1), (player.IsPlaying, ended));
    }

    /// <summary>However a sound is ended, no sample is far from the one before: a cut in the middle of a wave would be a click.</summary>
    [Theory]
    [InlineData("stopped")]
    [InlineData("replaced")]
    [InlineData("cleared")]
    [InlineData("closed with its window")]
    [InlineData("ended with the app")]
    public void A_sound_fades_when_it_is(string end)
    {
        player.PlayStream(new SineWave(0.5, 100));
        // Five and a quarter periods of 100 Hz, so the wave is near its crest and a cut would be a
        // jump of about 0.5.
        host.Run(0.0525);
        switch (end)
        {
            case "stopped": player.Stop(); break;
            case "replaced": player.PlayStream(new SilenceStream(1, 1000)); break;
            case "cleared": player.Clear(); break;
            case "closed with its window": host.Show(_ => { }); break;
            default: host.Engine.Dispose(); break;
        }

        // Nothing can run once the engine is disposed of, so Dispose itself has to get the fade
        // out to the device.
        if (end != "ended with the app") host.Run(0.1);
        var heard = host.Played.Where((_, i) => i % 2 == 0).ToArray();
        // The wave itself changes by at most 0.5 * 2π * 100 / 44100 = 0.007 from one sample to the
        // next, just within the bound.
        Assert.All(heard.Zip(heard.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, -0.01, 0.01));
        // Needed besides the check for jumps, which would also pass if the record simply broke off
        // in the middle of the wave.
        Assert.Equal(0, heard[^1]);
    }

    [Fact]
    public void A_sound_can_fade_slowly_and_the_next_one_is_as_loud_as_ever()
    {
        var level = new SimpleAudioClip([.. Enumerable.Repeat(0.5f, 88200)], 1);
        player.PlayStream(level);
        host.Run(0.2);
        player.FadeOut(0.5);
        // A second call during a fade neither restarts nor hastens it: after half of its 0.5 s the
        // level is half of 0.5.
        player.FadeOut(0.5);
        host.Run(0.25);
        Assert.Equal(0.25, host.Played[^1], 0.02);
        Assert.True(player.IsPlaying);
        host.Run(0.3);
        Assert.Equal((0, false, 1), (host.Played[^1], player.IsPlaying, ended));
        // Pairs are two samples apart to compare the same ear. The level may never rise, and a
        // linear fade lowers it by 0.5 / 22050, far less than 0.001, each frame.
        Assert.All(host.Played.Zip(host.Played.Skip(2)).SkipWhile(pair => pair.First == 0), pair => Assert.InRange(pair.First - pair.Second, 0, 0.001));

        player.PlayAnew(level);
        host.Run(0.1);
        Assert.Equal(0.5f, host.Played[^1]);
    }

    [Fact]
    public void A_player_knows_when_its_first_sample_was_taken()
    {
        player.SetStream(new SineWave(0.5, 100));
        host.Run(0.1);
        // Setting a stream doesn't play it, and until its first sample is taken there is no onset.
        Assert.Equal(double.NaN, player.Onset);
        player.Play();
        var ordered = Epoch.Time;
        host.Run(0.1);
        // The index of the first sound in the interleaved samples, turned into seconds since the
        // host began.
        var silence = host.Played.AsSpan().IndexOfAnyExcept(0f) / 88200.0;
        Assert.Equal(1000 * silence, player.Onset - started, 11.0);
        Assert.InRange(player.Onset - ordered, 0, 10);
        var onset = player.Onset;
        host.Run(0.1);
        // The onset belongs to the first block; later ones must not move it.
        Assert.Equal(onset, player.Onset);
    }

    [Fact]
    public void A_player_disposes_of_what_it_was_given_for_good()
    {
        // The index of each probe is its channel count, so the last one has three, which the
        // player can't play.
        var streams = Enumerable.Range(0, 4).Select(channels => new Probe(channels)).ToArray();
        player.SetStream(streams[1], disposeWhenComplete: true);
        player.SetStream(streams[2], disposeWhenComplete: true);
        Assert.True(streams[1].Disposed);
        player.SetStream(streams[3], disposeWhenComplete: true);
        // A stream that is turned down is disposed of too, since the caller has already given it
        // away, and the one before it is still replaced.
        Assert.True(streams[2].Disposed && streams[3].Disposed);
        Assert.Contains(host.Problems, problem => problem.Message == "Completely unexpected stream channel count: 3");

        player.Clear();
        player.Play();
        host.Run(0.1);
        Assert.False(player.IsPlaying);
        Assert.Equal(0, ended);
    }

    [Fact]
    public void A_failing_stream_ends_and_is_reported_once()
    {
        player.PlayStream(new Probe(1) { FailAfter = 44100 });
        host.Run(3);
        Assert.False(player.IsPlaying);
        Assert.Equal(1, ended);
        Assert.Single(host.Problems, problem => problem.Message.StartsWith("Error in stream reading task: "));
        // All that was read before the failure is heard: 44100 mono samples, each on both ears.
        Assert.All(Heard().Take(88200), sample => Assert.Equal(0.5f, sample));

        // The player itself is none the worse for it, nor for a subscriber that fails.
        player.playbackEndedNotifier += () => throw new InvalidOperationException("Clumsy");
        // Twice, because the failing subscriber is called at the end of the first round and the
        // second shows that the player still works after it.
        for (var i = 0; i < 2; i++)
        {
            var before = host.Played.Length;
            player.PlayStream(new SimpleAudioClip([0.25f], 1));
            host.Run(0.1);
            Assert.Contains(0.25f, host.Played.Skip(before));
        }
    }

    [Fact]
    public void What_is_no_number_never_reaches_the_ears()
    {
        Assert.Throws<StreamCompositionException>(() => player.PlayStream(new NormalizedMonoClip([0.5f], double.NaN, 1)));
        var silence = new SilenceStream(1, 30000);
        // The infinite sample lies behind 30000 frames of silence, 0.68 s into the sound, and is
        // heard as zero. The sound then ends as usual.
        player.PlayStream(new StreamConcatenator(silence, new SimpleAudioClip([float.PositiveInfinity], 1)));
        host.Run(2);
        Assert.All(host.Played, sample => Assert.Equal(0, sample));
        Assert.Equal((false, 1), (player.IsPlaying, ended));
    }

    /// <summary>
    /// A stream of constant 0.5 that notes its disposal and can fail on demand.
    /// </summary>
    private sealed class Probe(int channels) : EndlessStream
    {
        private int position;

        public int FailAfter { get; init; } = int.MaxValue;

        public bool Disposed { get; private set; }

        public override int Channels => channels;

        public override int Read(float[] data, int offset, int count)
        {
            // Checked before anything is written, so a block is delivered whole or not at all, and
            // the failure comes with the first read after FailAfter samples or more.
            if (position >= FailAfter) throw new IOException("The disk is gone.");
            data.AsSpan(offset, count).Fill(0.5f);
            position += count;
            return count;
        }

        public override void Reset() => position = 0;

        public override void Seek(int position) => this.position = position;

        public override IReadOnlyList<double> GetChannelRMS() => [0.5];

        public override void Dispose() => Disposed = true;
    }
}
