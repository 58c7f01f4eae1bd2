/*
 * Shows a lamp and a text such as "3/8" that counts up from zero. `AddTo` places the component on
 * a page; when it starts, it builds its parts and runs `Count`, which rewrites the label until
 * `played` is reached.
 */
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Counts up to the number of games that were played, of all that there are.</summary>
internal sealed class GameCounter(int played, int total) : Component
{
    private const float Width = 260;
    private const float Height = Theme.ControlHeight;

    // In seconds.
    private const double Delay = 0.5;
    private const double Step = 0.1;

    /// <summary>Puts it into the upper left corner of a page.</summary>
    public static void AddTo(Node page, int played, int total) => page.Add("Counter")
        .Anchor(Align.UpperLeft, Align.UpperLeft, new(Theme.Edge, -Theme.Edge - Height), new(Theme.Edge + Width, -Theme.Edge))
        .Add(new GameCounter(played, total));

    protected override void OnStarted()
    {
        Node.Add(new Box { Tint = Color.Black.WithAlpha(0.5f), Corner = Height });
        var light = Node.Image(MapPictures.Light, "Lamp");
        light.Node.At(Align.MiddleLeft, new(Height / 2, 0), new(0.7f * Height));
        // With no game played the lamp keeps the picture's own colour.
        if (played > 0) light.Tint = Platform.Lamp;
        var label = Node.Text("", Theme.HeadingSize, bold: true, alignment: Align.Center);
        label.Tint = Color.White;
        label.Node.Fill(0.8f * Height, 0, Theme.SmallGap, 0);
        Run(Count(label));
    }

    private IEnumerator<Wait?> Count(Label label)
    {
        yield return Wait.Seconds(Delay);
        for (var count = 0; ; count++)
        {
            label.Text = $"{count}/{total}";
            // Tested after the text is written, so "0/8" appears even if nothing was played. With
            // 3 played, the end is reached after 0.5 + 3 × 0.1 = 0.8 seconds.
            if (count >= played) yield break;
            yield return Wait.Seconds(Step);
        }
    }
}
