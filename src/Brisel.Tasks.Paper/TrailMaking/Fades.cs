using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>Lines and circles whose colour is changing.</summary>
internal sealed class Fades
{
    private readonly List<Fade> fades = [];

    /// <summary>Begins to change a colour. What was changing it before ends.</summary>
    /// <param name="target">What has the colour.</param>
    /// <param name="done">Runs when it has its last colour.</param>
    public void Add(object target, Color from, Color to, double seconds, Action<Color> show, Action? done = null)
    {
        Drop(target);
        fades.Add(new(target, to, show, done) { From = from, Seconds = seconds, Start = Time.Now });
    }

    public void Drop(object target) => fades.RemoveAll(fade => fade.Target == target);

    /// <summary>Lets what would take longer end within this time.</summary>
    public void Hurry(double seconds)
    {
        foreach (var fade in fades)
        {
            if (fade.Start + fade.Seconds - Time.Now <= seconds) continue;
            fade.Seconds = seconds;
            (fade.From, fade.Start) = (fade.Current, Time.Now);
        }
    }

    /// <summary>Shows the colours of this frame.</summary>
    public void Step()
    {
        foreach (var fade in fades.ToArray())
        {
            fade.Show(fade.Current);
            if (Time.Now < fade.Start + fade.Seconds) continue;
            fades.Remove(fade);
            fade.Done?.Invoke();
        }
    }

    private sealed record Fade(object Target, Color To, Action<Color> Show, Action? Done)
    {
        public required Color From { get; set; }

        public required double Start { get; set; }

        public required double Seconds { get; set; }

        public Color Current => From.Towards(To, (float)Math.Clamp((Time.Now - Start) / Seconds, 0, 1));
    }
}
