using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>Three rockets on their way up to the finish. The player's is called Charlie, as in the sentences.</summary>
internal sealed class RaceTrack
{
    /// <summary>From the start to the finish, in the units of the steps.</summary>
    public const double Length = 1000;

    public const float Width = 300;

    /// <summary>Seconds that a step takes.</summary>
    private const double StepTime = 1;

    private static readonly Color Hot = new(0, 0.35f, 1), Cold = new(1, 0, 0), Orange = new(1, 0.5f, 0), Pink = new(1, 0.5f, 0.5f);

    /// <summary>For each length of a streak, the fire of the player and that of the others, and for how many seconds it glows.</summary>
    private static readonly ((Color Color, float Life) Own, (Color Color, float Life) Others)[] Fires =
    [
        ((Cold, 0.4f), (Hot, 1.5f)), ((Orange, 0.5f), (Pink, 1.2f)), ((Pink, 1.2f), (Orange, 0.5f)), ((Hot, 1.5f), (Cold, 0.4f)),
    ];

    private readonly Racer charlie;
    private readonly Racer tiger;
    private readonly Racer baron;

    public RaceTrack(Node parent)
    {
        var track = parent.Add("Track").Sized(width: Width);
        track.Add(new Box { Tint = Color.Rgb(0x0B1219), Corner = 28 });
        track.Add<Clip>();
        track.Add("Sky").Fill().Add<StarrySky>();
        track.Add("Finish").Anchor(new(0, Racer.Top), new(1, Racer.Top), new(14, 0), new(-14, 28)).Add<FinishLine>();
        tiger = new(track, "Tiger", 0.19f, Color.Rgb(0xFFB454), Align.LowerLeft);
        charlie = new(track, "Charlie", 0.5f, Color.White, Align.UpperCenter);
        baron = new(track, "Baron", 0.81f, Color.Rgb(0xC79BFF), Align.LowerRight);
    }

    /// <summary>How far the player has come.</summary>
    public double Charlie => charlie.Place;

    /// <summary>How far the others have come. They fly side by side.</summary>
    public double Rivals => tiger.Place;

    public void Begin()
    {
        foreach (var racer in new[] { charlie, tiger, baron }) racer.MoveTo(0, 0);
        ShowStreak(0);
    }

    public void Advance(double own, double others)
    {
        charlie.MoveTo(charlie.Place + own, StepTime);
        tiger.MoveTo(tiger.Place + others, StepTime);
        baron.MoveTo(baron.Place + others, StepTime);
    }

    /// <summary>Brings the player over the finish.</summary>
    public void Win()
    {
        tiger.Stop();
        baron.Stop();
        charlie.MoveTo(Length + 30, StepTime);
    }

    /// <summary>Lets the others fly to the finish, and tells by <see cref="Rivals"/> where they are.</summary>
    public void LetRivalsFinish(double seconds = StepTime)
    {
        tiger.FlyTo(Length, seconds);
        baron.FlyTo(Length, seconds);
    }

    public void ShowStreak(int streak)
    {
        var (own, others) = Fires[streak];
        charlie.SetFire(own.Color, own.Life);
        tiger.SetFire(others.Color, others.Life);
        baron.SetFire(others.Color, others.Life);
    }

    private sealed class Racer
    {
        /// <summary>Where the finish and the start are on the track.</summary>
        public const float Top = 0.84f, Bottom = 0.12f;

        private const float NameEdge = 14, NamesHeight = 122;

        private static readonly VectorPicture Picture = VectorPicture.Load(typeof(Racer).Assembly, "Racer");

        private readonly Node node;
        private readonly float lane;
        private readonly Particles fire;
        private readonly VectorImage image;
        private Tween? flight;
        private double shown;

        /// <param name="namePlace">Beyond the finish, where there is room for the names in large letters.</param>
        public Racer(Node track, string name, float lane, Color color, Vector2 namePlace)
        {
            this.lane = lane;
            node = track.Add(name);
            node.Size = new(96, 118);
            fire = node.Add("Flame").At(Align.LowerCenter, new(0, 8), new(10)).Add(new Particles { Loops = true, Rate = 45, Direction = 270, Spread = 24, Speed = (60, 130), Size = (22, 4) });
            image = node.Image(Picture, "Rocket");
            image.Node.Fill();
            image.Tint = color;
            track.Add("Name").Anchor(new(0, 1), Vector2.One, new(NameEdge, -NamesHeight), new(-NameEdge, -NameEdge))
                .Add(new Label { Text = name, Size = Theme.TextSize, Bold = true, Alignment = namePlace, Tint = color, Wrap = false });
            Show(0);
        }

        public double Place { get; private set; }

        /// <summary>Counts as there at once, and is seen to glide there.</summary>
        public void MoveTo(double place, double seconds)
        {
            var from = shown;
            Place = place;
            flight?.Stop();
            if (seconds == 0) Show(place);
            else flight = image.Animate(seconds, share => Show(from + (place - from) * share));
        }

        /// <summary>Is on the way until it gets there.</summary>
        public void FlyTo(double place, double seconds)
        {
            if (Place >= place) return;
            var from = Place;
            flight?.Stop();
            flight = image.Animate(seconds, share => Show(Place = from + (place - from) * share)).With(Ease.Linear);
        }

        public void Stop() => flight?.Stop();

        public void SetFire(Color color, float life) => (fire.Colors, fire.Life) = ((color, color.WithAlpha(0)), (0.5f * life, life));

        private void Show(double place)
        {
            shown = place;
            var height = float.Lerp(Bottom, Top, (float)(place / Length));
            (node.AnchorMin, node.AnchorMax) = (new(lane, height), new(lane, height));
        }
    }
}
