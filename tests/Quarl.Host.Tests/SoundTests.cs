using Quarl.Host.Platform;

namespace Quarl.Host.Tests;

public class SoundTests
{
    /// <summary>Milliseconds.</summary>
    private const int Frame = 16;

    [Fact]
    public void Players_are_summed_and_nothing_is_changed()
    {
        using var host = new HeadlessHost();
        var one = host.Engine.Sound.Play(samples => samples.Fill(0.75f));
        host.Engine.Sound.Play(samples => samples.Fill(0.5f));
        host.Run(1);
        one.Dispose();
        host.Run(0.5);
        Assert.Equal(44100 * 3, host.Played.Length);
        Assert.All(host.Played.Take(88200), sample => Assert.Equal(1.25f, sample));
        var fading = host.Played.Skip(88200).Take(2 * SoundOutput.FadeFrames).Where((_, i) => i % 2 == 0).ToArray();
        Assert.All(fading.Zip(fading.Skip(1)), pair => Assert.InRange(pair.First - pair.Second, 0, 0.01));
        Assert.All(host.Played.Skip(88200 + 2 * SoundOutput.FadeFrames), sample => Assert.Equal(0.5f, sample));
    }

    [Fact]
    public void A_failing_source_ends_and_is_logged_once()
    {
        using var host = new HeadlessHost();
        host.Engine.Sound.Play(_ => throw new InvalidOperationException("Trouble."));
        host.Run(0.5);
        Assert.Single(host.Problems);
        Assert.All(host.Played, sample => Assert.Equal(0, sample));
    }

    [Fact]
    public void A_recording_fills_once_or_goes_round()
    {
        using var host = new HeadlessHost();
        host.Say([.. Enumerable.Range(0, 250).Select(sample => (float)sample)]);
        using var looping = host.Engine.Microphones.Record(0.1, sampleRate: 1000, looping: true)!;
        host.Run(0.25);
        Assert.Equal(50, looping.Position);
        var heard = new float[100];
        looping.Copy(looping.Position, heard);
        Assert.Equal(Enumerable.Range(150, 100).Select(sample => (float)sample), heard);

        using var once = host.Engine.Microphones.Record(0.1, sampleRate: 1000)!;
        host.Run(0.25);
        Assert.True(once.Ended);
        Assert.Equal(100, once.Position);
        Assert.Null(host.Engine.Microphones.Record(1, "Another"));
    }

    /// <summary>Only afterwards does it tell whether it has heard anything meanwhile. Silence takes the place of what is older than 2 s.</summary>
    /// <param name="hang">For how many frames it hangs.</param>
    /// <param name="part">Milliseconds of what it has heard that come before the rest.</param>
    [Theory]
    [InlineData(100, true, 20)]
    [InlineData(100, false, 20)]
    [InlineData(100, false, 600)]
    [InlineData(200, true, 20)]
    [InlineData(200, false, 20)]
    [InlineData(200, false, 600)]
    [InlineData(200, false, 5000)]
    public void What_is_said_while_a_sound_server_hangs_and_afterwards_stands_at_its_time(int hang, bool isLost, int part)
    {
        using var host = new HeadlessHost();
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var microphone = new SlowMicrophone(time) { Forgets = isLost, Part = part };
        Record(host, time, microphone, hang, step: Frame, silence: isLost ? hang * Frame : Math.Max(0, hang * Frame - 2000));
        Assert.Equal(0, microphone.Openings);
    }

    /// <summary>It is back only for one piece, and hands over the rest after it has hung once more.</summary>
    [Fact]
    public void A_sound_server_that_soon_hangs_again_displaces_nothing_that_is_said_afterwards()
    {
        using var host = new HeadlessHost();
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var microphone = new SlowMicrophone(time);
        using var recording = new Recording(host.Engine.Microphones, microphone, 60, 1, 1000, looping: true, time);
        foreach (var (hangs, frames) in new[] { (false, 50), (true, 60), (false, 1), (true, 60), (false, 100) })
        {
            microphone.Hangs = hangs;
            for (var frame = 0; frame < frames; frame++)
            {
                time.Advance(TimeSpan.FromMilliseconds(Frame));
                recording.TakeNew(out _);
            }
        }
        var last = new float[1];
        recording.Copy(recording.Position - 1, last);
        Assert.Equal(recording.Position, last[0], tolerance: 2 * SlowMicrophone.Piece);
        Assert.Equal(time.GetTimestamp() / TimeSpan.TicksPerMillisecond, recording.Position, tolerance: 2 * SlowMicrophone.Piece);
    }

    /// <summary>Where nothing comes in, the sound server may only hang, but a new microphone is looked for all the same.</summary>
    [Fact]
    public void A_microphone_that_slips_out_for_a_moment_costs_a_second_of_speech()
    {
        using var host = new HeadlessHost();
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var microphone = new SlowMicrophone(time);
        using var recording = new Recording(host.Engine.Microphones, microphone, 60, 1, 1000, looping: true, time);
        for (var frame = 0; frame < 400; frame++)
        {
            if (frame == 100) microphone.HasSlipped = true;
            time.Advance(TimeSpan.FromMilliseconds(Frame));
            recording.TakeNew(out _);
        }
        var (start, end) = Assert.Single(recording.Gaps);
        Assert.Equal(1, end - start, tolerance: 0.1);
        var last = new float[1];
        recording.Copy(recording.Position - 1, last);
        Assert.Equal(recording.Position, last[0], tolerance: 2 * SlowMicrophone.Piece);
    }

    /// <summary>As wireless headsets do: each time, the window stands still meanwhile.</summary>
    [Fact]
    public void A_microphone_that_takes_long_to_open_is_opened_only_once_after_a_standstill()
    {
        using var host = new HeadlessHost();
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var microphone = new SlowMicrophone(time);
        Record(host, time, microphone, hang: 1, step: 3000, silence: 5000);
        Assert.Equal(1, microphone.Openings);
    }

    /// <summary>Nobody knows at once whether more of what it heard before is still to come.</summary>
    [Fact]
    public void What_a_microphone_hears_after_it_was_opened_anew_stands_at_its_time()
    {
        var late = new LateSound(1, 1000);
        late.Add(new float[1000], 1000);
        late.Place(1000, isLast: false);
        late.BeginAnew();
        late.Add(new float[20], 1320);
        Assert.Empty(late.Place(1320, isLast: false).Sound);
        var (silence, sound) = late.Place(1820, isLast: false);
        Assert.Equal((300, 20), (silence, sound.Length));
    }

    /// <summary>Silence takes the place of what was lost, and some sound follows.</summary>
    [Fact]
    public void A_buffer_that_is_filled_once_keeps_its_beginning_when_more_comes_than_it_holds()
    {
        var buffer = new SoundBuffer(4, 1, looping: false);
        buffer.Write([1, 2, 3]);
        buffer.Write([4, 5]);
        buffer.Write([6]);
        var kept = new float[4];
        buffer.Copy(0, kept);
        Assert.Equal([1, 2, 3, 4], kept);
        Assert.Equal((true, 4), (buffer.IsFull, buffer.Position));
    }

    /// <summary>Looks at a recording in each frame. Its sound has to be in time, and whole but for one silence.</summary>
    /// <param name="hang">For how many frames it gives nothing.</param>
    /// <param name="step">How many milliseconds each of them takes.</param>
    /// <param name="silence">How many milliseconds are missing.</param>
    private static void Record(HeadlessHost host, VirtualTime time, SlowMicrophone microphone, int hang, int step, int silence)
    {
        using var recording = new Recording(host.Engine.Microphones, microphone, 60, 1, 1000, looping: true, time);
        var sound = new List<float>();
        Run(50, Frame);
        microphone.Hangs = true;
        Run(hang, step);
        microphone.Hangs = false;
        Run(9, Frame);
        // A busy system holds something back for a moment.
        (microphone.Hangs, microphone.Forgets) = (true, false);
        Run(10, Frame);
        microphone.Hangs = false;
        Run(50, Frame);

        const int tolerance = 2 * SlowMicrophone.Piece;
        Assert.Equal(time.GetTimestamp() / TimeSpan.TicksPerMillisecond, sound.Count, tolerance: tolerance);
        Assert.All(sound.Index().Where(sample => sample.Item != 0), sample => Assert.Equal(sample.Index, sample.Item, tolerance: tolerance));
        Assert.Equal(silence, sound.Count(sample => sample == 0), tolerance: tolerance);
        Assert.Equal(silence > 0 ? 1 : 0, recording.Gaps.Count);

        void Run(int frames, int milliseconds)
        {
            for (var frame = 0; frame < frames; frame++)
            {
                time.Advance(TimeSpan.FromMilliseconds(milliseconds));
                sound.AddRange(recording.TakeNew(out _));
            }
        }
    }

    /// <summary>Hears what time it is, in milliseconds.</summary>
    private sealed class SlowMicrophone(VirtualTime time) : IMicrophone
    {
        /// <summary>How much it gathers before it gives something. That takes longer than a frame.</summary>
        public const int Piece = 20;

        private int heard;
        private bool hung;

        public bool Hangs { get; set; }

        /// <summary>Whether it loses what it hears while it hangs.</summary>
        public bool Forgets { get; set; }

        /// <summary>How much it gives first after it has hung.</summary>
        public int Part { get; set; } = Piece;

        /// <summary>Whether it was pulled out and put back, and gives nothing until it is opened anew.</summary>
        public bool HasSlipped { get; set; }

        public int Openings { get; private set; }

        private int Now => (int)(time.GetTimestamp() / TimeSpan.TicksPerMillisecond);

        public int Read(Span<float> interleaved)
        {
            if (HasSlipped || Hangs && Forgets) heard = Now;
            var count = Hangs ? 0 : Math.Min((Now - heard) / Piece * Piece, hung ? Part : interleaved.Length);
            hung = Hangs || hung && count == 0;
            for (var i = 0; i < count; i++) interleaved[i] = heard++;
            return count;
        }

        public bool Renew()
        {
            var isBack = HasSlipped;
            HasSlipped = false;
            return isBack;
        }

        public void Restart()
        {
            time.Advance(TimeSpan.FromSeconds(2));
            heard = Now;
            Openings++;
        }

        public void Dispose()
        {
        }
    }
}
