using Quarl.Host;
using Quarl.Mathematics;

namespace Brisel.Tasks.Paper;

/// <summary>Moves its node up and down, from where it was put, for as long as it is shown.</summary>
internal sealed class Bouncer : Component
{
    private const float Height = 75;
    private const float LegsPerSecond = 2;

    private float ground;
    private double shownSince;

    protected override void OnEnabled() => (ground, shownSince) = (Node.Position.Y, Time.Now);

    protected override void OnFrame() =>
        Node.Position = Node.Position with { Y = ground + GeneralMath.PingPong((float)(Time.Now - shownSince) * LegsPerSecond * Height, Height) };

    protected override void OnDisabled() => Node.Position = Node.Position with { Y = ground };
}
