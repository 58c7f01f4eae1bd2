using System.Runtime.InteropServices;
using Quarl.Audio.Filters;
using Quarl.Audio.Synthesis;
using Quarl.Host;
using Quarl.Host.Platform;
using SDL;

namespace Quarl.Audio.Tests;

public sealed class DeviceTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brisel-sound-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// Plays a stream to its end through the real window's sound device, which writes what would be heard into a file.
    /// </summary>
    /// <param name="pace">How many seconds the device takes for each second of sound.</param>
    /// <param name="choose">The stream for a player.</param>
    /// <param name="quitAfter">How many frames are heard until the app quits, if it doesn't wait for the end.</param>
    /// <returns>The left channel from the first sound on, and the player's gap.</returns>
    private (float[] Left, double Gap) Play(double pace, Func<QuarlClipPlayer, IQuarlStream> choose, int quitAfter = 0)
    {
        var gap = 0.0;
        var file = Path.Combine(folder, "heard.raw");
        SDL3.SDL_SetHint("SDL_VIDEO_DRIVER", "offscreen");
        SDL3.SDL_SetHint("SDL_AUDIO_DRIVER", "disk");
        SDL3.SDL_SetHint("SDL_AUDIO_DISK_OUTPUT_FILE", file);
        SDL3.SDL_SetHint("SDL_AUDIO_DISK_TIMESCALE", $"{pace}");

        using (var engine = new Engine(new SdlPlatform("Sound", new(64, 64)), new() { DataFolder = folder }))
        {
            var player = new QuarlClipPlayer();
            engine.Scenes.Register("Sound", root => root.Add(player));
            engine.Scenes.Load("Sound");
            var stream = choose(player);
            player.playbackEndedNotifier += () => gap = player.Gap;
            // Comes last, since the player forgets its gaps when the app ends.
            player.playbackEndedNotifier += engine.Quit;
            player.PlayStream(stream);
            if (quitAfter > 0)
            {
                var patience = TimeSpan.FromMinutes(1);
                new Thread(() =>
                {
                    SpinWait.SpinUntil(() => !double.IsNaN(player.Onset), patience);
                    var end = new FileInfo(file).Length + 2 * sizeof(float) * quitAfter;
                    SpinWait.SpinUntil(() => new FileInfo(file).Length >= end, patience);
                    engine.Quit();
                }).Start();
                // A sound that is cut off ends without a word.
                engine.Ending += () => gap = player.Gap;
            }
            engine.Run();
        }

        var heard = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).ToArray();
        return ([.. heard.Where((_, i) => i % 2 == 0).SkipWhile(sample => sample == 0)], gap);
    }

    /// <summary>Plays until there is no gap, which is another test's business. A busy machine gets more time then.</summary>
    /// <returns>The left channel from the first sound on.</returns>
    private float[] PlayWhole(double pace, IQuarlStream stream, int quitAfter = 0)
    {
        for (var tries = 10; ; tries--, pace = Math.Min(2 * pace, 4))
        {
            var (left, gap) = Play(pace, _ => stream, quitAfter);
            if (gap == 0 || tries == 1) return left;
            stream.Reset();
        }
    }

    [Fact]
    public void What_is_composed_is_what_leaves_the_device()
    {
        ComplexCarrierTone[] chord = [new(440), new(550), new(660)];
        IQuarlStream[] parts =
        [
            chord.ToStream().Truncate(1.0).Window().Normalize(80),
            new NoiseAudioClip(1, 1, 1000, 2000, 2000, NoiseAudioClip.AmplitudeDistribution.White, new(1)).Window().Normalize(80),
            new SweepAudioClip(1, 3000, 6000, SweepAudioClip.SweepDirection.Up, new(1)).Window().Normalize(80),
        ];

        var left = PlayWhole(0.25, new StreamConcatenator(parts).Cache());
        var sounds = left.Chunk(44100).Take(3).Select(part => new Spectrum(part)).ToArray();
        var expected = 0.03125 * Math.Pow(10, (80 - Calibration.InForce.LevelLeft) / 20);

        foreach (var frequency in (int[])[440, 550, 660]) Assert.Equal(frequency, sounds[0].Peak(frequency - 50, frequency + 50), 1.0);
        Assert.True(sounds[0].Level(435, 445) - sounds[0].Level(480, 520) > 40);
        Assert.True(sounds[1].Level(1050, 1950) - sounds[1].Level(100, 900) > 40);
        Assert.True(sounds[2].Level(3200, 5800) - sounds[2].Level(100, 2500) > 40);
        Assert.All(left.Chunk(44100).Take(3), part =>
            Assert.Equal(expected, Math.Sqrt(part[2000..^2000].Average(sample => (double)sample * sample)), expected * 0.03));
    }

    [Fact]
    public void Quitting_lets_a_sound_fade()
    {
        var left = PlayWhole(1, new SineWave(0.5, 100), quitAfter: 13230);
        Assert.True(left.Length > 4410);
        Assert.All(left.Zip(left.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, -0.01, 0.01));
        Assert.Equal(0, left[^1]);
    }

    /// <summary>The sound thread doesn't wait for a stream that can't keep up: there is a gap, and the operator hears of it.</summary>
    [Fact]
    public void A_gap_in_a_sound_is_an_error()
    {
        // Tests beside this one may have gaps of their own.
        var thread = Environment.CurrentManagedThreadId;
        var errors = new List<string>();
        void Note(LogEntry entry)
        {
            if (Environment.CurrentManagedThreadId == thread) errors.Add(entry.Message);
        }

        Log.Written += Note;
        var samples = Enumerable.Range(1, 60000).Select(i => i / 100000f).ToArray();
        var missing = 0.0;
        var (heard, gap) = Play(0.25, player =>
        {
            player.playbackEndedNotifier += () => missing = player.StreamGap;
            return new Hesitant(new SimpleAudioClip(samples, 1), player);
        });
        Log.Written -= Note;

        Assert.Equal(samples, heard.Where(sample => sample != 0));
        Assert.Equal(missing, heard.Take(heard.AsSpan().IndexOf(0.6f)).Count(sample => sample == 0) / 44100.0, 1e-9);
        // On a busy machine the device may have stood still as well.
        Assert.InRange(missing, double.Epsilon, gap);
        Assert.Single(errors, error => error.StartsWith("There was a gap in the sound"));
    }

    /// <summary>Keeps its second block back until its absence is heard.</summary>
    private sealed class Hesitant(IQuarlStream stream, QuarlClipPlayer player) : SimpleQuarlFilter(stream)
    {
        private int reads;

        public override int Read(float[] data, int offset, int count)
        {
            if (++reads == 2) SpinWait.SpinUntil(() => player.StreamGap > 0, TimeSpan.FromMinutes(10));
            return stream.Read(data, offset, count);
        }
    }
}
