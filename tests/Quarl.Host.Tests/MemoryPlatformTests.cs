/*
 * Checks that the platform in memory ties events, playback and recording to one virtual clock.
 * Time moves on only when a test collects events or advances the clock itself, so the expected
 * times and numbers of samples are exact and no test really waits.
 */
using Quarl.Host.Platform;

namespace Quarl.Host.Tests;

public class MemoryPlatformTests
{
    private readonly VirtualTime time = new(DateTimeOffset.UnixEpoch);
    private readonly List<PlatformEvent> events = [];

    [Fact]
    public void Waiting_lets_time_pass_until_something_happens()
    {
        using var platform = new MemoryPlatform(time);
        platform.Send(new(PlatformEventKind.KeyUp, 0.3));
        // Sent last but due first: events come by their time, not in the order of sending.
        platform.Send(new(PlatformEventKind.KeyDown, 0.2));

        platform.CollectEvents(events, 0.1);
        Assert.Empty(events);
        Assert.Equal(0.1, platform.Now, 6);

        // Allowed to wait until 1, it returns at 0.2 with the first event that is due.
        platform.CollectEvents(events, 1);
        Assert.Equal([PlatformEventKind.KeyDown], events.Select(e => e.Kind));
        Assert.Equal(0.2, platform.Now, 6);

        // A third of a second has no end in binary or decimal: whoever waits for it must still get there.
        for (var frame = 1; frame <= 600; frame++)
        {
            while (platform.Now < frame / 3.0) platform.CollectEvents(events, frame / 3.0);
        }

        // The list is added to, not emptied: KeyDown from before, and KeyUp from the loop.
        Assert.Equal(2, events.Count);
    }

    [Fact]
    public void A_second_of_virtual_time_plays_44100_frames()
    {
        using var platform = new MemoryPlatform(time);
        float next = 0;
        platform.Sound.Start(buffer =>
        {
            // Left counts up and right is its negative, so a lost, repeated or swapped sample
            // shows.
            for (var i = 0; i < buffer.Length; i += 2) (buffer[i], buffer[i + 1]) = (++next, -next);
        });

        using var heard = platform.Sound.Listen();
        for (var frame = 1; frame <= 60; frame++) platform.CollectEvents(events, frame / 60.0);

        Assert.Equal(Enumerable.Range(1, 44100).Select(i => (float)i), heard.Left);
        Assert.Equal(-44100, heard.Right[^1]);
    }

    [Fact]
    public void A_microphone_records_what_is_said_and_then_a_quiet_room()
    {
        using var platform = new MemoryPlatform(time);
        platform.Sound.Say([1, 2, 3]);
        using var microphone = platform.Sound.OpenMicrophone(null, channels: 2, sampleRate: 1000)!;
        var samples = new float[100];

        Assert.Equal(0, microphone.Read(samples));
        time.Advance(TimeSpan.FromMilliseconds(5));
        // 5 ms at 1000 Hz are 5 frames of 2 channels, so 10 samples: three spoken frames, then two
        // that round to 0.
        Assert.Equal(10, microphone.Read(samples));
        Assert.Equal([1, 1, 2, 2, 3, 3, 0, 0, 0, 0], samples[..10].Select(sample => MathF.Round(sample)));

        platform.Sound.Microphones = [];
        Assert.Null(platform.Sound.OpenMicrophone(null, 1, 1000));
    }
}
