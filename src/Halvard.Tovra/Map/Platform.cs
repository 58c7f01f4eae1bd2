using System.Numerics;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>The stone in the middle of the map. It carries a light for each game that was played, and rises when all are.</summary>
internal sealed class Platform : Component
{
    private const float LightSize = 76;

    /// <summary>How much larger the nearest light of the ring is than the farthest.</summary>
    private const float Perspective = 0.4f;
    private const float RisesBy = 70;

    // In seconds.
    private const double LightTime = 0.8;
    private const double SparkleDelay = 1.3;
    private const double RiseDelay = 1;
    private const double RiseTime = 2;

    public static readonly Vector2 Size = new(960, 448);

    /// <summary>The groove for the lights, seen from a little above.</summary>
    private static readonly Vector2 Ring = new(660, 248);

    /// <summary>The color of a light that is on.</summary>
    public static readonly Color Lamp = Color.Rgb(0xFFD877);
    private static readonly Color Glow = Color.Rgb(0xFFF0B8);

    /// <summary>How far the shine reaches, fainter and fainter, as shares of a lamp.</summary>
    private static readonly float[] Halos = [0.7f, 0.4f, 0.18f];

    private readonly QuarlClipPlayer player = new();
    private readonly Queue<Group> dark = [];
    private Node top = null!;

    public required Portal Portal { get; init; }

    /// <summary>Puts lights on the stone, of which the last stay dark until <see cref="TurnOnLight"/>.</summary>
    /// <param name="total">So many games make a playthrough. The light of the last has its place in the middle of the ring.</param>
    public void DrawLights(int played, int lit, int total)
    {
        for (var i = 0; i < played; i++)
        {
            var place = Vector2.Zero;
            if (i < total - 1)
            {
                var (sine, cosine) = MathF.SinCos(MathF.Tau / (total - 1) * i);
                place = new Vector2(sine, cosine) / 2;
            }
            var light = top.Add($"Light{i}").At(Align.Center, place * Ring, new(LightSize));
            light.Scale = new(1 + Perspective * (0.5f - place.Y));
            foreach (var reach in Halos) light.Add("Halo").Fill(-reach * LightSize).Add(new Box { Tint = Glow.WithAlpha(0.14f), Corner = 2 * LightSize });
            var lamp = light.Image(MapPictures.Light, "Lamp");
            lamp.Node.Fill();
            lamp.Tint = Lamp;
            var group = light.Add(new Group { Opacity = i < lit ? 1 : 0 });
            if (i >= lit) dark.Enqueue(group);
        }
    }

    /// <summary>Turns on the first light that is dark.</summary>
    /// <returns>The light; null if all are on.</returns>
    public Node? TurnOnLight()
    {
        if (!dark.TryDequeue(out var light)) return null;
        light.Fade(1, LightTime);
        player.PlayStream(FeedbackSounds.HarmonicComplex(4, NoteProgression.Arpeggio, 3, 2));
        Run(Sparkle(light.Node));
        return light.Node;
    }

    /// <summary>Lifts the stone, and opens the portal on it.</summary>
    public Wait Raise()
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return Wait.Seconds(RiseDelay);
            player.PlayStream(FeedbackSounds.LevelCompleteFanfare());
            this.Move(Node.Position + new Vector2(0, RisesBy), RiseTime);
            yield return Portal.Open(RiseTime);
        }
    }

    protected override void OnCreated()
    {
        Node.Add(player);
        Node.Image(MapPictures.Platform, "Stone").Node.Fill();
        // The stone is thick: its upper side lies above the middle.
        top = Node.Add("Top").At(Align.Center, new(0, 40), Ring);
        var door = top.Add("Portal");
        door.Pivot = Align.LowerCenter;
        // At the back edge, where it hides no light.
        door.At(Align.Center, new(0, Ring.Y / 2), Portal.Size).Add(Portal);
    }

    private static IEnumerator<Wait?> Sparkle(Node light)
    {
        yield return Wait.Seconds(SparkleDelay);
        light.Add("Sparkle").Add(new Particles { Duration = 0, Size = (18, 0), Speed = (60, 260), Colors = (Glow, Glow.WithAlpha(0)) }).Burst(30);
    }
}
