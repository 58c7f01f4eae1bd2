using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Waits until the device's volume is where the battery's sounds need it.</summary>
public sealed class SoundLevelDialog : ModePanel
{
    private const double SecondsBetweenLooks = 0.25;

    private Label advice = null!;
    private ProgressBar volume = null!;

    /// <summary>Whether the battery needs the full volume and the device is set to another.</summary>
    public static bool ShouldShow =>
        BatteryManager.HasConfiguration<SoundConfigurationOptions>()
        && BatteryManager.GetConfiguration<SoundConfigurationOptions>().RequireMaxVolume
        && Engine.Current.Sound.DeviceVolume != 1;

    /// <summary>
    /// Whether the volume is too high, or too low for sounds whose level matters. Whoever wants the tones louder turns it up, also in the middle of
    /// a task.
    /// </summary>
    public static bool IsVolumeWrong => Engine.Current.Sound.DeviceVolume is not 1 and var volume
        && (volume > 1 || StandardSettings.RequireMaxVolume.IsOn || ShouldShow);

    /// <summary>What to do about the volume.</summary>
    public static string Advice => Engine.Current.Sound.DeviceVolume > 1
        ? "Please turn the volume down to 100 %"
        : "Please turn the volume all the way up";

    public override void FocusAcquired() => Run(WaitForVolume());

    protected override void OnCreated()
    {
        var card = Node.Centered(Theme.PageWidth, "Card", Theme.Gap * 1.5f, Margins.All(Theme.Edge)).AsCard().Stretched();
        advice = card.Text("", Theme.ReadingHeadingSize, bold: true, Align.Center);
        card.Text(
            "Use the volume keys or the sound settings of this device. The next task starts by itself.", Theme.ReadingSize, alignment: Align.Center);
        volume = card.ProgressBar();
        volume.Node.Sized(height: 56);
        Node.Row("Top", padding: Margins.All(Theme.Edge), alignment: Align.UpperRight).Fill().QuitButton(BatteryManager.AbortBattery);
    }

    private IEnumerator<Wait?> WaitForVolume()
    {
        do
        {
            advice.Text = Advice;
            volume.Share = Engine.Sound.DeviceVolume;
            yield return Wait.RealSeconds(SecondsBetweenLooks);
        }
        while (Engine.Sound.DeviceVolume != 1);
        BatteryManager.AdvanceBatteryStage();
    }

    [PropertyChoiceTitle("Sound Options", "SoundOptions")]
    [PropertyChoiceInfo("What participants read when the volume is wrong.")]
    public sealed class SoundConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Sound";

        [BoolDisplay("Require Maximum Volume", initial: true)]
        [FieldInfo("People are asked to turn the volume up to its end, where levels are right.")]
        public bool RequireMaxVolume { get; set; }
    }
}
