namespace Quarl.Host;

/// <summary>Acts that are played by their names, or all of them: one after another, or at the same time.</summary>
public sealed class Sequence(string name, params Act[] acts) : Act(name)
{
    public bool AtOnce { get; init; }

    /// <summary>Plays all. An empty sequence is over at once.</summary>
    public override IEnumerator<Wait?> Play(Component player, Pace? pace = null)
    {
        pace ??= Pace;
        if (AtOnce)
        {
            Routine[] all = [.. acts.Select(act => player.Run(act.Play(player, pace)))];
            foreach (var (act, playing) in acts.Zip(all))
            {
                if (act is not Event) yield return playing;
            }
        }
        else
        {
            foreach (var act in acts) yield return Wait.For(act.Play(player, pace));
        }
    }

    /// <summary>Plays the first act of that name. One that nobody knows is over at once, and the log says so.</summary>
    public IEnumerator<Wait?> Play(Component player, string name, Pace? pace = null)
    {
        if (acts.FirstOrDefault(act => act.Name == name) is { } act) yield return Wait.For(act.Play(player, pace ?? act.Pace ?? Pace));
        else Log.Error($"The sequence \"{Name}\" has nothing called \"{name}\".");
    }
}
