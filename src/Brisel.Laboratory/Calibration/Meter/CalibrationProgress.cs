/*
 * Shows a bar and a line of text, which Follow keeps in step with a CalibrationRun twice a second.
 */
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Shows how much of the measuring is done, and how long the rest will take.</summary>
internal sealed class CalibrationProgress
{
    private readonly ProgressBar bar;
    private readonly Label timeLeft;

    public CalibrationProgress(Node parent)
    {
        Node = parent.Column("Progress", Theme.SmallGap).Stretched();
        bar = Node.ProgressBar();
        timeLeft = Node.Text("", Theme.SmallSize);
        timeLeft.Tint = Theme.Muted;
    }

    public Node Node { get; }

    public IEnumerator<Wait?> Follow(CalibrationRun run)
    {
        // Never ends by itself, not even at 100 %; whoever runs it has to stop it.
        while (true)
        {
            bar.Share = run.Share;
            // Rounded up: 61 seconds show as 2 min, and 100 minutes as 1.7 hours.
            var minutes = Math.Ceiling(run.SecondsLeft / 60);
            timeLeft.Text = $"{100 * run.Share:0} % done, about {(minutes > 90 ? $"{minutes / 60:0.0} hours" : $"{minutes} min")} left";
            yield return Wait.RealSeconds(0.5);
        }
    }
}
