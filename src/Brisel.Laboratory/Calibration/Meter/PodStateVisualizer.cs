/*
 * Builds a page with two serial consoles, a list of codes and a row of buttons for the sound level
 * meter. The consoles work by themselves once they have a port name. A press on a meter button
 * goes through Ask, which connects on first use, puts the question and prints the answer in the
 * second console. The buttons share one meter and one cancellation source, which ends pending
 * requests when the page loses focus.
 */
using System.IO.Ports;
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>
/// For whoever looks after a sound box: two serial lines to talk to it by hand, the codes that it knows, and the sound level meter.
/// </summary>
public sealed class PodStateVisualizer : ModePanel
{
    internal const string Window = "Pod_Console";
    /// <summary>
    /// Seconds is also the number of readings averaged, since the meter is read about once a
    /// second. The button's label spells out 250 Hz by itself and has to change along with
    /// Frequency.
    /// </summary>
    private const double Frequency = 250, Seconds = 5;

    /// <summary>
    /// Cancelled once and not renewed, so after the page has lost focus its meter requests end
    /// without a result.
    /// </summary>
    private readonly CancellationTokenSource closing = new();
    private SerialConsole consoleB = null!;
    /// <summary>
    /// Stays null until a connection has succeeded, so a failed attempt is simply repeated at the
    /// next press.
    /// </summary>
    private SoundLevelMeter? meter;
    private Button[] meterButtons = [];
    private int meterPort = 80;

    /// <param name="meterPort">Where the sound level meter listens.</param>
    public static void Open(int meterPort)
    {
        // Has to come before Show, so that the Back button's PopWindowState finds the window to
        // return to.
        MenuManager.PushCurrentWindowState();
        MenuManager.Show<PodStateVisualizer>(Window, panel => panel.meterPort = meterPort);
    }

    public override void FocusLost() => closing.Cancel();

    protected override void OnCreated()
    {
        var screen = Node.Column("Screen", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        var top = screen.Row("Top", Theme.Gap);
        top.Button("← Back", MenuManager.PopWindowState);
        top.Text("Console of the sound box", Theme.HeadingSize, bold: true).Node.Flexible();

        var ports = FindPorts();
        var middle = screen.Row("Middle", Theme.Gap).Flexible().Stretched();
        // With fewer than two ports ElementAtOrDefault gives null, and that console shows itself
        // as disabled. With one port, A gets it, while B still shows the meter's answers.
        middle.Add("A").AsCard().Flexible().Add(new SerialConsole(ports.ElementAtOrDefault(0)));
        consoleB = middle.Add("B").AsCard().Flexible().Add(new SerialConsole(ports.ElementAtOrDefault(1)));
        var keys = middle.Column("Keys", Theme.SmallGap, Margins.All(Theme.Gap)).AsCard().Flexible().Stretched();
        keys.Text("What the box knows", bold: true);
        var list = keys.Add("List").Flexible().Scroll(Theme.SmallGap);
        foreach (var (code, meaning) in PodKeys.All)
        {
            var row = list.Row(code, Theme.Gap, alignment: Align.UpperLeft);
            row.Text(code, Theme.SmallSize, bold: true).Node.Sized(width: 80);
            row.Text(meaning, Theme.SmallSize).Node.Flexible();
        }

        var bottom = screen.Row("Meter", Theme.Gap);
        bottom.Text("Sound level meter").Wrap = false;
        meterButtons =
        [
            bottom.Button("Measure 250 Hz", () => Ask(async meter =>
                $"Freq {Frequency} level: {await meter.GetToneLevelSPL(Frequency, Seconds, closing.Token):0.##}")),
            bottom.Button("Pause or go on", () => Ask(async meter => Describe(await meter.ToggleRecording(closing.Token)))),
            bottom.Button("Delete its recording", () => Ask(async meter => Describe(await meter.ResetRecording(closing.Token)))),
        ];
        // The meter may answer between the two presses, and would go on again after the second.
        foreach (var button in meterButtons) button.TakesDoubleClickAsOne = true;

        static string Describe(bool done) => done ? "The meter has done it." : "The meter has refused, or doesn't answer.";
    }

    /// <summary>
    /// A failure here gives an empty list instead of an exception, so the page still opens and the
    /// meter stays usable.
    /// </summary>
    private static string[] FindPorts()
    {
        try
        {
            return SerialPort.GetPortNames();
        }
        catch (Exception failure)
        {
            Log.Warning($"The serial ports can't be listed: {failure.Message}");
            return [];
        }
    }

    /// <summary>
    /// Nothing can await an async void method, so exceptions have to be caught in here. The buttons
    /// are off from the press until the answer, which keeps two presses from connecting twice or
    /// mixing their questions.
    /// </summary>
    private async void Ask(Func<SoundLevelMeter, Task<string>> question)
    {
        foreach (var button in meterButtons) button.Interactable = false;
        try
        {
            meter ??= await Connect();
            var answer = meter is null ? "The meter can't be reached. Its address and password stand in the settings." : await question(meter);
            // The page may have been closed during the wait, and then the answer is dropped.
            if (Running) consoleB.Append(answer + "\n");
        }
        catch (Exception failure)
        {
            Log.Error("The sound level meter could not be asked.", failure);
        }
        finally
        {
            foreach (var button in meterButtons) button.Interactable = true;
        }
    }

    private async Task<SoundLevelMeter?> Connect()
    {
        var password = StandardSettings.MeterPassword.ReadText();
        // Without a readable address or a password nothing is sent. Each null from this method
        // leads to the same sentence in Ask.
        if (MeterAddress.Read(StandardSettings.MeterAddress.ReadText()) is not { } address || password.Length == 0) return null;
        // Asked before the meter is made, because Connect on the meter already sends the password
        // with its first request.
        if (!await address.MayGetPassword()) return null;
        var found = new SoundLevelMeter(address, StandardSettings.MeterUserName.ReadText(), password, exhaustiveLogging: true, meterPort);
        // Only a connected meter is handed out, since a tone's level is looked up in the bands
        // that connecting has read.
        return await found.Connect("Channel1", closing.Token) ? found : null;
    }
}
