using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>Counts down the time of a block, and shows the whole minutes and seconds that are left. Without time it can't be seen.</summary>
public sealed class Countdown : Component
{
    private readonly Label label;
    private double end = double.NegativeInfinity;

    public Countdown(Node room)
    {
        label = room.Text("", Theme.HeadingSize, bold: true, Align.Center);
        label.Tint = Theme.Muted;
        label.Node.Name = "Countdown";
        label.Node.At(Align.UpperCenter, new(0, -Theme.Edge), new(400, 100));
        label.Node.Add(this);
    }

    /// <summary>In seconds; 0 when it is up.</summary>
    public double TimeLeft => Math.Max(0, end - Time.Now);

    public bool IsRunning => TimeLeft > 0;

    public void Start(double seconds) => end = Time.Now + seconds;

    public void Stop() => end = double.NegativeInfinity;

    protected override void OnFrame() => label.Text = IsRunning ? $"{(int)TimeLeft / 60:00}:{(int)TimeLeft % 60:00}" : "";
}
