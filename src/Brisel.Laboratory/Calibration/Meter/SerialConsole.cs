/*
 * Shows a serial port as a small terminal. OnCreated builds the controls and opens the port,
 * OnFrame polls it for received bytes, and Send writes a typed line. A port that isn't null means
 * that the console is in use; the first failure goes to Close, which sets it to null for good, as
 * only OnCreated opens it. Other code may also print here through Append, even when there is no
 * port.
 */
using System.IO.Ports;
using System.Text;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Talks to a device on a serial line: what is typed goes out, and what comes back is shown.</summary>
internal sealed class SerialConsole(string? portName) : Component
{
    private const int BaudRate = 19200;
    private const int LongestOutput = 20000;

    private SerialPort? port;
    private Label title = null!;
    private Label output = null!;
    private ScrollView view = null!;
    private TextField input = null!;

    public void Append(string text)
    {
        // Keeps the newest characters: 19990 already shown plus 30 new ones make 20020, so the cut
        // starts at 20 and the oldest 20 are dropped.
        var whole = output.Text + text;
        output.Text = whole[Math.Max(0, whole.Length - LongestOutput)..];
        Run(ScrollDown());

        IEnumerator<Wait?> ScrollDown()
        {
            yield return Wait.NextFrame; // by then the text has its new height
            view.Offset = view.Range;
        }
    }

    protected override void OnCreated()
    {
        var column = Node.Column("Console", Theme.SmallGap, Margins.All(Theme.Gap)).Fill().Stretched();
        title = column.Text("", bold: true);
        var window = column.Add("Output").Flexible();
        output = window.Scroll().Text("", Theme.SmallSize);
        output.Plain = true;
        view = window.Get<ScrollView>()!;
        input = column.Field("A line to send");
        input.Confirmed += Send;
        // Comes after the controls are made, because a failure to open runs Close, which writes to
        // the title and the input field.
        Open();
        title.Text = port is null ? "Disabled" : portName!;
        if (portName is null) Append("There is no serial port for this console. Connect the box, and open this page again.\n");
        input.Interactable = port is not null;
    }

    protected override void OnFrame()
    {
        if (port is null) return;
        try
        {
            // Reads no more than what is already waiting, so a silent device doesn't hold up the
            // frame.
            if (port.BytesToRead is not (> 0 and var waiting)) return;
            var bytes = new byte[waiting];
            var read = port.Read(bytes, 0, waiting);
            // A device may end its lines with a carriage return alone, which has to become a line
            // feed to break the line here.
            Append(Encoding.UTF8.GetString(bytes, 0, read).Replace('\r', '\n'));
        }
        catch (Exception failure) when (failure is IOException or InvalidOperationException)
        {
            Close(failure);
        }
    }

    protected override void OnDestroyed() => port?.Dispose();

    private void Open()
    {
        if (portName is null) return;
        try
        {
            // In milliseconds. A device that takes no data ends the write with a TimeoutException,
            // which Send treats like a lost port.
            port = new SerialPort(portName, BaudRate) { WriteTimeout = 1000 };
            port.Open();
        }
        catch (Exception failure)
        {
            Close(failure);
        }
    }

    private void Send()
    {
        if (port is null || string.IsNullOrWhiteSpace(input.Text)) return;
        // The line end is added here: RA125 goes out as seven bytes.
        var bytes = Encoding.UTF8.GetBytes(input.Text + "\r\n");
        try
        {
            port.Write(bytes, 0, bytes.Length);
        }
        catch (Exception failure) when (failure is IOException or InvalidOperationException or TimeoutException)
        {
            Close(failure);
            // Leaves early so that the text which wasn't sent stays in the field.
            return;
        }
        input.Text = "";
        input.TakeFocus();
    }

    /// <summary>A device that was unplugged is gone for this console.</summary>
    private void Close(Exception failure)
    {
        Log.Error($"The serial port {portName} can't be used.", failure);
        port?.Dispose();
        // Stops OnFrame and Send from touching the disposed port, and OnDestroyed from disposing
        // it again.
        port = null;
        title.Text = "Disabled";
        input.Interactable = false;
    }
}
