namespace Quarl.Parameters;

/// <summary>How a procedure moves its first source by the answers. What can find nothing that way is told here, for all procedures and tasks.</summary>
/// <param name="StepsUp">The smallest step towards easy; 0 where there is none.</param>
/// <param name="StepsDown">The smallest step towards hard.</param>
internal sealed record Search(int StepsUp, int StepsDown)
{
    /// <summary>Whoever perceives nothing takes hundreds of trials to get farther than this towards easy.</summary>
    private const int MostStepsUp = 300;

    /// <summary>Nearer limits end the test in time, and leave room for all thresholds.</summary>
    private const int EnoughStepsUp = 100;

    /// <summary>Whoever perceives nearly all takes hundreds of trials, in most procedures, to get farther than this towards hard.</summary>
    private const int MostMovesDown = 150;

    /// <summary>So many lead them there in time, and still tell thresholds apart.</summary>
    private const int EnoughMovesDown = 50;

    /// <summary>How many steps the search goes towards hard with each move, as long as nothing was too hard.</summary>
    public int FirstStepsDown { get; init; } = StepsDown;

    /// <summary>Whether only the answers end it, and not a number of trials or the clock.</summary>
    public bool IsOpenEnded { get; init; }

    /// <summary>Whether the first and the last of the values can be thresholds, too.</summary>
    public bool FindsEnds { get; init; }

    /// <summary>What keeps the procedure from finding anything, whatever it leads; null when nothing does.</summary>
    public string? Flaw { get; init; }

    /// <summary>How likely somebody who is right so often takes it up next, or down; null where lucky guesses are taken off.</summary>
    public Func<double, (double Up, double Down)>? Chances { get; init; }

    public SettingsFault? FindFault(AlgorithmBase procedure)
    {
        if (procedure.GetRoot(true) is not IControlledTask task) return null;
        ControlledParameterTemplate[] led = [.. procedure.FindLed(source: 0)];
        var reason = led.Length > 0
            ? Flaw ?? led.Select(template => FindFault(task, template, isAlone: led.Length == 1)).FirstOrDefault(fault => fault is not null)
                ?? FindLuck(task.GuessRate) ?? FindLongWay(led)
            // What waits for its controller, or for any sound, says so itself.
            : IsOpenEnded && (task as IVerifiedGroup)?.FindFault() is null ? "Nothing gets harder or easier with the answers, so the test may never end. Let a value be \"Controlled\", or choose \"Fixed Presentation\"."
            : null;
        return reason is null ? null : new(reason) { LetsRun = true };
    }

    private string? FindFault(IControlledTask task, ControlledParameterTemplate template, bool isAlone)
    {
        if (!template.TryInitialize()) return null;
        var (title, parameter) = (template.GetAdaptiveTemplateTitle(), template.ControlledParameter);
        if (!template.HasStep(0))
        {
            // From a start beyond the limits, a run comes to the steps between them, if there are any.
            return template.HasStep(template.FindPresented(0)) ? null
                : $"No step of \"{title}\" lies between its Minimum and its Maximum, so it never changes. Set another Base Value, or other limits.";
        }
        var rise = template.GetThresholdValue(double.PositiveInfinity) - template.GetThresholdValue(double.NegativeInfinity);
        // What somebody lets rise beside other values may make up for them: more time for harder trials, say.
        if ((rise < 0 || rise > 0 && isAlone) && parameter.IsHardWhenHigh == (rise < 0))
        {
            var (change, remedy, state) = rise < 0 ? ("lower", "rise", "off") : ("higher", "fall", "on");
            return $"\"{title}\" gets {change} after right answers, and that is easier. Let it {remedy}: "
                + (template is INumberParameterTemplate { StepRule: SimpleDoubleListSteps or SimpleIntListSteps }
                    ? "list its values the other way round."
                    : $"switch \"Decrease Value On Step Down\" {state}.");
        }
        if (!HasRoom(template))
        {
            return $"\"{title}\" has too few steps to get harder and easier. "
                + (ConvergesElsewhere(template) ? "Set its Convergence Value to what the standards have." : "Give it smaller steps, or wider limits.");
        }
        if (!IsOpenEnded) return null;
        var isFalling = template is INumberParameterTemplate { IsFalling: true };
        // Whatever gets smaller by halves is still within its limits after so many steps.
        if (template.CouldStepTo(int.MaxValue) && template.GetThresholdValue(int.MaxValue) is var last
            && !parameter.IsNothing(last) && !parameter.FindStandards().Contains(last))
        {
            return $"\"{title}\" comes ever closer to {last:0.###}, and never gets there. For whoever is right even then, the test doesn't end. "
                + $"Set a {(isFalling ? "Minimum above" : "Maximum below")} that value.";
        }
        return !template.CouldStepTo(-MostStepsUp - 1) || TurnsByLuck(task.GuessRate) ? null
            : $"\"{title}\" can get easier more than {MostStepsUp} times, so the test hardly ends for whoever notices nothing. "
                + $"Set a {(isFalling ? "Maximum" : "Minimum")} of {template.GetThresholdValue(-EnoughStepsUp):0.###}, or larger steps.";
    }

    /// <summary>
    /// Whether harder values lead towards the standards, which lie behind the limit, and yet the steps get smaller towards another value: that of
    /// earlier standards, mostly.
    /// </summary>
    private static bool ConvergesElsewhere(ControlledParameterTemplate template) =>
        template is INumberParameterTemplate { StepRule: SimpleDoubleExponentialSteps steps }
        && template.ControlledParameter.FindStandards().ToArray() is { Length: > 0 } standards
        && Array.TrueForAll(
            standards,
            standard => standard != steps.ConvergenceValue && (steps.DecreaseParameter ? standard <= steps.Minimum : standard >= steps.Maximum));

    /// <summary>Says where the steps are so small that good answers hardly ever lead to what is hard.</summary>
    private string? FindLongWay(ControlledParameterTemplate[] led)
    {
        var farthest = (MostMovesDown + 1) * FirstStepsDown;
        // Where one of its values ends, a procedure leads none of them any farther.
        if (!IsOpenEnded || !led.All(template => template.TryInitialize() && IsOnEvenWay(template, farthest))) return null;
        var (template, first) = (led[0], led[0].GetThresholdValue(0));
        var ends = template.ControlledParameter.FindStandards().Append(template.GetThresholdValue(double.PositiveInfinity));
        var way = ends.Min(end => Math.Abs(end - first));
        return $"\"{template.GetAdaptiveTemplateTitle()}\" can get harder more than {MostMovesDown} times, "
            + "so the test takes very long for whoever notices nearly all. "
            + $"Set a \"Step Size\" of {RoundUp(way / EnoughMovesDown / FirstStepsDown)}, or more.";
    }

    /// <summary>
    /// Whether equal steps lead as far as that, and past no value of the standards: nothing is harder to tell from them than that.
    /// Steps that lead away from them are another fault.
    /// </summary>
    private static bool IsOnEvenWay(ControlledParameterTemplate template, int step)
    {
        var (first, last) = (template.GetThresholdValue(0), template.GetThresholdValue(step));
        return template is INumberParameterTemplate { StepRule: SimpleDoubleLinearSteps or SimpleIntLinearSteps }
            && template.CouldStepTo(step)
            && template.ControlledParameter.FindStandards().All(standard => (standard - last) * (last - first) >= 0);
    }

    /// <summary>The next number that has a single digit other than 0.</summary>
    private static decimal RoundUp(double value)
    {
        var unit = Math.Pow(10, Math.Floor(Math.Log10(value)));
        return (decimal)(Math.Ceiling(value / unit - 1e-9) * unit);
    }

    /// <summary>Whether guesses turn the search often enough to end it for whoever perceives nothing. Scans need several hits of eleven for that.</summary>
    private bool TurnsByLuck(double guessRate) => Chances?.Invoke(guessRate) is var (_, down) ? down > 0.015 : guessRate > 0.1;

    private string? FindLuck(double guessRate) => Chances?.Invoke(guessRate) is var (up, down) && down > 0 && down * StepsDown >= up * StepsUp
        ? "Whoever only guesses may get a threshold, too. Ask for more right answers before it gets harder, or for larger steps up."
        : null;

    /// <summary>Whether there is a threshold to find between the limits of a value: a step from which it can get harder as well as easier.</summary>
    private bool HasRoom(ControlledParameterTemplate template)
    {
        HashSet<int> steps = [];
        for (var step = 0; steps.Add(step);)
        {
            var (easier, harder) = (template.HasStep(step - StepsUp), template.HasStep(step + StepsDown));
            if (easier == harder) return easier;
            step += easier ? -StepsUp : StepsDown;
        }
        return FindsEnds;
    }
}
