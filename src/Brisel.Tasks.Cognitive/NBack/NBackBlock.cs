using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a trial is to somebody who compares it with the one n places before.</summary>
public enum StimulusType
{
    /// <summary>Something else.</summary>
    NonTarget,

    /// <summary>The same.</summary>
    Target,

    /// <summary>Something else, but the same as a neighbour of that one: who only feels that they know it falls for it.</summary>
    Lure,

    /// <summary>One of the first, which have nothing to be compared with.</summary>
    LessThanN,
}

/// <param name="Stimulus">Its place in the set.</param>
public readonly record struct NBackTrial(StimulusType Type, int Stimulus);

/// <summary>Makes the trials of a block.</summary>
public static class NBackBlock
{
    private const float TargetChance = 0.3f;
    private const float LureChance = 0.3f;

    /// <summary>With more stimuli than this, lures may lie two places beside the right one.</summary>
    private const int FewStimuli = 6;

    private const int MostAttempts = 100;

    /// <summary>After so many attempts, lures for which there is no place may go.</summary>
    private const int StrictAttempts = 4;

    /// <summary>Far more steps than any block needs that can be filled at all.</summary>
    private const int StepsForEachTrial = 50;

    /// <param name="trials">How many follow after the first n, which nothing can be compared with.</param>
    /// <param name="stimuli">How many different ones there are.</param>
    public static IReadOnlyList<NBackTrial> Construct(int n, int trials, int stimuli)
    {
        for (var attempt = 0; attempt < MostAttempts; attempt++)
        {
            StimulusType[] types = [.. Enumerable.Repeat(StimulusType.LessThanN, n), .. OrderTypes(n, trials)];
            if (ChooseStimuli(n, types, stimuli, sparesLures: attempt >= StrictAttempts) is { } block) return block;
        }
        throw new InvalidOperationException($"{stimuli} different stimuli are too few for a {n}-back.");
    }

    /// <summary>Begins anew wherever no type fits that is left: that is soon done, and there is always an order.</summary>
    private static List<StimulusType> OrderTypes(int n, int trials)
    {
        var (targets, lures) = ((int)MathF.Round(TargetChance * trials), (int)MathF.Round(LureChance * trials));
        while (true)
        {
            int[] left = [trials - targets - lures, targets, lures];
            List<StimulusType> order = [];
            while (order.Count < trials && DrawType(n, order, left) is { } next) order.Add(next);
            if (order.Count == trials) return order;
        }
    }

    /// <summary>Draws a type that fits, the more likely the more of it are left.</summary>
    private static StimulusType? DrawType(int n, List<StimulusType> order, int[] left)
    {
        var fitting = left.Select((count, type) => Fits(n, order, (StimulusType)type) ? count : 0).ToArray();
        if (fitting.Sum() == 0) return null;
        var drawn = Chance.Shared.Next(fitting.Sum());
        var next = 0;
        while ((drawn -= fitting[next]) >= 0) next++;
        left[next]--;
        return (StimulusType)next;
    }

    private static bool Fits(int n, List<StimulusType> order, StimulusType next) => next switch
    {
        StimulusType.Target => order is not [.., StimulusType.Target, StimulusType.Target],
        StimulusType.Lure when n == 1 => order is not [.., StimulusType.Target],
        StimulusType.Lure when n == 2 => order is not [.., StimulusType.Target, StimulusType.Lure, StimulusType.Target],
        _ => true,
    };

    /// <summary>Goes from place to place, and back where nothing fits. Null when it would take too long.</summary>
    private static NBackTrial[]? ChooseStimuli(int n, StimulusType[] types, int stimuli, bool sparesLures)
    {
        var block = new NBackTrial[types.Length];
        var untried = new Stack<NBackTrial>[types.Length];
        untried[0] = FindFitting(0);
        var place = 0;
        for (var steps = StepsForEachTrial * types.Length; steps > 0; steps--)
        {
            if (untried[place].TryPop(out block[place]))
            {
                if (++place == types.Length) return block;
                untried[place] = FindFitting(place);
                continue;
            }
            // What can't be followed here was chosen n places before.
            place = Math.Max(0, place - n);
            while (untried[place].Count == 0)
                if (--place < 0) return null;
        }
        return null;

        Stack<NBackTrial> FindFitting(int place)
        {
            var type = types[place];
            var target = place >= n ? block[place - n].Stimulus : -1;
            HashSet<int> neighbours = [];
            for (var distance = 1; distance <= (stimuli > FewStimuli ? 2 : 1); distance++)
            {
                if (place - n - distance >= 0) neighbours.Add(block[place - n - distance].Stimulus);
                if (distance < n && place >= n) neighbours.Add(block[place - n + distance].Stimulus);
            }
            neighbours.Remove(target);

            var all = Enumerable.Range(0, stimuli);
            if (type == StimulusType.Lure && neighbours.Count == 0 && sparesLures) type = StimulusType.NonTarget;
            var fitting = type switch
            {
                StimulusType.LessThanN => all,
                StimulusType.Target => [target],
                StimulusType.Lure => neighbours,
                _ => all.Where(stimulus => stimulus != target && !neighbours.Contains(stimulus)),
            };
            NBackTrial[] found = [.. fitting.Where(stimulus => !Repeats(place, stimulus)).Select(stimulus => new NBackTrial(type, stimulus))];
            Chance.Shared.Shuffle(found);
            return new(found);
        }

        // Four times the same, or a second target that looks like the first, is too easy.
        bool Repeats(int place, int stimulus) =>
            place >= 4 && Array.TrueForAll(block[(place - 3)..place], trial => trial.Stimulus == stimulus)
            || n >= 3 && types[place] == StimulusType.Target && block[place - 1] == new NBackTrial(StimulusType.Target, stimulus);
    }
}
