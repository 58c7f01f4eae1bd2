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
    private bool listens;

    public ContourField(Node room)
    {
        this.room = room;
        target = room.Add("Target").Fill().Add<Group>();
        others = room.Add("Others").Fill().Add<Group>();
        marks = room.Add("Marks").Fill();
        room.Add<Touchable>().Pressed += press =>
        {
            if (listens) Tap ??= new(room.FromWorld(press.Position) + room.Pivot * room.Size, Time.Played);
        };
    }

    /// <summary>The first tap since <see cref="Listen"/>.</summary>
    public FieldTap? Tap { get; private set; }

    /// <summary>What the patches have now, while they fade in.</summary>
    public double Contrast => FieldPatch.FullContrast * target.Opacity;

    /// <summary>Begins to take taps.</summary>
    public void Listen() => (listens, Tap) = (true, null);

    public void Clear()
    {
        listens = false;
        target.Node.DestroyChildren();
        others.Node.DestroyChildren();
    }

    /// <summary>Lets the patches appear.</summary>
    public void Show(ContourLayout layout, float patchSize, double fadeSeconds)
    {
        foreach (var patch in layout.Target) target.Node.Add(patch, patchSize);
        foreach (var patch in layout.Distractor.Concat(layout.Field)) others.Node.Add(patch, patchSize);
        foreach (var group in new[] { target, others })
        {
            group.Opacity = 0;
            group.Fade(1, fadeSeconds).Ease = Ease.Linear;
        }
    }

    /// <summary>Shows what a tap was worth, and lets the shape stand out.</summary>
    public void ShowFeedback(FieldTap? tap, Medal medal)
    {
        listens = false;
        others.Fade((float)(BackgroundContrast / FieldPatch.FullContrast), FeedbackFade).Ease = Ease.Linear;
        if (tap is { } place) marks.Add("Mark").At(Align.LowerLeft, place.Place, new(Coin.Size)).Add(new Coin { Medal = medal });
    }
}
