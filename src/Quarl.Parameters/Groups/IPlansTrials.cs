namespace Quarl.Parameters;

/// <summary>Settings that decide how many trials there are. Their form says it.</summary>
public interface IPlansTrials : IPropertyGroup
{
    /// <summary>Those that count, without practice.</summary>
    long CountTrials();
}

public static class TrialPlans
{
    /// <summary>"These settings make 64 trials."; nothing where that can't be known.</summary>
    public static string DescribeTrials(this IPropertyGroup group) => group is not IPlansTrials plan || group.TakesVariables() ? ""
        : plan.CountTrials() == 1 ? "These settings make 1 trial."
        : $"These settings make {plan.CountTrials()} trials.";
}
