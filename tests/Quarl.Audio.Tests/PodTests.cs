/*
 * Checks how QuarlClipPlayer and PodManager play sounds with no box, with a recording fake and
 * with the box built in software. Connect or a setting chooses the box, Initialize looks for it,
 * and the host then runs frames so that tasks and playback move on. With the fake, host.Played
 * holds what leaves the computer, still amplified; with the software box it holds what comes out
 * after attenuation. The order that protects the listener is mute, set the attenuation, unmute,
 * and the fake's diary makes it visible.
 */
using Quarl.Audio.Synthesis;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;
using static Quarl.Audio.PodManager;

namespace Quarl.Audio.Tests;

public sealed class PodTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly QuarlClipPlayer player = new();
    private readonly Box box = new();
    private int ended;

    public PodTests()
    {
        host.Show(root => root.Add(player));
        // Counts the notices that playback has ended; tests compare it together with IsPlaying.
        player.playbackEndedNotifier += () => ended++;
    }

    public void Dispose() => host.Dispose();

    private void ConnectBox()
    {
        // Connect must be replaced before the search, which calls it.
        Connect = () => Task.FromResult<(InitializeResult, IPodDevice?)>((InitializeResult.Success, box));
        Assert.Equal(InitializeResult.Success, LookForBox());
    }

    private InitializeResult LookForBox()
    {
        var search = Initialize();
        // The host has to run the search to its end first; reading Result earlier would block the
        // thread that moves it on.
        host.Await(search);
        return search.Result;
    }

    [Fact]
    public void Without_a_box_sounds_go_straight_to_the_headphones()
    {
        Assert.Equal("Could not find a paired pod.", InitializeResultDescription(LookForBox()));
        Assert.False(Initialized);

        // Preparing alone must not start anything: after 0.1 s of frames the player is still idle,
        // and only Play lets the sample out, at its own amplitude.
        host.Await(player.PrepareStreamAsync(new SimpleAudioClip([0.0001f, 0.0001f], 1)));
        host.Run(0.1);
        Assert.False(player.IsPlaying);
        player.Play();
        host.Run(0.1);
        Assert.Contains(0.0001f, host.Played);
        Assert.Equal((false, 1), (player.IsPlaying, ended));

        // A level that nobody knows is refused before anything is ready to play.
        var nobodyKnows = new SineWave(1, 1000).Normalize(double.NaN);
        Assert.Throws<StreamCompositionException>(() => host.Await(player.PrepareStreamAsync(nobodyKnows)));
    }

    [Fact]
    public void A_box_that_fails_is_an_answer_and_no_crash()
    {
        // This throws before there is a task at all, and the search still has to turn it into a
        // result.
        Connect = () => throw new IOException("The cable is loose.");
        Assert.Equal(InitializeResult.InternalError, LookForBox());
        Assert.False(Initialized);
    }

    /// <summary>
    /// In all four rows the sound travels at 0.01: 60 dB is a factor of 1000, and 0.00001 * 1000 =
    /// 0.01. The box takes the same factor away again.
    /// </summary>
    [Theory]
    [InlineData(0.00001f, 60)]
    [InlineData(0.0001f, 40)]
    [InlineData(0.001f, 20)]
    [InlineData(0.01f, 0)]
    public void Quiet_sounds_travel_louder_and_are_attenuated_by_the_box(float amplitude, int attenuation)
    {
        ConnectBox();
        host.Await(player.PlayStreamAsync(new SimpleAudioClip([amplitude, amplitude], 1)));
        host.Run(0.1);
        Assert.Equal(amplitude * Math.Pow(10, attenuation / 20.0), host.Played.Max(), 1e-6);
        Assert.Equal(["Both muted", $"audio -{attenuation} dB", "Both heard"], box.Diary);

        // What has left the computer is still on its way through the box.
        Assert.True(player.IsPlaying);
        host.Run(0.3);
        Assert.Equal("Both muted", box.Diary[^1]);
        Assert.Equal((false, 2), (player.IsPlaying, ended));
    }

    [Fact]
    public void A_click_in_silence_keeps_its_peak()
    {
        ConnectBox();
        // The long silence makes the RMS tiny, but the peak limits the gain: 60 dB would raise
        // 0.002 to 2, beyond full scale, while 40 dB gives 0.2.
        host.Await(player.PlayStreamAsync(new SimpleAudioClip([0.002f, .. new float[44100]], 1)));
        host.Run(0.1);
        Assert.Equal(0.2f, host.Played.Max(), 1e-6f);
        Assert.Equal("audio -40 dB", box.Diary[1]);
    }

    [Fact]
    public void The_next_sound_waits_until_the_box_is_muted()
    {
        ConnectBox();
        var clip = new SimpleAudioClip([0.1f], 1);
        host.Await(player.PlayStreamAsync(clip));
        host.Run(0.1);
        var next = player.PlayStreamAsync(new SineWave(0.1, 1000));
        // The clip is a single sample, but its sound is still on the way through the box, so the
        // next one may not be prepared yet.
        Assert.False(next.IsCompleted);
        host.Await(next);
        host.Run(1);
        // Two mutings stand in a row: one ends the first sound, the other opens the preparation of
        // the second. The sine has no end, so no muting follows.
        Assert.Equal(["audio -0 dB", "Both heard", "Both muted", "Both muted", "audio -0 dB", "Both heard"], box.Diary.Skip(1));
    }

    [Fact]
    public void The_oscillator_sounds_for_its_time()
    {
        ConnectBox();
        var pulses = new OscillatorPresentation.Builder(1000).Pulse(225, 235, 5).LevelHL(AudioChannel.Left, 70).Build();
        // The pulse of 225 ms becomes 220 and the pause of 235 becomes 240. Five pulses have four
        // pauses between them, hence 1100 + 960 = 2060 ms. The right ear gets null and is never
        // unmuted.
        Assert.Equal(new(1000, 5 * 220 + 4 * 240, 220, 240, new(60, true), null), pulses);

        host.Await(player.PlayOscillatorStimulusAsync(pulses));
        // Two seconds fall just short of the 2060 ms, so the tone still sounds; the next 0.2 s
        // pass its end.
        host.Run(2);
        Assert.Equal(["Both muted", "oscillator 1000 Hz", "Left heard"], box.Diary);
        Assert.Equal((true, 0), (player.IsPlaying, ended));
        host.Run(0.2);
        Assert.Equal(["Both muted"], box.Diary.Skip(3));
        Assert.Equal((false, 1), (player.IsPlaying, ended));
    }

    /// <summary>No frame comes any more that could do it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_player_that_goes_leaves_a_muted_box(bool oscillator)
    {
        ConnectBox();
        host.Await(oscillator
            ? player.PlayOscillatorStimulusAsync(new OscillatorPresentation.Builder(1000).DurationMS(5000).LevelHL(AudioChannel.Left, 70).Build())
            : player.PlayStreamAsync(new SineWave(0.1, 1000)));
        host.Run(0.1);
        // Neither sound would be over by now, so the last muting has to come from the player's
        // removal.
        player.Destroy();
        host.Run(1);
        Assert.Equal("Both muted", box.Diary[^1]);
    }

    /// <summary>
    /// The refusal comes from LevelHL itself, before Build. With the safety limit the bound is 90
    /// dB; without it, what the box can reach.
    /// </summary>
    [Theory]
    [InlineData(true, "Tried to exceed safety limit of 90dB HL without disengaging safety. Requested Level: 140 dB")]
    [InlineData(false, "Unable to play 140 dB HL: the Pod reaches 130.0 dB HL (Right).")]
    public void The_oscillator_isnt_asked_for_more_than_is_safe_or_than_it_has(bool safetyLimit, string refusal) => Assert.Equal(
        refusal,
        Assert.Throws<StreamCompositionException>(
            () => new OscillatorPresentation.Builder(1000).DurationMS(500).LevelHL(AudioChannel.Right, 140, safetyLimit)).Message);

    [Fact]
    public void The_oscillator_is_safe_with_an_earphone_that_is_known_to_be_loud()
    {
        // The right earphone is 20 dB louder than the left for the same signal. The same 90 dB HL
        // therefore passes on the left and is refused on the right, where the limit in dB SPL is
        // exceeded.
        Calibration.FinishCalibration(91, 111);
        Calibration.PushCalibrationResults();
        var tone = new OscillatorPresentation.Builder(1000).DurationMS(500).LevelHL(AudioChannel.Left, 90);
        Assert.StartsWith(
            "Tried to exceed safety limit of 90dB SPL", Assert.Throws<StreamCompositionException>(() => tone.LevelHL(AudioChannel.Right, 90)).Message);
    }

    /// <summary>A faint sound travels to the box 1000 times as loud as it is. The attenuator must not open while any of it is left.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_loud_sound_cuts_a_faint_one_short_and_nothing_is_louder(bool samePlayer)
    {
        UseSoftware();
        // At 1000 times its size the faint sine travels at 0.02. If any of it met an open
        // attenuator, the peak over the whole run would be 0.02 and not the 0.01 asserted below.
        host.Await(player.PlayStreamAsync(new SineWave(0.00002, 1000)));
        host.Run(0.2);
        Assert.Equal(0.00002f, host.PlayedWithin(0.1).Max(), 1e-6f);

        var next = samePlayer ? player : player.Node.Add<QuarlClipPlayer>();
        host.Await(next.PlayStreamAsync(new SineWave(0.01, 1000)));
        host.Run(0.2);
        Assert.Equal(0.01f, host.PlayedWithin(0.1).Max(), 1e-5f);
        Assert.Equal(0.01f, host.Played.Max(), 1e-5f);
        // Gap tells the two cases apart: 0 if the player went on to the next sound itself,
        // infinity if another player took the box from it.
        Assert.Equal(samePlayer ? 0 : double.PositiveInfinity, player.Gap);
    }

    /// <summary>It was made for an attenuator that is open now.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.2)]
    public void A_stopped_sound_doesnt_come_back_by_itself(double seconds)
    {
        UseSoftware();
        host.Await(player.PlayStreamAsync(new SineWave(0.00002, 1000)));
        // With 0 seconds the stop comes before another frame has run, with 0.2 after the box had
        // time to react. Play must not revive the sound in either case, as it would come through
        // at 0.02.
        player.Stop();
        host.Run(seconds);
        player.Play();
        host.Await(player.Node.Add<QuarlClipPlayer>().PlayStreamAsync(new SineWave(0.01, 1000)));
        host.Run(0.2);
        Assert.Equal(0.01f, host.Played.Max(), 1e-5f);
    }

    /// <summary>The first one is still waiting for the box when the second one is asked for.</summary>
    [Fact]
    public void The_last_of_two_hasty_sounds_is_heard()
    {
        ConnectBox();
        var first = player.PlayStreamAsync(new SineWave(0.00002, 1000));
        host.Await(player.PlayStreamAsync(new SineWave(0.01, 1000)));
        // The overtaken call has to finish too, instead of waiting for ever.
        host.Await(first);
        host.Run(0.2);
        Assert.Equal(0.01f, host.PlayedWithin(0.1).Max(), 1e-5f);
        // The last setting of the box must belong to the second sound; one left over from the
        // first would attenuate it.
        Assert.Equal(["audio -0 dB", "Both heard"], box.Diary[^2..]);
    }

    /// <summary>The frames that would mute it don't come while the program hangs.</summary>
    [Fact]
    public void The_oscillator_of_the_software_ends_by_itself()
    {
        UseSoftware();
        host.Await(player.PlayOscillatorStimulusAsync(
            new OscillatorPresentation.Builder(1000).DurationMS(200).Attenuation(AudioChannel.Both, 20).Build()));
        // With one frame a second, a muting that waits for a frame could come up to 0.8 s late.
        // The non-zero samples, halved for two channels, must still amount to about 0.2 s.
        host.FrameSeconds = 1;
        host.Run(1);
        Assert.InRange(host.Played.Count(sample => sample != 0) / 2 / 44100.0, 0.15, 0.21);
    }

    /// <summary>A plain call, as games make it, and a noise behind it.</summary>
    [Fact]
    public void Whatever_plays_opens_the_box()
    {
        UseSoftware();
        var noise = new QuarlClipPlayer { IsBackground = true };
        player.Node.Add(noise);
        noise.PlayStream(new SineWave(0.0001, 1000));
        host.Run(0.2);
        player.PlayStream(new SimpleAudioClip(Enumerable.Repeat(0.001f, 4410).ToArray(), 1));
        Assert.True(player.IsPlaying);
        host.Run(0.3);
        // Both sounds share one attenuation and add up: 0.001 + 0.0001 = 0.0011. The clip lasts
        // 0.1 s, so only the noise is still playing afterwards.
        Assert.Equal(0.0011f, host.Played.Max(), 1e-5f);
        Assert.Equal((false, true), (player.IsPlaying, noise.IsPlaying));
        noise.Stop();
        host.Run(0.1);
        Assert.All(host.PlayedWithin(0.05), sample => Assert.Equal(0, sample));
    }

    [Fact]
    public void A_box_of_software_plays_pulses_at_the_attenuation_of_each_ear()
    {
        UseSoftware();
        var pulses = new OscillatorPresentation.Builder(1000).Pulse(200, 300, 2).Attenuation(AudioChannel.Right, 20.04).Build();
        host.Await(player.PlayOscillatorStimulusAsync(pulses));
        host.Run(1);
        var heard = host.Played;
        // Samples alternate between left and right, and the left ear was given no level, so the
        // even places stay at zero.
        Assert.All(heard.Where((_, i) => i % 2 == 0), sample => Assert.Equal(0, sample));
        // Leading silence is dropped so that places count from the first pulse. At 441 samples, or
        // 10 ms, a part, number 10 lies in the first pulse, 30 in the pause, 60 in the second
        // pulse and 75 behind it. Two pulses of 200 ms make about 40 loud parts.
        var right = heard.Where((_, i) => i % 2 == 1).SkipWhile(sample => sample == 0).ToArray();
        // 20.04 dB would give 0.0995, outside the tolerance; the peak of 0.1 shows that 20 dB is
        // applied.
        Assert.Equal(0.1f, right.Max(), 1e-4f);
        var loud = right.Chunk(441).Select(part => part.Max() > 0.05f).ToArray();
        Assert.Equal((true, false, true, false), (loud[10], loud[30], loud[60], loud[75]));
        Assert.InRange(loud.Count(isLoud => isLoud), 38, 41);
        Assert.True(player.Onset > 0);

        // Each wave begins and ends softly.
        Assert.True(right.Zip(right.Skip(1)).Max(pair => Math.Abs(pair.First - pair.Second)) < 0.1 * 2 * Math.PI * 1000 / 44100 * 1.01);
    }

    [Fact]
    public void A_box_that_gives_no_answer_can_be_looked_for_again()
    {
        // This task never completes, so the search has to give up by itself, and giving up must
        // not stand in the way of the next search.
        Connect = () => new TaskCompletionSource<(InitializeResult, IPodDevice?)>().Task;
        Assert.Equal(InitializeResult.PairedPodCouldNotConnect, LookForBox());
        ConnectBox();
    }

    private void UseSoftware()
    {
        Administrator.LogIn();
        // The setting must be in place before the search, which then succeeds without a Connect
        // from the test.
        SettingsStore.SetSetting("SoftwarePod", true);
        Assert.Equal(InitializeResult.Success, LookForBox());
    }

    /// <summary>
    /// Writes down each order in the sequence it arrives and completes it at once, so waiting seen
    /// in a test comes from the player or the manager, not from here.
    /// </summary>
    private sealed class Box : IPodDevice
    {
        public List<string> Diary { get; } = [];

        public Moment Onset => Epoch.Time;

        public Task SetMuteStateAsync(AudioChannel channel, bool mute) => Note($"{channel} {(mute ? "muted" : "heard")}");

        /// <summary>
        /// The minus sign is part of the text, so an attenuation of 0 reads "audio -0 dB". The
        /// constraints for the two ears aren't recorded.
        /// </summary>
        public Task PrepareAudioAsync(double attenuation, PresentationConstraints? left, PresentationConstraints? right) =>
            Note($"audio -{attenuation} dB");

        public Task PrepareOscillatorAsync(OscillatorPresentation presentation) => Note($"oscillator {presentation.Frequency} Hz");

        private Task Note(string what)
        {
            Diary.Add(what);
            return Task.CompletedTask;
        }
    }
}
