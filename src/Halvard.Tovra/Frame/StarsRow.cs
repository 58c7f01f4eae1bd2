/*
 * Draws a row of `Stars.Most` stars and colours the first `won` of them gold. `AddTo` adds the
 * component, which creates its stars unlit and then lights them in turn, with a sound for each.
 * `AddSmallTo` needs no component, as its stars have their final colours at once.
 */
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Lights the stars that somebody has won, one after the other.</summary>
internal sealed class StarsRow(int won) : Component
{
    private const float Size = 200;
    private const float SmallSize = 60;

    // In seconds.
    private const double FirstDelay = 1;
    private const double Delay = 0.35;

    private static readonly Color Gold = Color.Rgb(0xF5B82E);

    /// <summary>
    /// Filled from left to right in `OnCreated`, before `Light` reaches into it by index; `won`
    /// must therefore not exceed `Stars.Most`.
    /// </summary>
    private readonly List<VectorImage> stars = [];

    public static void AddTo(Node page, int won) =>
        page.Row("Stars", Theme.Gap, alignment: Align.Center).Sized(height: 1.2f * Size).Add(new StarsRow(won));

    /// <summary>Shows them small, and all at once, for a list.</summary>
    public static Node AddSmallTo(Node parent, int won)
    {
        var row = parent.Row("Stars", 0, alignment: Align.Center);
        for (var i = 0; i < Stars.Most; i++) AddStar(row, SmallSize, i < won);
        return row;
    }

    protected override void OnCreated()
    {
        for (var i = 0; i < Stars.Most; i++) stars.Add(AddStar(Node, Size, lit: false));
    }

    protected override void OnStarted() => Run(Light());

    private static VectorImage AddStar(Node row, float size, bool lit)
    {
        var star = row.Image(Pictures.Star, "Star");
        star.Node.Sized(size, size);
        star.Tint = lit ? Gold : Theme.Border;
        return star;
    }

    private IEnumerator<Wait?> Light()
    {
        var player = Node.Add<QuarlClipPlayer>();
        yield return Wait.Seconds(FirstDelay);
        for (var i = 0; i < won; i++)
        {
            stars[i].Tint = Gold;
            stars[i].Node.Scale = new(0.6f);
            // Nobody waits for the growth, but it takes as long as the pause below, so one star is
            // full when the next begins: three light up after 1, 1.35 and 1.7 seconds.
            stars[i].Grow(new(1), Delay).With(Ease.BackOut);
            player.PlayStream(FeedbackSounds.HarmonicComplex(i, NoteProgression.Arpeggio, 2, 2));
            yield return Wait.Seconds(Delay);
        }
    }
}
