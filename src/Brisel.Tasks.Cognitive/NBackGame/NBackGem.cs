using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A gem on the screen, until it has gone in one of three ways.</summary>
internal sealed class NBackGem(VectorPicture picture) : Component
{
    private const double AppearSeconds = 0.2;
    private const double LeaveSeconds = 0.7;
    private static readonly Vector2 SizeInCollector = new(0.15f);

    /// <summary>Grey, as it fades.</summary>
    private static readonly Color Lost = Color.Gray(0.5f).WithAlpha(0);

    private VectorImage image = null!;

    /// <summary>Flies to whoever collects gems, fast at first.</summary>
    public void CollectSuccessfully(Node collector)
    {
        var (from, to) = (Node.WorldPosition, collector.WorldPosition);
        Leave(share => Node.WorldPosition = Vector2.Lerp(from, to, (float)share));
        this.Grow(SizeInCollector, LeaveSeconds).With(Ease.QuartOut);
    }

    /// <summary>Turns to stone and falls.</summary>
    public void CollectUnsuccessfully()
    {
        var from = Node.Position;
        image.Colour(Lost, LeaveSeconds);
        Leave(share => Node.Position = from - new Vector2(0, 200 * (float)share));
    }

    /// <summary>Fades away.</summary>
    public void CollectNeutral()
    {
        image.Colour(Color.White.WithAlpha(0), LeaveSeconds);
        Leave(_ => { });
    }

    protected override void OnCreated()
    {
        image = Node.Add(new VectorImage { Picture = picture, CatchesPointer = false });
        Node.Scale = new(0.6f);
        this.Grow(Vector2.One, AppearSeconds).With(Ease.BackOut);
    }

    private void Leave(Action<double> step) => this.Animate(LeaveSeconds, step).With(Ease.QuartOut).Done = Node.Destroy;
}
