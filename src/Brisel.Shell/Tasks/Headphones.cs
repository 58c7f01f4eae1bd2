using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// What a participant began to listen with. Headphones can be unplugged, or fail, in the middle of a task. Many systems go on with
/// loudspeakers then, and stay with them when the headphones are back.
/// </summary>
internal sealed class Headphones
{
    private readonly SoundOutput sound = Engine.Current.Sound;
    private string? device = Engine.Current.Sound.DeviceName;

    /// <summary>Whether levels matter, and so the volume.</summary>
    public bool NeedRightVolume { get; set; }

    /// <summary>
    /// Whether nobody can hear with them what they should. Who began on a device without sound, to look at the task, misses nothing.
    /// </summary>
    public bool AreGone => device is not null && (sound.DeviceName != device || sound.DeviceVolume == 0 || IsVolumeWrong);

    private bool IsVolumeWrong => NeedRightVolume && SoundLevelDialog.IsVolumeWrong;

    /// <summary>
    /// Asks for them, or whether what took over shall do, or for the right volume. Whoever hears nothing would count as deaf.
    /// </summary>
    public void AskFor()
    {
        if (sound.DeviceName is not { } present)
        {
            Ask("Nothing can be heard any more", "Please make sure that your headphones are connected.");
        }
        else if (present != device)
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.YesNo, "Are your headphones connected again?",
                $"The sound comes from \"{present}\" now. Connect your headphones, then press Yes.\n"
                + $"Press No only if you want to listen with \"{present}\".",
                answer => device = answer == ModalDialog.Response.No ? present : device);
        }
        else if (IsVolumeWrong)
        {
            Ask(SoundLevelDialog.Advice, "At any other volume, the sounds are too loud or too soft.");
        }
        else
        {
            Ask("Nothing can be heard any more", "Please turn the volume up: it is at zero.");
        }
    }

    private static void Ask(string title, string text) =>
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, title, $"{text} Then press Ok, and the task goes on.");
}
