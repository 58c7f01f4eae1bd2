using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// What people listen with. Headphones can be unplugged, or fail, at any time. Many systems go on with loudspeakers then, and stay with them
/// when the headphones are back. Others begin with loudspeakers, and get headphones when the first page asks for them. So only what was there
/// when the first battery began is right without a question.
/// </summary>
internal sealed class Headphones
{
    private static readonly PerHost<Choice> Chosen = new(() => new());

    private readonly SoundOutput sound = Engine.Current.Sound;

    /// <summary>Whether this task has had them.</summary>
    private bool wereThere;

    /// <summary>Whether levels matter, and so the volume. What is louder than at full volume is wrong in any case.</summary>
    public bool NeedRightVolume { get; set; }

    /// <summary>Whether somebody wants to see the task though there is nothing to hear it with. It measures nothing then.</summary>
    public bool AreForgone { get; private set; }

    private bool IsVolumeWrong => sound.DeviceVolume > 1 || NeedRightVolume && SoundLevelDialog.IsVolumeWrong;

    /// <summary>A battery begins. What there is to hear it with counts from the first one on.</summary>
    public static void Remember() => Chosen.Value.Device ??= Engine.Current.Sound.DeviceName;

    /// <summary>Looks for them, and tells whether nobody can hear with them what they should.</summary>
    public bool AreMissing()
    {
        if (sound.DeviceName is not { } present) return !AreForgone;
        Remember();
        var areMissing = present != Chosen.Value.Device || sound.DeviceVolume == 0 || IsVolumeWrong;
        wereThere |= !areMissing;
        return areMissing;
    }

    /// <summary>
    /// Asks for them, or whether these are what took over, or for the right volume. Whoever hears nothing would count as deaf.
    /// </summary>
    /// <param name="quit">What whoever may leave the task can do in place of that, as nothing may be heard any more for good.</param>
    public void AskFor(Action? quit)
    {
        var chosen = Chosen.Value;
        if (sound.DeviceName is not { } present)
        {
            if (wereThere) Ask("Nothing can be heard any more", "Please make sure that your headphones are connected.", quit);
            else if (!Administrator.ShowsEverything) Ask("Nothing can be heard yet", "Please connect your headphones.", quit);
            else AskWhetherToLook();
        }
        else if (present != chosen.Device)
        {
            // Yes means the device that was named, whatever has come since. Keys mean No, and after that each device is asked about.
            ModalDialog.ShowCustomSimpleModal(
                "Are these your headphones?",
                $"The sound comes from \"{present}\" now. If you wear others, connect them, then press No.", "No", "Yes", quit is null ? null : "Quit",
                answer =>
                {
                    if (answer == ModalDialog.Response.C) quit?.Invoke();
                    else chosen.Device = answer == ModalDialog.Response.B ? present : Choice.None;
                },
                escape: ModalDialog.Response.A);
        }
        else if (IsVolumeWrong)
        {
            Ask(SoundLevelDialog.Advice, "At any other volume, the sounds are too loud or too soft.", quit);
        }
        else
        {
            Ask("Nothing can be heard any more", "Please turn the volume up: it is at zero.", quit);
        }
    }

    private static void Ask(string title, string text, Action? quit) => ModalDialog.ShowCustomSimpleModal(
        title, $"{text} Then press Ok, and the task goes on.", "Ok", quit is null ? null : "Quit", null, answer =>
        {
            if (answer == ModalDialog.Response.B) quit?.Invoke();
        },
        escape: ModalDialog.Response.A);

    private void AskWhetherToLook() => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.ConfirmCancel, "Nothing can be heard",
        "This device has no sound, so the results will be worth nothing. Do you want to see the task all the same?",
        answer =>
        {
            // Somebody may have connected them meanwhile.
            if (answer == ModalDialog.Response.Confirm) AreForgone = !sound.Present;
            else BatteryManager.AbortBattery();
        });

    private sealed class Choice
    {
        /// <summary>No device is called so.</summary>
        public const string None = "";

        public string? Device { get; set; }
    }
}
