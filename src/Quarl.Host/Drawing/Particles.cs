using System.Numerics;
using SkiaSharp;

namespace Quarl.Host;

/// <summary>A shower of small dots from the middle of the node, for rewards and weather.</summary>
public sealed class Particles : Graphic
{
    private struct Particle
    {
        public Vector2 Position;
        public Vector2 Velocity;
        public float Age;
        public float Life;
    }

    private readonly SKPaint paint = new() { IsAntialias = true };
    private readonly List<Particle> alive = [];
    private double owed;
    private double elapsed;

    public Particles() => CatchesPointer = false;

    /// <summary>New dots a second.</summary>
    public float Rate { get; set; } = 50;

    /// <summary>Seconds for which dots come; then all starts again if <see cref="Loops"/> says so.</summary>
    public float Duration { get; set; } = 1;

    public bool Loops { get; set; }

    public bool Paused { get; set; }

    /// <summary>Seconds that a dot lives, at least and at most.</summary>
    public (float Least, float Most) Life { get; set; } = (0.8f, 1.2f);

    /// <summary>Speed at the start in virtual pixels a second, at least and at most.</summary>
    public (float Least, float Most) Speed { get; set; } = (200, 400);

    /// <summary>The direction of the middle of the shower in degrees, counterclockwise from the right.</summary>
    public float Direction { get; set; } = 90;

    /// <summary>The angle over which the dots spread.</summary>
    public float Spread { get; set; } = 360;

    /// <summary>Diameter at the start and at the end of a life.</summary>
    public (float Start, float End) Size { get; set; } = (20, 0);

    public (Color Start, Color End) Colors { get; set; } = (Color.White, Color.White.WithAlpha(0));

    /// <summary>The share of its speed that a dot loses in a second.</summary>
    public float Drag { get; set; }

    /// <summary>A steady pull, in virtual pixels a second in each second; (0, -400) falls.</summary>
    public Vector2 Pull { get; set; }

    /// <summary>
    /// Pulls the dots towards a point, measured from the middle of the node, in virtual pixels a second in each second, as
    /// far as it reaches.
    /// </summary>
    public (Vector2 Point, float Pull, float Reach)? Attraction { get; set; }

    /// <summary>Dots fly anywhere.</summary>
    protected internal override float Overhang => 1e5f;

    /// <summary>Whether dots are still coming or alive.</summary>
    public bool Busy => alive.Count > 0 || Emitting;

    private bool Emitting => Loops || elapsed < Duration;

    /// <summary>Starts the shower anew; dots on their way go on.</summary>
    public void Restart() => (elapsed, owed, Paused) = (0, 0, false);

    /// <summary>Lets a number of dots go at once.</summary>
    public void Burst(int count)
    {
        for (var i = 0; i < count; i++) Emit();
        Invalidate();
    }

    protected override void OnFrame()
    {
        if (Paused || !Busy) return;
        var seconds = (float)Time.Delta;
        for (var i = alive.Count - 1; i >= 0; i--)
        {
            var particle = alive[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Life)
            {
                alive[i] = alive[^1];
                alive.RemoveAt(alive.Count - 1);
                continue;
            }
            particle.Velocity = particle.Velocity * MathF.Pow(1 - Math.Clamp(Drag, 0, 1), seconds)
                + (Pull + AttractionAt(particle.Position)) * seconds;
            particle.Position += particle.Velocity * seconds;
            alive[i] = particle;
        }
        if (Emitting)
        {
            elapsed += seconds;
            for (owed += seconds * Rate; owed >= 1; owed--) Emit();
        }
        Invalidate();
    }

    protected internal override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        foreach (var particle in alive)
        {
            var share = particle.Age / particle.Life;
            paint.ColorF = (Colors.Start.Towards(Colors.End, share) * Tint).Faded(opacity);
            var place = new SKPoint(size.Width / 2 + particle.Position.X, size.Height / 2 - particle.Position.Y);
            canvas.DrawCircle(place, float.Lerp(Size.Start, Size.End, share) / 2, paint);
        }
    }

    private Vector2 AttractionAt(Vector2 place)
    {
        if (Attraction is not var (point, pull, reach)) return default;
        var distance = Vector2.Distance(place, point);
        return distance > 0 && distance <= reach ? (point - place) / distance * pull : default;
    }

    private void Emit()
    {
        // Not from the host's generator: the trials of a seeded task must not depend on decoration.
        static float Between((float Least, float Most) range) => float.Lerp(range.Least, range.Most, Random.Shared.NextSingle());
        var angle = float.DegreesToRadians(Direction + Spread * (Random.Shared.NextSingle() - 0.5f));
        var (sine, cosine) = MathF.SinCos(angle);
        alive.Add(new() { Velocity = Between(Speed) * new Vector2(cosine, sine), Life = Between(Life) });
    }
}
