using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>Harder targets are to be more like the standards. This finds steps that lead elsewhere, or not far enough, and says what to change.</summary>
/// <param name="template">What leads the value.</param>
/// <param name="standard">The value of the standards.</param>
/// <param name="start">The step of the first target.</param>
/// <param name="end">The last step of whoever is always right.</param>
internal sealed class StepsToStandards(ControlledParameterTemplate template, double standard, int start, int end)
{
    private const string BeginsAtStandards = "The first target sounds like the standards";

    /// <summary>Between the first target and the standards, fewer even steps find no threshold, and more take long.</summary>
    private const int FewestSteps = 5, MostSteps = 20;

    /// <summary>The hardest difference of a run is to be so much smaller than the first.</summary>
    private const double Range = 64;

    private readonly double begin = template.GetThresholdValue(start);
    private readonly int stepsInRun = end - start;
    private readonly INumberParameterTemplate values = (INumberParameterTemplate)template;
    private readonly SimpleDoubleExponentialSteps? exponential = ((INumberParameterTemplate)template).StepRule as SimpleDoubleExponentialSteps;

    private readonly double? evenStep = ((INumberParameterTemplate)template).StepRule switch
    {
        SimpleDoubleLinearSteps steps => Math.Abs(steps.BaseStepSize),
        SimpleIntLinearSteps steps => Math.Abs(steps.BaseStepSize),
        _ => null,
    };

    private enum Fault
    {
        None,

        /// <summary>The first target has what the standards have.</summary>
        BeginsThere,
        GoesPast,
        LeadsAway,

        /// <summary>Even the hardest target is far from the standards.</summary>
        EndsBefore,
    }

    public static async Task<string?> FindFault(RehearsedTest test)
    {
        // To present all values in any order has no direction, nor has a single one.
        if (!test.NeedsDifference || test.Trials.Count == 1 || test.Settings.TaskConfiguration.GetAlgorithm() is ConstantStimulusAlgorithm) return null;
        var (first, hardest) = (test.Trials[0], test.Trials.MaxBy(trial => trial.Steps.Sum())!);
        var templates = test.BeginRun().Templates;
        // Whoever begins at the standards can still come to easier steps, unless all of them lie behind a limit.
        var getsEasier = test.Trials.Exists(trial => !trial.AreEqual) || templates.TrueForAll(template => template.HasStep(template.Step));
        if (first.AreEqual && hardest.AreEqual && getsEasier) return null;

        List<List<int>> best = [first.Steps, .. test.FindStepsOfTheBest()];
        foreach (var (place, template) in templates.Index())
        {
            var (start, last, farthest) = (first.Steps[place], hardest.Steps[place], best.Max(steps => steps[place]));
            var easiest = template.GetThresholdValue(test.Trials.Min(trial => trial.Steps[place]));
            foreach (var standard in template.ControlledParameter.FindStandards().Distinct())
            {
                StepsToStandards steps = new(template, standard, start, farthest);
                // Whoever begins with the hardest target finds a threshold among the easier ones, if these are much farther from the standards.
                var distance = Math.Abs(template.GetThresholdValue(start) - standard);
                if (farthest == start && distance < Math.Abs(easiest - standard) / 2 && !steps.ConvergesElsewhere()) continue;
                // Where a limit lets nothing get harder than the first trial, an easier step shows where it leads.
                var from = template.GetThresholdValue(start == last ? start - 1 : start);
                var fault = steps.FindFault(from, template.GetThresholdValue(last));
                if (fault != Fault.None && await test.EqualsStandards(place, standard)) return $"{steps.Describe(fault)} {steps.Advise(fault)}";
            }
        }
        // Standards can also lack what the target has.
        return first.AreEqual ? $"{BeginsAtStandards}, so none can be harder. Choose another Base Value within its limits, so that the steps lead towards them." : null;
    }

    /// <param name="from">The first value.</param>
    /// <param name="to">The last value of somebody who slips now and then.</param>
    private Fault FindFault(double from, double to)
    {
        var farthest = template.GetThresholdValue(end);
        return begin == standard ? Fault.BeginsThere
            : IsBetween(standard, from, to) || IsBetween(standard, from, farthest) ? Fault.GoesPast
            : Math.Abs(to - standard) > Math.Abs(from - standard) ? Fault.LeadsAway
            : ConvergesElsewhere() || Math.Abs(farthest - standard) > Math.Abs(begin - standard) / 2 && !IsPractice() ? Fault.EndsBefore
            : Fault.None;
    }

    /// <summary>
    /// Whether the steps get smaller towards another value than that of the standards, and end there, or at a limit after a few. Ratios lead
    /// towards 0, and come close to the standards all the same.
    /// </summary>
    private bool ConvergesElsewhere()
    {
        if (exponential is null || exponential.ConvergenceValue == standard) return false;
        // Whoever begins at the last value that the steps can reach means it.
        if (template.GetThresholdValue(double.PositiveInfinity) == begin) return false;
        if (IsBetween(exponential.ConvergenceValue, begin, standard)) return true;
        var first = template.FindPresented(start);
        var harder = Enumerable.Range(1, FewestSteps).TakeWhile(step => template.HasStep(first + step)).Count();
        return harder < FewestSteps && !IsPractice()
            && Math.Abs(template.GetThresholdValue(first + harder) - standard) > Math.Abs(begin - standard) / 4;
    }

    /// <summary>Whether the run is too short to come near the standards with any usual steps. Then it is to find no threshold.</summary>
    private bool IsPractice() => HasHarderSteps() && stepsInRun <= FewestSteps;

    private bool HasHarderSteps() => template.HasStep(end + 1);

    private static bool IsBetween(double value, double one, double other) => Math.Min(one, other) < value && value < Math.Max(one, other);

    private string Describe(Fault fault)
    {
        var title = template.GetAdaptiveTemplateTitle();
        var others = $"what the standards have ({$"{standard} {template.ControlledParameter.Unit}".Trim()})";
        return fault switch
        {
            Fault.BeginsThere => $"{BeginsAtStandards}: \"{title}\" begins with {others}.",
            Fault.GoesPast => $"\"{title}\" goes past {others}, and then it gets easier again.",
            Fault.LeadsAway => $"\"{title}\" leads away from {others}, so it gets easier after right answers.",
            _ => $"\"{title}\" doesn't come near {others}, so whoever notices more gets no better result.",
        };
    }

    /// <summary>Whoever does just what it says has steps from what is easy to tell from the standards to what is hardly.</summary>
    private string Advise(Fault fault)
    {
        if (exponential is null && evenStep is null) return AdviseOnList();
        var needsOtherValues = fault == Fault.EndsBefore ? !template.HasStep(start) || !HasHarderSteps() : !HasEvenSteps();
        if (fault == Fault.BeginsThere || !CanBeginHere() || needsOtherValues)
        {
            return AdviseOnBegin(fault) + (fault == Fault.BeginsThere && template.ControlledParameter is IGapDuration
                ? " If the standards are to have no gap, set their value to 0 instead." : "");
        }
        var limit = $"its {(begin > standard ? "Minimum" : "Maximum")} to {standard}";
        return fault switch
        {
            Fault.GoesPast => $"Set {limit}.",
            // The switch comes last: it may be enough for the mark to go away.
            Fault.LeadsAway => $"Set {limit}, and switch \"Decrease Value On Step Down\" {(begin > standard ? "on" : "off")}.",
            _ => $"Set larger steps, with {NameLargerSteps()}, and set {limit}.",
        };
    }

    /// <summary>Whether steps from the first value can lead to the standards, when their direction, their limit and their size are right.</summary>
    private bool CanBeginHere()
    {
        if (exponential is not null && exponential.ConvergenceValue != standard) return false;
        // Limits that are far away belong to other standards.
        var (lowest, highest) = values.FindRange()!.Value;
        return Math.Abs(Math.Clamp(standard, lowest, highest) - standard) <= Math.Abs(begin - standard) / 2;
    }

    /// <summary>Whether there are neither too few even steps between the first value and the standards nor too many. Others fit themselves.</summary>
    private bool HasEvenSteps()
    {
        var steps = Math.Abs(begin - standard) / evenStep;
        return steps is null || steps >= FewestSteps && steps <= MostSteps && (stepsInRun == 0 || steps <= stepsInRun);
    }

    private string AdviseOnBegin(Fault fault)
    {
        // Where all steps lie behind a limit, the values themselves have no direction.
        var isFalling = exponential?.DecreaseParameter ?? values.IsFalling;
        // The task may take only one side for right: that of a first target which could begin there.
        var isAbove = fault == Fault.LeadsAway && CanBeginHere() ? begin > standard
            : HasRoom(isAbove: isFalling) ? isFalling : !isFalling;
        var turn = isAbove == isFalling ? "" : $"Switch \"Decrease Value On Step Down\" {(isAbove ? "on" : "off")}. ";
        var (limit, other, direction) = isAbove ? ("Minimum", "Maximum", "higher") : ("Maximum", "Minimum", "lower");
        var ends = exponential is null || exponential.ConvergenceValue == standard ? limit : $"Convergence Value and its {limit}";
        // Even steps take long from far away.
        var (distance, size) = exponential is not null ? ("easy", "") : ("just easy", $" A good Step Size is a tenth of the difference between Base Value and {limit}.");
        return $"{turn}Set its {ends} to {standard}. Its Base Value must be {direction}, and {distance} to tell from that, and its {other} {direction} still.{size}";
    }

    /// <summary>Whether the value can lie on a side of the standards at all. A gap can't be shorter than none.</summary>
    private bool HasRoom(bool isAbove) => template.ControlledParameter.SearchHierarchyForConcreteFieldAttribute("BaseValue") switch
    {
        NumberDisplayAttribute<double> field => isAbove ? standard < field.Maximum : standard > field.Minimum,
        NumberDisplayAttribute<int> field => isAbove ? standard < field.Maximum : standard > field.Minimum,
        _ => true,
    };

    private string AdviseOnList()
    {
        // A list in the wrong order begins near the standards. Any other has come down, or up, to those of before.
        var end = template.GetThresholdValue(int.MaxValue);
        var isAbove = Math.Abs(begin - standard) < Math.Abs(end - standard) / 2 ? begin > standard : values.IsFalling;
        if (!HasRoom(isAbove)) isAbove = !isAbove;
        return $"List only values {(isAbove ? "above" : "below")} {standard}: first one that is easy to tell from it, and then ever closer ones.";
    }

    /// <summary>Those with which whoever is always right comes close to the standards, and has some trials left there.</summary>
    private string NameLargerSteps()
    {
        if (exponential is null) return $"a \"Step Size\" of {1.2 * Math.Abs(begin - standard) / stepsInRun:0.##} or more";
        // No field takes less than one step for a factor, so a small factor has to grow.
        return FindStepsFor(exponential.BaseMajorFactor) is >= 1 and var steps ? $"\"Steps To Major Factor\" at {steps} or less"
            : $"a \"Major Factor\" of 2 and \"Steps To Major Factor\" at {FindStepsFor(2)} or less";

        double FindStepsFor(double factor) => Math.Round(stepsInRun * Math.Abs(Math.Log(factor)) / Math.Log(Range), 1);
    }
}
