using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a trial is to somebody who compares it with the one n places before.</summary>
public enum StimulusType
{
    /// <summary>Something else than n places before.</summary>
    NonTarget,

    /// <summary>What came n places before.</summary>
    Target,

    /// <summary>What came near to that place, but not there: who only feels that they know it falls for it.</summary>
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

    /// <summary>How often something is to be tapped in a block.</summary>
    internal static int CountTargets(int trials) => (int)MathF.Round(TargetChance * trials);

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

    private static StimulusType[] OrderTypes(int n, int trials)
    {
        var (targets, lures) = (CountTargets(trials), (int)MathF.Round(LureChance * trials));
        // Lures first, and the targets at the end with something else between them: that fits, but anybody would see through it.
        var order = new StimulusType[trials];
        order.AsSpan(0, lures).Fill(StimulusType.Lure);
        for (var i = 0; i < targets; i++) order[^(2 * i + 1)] = StimulusType.Target;
        RuledShuffle.Shuffle(order, place =>
        {
            for (var end = place; end < Math.Min(place + 4, order.Length); end++)
                if (IsTooEasy(n, order.AsSpan(0, end + 1))) return false;
            return true;
        });
        return order;
    }

    /// <summary>Whether the last type must not follow those before it.</summary>
    private static bool IsTooEasy(int n, ReadOnlySpan<StimulusType> order) => order switch
    {
        [.., StimulusType.Target, StimulusType.Target, StimulusType.Target] => true,
        [.., StimulusType.Target, StimulusType.Lure] when n == 1 => true,
        [.., StimulusType.Target, StimulusType.Lure, StimulusType.Target, StimulusType.Lure] when n == 2 => true,
        _ => false,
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
            // Whether anything fits here depends on the item n places before, so that one is chosen anew.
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
            var others = all.Where(stimulus => stimulus != target && !neighbours.Contains(stimulus));
            Stack<NBackTrial> found = [];
            if (type == StimulusType.Lure && sparesLures) Add(StimulusType.NonTarget, others);
            Add(type, type switch
            {
                StimulusType.LessThanN => all,
                StimulusType.Target => [target],
                StimulusType.Lure => neighbours,
                _ => others,
            });
            return found;

            void Add(StimulusType type, IEnumerable<int> fitting)
            {
                int[] chosen = [.. fitting.Where(stimulus => !Repeats(place, stimulus))];
                Chance.Shared.Shuffle(chosen);
                foreach (var stimulus in chosen) found.Push(new(type, stimulus));
            }
        }

        // Four times the same, or a second target that looks like the first, is too easy.
        bool Repeats(int place, int stimulus) =>
            place >= 4 && Array.TrueForAll(block[(place - 3)..place], trial => trial.Stimulus == stimulus)
            || n >= 3 && types[place] == StimulusType.Target && block[place - 1] == new NBackTrial(StimulusType.Target, stimulus);
    }
}
