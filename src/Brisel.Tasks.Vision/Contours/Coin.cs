/*
 * Shows what a tap earned as a coin or a cross. ContourField puts a Coin on a new node where the
 * tap was; OnStarted draws it, lets it rise and fade, and finally destroys that node.
 */
using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>What a tap earns.</summary>
public enum Medal { Miss, Bronze, Silver, Gold }

/// <summary>The coin, or the cross, that rises from where somebody has tapped, and fades away.</summary>
public sealed class Coin : Component
{
    /// <summary>
    /// ContourField also sizes the node by this, so the drawing and its node change together.
    /// </summary>
    public const float Size = 130;
    private const float Velocity = 30;

    // In seconds.
    private const double BeginFade = 0.5;
    private const double EndFade = 1.25;

    public required Medal Medal { get; init; }

    protected override void OnStarted()
    {
        var group = Node.Add<Group>();
        if (Medal == Medal.Miss)
        {
            var cross = Node.Add("Cross").Fill().Add(new Label { Text = "✕", Size = Size, Bold = true, Alignment = Align.Center });
            cross.Tint = Theme.Danger;
        }
        else
        {
            // Misses are dealt with above, so the last case is bronze.
            var metal = Medal switch
            {
                Medal.Gold => Color.Rgb(0xF2B91D),
                Medal.Silver => Color.Rgb(0xD5DBE1),
                _ => Color.Rgb(0xC07A45),
            };
            var rim = metal.Towards(Color.Black, 0.3f);
            Node.Add("Coin").Fill().Add(new Box { Tint = metal, Edge = rim, EdgeWidth = 6, Corner = Size, CatchesPointer = false });
            Node.Add("Inner").Fill(22).Add(new Box { Tint = Color.Clear, Edge = rim, EdgeWidth = 4, Corner = Size, CatchesPointer = false });
        }

        var start = Node.Position;
        // The linear ease keeps seconds true to the clock. The coin is opaque until 0.5 s, half
        // faded at 0.875 s and gone at 1.25 s.
        this.Animate(EndFade, share =>
        {
            var seconds = share * EndFade;
            Node.Position = start + new Vector2(0, Velocity * (float)seconds);
            group.Opacity = 1 - (float)Math.Max(0, (seconds - BeginFade) / (EndFade - BeginFade));
        }).With(Ease.Linear).Then(Node.Destroy);
    }
}
