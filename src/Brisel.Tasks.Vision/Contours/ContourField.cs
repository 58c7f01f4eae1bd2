using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <param name="Place">From the lower left of the field.</param>
/// <param name="Time">On the clock of <see cref="Quarl.Host.Time.Played"/>.</param>
public readonly record struct FieldTap(Vector2 Place, double Time);

/// <summary>What a participant sees and taps: a field of patches.</summary>
public sealed class ContourField
{
    private const double BackgroundContrast = 0.1;
    private const double FeedbackFade = 0.25;

    private readonly Node room;
    private readonly Group target;
    private readonly Group others;
    private readonly Node marks;
    private Tween? fade;

    /// <summary>From when on taps count, on the clock of <see cref="Time.Played"/>. Those that come in late may be older.</summary>
    private double listensSince = double.PositiveInfinity;

    public ContourField(Node room)
    {
        this.room = room;
        target = room.Add("Target").Fill().Add<Group>();
        others = room.Add("Others").Fill().Add<Group>();
        marks = room.Add("Marks").Fill();
        room.Add<Touchable>().Pressed += press =>
        {
            if (Time.Played >= listensSince) Tap ??= new(room.FromWorld(press.Position) + room.Pivot * room.Size, Time.Played);
        };
    }

    /// <summary>The first tap since <see cref="Listen"/>.</summary>
    public FieldTap? Tap { get; private set; }

    /// <summary>What the patches have now, while they fade in.</summary>
    public double Contrast => FieldPatch.FullContrast * target.Opacity;

    /// <summary>Begins to take taps.</summary>
    public void Listen() => (listensSince, Tap) = (Time.Played, null);

    public void Clear()
    {
        listensSince = double.PositiveInfinity;
        target.Node.DestroyChildren();
        others.Node.DestroyChildren();
    }

    /// <summary>Lets the patches appear.</summary>
    public void Show(ContourLayout layout, float patchSize, double fadeSeconds)
    {
        foreach (var patch in layout.Target) target.Node.Add(patch, patchSize);
        // Patches of a kind follow each other, so that they are drawn in one go.
        var sorted = layout.Distractor.Concat(layout.Field).OrderBy(patch => (patch.Type, patch.IsPositive));
        foreach (var patch in sorted) others.Node.Add(patch, patchSize);
        target.Opacity = others.Opacity = 0;
        target.Fade(1, fadeSeconds).With(Ease.Linear);
        fade = others.Fade(1, fadeSeconds).With(Ease.Linear);
    }

    /// <summary>Shows what a tap was worth, and lets the shape stand out.</summary>
    public void ShowFeedback(FieldTap? tap, Medal medal)
    {
        listensSince = double.PositiveInfinity;
        fade?.Stop();
        others.Fade((float)(BackgroundContrast / FieldPatch.FullContrast), FeedbackFade).With(Ease.Linear);
        if (tap is { } place) marks.Add("Mark").At(Align.LowerLeft, place.Place, new(Coin.Size)).Add(new Coin { Medal = medal });
    }
}
