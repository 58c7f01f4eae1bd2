using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

/// <summary>Decides which word of a kind is said in a trial, or who says it.</summary>
public interface ISelection<T> : IPropertyGroup where T : struct, Enum
{
    /// <summary>What was chosen for the trial; MAX before that.</summary>
    T Value { get; }

    /// <summary>What can be chosen.</summary>
    IReadOnlyList<T> Candidates { get; }

    /// <summary>Chooses for the trial that is being built, if that hasn't been done yet.</summary>
    /// <param name="target">What was chosen for the target; none when this is the target itself.</param>
    /// <param name="rival">What the other masker chooses; none without one.</param>
    T Choose(ISelection<T>? target = null, ISelection<T>? rival = null);
}

/// <summary>A talker's language. Maskers without one of their own speak that of the target.</summary>
public interface ISpeaksLanguage
{
    TalkerLanguage TalkerLanguage { get; }
}

public abstract class FixedSelection<T> : StimulusPropertyGroup, ISelection<T> where T : struct, Enum
{
    public abstract T Value { get; }

    public IReadOnlyList<T> Candidates => [Value];

    public T Choose(ISelection<T>? target = null, ISelection<T>? rival = null) => Value;

    protected static IReadOnlyList<ValueNamePair> Choices() => Words<T>.Choices;
}

/// <summary>Says what the target says.</summary>
[PropertyChoiceTitle("Match Target")]
[PropertyChoiceInfo("The same as in the sentence that is to be understood.")]
public sealed class MatchTarget<T> : StimulusPropertyGroup, ISelection<T> where T : struct, Enum
{
    public T Value { get; private set; } = Words<T>.None;

    public IReadOnlyList<T> Candidates => [Value];

    public T Choose(ISelection<T>? target = null, ISelection<T>? rival = null) => Value = target!.Value;

    public override void InitiatePhase(GenerationPhase phase)
    {
        if (phase is GenerationPhase.Trial or GenerationPhase.Task) Value = Words<T>.None;
    }
}

/// <summary>Draws from all words of a kind, for each trial or once for the task.</summary>
public abstract class RandomSelection<T> : RandomizingStimulusPropertyGroup, ISelection<T> where T : struct, Enum
{
    // Intervals are built side by side, each on its own thread. What holds for all of them, the first to come draws alone.
    private readonly ThreadLocal<T> ofInterval = new(() => Words<T>.None);
    private readonly Lock drawing = new();
    private T drawn = Words<T>.None;
    private bool isDue = true;

    [EnumDropdownDisplay("Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq23))]
    [OverrideDefaultOrdering(-2)]
    [FieldInfo("When chance chooses anew.")]
    public virtual GenerationPhase GenerationFrequency { get; set; }

    public T Value => GenerationFrequency == GenerationPhase.Interval ? ofInterval.Value : isDue ? Words<T>.None : drawn;

    public virtual IReadOnlyList<T> Candidates => Words<T>.All;

    /// <summary>Nothing for a babble, which takes all its words from <see cref="Candidates"/>.</summary>
    public override IReadOnlyList<string> DrawnValues => Value.Equals(Words<T>.None) ? [] : [$"{Value}"];

    /// <summary>Whether the target leaves out what it said before, and a masker what the others say.</summary>
    protected bool IsExclusive { get; set; }

    public override void InitiatePhase(GenerationPhase phase)
    {
        if (phase == GenerationPhase.Task || phase == GenerationFrequency) isDue = true;
    }

    public T Choose(ISelection<T>? target = null, ISelection<T>? rival = null)
    {
        if (GenerationFrequency == GenerationPhase.Interval) return ofInterval.Value = Draw(target, rival);
        lock (drawing)
        {
            if (isDue) (drawn, isDue) = (Draw(target, rival), false);
            return drawn;
        }
    }

    private protected virtual IReadOnlyList<T> GetCandidates(ISelection<T>? target) => Candidates;

    private T Draw(ISelection<T>? target, ISelection<T>? rival)
    {
        T[] all = [.. GetCandidates(target)];
        T[] left = !IsExclusive ? all : [.. target is null ? all.Except([drawn]) : all.Except([target.Value, rival?.Value ?? Words<T>.None])];
        // With too few words for all talkers, two of them say the same one.
        if (left.Length == 0) left = all;
        return left.Length == 0 ? Words<T>.None : left[Randomizer.Next(left.Length)];
    }
}

/// <summary>A masker that draws from what the target can say.</summary>
[PropertyChoiceTitle("Draw From Target Set")]
public abstract class DrawFromTarget<T> : RandomSelection<T> where T : struct, Enum
{
    [DisplayInputField]
    [OverrideDefaultOrdering(-1)]
    [FieldInfo(Explained.Exclusivity)]
    public bool EnforceExclusivity { get => IsExclusive; set => IsExclusive = value; }

    private protected override IReadOnlyList<T> GetCandidates(ISelection<T>? target) => target!.Candidates;
}

/// <summary>Draws from those that are ticked.</summary>
public abstract class CustomRandomSelection<T> : RandomSelection<T>, IVerifiedGroup where T : struct, Enum
{
    private readonly SortedSet<T> ticked = [];

    public override IReadOnlyList<T> Candidates => [.. ticked];

    protected bool this[T word]
    {
        get => ticked.Contains(word);
        set
        {
            if (value) ticked.Add(word);
            else ticked.Remove(word);
        }
    }

    public SettingsFault? FindFault() => ticked.Count == 0 ? "Nothing is ticked here, so there is nothing to draw from." : null;
}
