using System.Runtime.InteropServices;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Host;
using Quarl.Host.Platform;
using SDL;

namespace Quarl.Audio.Tests;

public class DeviceTests
{
    /// <summary>Through the real window's sound device, which writes what would be heard into a file.</summary>
    [Fact]
    public void What_is_composed_is_what_leaves_the_device()
    {
        var folder = Directory.CreateTempSubdirectory("brisel-sound-").FullName;
        var file = Path.Combine(folder, "heard.raw");
        SDL3.SDL_SetHint("SDL_VIDEO_DRIVER", "offscreen");
        SDL3.SDL_SetHint("SDL_AUDIO_DRIVER", "disk");
        SDL3.SDL_SetHint("SDL_AUDIO_DISK_OUTPUT_FILE", file);
        SDL3.SDL_SetHint("SDL_AUDIO_DISK_TIMESCALE", "0.05");

        ComplexCarrierTone[] chord = [new(440), new(550), new(660)];
        IQuarlStream[] parts =
        [
            chord.ToStream().Truncate(1.0).Window().Normalize(80),
            new NoiseAudioClip(1, 1, 1000, 2000, 2000, NoiseAudioClip.AmplitudeDistribution.White, new(1)).Window().Normalize(80),
            new SweepAudioClip(1, 3000, 6000, SweepAudioClip.SweepDirection.Up, new(1)).Window().Normalize(80),
        ];

        using (var engine = new Engine(new SdlPlatform("Sound", new(64, 64)), new() { DataFolder = folder }))
        {
            var player = new QuarlClipPlayer();
            engine.Scenes.Register("Sound", root => root.Add(player));
            engine.Scenes.Load("Sound");
            player.playbackEndedNotifier += engine.Quit;
            player.PlayStream(new StreamConcatenator(parts));
            engine.Run();
        }

        var heard = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).ToArray();
        Directory.Delete(folder, recursive: true);
        float[] left = [.. heard.Where((_, i) => i % 2 == 0).SkipWhile(sample => sample == 0)];
        var sounds = left.Chunk(44100).Take(3).Select(part => new Spectrum(part)).ToArray();
        var expected = 0.03125 * Math.Pow(10, (80 - 91) / 20.0);

        foreach (var frequency in (int[])[440, 550, 660]) Assert.Equal(frequency, sounds[0].Peak(frequency - 50, frequency + 50), 1.0);
        Assert.True(sounds[0].Level(435, 445) - sounds[0].Level(480, 520) > 40);
        Assert.True(sounds[1].Level(1050, 1950) - sounds[1].Level(100, 900) > 40);
        Assert.True(sounds[2].Level(3200, 5800) - sounds[2].Level(100, 2500) > 40);
        Assert.All(left.Chunk(44100).Take(3), part =>
            Assert.Equal(expected, Math.Sqrt(part[2000..^2000].Average(sample => (double)sample * sample)), expected * 0.03));
    }
}
