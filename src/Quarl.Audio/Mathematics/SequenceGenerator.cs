using Quarl.Host;

namespace Quarl.Mathematics;

/// <summary>
/// Finds a random sequence that keeps to rules: it adds one element after the other, goes back where none fits, and begins again
/// where that happens too often.
/// </summary>
public abstract class SequenceGenerator<T>
{
    protected const int MostRestarts = 20;
    private const int MostDeadEnds = 200;

    private enum Result { Found, Stuck, Impossible }

    /// <summary>The elements placed so far. The same list serves every sequence of this generator.</summary>
    public List<T> CurrentSequence { get; } = [];

    /// <summary>How often the search has begun the same attempt anew.</summary>
    protected int Restarts { get; private set; }

    /// <summary>
    /// Prepares an attempt, counted from 0, and tells whether it may begin. Rules may loosen from one to the next. The search may
    /// begin the same attempt several times.
    /// </summary>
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
            var result = Result.Stuck;
            for (Restarts = 0; result == Result.Stuck && Restarts < MostRestarts; Restarts++)
            {
                CurrentSequence.Clear();
                if (!InitializeAttempt(attempt)) return null;
                result = Search(numItems);
            }
            if (result == Result.Found) return CurrentSequence;
        }
    }

    /// <summary>A bad beginning can be followed by more dead ends than anybody could wait for. A new one rarely is.</summary>
    private Result Search(int numItems)
    {
        var options = new Stack<Queue<T>>([GetShuffledNextOptions()]);
        for (var deadEnds = 0; deadEnds < numItems + MostDeadEnds;)
        {
            if (options.Peek().TryDequeue(out var candidate))
            {
                if (!TryPushElement(candidate)) continue;
                if (CurrentSequence.Count == numItems) return Result.Found;
                options.Push(GetShuffledNextOptions());
            }
            else
            {
                deadEnds++;
                options.Pop();
                if (options.Count == 0) return Result.Impossible;
                PopElement();
            }
        }
        return Result.Stuck;
    }
}

/// <summary>Random orders in which each type of element, counted from 0, occurs a given number of times.</summary>
public class ElementTypeSequenceGenerator : SequenceGenerator<int>
{
    private readonly int[] initialElementCount;
    private readonly int[] curElementCount;
    private readonly List<RunLimit> runLimits = [];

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

    /// <summary>
    /// Limits, for one attempt, how many elements in a row may be of the same kind: of the same color, say, or on the same side.
    /// Where all elements are of one kind, there is no limit.
    /// </summary>
    protected void LimitRuns<TKind>(int longest, Func<int, TKind> kindOf)
    {
        var kinds = Enumerable.Range(0, initialElementCount.Length).Select(kindOf).ToList();
        if (kinds.Where((_, type) => initialElementCount[type] > 0).Distinct().Count() > 1)
            runLimits.Add(new(longest, [.. kinds.Select(kind => kinds.IndexOf(kind))]));
    }

    protected override bool InitializeAttempt(int attemptNumber)
    {
        runLimits.Clear();
        initialElementCount.CopyTo(curElementCount, 0);
        return base.InitializeAttempt(attemptNumber);
    }

    /// <summary>Types of which more are left come first more often, as when drawing the elements themselves.</summary>
    protected override Queue<int> GetShuffledNextOptions()
    {
        foreach (var limit in runLimits) limit.Update(CurrentSequence, curElementCount);
        var left = curElementCount.Select((count, type) => count > 0 && RoomAfter(type) >= 0 && TestElement(type) ? count : 0).ToArray();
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

        // The type that separates runs of the others may be rare, and chance may use it up too early. With each restart it becomes
        // more likely that the types are tried in the order that spares it.
        return Chance.Shared.Next(MostRestarts - 1) >= Restarts
            ? options
            : new(options.OrderByDescending(RoomAfter).ThenByDescending(type => runLimits.Sum(limit => limit.RoomAfter(type))));
    }

    private long RoomAfter(int type) => runLimits.Select(limit => limit.RoomAfter(type)).DefaultIfEmpty().Min();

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

    /// <param name="kinds">The kind of each type.</param>
    private sealed class RunLimit(int longest, int[] kinds)
    {
        private readonly int[] left = new int[kinds.Length];
        private int allLeft;
        private int lastKind;
        private int run;

        public void Update(List<int> sequence, int[] elementsLeft)
        {
            Array.Clear(left);
            for (var type = 0; type < kinds.Length; type++) left[kinds[type]] += elementsLeft[type];
            allLeft = elementsLeft.Sum();
            lastKind = sequence.Count == 0 ? -1 : kinds[sequence[^1]];
            for (run = 0; run < sequence.Count && kinds[sequence[^(run + 1)]] == lastKind;) run++;
        }

        /// <summary>
        /// How many more elements of any kind there could be after this type, if those of other kinds parted them as well as they can.
        /// Below 0, the type can't come next.
        /// </summary>
        public long RoomAfter(int type)
        {
            var next = kinds[type];
            var nextRun = next == lastKind ? run + 1 : 1;
            if (nextRun > longest) return -1;
            var least = long.MaxValue;
            for (var kind = 0; kind < left.Length; kind++)
            {
                var (same, room) = kind == next ? (left[kind] - 1, longest - nextRun) : (left[kind], longest);
                least = Math.Min(least, room + (long)longest * (allLeft - 1 - same) - same);
            }
            return least;
        }
    }
}
