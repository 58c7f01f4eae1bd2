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
}
