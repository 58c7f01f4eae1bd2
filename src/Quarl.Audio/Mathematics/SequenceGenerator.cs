using Quarl.Host;

namespace Quarl.Mathematics;

/// <summary>
/// Finds a random sequence that keeps to rules: it adds one element after the other and goes back where none fits.
/// </summary>
public abstract class SequenceGenerator<T>
{
    /// <summary>The elements placed so far. The same list serves every sequence of this generator.</summary>
    public List<T> CurrentSequence { get; } = [];

    /// <summary>Prepares an attempt, counted from 0, and tells whether it may begin. Rules may loosen from one to the next.</summary>
    protected virtual bool InitializeAttempt(int attemptNumber) => attemptNumber == 0;

    /// <summary>The candidates for the next place, in the order in which to try them.</summary>
    protected abstract Queue<T> GetShuffledNextOptions();

    /// <summary>Places an element, unless a rule forbids it there.</summary>
    protected virtual bool TryPushElement(T elem)
    {
        CurrentSequence.Add(elem);
        return true;
    }

    protected virtual T PopElement()
    {
        if (CurrentSequence.Count == 0) throw new InvalidOperationException("The options stack has no more elements!");
        var last = CurrentSequence[^1];
        CurrentSequence.RemoveAt(CurrentSequence.Count - 1);
        return last;
    }

    /// <summary>A sequence of that length, or null when no attempt finds one.</summary>
    public List<T>? Generate(int numItems)
    {
        CurrentSequence.Clear();
        if (numItems == 0) return CurrentSequence;
        for (var attempt = 0; ; attempt++)
        {
            CurrentSequence.Clear();
            if (!InitializeAttempt(attempt)) return null;
            if (Search(numItems)) return CurrentSequence;
        }
    }

    private bool Search(int numItems)
    {
        var options = new Stack<Queue<T>>([GetShuffledNextOptions()]);
        while (true)
        {
            if (options.Peek().TryDequeue(out var candidate))
            {
                if (!TryPushElement(candidate)) continue;
                if (CurrentSequence.Count == numItems) return true;
                options.Push(GetShuffledNextOptions());
            }
            else
            {
                options.Pop();
                if (options.Count == 0) return false;
                PopElement();
            }
        }
    }
}

/// <summary>Random orders in which each type of element, counted from 0, occurs a given number of times.</summary>
public class ElementTypeSequenceGenerator : SequenceGenerator<int>
{
    private readonly int[] initialElementCount;
    private readonly int[] curElementCount;

    public ElementTypeSequenceGenerator(params int[] elementCount)
    {
        for (var i = 0; i < elementCount.Length; i++)
        {
            if (elementCount[i] < 0)
            {
                throw new ArgumentException($"elementCount[{i}] cannot be less than zero ({elementCount[i]}).", nameof(elementCount));
            }
        }

        initialElementCount = [.. elementCount];
        curElementCount = [.. elementCount];
    }

    /// <summary>Whether a type may stand at the next place, after <see cref="SequenceGenerator{T}.CurrentSequence"/>.</summary>
    protected virtual bool TestElement(int elementType) => true;

    /// <summary>An order of all elements, or null when no attempt finds one.</summary>
    public List<int>? GenerateFullList() => Generate(initialElementCount.Sum());

    protected override bool InitializeAttempt(int attemptNumber)
    {
        initialElementCount.CopyTo(curElementCount, 0);
        return base.InitializeAttempt(attemptNumber);
    }

    /// <summary>Types of which more are left come first more often, as when drawing the elements themselves.</summary>
    protected override Queue<int> GetShuffledNextOptions()
    {
        var left = curElementCount.Select((count, type) => count > 0 && TestElement(type) ? count : 0).ToArray();
        var options = new Queue<int>();
        for (var total = left.Sum(); total > 0;)
        {
            var drawn = Chance.Shared.Next(total);
            var type = 0;
            for (; drawn >= left[type]; type++) drawn -= left[type];
            options.Enqueue(type);
            total -= left[type];
            left[type] = 0;
        }

        return options;
    }

    protected override bool TryPushElement(int elemType)
    {
        if (!base.TryPushElement(elemType)) return false;
        curElementCount[elemType]--;
        return true;
    }

    protected override int PopElement()
    {
        var type = base.PopElement();
        curElementCount[type]++;
        return type;
    }
}
