using Quarl.Audio;
using Brisel.Stimuli;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Lights the stars that somebody has won, one after the other.</summary>
internal sealed class StarsRow(int won) : Component
{
    private const float Size = 200;

    // In seconds.
    private const double FirstDelay = 1;
    private const double Delay = 0.35;

    private static readonly Color Gold = Color.Rgb(0xF5B82E);

    private readonly List<VectorImage> stars = [];

    public static void AddTo(Node page, int won) =>
        page.Row("Stars", Theme.Gap, alignment: Align.Center).Sized(height: 1.2f * Size).Add(new StarsRow(won));

    protected override void OnCreated()
    {
        for (var i = 0; i < Stars.Most; i++)
        {
            var star = Node.Image(Pictures.Star, "Star");
            star.Node.Sized(Size, Size);
            star.Tint = Theme.Border;
            stars.Add(star);
        }
    }

    protected override void OnStarted() => Run(Light());

    private IEnumerator<Wait?> Light()
    {
        var player = Node.Add<QuarlClipPlayer>();
        yield return Wait.Seconds(FirstDelay);
        for (var i = 0; i < won; i++)
        {
            stars[i].Tint = Gold;
            stars[i].Node.Scale = new(0.6f);
            stars[i].Grow(new(1), Delay).With(Ease.BackOut);
            player.PlayStream(FeedbackSounds.HarmonicComplex(i, NoteProgression.Arpeggio, 2, 2));
            yield return Wait.Seconds(Delay);
        }
    }
}
