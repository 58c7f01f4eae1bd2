using Quarl.Data;

namespace Brisel.Shell;

/// <summary>A stage in which participants learn words by heart.</summary>
public interface ITeachesWords
{
    /// <summary>All that they read there.</summary>
    IEnumerable<string> TaughtWords { get; }
}

/// <summary>A stage that asks which words were learned before.</summary>
public interface IAsksForWords
{
    /// <summary>Says what to do where it asks for none of them; null when it does, or when nobody can know.</summary>
    string? FindUnlearned(IReadOnlyCollection<string> learned);
}

/// <summary>Knows which words the participants of a battery have learned when they come to a stage.</summary>
/// <param name="battery">The name of the battery. Others may play it, and teach words before.</param>
internal sealed class BatteryWords(string battery, IEnumerable<BatteryStageInfo> stages)
{
    private readonly Lazy<PlayedStage[]> played = new(() => [.. BatteryWalk.FindPlayed(stages, battery)]);
    private readonly Lazy<string[]> taughtElsewhere = new(() => [.. FindTaughtElsewhere(battery)]);

    /// <param name="shown">The stage of the battery itself that plays the one in question.</param>
    public string? FindFault(BatteryStageInfo stage, BatteryStageInfo shown)
    {
        if (stage is not IAsksForWords test) return null;
        foreach (var (place, asked) in played.Value.Index().Where(visit => visit.Item.Stage == stage && visit.Item.Shown == shown))
        {
            var earlier = played.Value.Take(place);
            // Whoever may have skipped the words may have learned others on another day.
            if (!earlier.Any(lesson => lesson.Audience.Includes(asked.Audience) && FindTaught([lesson]).Any())) continue;
            // What comes later in a loop comes before its next pass.
            var around = played.Value.Where(lesson => asked.Loop is not null && lesson.Loop == asked.Loop);
            var fault = test.FindUnlearned([.. FindTaught(earlier.Concat(around))]);
            if (fault is not null && test.FindUnlearned(taughtElsewhere.Value) is not null) return fault;
        }
        return null;
    }

    private static IEnumerable<string> FindTaught(IEnumerable<PlayedStage> stages) =>
        from lesson in stages.Select(played => played.Stage).OfType<ITeachesWords>()
        from word in lesson.TaughtWords
        where !string.IsNullOrWhiteSpace(word)
        select word;

    /// <summary>The words of all batteries that play this one, and of those that the same studies have on other days.</summary>
    private static IEnumerable<string> FindTaughtElsewhere(string battery)
    {
        List<string> batteries = [battery];
        for (var i = 0; i < batteries.Count; i++)
        {
            var others = BatterySerialization.FindBatteriesAround(batteries[i]).Concat(ProtocolManager.FindBatteriesBeside(batteries[i]));
            batteries.AddRange(others.Except(batteries).ToArray());
        }
        return batteries.Skip(1).Select(BatterySerialization.GetBattery).OfType<BatteryInfo>()
            .SelectMany(other => FindTaught(BatteryWalk.FindPlayed(other.Stages, other.Name, battery)));
    }
}
