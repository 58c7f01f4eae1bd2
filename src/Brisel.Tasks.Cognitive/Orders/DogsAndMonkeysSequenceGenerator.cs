using Quarl.Mathematics;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The trials of both countermanding tasks, and their order. A target asks for an answer on its own side, a non-target for one on
/// the other side.
/// </summary>
public static class DogsAndMonkeysSequenceGenerator
{
    private static readonly int[] LongestRuns = [3, 4, 6];

    public enum Stim { TargetLeft, TargetRight, NonTargetLeft, NonTargetRight }

    extension(Stim stim)
    {
        public bool IsTarget => stim is Stim.TargetLeft or Stim.TargetRight;

        public Direction Side => stim is Stim.TargetRight or Stim.NonTargetRight ? Direction.Right : Direction.Left;

        /// <summary>The right answer.</summary>
        public Direction Answer => stim.IsTarget == (stim.Side == Direction.Right) ? Direction.Right : Direction.Left;
    }

    /// <summary>
    /// An order in which neither a side nor a type comes more than three times in a row; if that can't be, four times, six times,
    /// or as often as it must.
    /// </summary>
    public static List<Stim> GenerateStimList(int targetLeft, int targetRight, int nonTargetLeft, int nonTargetRight) =>
        [.. new Generator(targetLeft, targetRight, nonTargetLeft, nonTargetRight).GenerateFullList()!.Select(type => (Stim)type)];

    private sealed class Generator(params int[] counts) : ElementTypeSequenceGenerator(counts)
    {
        protected override bool InitializeAttempt(int attemptNumber)
        {
            base.InitializeAttempt(attemptNumber);
            if (attemptNumber >= LongestRuns.Length) return true;
            LimitRuns(LongestRuns[attemptNumber], type => ((Stim)type).Side);
            LimitRuns(LongestRuns[attemptNumber], type => ((Stim)type).IsTarget);
            return true;
        }
    }
}
