using Quarl.Host.Platform;

namespace Quarl.Host.Tests;

public class SoundTests
{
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

    /// <summary>The server then hands over all that it has heard meanwhile. Silence has taken its place already.</summary>
    [Fact]
    public void What_is_said_after_a_sound_server_has_hung_stands_at_its_time()
    {
        using var host = new HeadlessHost();
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var microphone = new SlowMicrophone(time);
        Assert.Equal(0, Record(host, time, microphone, hang: 30, step: 0.1));
        Assert.Equal(0, microphone.Openings);
    }

    /// <summary>As wireless headsets do: each time, the window stands still meanwhile.</summary>
    [Fact]
    public void A_microphone_that_takes_long_to_open_is_opened_only_once_after_a_standstill()
    {
        using var host = new HeadlessHost();
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var microphone = new SlowMicrophone(time);
        Assert.Equal(0, Record(host, time, microphone, hang: 1, step: 3));
        Assert.Equal(1, microphone.Openings);
    }

    /// <returns>By how many milliseconds the end of the recording is late.</returns>
    private static double Record(HeadlessHost host, VirtualTime time, SlowMicrophone microphone, int hang, double step)
    {
        using var recording = new Recording(host.Engine.Microphones, microphone, 60, 1, 1000, looping: true, time);
        for (var look = 0; look < 100; look++)
        {
            microphone.Hangs = look >= 10 && look < 10 + hang;
            time.Advance(TimeSpan.FromSeconds(microphone.Hangs ? step : 0.1));
            recording.TakeNew(out _);
        }
        var last = new float[1];
        recording.Copy(recording.Position - 1, last);
        return recording.Position - 1 - last[0];
    }

    /// <summary>Hears what time it is, in milliseconds.</summary>
    private sealed class SlowMicrophone(VirtualTime time) : IMicrophone
    {
        private int heard;

        public bool Hangs { get; set; }

        public int Openings { get; private set; }

        private int Now => (int)(time.GetTimestamp() / TimeSpan.TicksPerMillisecond);

        public int Read(Span<float> interleaved)
        {
            // What was held back comes in pieces.
            var count = Hangs ? 0 : Math.Min(Now - heard, 1000);
            for (var i = 0; i < count; i++) interleaved[i] = heard++;
            return count;
        }

        public bool Renew() => false;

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
