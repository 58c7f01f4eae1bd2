using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Soft music while a game is played. It is silent while somebody is asked something.</summary>
public sealed class GameMusic : Component
{
    private const double Beat = 0.4;

    /// <summary>Notes of the scale: a tune that comes back to where it began.</summary>
    private static readonly int[] Tune = [7, 9, 11, 9, 12, 11, 9, 7, 8, 10, 12, 10, 11, 9, 8, 4];

    private static readonly Setting Music =
        Setting.Flag("TovraMusic", "Games: Music", preset: true).Explained("Plays soft music during the games of attention.");

    private readonly QuarlClipPlayer player = new() { IsBackground = true };
    private Task<IQuarlStream>? melody;

    public static IEnumerable<Setting> Settings => [Music, GuideVoice.Voice];

    protected override void OnCreated()
    {
        Node.Add(player);
        SettingsStore.Declare(Settings);
        if (Music.IsOn) melody = Work.Run(() => FeedbackSounds.Melody(Beat, Tune));
    }

    protected override void OnFrame()
    {
        if (melody is not { IsCompletedSuccessfully: true }) return;
        if (player.IsPlaying != Engine.Clock.Stopped) return;
        if (player.IsPlaying) player.Stop();
        else player.PlayStream(melody.Result);
    }
}
