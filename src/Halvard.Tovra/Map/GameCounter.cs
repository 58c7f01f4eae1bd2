using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Counts up to the number of games that were played, of all that there are.</summary>
internal sealed class GameCounter(int played, int total) : Component
{
    // In seconds.
    private const double Delay = 0.5;
    private const double Step = 0.1;

    protected override void OnStarted() => Run(Count(Node.Text("", Theme.TitleSize, bold: true)));

    private IEnumerator<Wait?> Count(Label label)
    {
        label.Tint = Color.White;
        yield return Wait.Seconds(Delay);
        for (var count = 0; ; count++)
        {
            label.Text = $"{count}/{total}";
            if (count >= played) yield break;
            yield return Wait.Seconds(Step);
        }
    }
}
