using Quarl.DataStructures.Generic;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>Makes up the rows of the cancellation test.</summary>
public sealed class D2TrialBuilder
{
    /// <summary>In so many rows there are four targets a row on average.</summary>
    private const int BalancedRows = 10;

    private const int DemonstrationPlaces = 3;

    private readonly DepletableBag<D2Stim> otherDogs =
        new([D2Stim.DogDistractor1, D2Stim.DogDistractor2, D2Stim.DogDistractor3], autoRefill: true);

    private readonly DepletableBag<D2Stim> otherMonkeys =
        new([D2Stim.MonkeyDistractor1, D2Stim.MonkeyDistractor2, D2Stim.MonkeyDistractor3], autoRefill: true);

    private readonly DepletableBag<D2Stim> otherAnimals = new(Enum.GetValues<D2Stim>()[2..], autoRefill: true);

    private readonly Queue<bool[]> patterns = [];

    /// <summary>Begins a new set of balanced rows.</summary>
    public void Refresh() => patterns.Clear();

    /// <param name="isDemonstration">Whether it is a short row with a single target, to begin with.</param>
    public D2Stimulus[] BuildTrial(D2Panel.StimulusType type, bool isDemonstration = false)
    {
        if (patterns.Count == 0)
        {
            foreach (var balanced in TargetPatterns.ForRows(BalancedRows)) patterns.Enqueue(balanced);
        }

        var pattern = patterns.Dequeue();
        if (isDemonstration) pattern = TargetPatterns.WithOneTarget(DemonstrationPlaces);
        var (targets, others) = GetStimuli(type);
        return Array.ConvertAll(pattern, isTarget => isTarget ? targets() : others());
    }

    /// <summary>Where the targets and the others of one row come from.</summary>
    private (Func<D2Stimulus> Targets, Func<D2Stimulus> Others) GetStimuli(D2Panel.StimulusType type)
    {
        switch (type)
        {
            case D2Panel.StimulusType.Dog:
                return (() => D2Stimulus.Of(D2Stim.DogTarget), () => D2Stimulus.Of(otherDogs.PopNext()));
            case D2Panel.StimulusType.Monkey:
                return (() => D2Stimulus.Of(D2Stim.MonkeyTarget), () => D2Stimulus.Of(otherMonkeys.PopNext()));
            case D2Panel.StimulusType.Letter:
                var letters = new DepletableBag<char>(D2Stimulus.TargetLetters, autoRefill: true);
                return (
                    () => D2Stimulus.Of(letters.PopNext()),
                    () => D2Stimulus.Of(D2Stimulus.OtherLetters[Chance.Shared.Next(D2Stimulus.OtherLetters.Length)]));
            default:
                // At most three of each kind.
                var targets = new DepletableBag<D2Stim>([.. Enumerable.Repeat(D2Stim.DogTarget, 3), .. Enumerable.Repeat(D2Stim.MonkeyTarget, 3)]);
                D2Stim[] drawn = [.. Enumerable.Range(0, 5).Select(_ => otherAnimals.PopNext())];
                var others = new DepletableBag<D2Stim>([.. drawn, drawn[Chance.Shared.Next(drawn.Length)]]);
                return (() => D2Stimulus.Of(targets.PopNext()), () => D2Stimulus.Of(others.PopNext()));
        }
    }
}
