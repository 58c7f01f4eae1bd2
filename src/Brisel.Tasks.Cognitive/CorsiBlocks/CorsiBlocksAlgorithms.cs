using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The base of the procedures of Corsi blocks. For them a length is passed when one answer was perfect.</summary>
public abstract class CorsiBlocksAlgorithm : CommonPropertyGroup, ISpanProcedure
{
    public abstract int Difficulty { get; }

    /// <summary>-1 while there is none.</summary>
    public int Threshold { get; private set; }

    public virtual void Initialize() => Threshold = -1;

    public bool SubmitTrialResult(bool isCorrect)
    {
        if (isCorrect) Threshold = Math.Max(Threshold, Difficulty);
        return GoOn(isCorrect);
    }

    protected abstract bool GoOn(bool isCorrect);
}

/// <summary>What the two procedures share that go from length to length. Each begins with two places, whatever its least length.</summary>
public abstract class CorsiBlocksProgression : CorsiBlocksAlgorithm
{
    /// <remarks>Where there are lives, they alone decide how often a length comes. Stored batteries keep the setting.</remarks>
    [IntFieldDisplay("Max Trials Per Sequence Length", initial: 2)]
    [FieldInfo("How many sequences of each length come, usually 2. With lives it has no effect.")]
    public int MaxTrialsPerSequenceLength { get; set; }

    [IntFieldDisplay("Min Sequence Length", initial: 2, minimum: CorsiSequences.Shortest, maximum: CorsiSequences.Longest)]
    [FieldInfo("With lives, mistakes lead back only from longer sequences than this. Otherwise it has no effect.")]
    public int MinSequenceLength { get; set; }

    [IntFieldDisplay("Max Sequence Length", initial: 10, minimum: CorsiSequences.Shortest, maximum: CorsiSequences.Longest)]
    [FieldInfo("How many places the longest sequence has. Usually 10.")]
    public int MaxSequenceLength { get; set; }

    public override int Difficulty => Length;

    protected int Length { get; set; }

    // Stored batteries may have them the other way round.
    protected int Least => Math.Min(MinSequenceLength, MaxSequenceLength);

    protected int Most => Math.Max(MinSequenceLength, MaxSequenceLength);

    public override void Initialize()
    {
        base.Initialize();
        Length = CorsiSequences.Shortest;
    }
}

/// <summary>A right answer leads to the next length. Two wrong ones in a row cost a life, and lead two lengths back.</summary>
[PropertyChoiceTitle("Lives Algorithm", "LivesAlgorithm")]
[PropertyChoiceInfo("Sequences grow longer until the participant has made too many mistakes.")]
public sealed class CorsiBlocksLivesAlgorithm : CorsiBlocksProgression
{
    private int lives;
    private bool wasWrong;

    [OverrideDefaultOrdering(-1)]
    [IntFieldDisplay("Max Lives", initial: 2, minimum: 1)]
    [FieldInfo("Two mistakes in a row cost a life. Without lives the task is over. Usually 2.")]
    public int MaxLives { get; set; }

    public override void Initialize()
    {
        base.Initialize();
        (lives, wasWrong) = (MaxLives, false);
    }

    protected override bool GoOn(bool isCorrect)
    {
        if (isCorrect)
        {
            wasWrong = false;
            return ++Length <= Most;
        }
        wasWrong = !wasWrong;
        if (wasWrong) return true;
        if (Length > Least) Length = Math.Max(CorsiSequences.Shortest, Length - 2);
        return --lives > 0;
    }
}

/// <summary>
/// Each length gets so many trials. Below the threshold the next follows in any case, from there on only if one of the last two answers
/// was right.
/// </summary>
[PropertyChoiceTitle("Standard Algorithm", "StandardAlgorithm")]
[PropertyChoiceInfo("So many sequences of each length. Whoever misses too many of them has reached the end.")]
public sealed class CorsiBlocksStandardAlgorithm : CorsiBlocksProgression
{
    private int trials;
    private bool wasRight;

    /// <summary>No more than the longest sequence counts, or who fails that would go on.</summary>
    [OverrideDefaultOrdering(-1)]
    [IntFieldDisplay("Sequence Length Threshold", initial: 5, minimum: 2)]
    [FieldInfo("Up to this length everybody goes on. From it, the last two sequences must not both be wrong. Usually 5.")]
    public int SequenceLengthThreshold { get; set; }

    public override void Initialize()
    {
        base.Initialize();
        (trials, wasRight) = (0, false);
    }

    protected override bool GoOn(bool isCorrect)
    {
        var isPassed = isCorrect || wasRight;
        wasRight = isCorrect;
        if (++trials < MaxTrialsPerSequenceLength) return true;
        if (!isPassed && Length >= Math.Min(SequenceLengthThreshold, Most)) return false;
        (trials, wasRight) = (0, false);
        return ++Length <= Most;
    }
}

/// <summary>Plays the lengths of a list, whatever the answers.</summary>
[PropertyChoiceTitle("Custom Trial Lengths Algorithm", "CustomTrialLengthsAlgorithm")]
[PropertyChoiceInfo("You list how long each sequence is.")]
public sealed class CorsiBlocksCustomTrialLength : CorsiBlocksAlgorithm, IVerifiedGroup
{
    private int[] lengths = [];
    private int trial;

    [StringFieldDisplay("Custom Length Trials", "2, 3, 4, 5, 6, 7, 8, 9, 10")]
    [FieldInfo("The length of each sequence, from 2 to 10, with commas.")]
    public string CustomLengthTrials { get; set; } = "";

    public override int Difficulty => lengths[trial];

    public override void Initialize()
    {
        base.Initialize();
        (lengths, trial) = (Read() ?? [], 0);
    }

    public SettingsFault? FindFault() => Read() is [_, ..]
        ? null
        : new($"\"{CustomLengthTrials}\" is no list of lengths. Write numbers from {CorsiSequences.Shortest} to {CorsiSequences.Longest}, with "
            + "commas between them.") { HoldsForm = true };

    protected override bool GoOn(bool isCorrect) => ++trial < lengths.Length;

    /// <summary>Null for a text that isn't a list of lengths.</summary>
    private int[]? Read()
    {
        var parts = Digits.ToPlain(CustomLengthTrials).Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        int[] read = [.. parts.Where(part => part.All(char.IsAsciiDigit)).Select(part => int.TryParse(part, out var length) ? length : 0)];
        return read.Length == parts.Length && read.All(length => length is >= CorsiSequences.Shortest and <= CorsiSequences.Longest) ? read : null;
    }
}
