/*
 * Measures feedback sounds on their rendered samples, by channel level and spectral peak. The base
 * class gives each test a new host, whose problem list also shows which sounds were left out. One
 * test lowers the calibration before it asks for any sound.
 */
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Audio.Tests;
using static Brisel.Stimuli.FeedbackSounds;

namespace Brisel.Tests;

public class FeedbackSoundTests : HostedTests
{
    /// <summary>
    /// Scale tone 9 is an octave of 7 tones plus 2, arpeggio tone 4 an octave of 3 plus 1, so both
    /// give 65.406 * 2 * 5/4 = 163.515 Hz. Tones beyond the three octaves stop at the ends, as -3
    /// and 99 do.
    /// </summary>
    [Theory]
    [InlineData(0, NoteProgression.Scale, 65.406)]
    [InlineData(-3, NoteProgression.Chromatic, 65.406)]
    [InlineData(9, NoteProgression.Scale, 163.515)]
    [InlineData(4, NoteProgression.Arpeggio, 163.515)]
    [InlineData(99, NoteProgression.Scale, 523.248)]
    public void Notes_climb_through_the_octaves(int tone, NoteProgression progression, double pitch)
    {
        var note = HarmonicComplex(tone, progression, 0, 3);
        Assert.Equal(83.714 - 0.0131 * pitch, note.Cache().Samples.LevelAt(AudioChannel.Left), 0.01);
        Assert.Equal(pitch, new Spectrum(note.Cache().Samples.At(AudioChannel.Left)).Peak(50, 2000), 1.5);
    }

    /// <summary>
    /// Half of 3 * 7 = 21 tones is 10.5, which has to round up to 11.
    /// </summary>
    [Fact]
    public void A_part_of_the_way_names_a_tone() =>
        Assert.Equal([0, 0, 11, 21, 21], new[] { -1, 0, 0.5, 1, 2 }.Select(part => GetTone(part, NoteProgression.Scale, 3)));

    /// <summary>Seven safe notes would add up to more than is safe.</summary>
    [Fact]
    public void A_fanfare_keeps_the_limit_as_a_whole() => Assert.InRange(StaticSpawnFanfare().Cache().Samples.LevelAt(AudioChannel.Right), 89, 90);

    [Fact]
    public void What_the_headphones_cant_reach_is_left_out()
    {
        Calibration.FinishCalibration(60, 60);
        Calibration.PushCalibrationResults();
        Assert.NotEqual(0, TwoToneFailure().ChannelSamples);

        Assert.Equal(0, LevelCompleteFanfare().ChannelSamples);
        Assert.StartsWith("A feedback sound was left out", Assert.Single(Host.Problems).Message);

        // An empty clip must still come to its end, or whoever waits for the player would hang.
        var player = Host.Show(_ => { }).Root.Add<QuarlClipPlayer>();
        player.PlayStream(LevelCompleteFanfare());
        Host.RunUntil(() => !player.IsPlaying, 2);
    }
}
