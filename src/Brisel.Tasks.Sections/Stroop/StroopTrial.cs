using Brisel.Tasks.Cognitive;
using Quarl.DataStructures.Generic;
using Quarl.Host;
using Quarl.Mathematics;

namespace Brisel.Tasks.Sections;

/// <summary>Whether the side with more animals has the larger ones, the smaller ones, or animals of the same size.</summary>
public enum Congruency { Congruent, Incongruent, Neutral }

public enum StimulusSize { Small, Large }

/// <summary>So many animals on each side, and their sizes.</summary>
public readonly record struct StroopTrial(Congruency Congruency, int Left, int Right, StimulusSize LeftSize, StimulusSize RightSize)
{
    private const int FewestAnimals = 2;
    private const int SmallestDifference = 2;

    private static readonly int Kinds = Enum.GetValues<Congruency>().Length;

    public Direction More => Left > Right ? Direction.Left : Direction.Right;

    /// <summary>
    /// Trials in a random order, in which about every second one is of another type than the one before. The first three are of three
    /// types.
    /// </summary>
    public static IReadOnlyList<StroopTrial> CreateList(int count)
    {
        var numbers = new NumberBags();
        return
        [
            .. from element in new Order(count).Generate(count)!
               select numbers.Next((Congruency)(element % Kinds), (Direction)(element / Kinds)),
        ];
    }

    /// <summary>Numbers of animals for each side that has more. None come back before all others have come.</summary>
    public sealed class NumberBags
    {
        private readonly DepletableBag<(int Fewer, int More)>[] bags = [Create(), Create()];

        /// <summary>The next trial of a type.</summary>
        /// <param name="neutralSize">The size of all animals in a neutral trial. Without it, chance decides.</param>
        public StroopTrial Next(Congruency congruency, Direction side, StimulusSize? neutralSize = null)
        {
            var (fewer, more) = bags[(int)side].PopNext();
            var same = neutralSize ?? (StimulusSize)Chance.Shared.Next(2);
            var (sizeOfFewer, sizeOfMore) = congruency switch
            {
                Congruency.Congruent => (StimulusSize.Small, StimulusSize.Large),
                Congruency.Incongruent => (StimulusSize.Large, StimulusSize.Small),
                _ => (same, same),
            };
            return side == Direction.Left
                ? new(congruency, more, fewer, sizeOfMore, sizeOfFewer)
                : new(congruency, fewer, more, sizeOfFewer, sizeOfMore);
        }

        private static DepletableBag<(int Fewer, int More)> Create() => new(
            from more in Enumerable.Range(1, AnimalPanel.Places)
            from fewer in Enumerable.Range(1, AnimalPanel.Places)
            where fewer >= FewestAnimals && more - fewer >= SmallestDifference
            select (fewer, more), autoRefill: true);
    }

    /// <summary>Each type of problem with more animals on the left, and then each with more on the right.</summary>
    private sealed class Order(int count) : ElementTypeSequenceGenerator([.. Enumerable.Repeat(count, 2 * Kinds)])
    {
        protected override bool TestElement(int elementType)
        {
            var placed = CurrentSequence.Count;
            if (placed < 2) return true;
            int[] problems = [.. CurrentSequence.Append(elementType).Select(element => element % Kinds)];
            var switches = problems.Zip(problems.Skip(1)).Count(pair => pair.First != pair.Second);
            var half = (placed + 1) / 2;
            return (switches == half || placed % 2 == 0 && switches == half + 1)
                && problems.CountBy(kind => kind).All(kind => kind.Value < placed);
        }
    }
}
