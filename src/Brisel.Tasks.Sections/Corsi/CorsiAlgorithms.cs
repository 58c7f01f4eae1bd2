/*
 * Decides how long the next sequence is, when the task ends and which level counts as reached.
 * Initialize comes first; then Difficulty gives the length for a trial, and SubmitTrialResult
 * takes its outcome and returns whether another trial follows. CorsiProgression keeps the clock
 * and the threshold and leaves the moves between levels to GoOn, which CorsiLivesAlgorithm and
 * CorsiStandardAlgorithm fill in with their own counters. CorsiFixedAlgorithm stands apart from
 * it: it walks through a written list without a clock, and answers change only its Threshold.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The base of the procedures that go from level to level, within the time that they are given.</summary>
public abstract class CorsiProgression : CommonPropertyGroup, ISpanProcedure, IVerifiedGroup
{
    private double start;
    private bool isDone;

    [AppendSelection(
        typeof(AlgorithmNoTimeConstraint), typeof(AlgorithmMinTimeConstraint), typeof(AlgorithmMaxTimeConstraint),
        typeof(AlgorithmMinMaxTimeConstraint))]
    [OverrideDefaultOrdering(1)]
    public IAlgorithimTimeConstraints TimeConstraint { get; set; } = null!;

    public int Difficulty { get; protected set; }

    /// <summary>
    /// The highest level passed so far. Until one is passed it is one below the first level, so 1
    /// when starting at 2.
    /// </summary>
    public int Threshold { get; private set; }

    protected abstract (int First, int Last) Levels { get; }

    public virtual void Initialize()
    {
        (start, isDone) = (Time.Played, false);
        Difficulty = Levels.First;
        Threshold = Difficulty - 1;
    }

    public bool SubmitTrialResult(bool isCorrect)
    {
        var time = Time.Played - start;
        var canEnd = time >= TimeConstraint.MinimumTime;
        // From the maximum time on GoOn is no longer asked, so an answer that arrives then moves
        // neither level nor threshold. The least time works the other way: it only lets GoOn end
        // the task.
        isDone = isDone || time >= TimeConstraint.MaximumTime || !GoOn(isCorrect, canEnd);
        return !isDone;
    }

    public SettingsFault? FindFault() => Levels.First > Levels.Last ? $"Maximum Level, {Levels.Last}, lies below the level of the first sequence, {Levels.First}." : null;

    /// <param name="canEnd">Whether the least time has passed. Before, the answer must be yes.</param>
    protected abstract bool GoOn(bool isCorrect, bool canEnd);

    /// <summary>
    /// A level passed again after stepping down can't lower the threshold: with 6 reached, passing
    /// 4 leaves 6.
    /// </summary>
    protected void Pass() => Threshold = Math.Max(Threshold, Difficulty);
}

/// <summary>Right answers lead to the next level. Some wrong ones in a row cost a life, and lead two levels back.</summary>
[PropertyChoiceTitle("Lives-based Progression")]
[PropertyChoiceInfo("Right answers lead to longer sequences, and some wrong ones in a row cost a life.")]
public sealed class CorsiLivesAlgorithm : CorsiProgression
{
    private int lives;
    private int correct;
    private int incorrectInRow;
    /// <summary>
    /// Enter leaves this alone, so right answers at the maximum add up over several visits to it.
    /// </summary>
    private int correctAtMaximum;

    [IntFieldDisplay("Num Lives", initial: 2, minimum: 1)]
    [FieldInfo("How many lives people have. Without any, the task is over. Usually 2.")]
    public int NumLives { get; set; }

    [IntFieldDisplay("Minimum Level", initial: 2, minimum: CorsiSequences.Shortest, maximum: CorsiSequences.Longest)]
    [FieldInfo("How many places the first sequence has. Usually 2.")]
    public int MinimumDifficulty { get; set; }

    [IntFieldDisplay("Maximum Level", initial: 10, minimum: CorsiSequences.Shortest, maximum: CorsiSequences.Longest)]
    [FieldInfo("How many places the longest sequence has. Usually 10.")]
    public int MaximumDifficulty { get; set; }

    [IntFieldDisplay("Minimum Correct To Advance", initial: 1, minimum: 1)]
    [FieldInfo("After so many right answers the next sequences are longer. Usually 1.")]
    public int MinimumCorrectToAdvance { get; set; }

    [IntFieldDisplay("Consecutive Incorrect To Step Down", initial: 2, minimum: 1)]
    [FieldInfo("So many mistakes in a row cost a life and make the next sequences two places shorter. Usually 2.")]
    public int NumConsecutiveIncorrectToLoseLife { get; set; }

    [IntFieldDisplay("Min Correct At Max Level", initial: 2, minimum: 1)]
    [FieldInfo("With so many right answers to the longest sequences the task is over. Usually 2.")]
    public int MinCorrectAtMaxDifficultyToStop { get; set; }

    protected override (int First, int Last) Levels => (MinimumDifficulty, MaximumDifficulty);

    public override void Initialize()
    {
        base.Initialize();
        (lives, correct, incorrectInRow, correctAtMaximum) = (NumLives, 0, 0, 0);
    }

    protected override bool GoOn(bool isCorrect, bool canEnd)
    {
        // The lives were spent before the least time was over. Whatever comes after it counts no more.
        if (canEnd && lives < 1) return false;

        if (isCorrect)
        {
            correct++;
            incorrectInRow = 0;
            if (Difficulty == MaximumDifficulty) correctAtMaximum++;
        }
        else if (++incorrectInRow >= NumConsecutiveIncorrectToLoseLife)
        {
            // Before the least time is over, lives may fall to 0 or below and play goes on, still
            // stepping down. The check at the top then ends it with the first answer after that
            // time.
            if (--lives < 1 && canEnd) return false;
            // Two levels down but not below the minimum: from 5 to 3, and from 3 to 2 if the
            // minimum is 2.
            Enter(Math.Max(Difficulty - 2, MinimumDifficulty));
            return true;
        }

        if (correct < MinimumCorrectToAdvance) return true;
        if (Difficulty < MaximumDifficulty)
        {
            Pass();
            Enter(Difficulty + 1);
            return true;
        }
        // At the maximum both counts must be reached. With 1 and 2 as settings, the first right
        // answer at a maximum of 10 leaves the threshold at 9, and the second makes it 10.
        if (correctAtMaximum < MinCorrectAtMaxDifficultyToStop) return true;
        Pass();
        // Before the least time is over, play goes on at this level with its counts kept. So the
        // next answer after that time can end the task, even a wrong one that costs no life.
        return !canEnd;
    }

    private void Enter(int level) => (Difficulty, correct, incorrectInRow) = (level, 0, 0);
}

/// <summary>Each level has so many trials. Who doesn't pass it has reached the end, unless it is one that leads on in any case.</summary>
[PropertyChoiceTitle("Standard Progression")]
[PropertyChoiceInfo("So many sequences of each length. Whoever misses too many of them has reached the end.")]
public sealed class CorsiStandardAlgorithm : CorsiProgression
{
    private int correct;
    private int trials;
    /// <summary>
    /// Set when the task would be over but for the least time. The first answer after that time
    /// then ends it without being counted.
    /// </summary>
    private bool endsWhenItCan;

    [IntFieldDisplay("Starting Level", initial: 2, minimum: CorsiSequences.Shortest, maximum: CorsiSequences.Longest)]
    [FieldInfo("How many places the first sequence has. Usually 2.")]
    public int StartingDifficulty { get; set; }

    [IntFieldDisplay("Maximum Level", initial: 10, minimum: CorsiSequences.Shortest, maximum: CorsiSequences.Longest)]
    [FieldInfo("How many places the longest sequence has. Usually 10.")]
    public int MaximumDifficulty { get; set; }

    [IntFieldDisplay("Trials Per Level", initial: 2, minimum: 1)]
    [FieldInfo("How many sequences of each length come. Usually 2.")]
    public int TrialsPerLevel { get; set; }

    [IntFieldDisplay("Minimum Correct to Advance", initial: 1, minimum: 1)]
    [FieldInfo("So many of them must be right to go on to longer ones. Usually 1.")]
    public int MinimumCorrectToAdvance { get; set; }

    [IntFieldDisplay("Always Advance To Level", initial: 5, minimum: 2)]
    [FieldInfo("Shorter sequences than this lead on in any case, right or wrong. Usually 5.")]
    public int AlwaysAdvancedToDifficulty { get; set; }

    [BoolDisplay("Short Circuiting", initial: false)]
    [FieldInfo("On: longer sequences come as soon as enough were right. Off: all of one length come first.")]
    public bool ShortCircuiting { get; set; }

    protected override (int First, int Last) Levels => (StartingDifficulty, MaximumDifficulty);

    public override void Initialize()
    {
        base.Initialize();
        (correct, trials, endsWhenItCan) = (0, 0, false);
    }

    protected override bool GoOn(bool isCorrect, bool canEnd)
    {
        if (canEnd && endsWhenItCan) return false;

        trials++;
        if (isCorrect) correct++;
        var isPassed = correct >= MinimumCorrectToAdvance;
        // With 2 trials, 1 needed and the first right, a second trial of this length still comes
        // unless ShortCircuiting is on.
        if (trials < TrialsPerLevel && !(ShortCircuiting && isPassed)) return true;

        if (isPassed) Pass();
        // A level below AlwaysAdvancedToDifficulty leads on unpassed, but without raising the
        // threshold: with 5 set, two mistakes at level 3 lead to 4 and leave the threshold as it
        // was.
        if (isPassed || Difficulty < AlwaysAdvancedToDifficulty)
        {
            (correct, trials) = (0, 0);
            if (Difficulty < MaximumDifficulty)
            {
                Difficulty++;
                return true;
            }
        }
        // Until the least time is over, the last level goes on.
        endsWhenItCan = true;
        return !canEnd;
    }
}

/// <summary>Plays the levels of a list, whatever the answers.</summary>
[PropertyChoiceTitle("Fixed Trials")]
[PropertyChoiceInfo("So many sequences of each length, whatever the answers.")]
public sealed class CorsiFixedAlgorithm : CommonPropertyGroup, ISpanProcedure, IVerifiedGroup
{
    private int[] levels = [];
    private int trial;

    [StringFieldDisplay("Trials", "2, 3, 4, 5, 6, 7, 8, 9, 10")]
    [FieldInfo("The length of each sequence, from 2 to 10, with commas.")]
    public string Trials { get; set; } = "";

    /// <summary>
    /// Can be read from Initialize until SubmitTrialResult returns false; outside that the index
    /// lies beyond the list.
    /// </summary>
    public int Difficulty => levels[trial];

    public int Threshold { get; private set; }

    public void Initialize() => (levels, trial, Threshold) = (Read(), 0, 0);

    public bool SubmitTrialResult(bool isCorrect)
    {
        // Difficulty has to be read before trial moves on, as it would then give the next length.
        if (isCorrect) Threshold = Math.Max(Threshold, Difficulty);
        return ++trial < levels.Length;
    }

    /// <summary>
    /// Read turns a part that is no number into 0, so "2, x, 4" becomes 2, 0, 4. The 0 then fails
    /// here, as long as Shortest is above 0, and one such part rejects the whole list.
    /// </summary>
    public SettingsFault? FindFault() => Read().All(level => level is >= CorsiSequences.Shortest and <= CorsiSequences.Longest)
        ? null
        : $"\"{Trials}\" is no list of levels. Write numbers from {CorsiSequences.Shortest} to {CorsiSequences.Longest}, with commas "
            + "between them.";

    /// <summary>What is no number becomes 0.</summary>
    private int[] Read() => [.. Digits.ToPlain(Trials).Split(',').Select(part => int.TryParse(part, out var level) ? level : 0)];
}
