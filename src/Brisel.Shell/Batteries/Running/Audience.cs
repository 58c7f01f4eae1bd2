using Quarl.IO;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Those participants who have come by the same branches of a battery. Without any branch, it is everybody.</summary>
internal sealed class Audience(params Branch[] branches)
{
    /// <summary>From the outermost to the innermost.</summary>
    public Branch[] Branches => branches;

    /// <summary>Those of them who come by another branch, too.</summary>
    public Audience On(params Branch[] more) => new([.. branches, .. more]);

    /// <summary>Whether all of the others are among them.</summary>
    public bool Includes(Audience others) => Array.TrueForAll(branches, others.Branches.Contains);

    /// <summary>Whether each participant is in one of the two at most.</summary>
    public bool Excludes(Audience others) => branches.Any(mine => others.Branches.Any(theirs => mine.Fork == theirs.Fork && mine != theirs));
}

/// <summary>The condition on which a stage waits.</summary>
/// <param name="Fork">
/// The variables that decide. Different conditions that decide by the same variables are taken for the branches of a fork.
/// </param>
internal sealed record Branch(string Fork, string Condition)
{
    /// <summary>With what the variable is compared, and whether it must be the same.</summary>
    public (string Text, bool RunsOnEquality)? Comparison { get; private init; }

    /// <param name="asked">What the stage's condition decides by.</param>
    /// <returns>Null for a stage that is for everybody who comes to it.</returns>
    public static Branch? Of(BatteryStageInfo stage, InputRectificationContainer asked)
    {
        var fork = string.Join(", ", asked.UnsatisfiedVariables.Order());
        // A loop is played at least once.
        if (stage is ConditionalSubBatteryStageInfo { LoopBattery: false, AlwaysRuns: false } sub) return new(fork, sub.ScriptText);
        if (stage.Condition is null or NoStagePrecursor) return null;
        return new(fork, stage.Condition.Serialize().ToJsonText())
        {
            Comparison = stage.Condition is StringComparisonStagePrecursor comparison && asked.UnsatisfiedVariables.Count == 1
                ? ((comparison.ValueAKey == "" ? comparison.ValueA : comparison.ValueB) ?? "", comparison.RunOnEquality)
                : null,
        };
    }

    /// <summary>Whether those go there who have given an answer. Where nobody can know, they may.</summary>
    public bool IsFor(string answer) => Comparison is not var (compared, runsOnEquality) || answer == compared == runsOnEquality;
}
