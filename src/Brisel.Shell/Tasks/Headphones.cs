using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// What a participant began to listen with. Headphones can be unplugged, or fail, in the middle of a task. Many systems go on with
/// loudspeakers then, and stay with them when the headphones are back.
/// </summary>
internal sealed class Headphones
{
    /// <summary>The system takes its time to tell what is connected.</summary>
    private const double SecondsBetweenLooks = 0.25;

    private string? device = Engine.Current.Sound.DeviceName;
    private bool wereGone;
    private double nextLook;

    /// <summary>Whether they are missing. Who began on a device without sound, to look at the task, misses nothing.</summary>
    public bool AreGone
    {
        get
        {
            if (device is null || !wereGone && Time.Real < nextLook) return false;
            nextLook = Time.Real + SecondsBetweenLooks;
            return wereGone = Engine.Current.Sound.DeviceName != device;
        }
    }

    /// <summary>Asks for them, or whether what took over shall do. Whoever hears nothing would count as deaf.</summary>
    public void AskFor()
    {
        if (Engine.Current.Sound.DeviceName is { } other)
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.YesNo, "Are your headphones connected again?",
                $"The sound comes from \"{other}\" now. Connect your headphones, then press Yes.\n"
                + $"Press No only if you want to listen with \"{other}\".",
                answer => device = answer == ModalDialog.Response.No ? other : device);
        }
        else
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Nothing can be heard any more",
                "Please connect your headphones again. Then press Ok, and the task goes on.");
        }
    }
}
