namespace Quarl.Parameters;

/// <summary>
/// Declares on a class all the fields that a number of one kind has. A field that also has a display of its own is shown as that says.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public abstract class NumberDisplaysAttribute : Attribute
{
    internal abstract IEnumerable<FieldDisplayAttribute> Displays { get; }
}

/// <summary>A number that is drawn from a range. The range has a middle and a radius, or a lower and an upper end.</summary>
public sealed class RovingDisplayAttribute(
    string title, double central, double radius, double lower, double upper, double minimum, double maximum, string postfix = "")
    : NumberDisplaysAttribute
{
    internal override IEnumerable<FieldDisplayAttribute> Displays =>
    [
        new DoubleFieldDisplayAttribute("LowerBound", $"{title} Lower Bound", lower, minimum, maximum, postfix),
        new DoubleFieldDisplayAttribute("UpperBound", $"{title} Upper Bound", upper, minimum, maximum, postfix),
        new DoubleFieldDisplayAttribute("CentralValue", $"{title} Central Value", central, minimum, maximum, postfix),
        new DoubleFieldDisplayAttribute("RovingRadius", $"{title} Roving Radius", radius, 0, maximum, postfix),
        new DoubleFieldDisplayAttribute("RovingRadialFactor", $"{title} Roving Radial Factor", 2, 1, 100000),
    ];
}

/// <inheritdoc cref="RovingDisplayAttribute"/>
public sealed class RovingIntDisplayAttribute(
    string title, int central, int radius, int lower, int upper, int minimum, int maximum, string postfix = "")
    : NumberDisplaysAttribute
{
    internal override IEnumerable<FieldDisplayAttribute> Displays =>
    [
        new IntFieldDisplayAttribute("LowerBound", $"{title} Lower Bound", lower, minimum, maximum, postfix),
        new IntFieldDisplayAttribute("UpperBound", $"{title} Upper Bound", upper, minimum, maximum, postfix),
        new IntFieldDisplayAttribute("CentralValue", $"{title} Central Value", central, minimum, maximum, postfix),
        new IntFieldDisplayAttribute("RovingRadius", $"{title} Roving Radius", radius, 0, maximum, postfix),
    ];
}

/// <summary>A number that a procedure steps, from its first value towards another, and never beyond its lowest and highest one.</summary>
public sealed class ControlledDisplayAttribute(
    string title, double first, double lowest, double highest, double step, double towards, double minimum, double maximum, string postfix = "")
    : NumberDisplaysAttribute
{
    /// <summary>The value of the presentations that aren't the target, where they have one of their own.</summary>
    public double Standard { get; init; } = double.NaN;

    internal override IEnumerable<FieldDisplayAttribute> Displays
    {
        get
        {
            yield return Value("BaseValue", $"Base {title}", first);
            if (!double.IsNaN(Standard)) yield return Value("StandardValue", $"Standard {title}", Standard);
            yield return Value("Min", $"Minimum {title}", lowest);
            yield return Value("Max", $"Maximum {title}", highest);
            yield return Value("ConvergenceValue", $"Convergence {title}", towards);
            yield return new DoubleFieldDisplayAttribute("BaseStepSize", "Base Step Size", step, 0, maximum, postfix);
            yield return new DoubleFieldDisplayAttribute("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 10000);
            yield return new DoubleFieldDisplayAttribute("BaseMajorFactor", "Base Major Factor", 2, 1, 100000);
        }
    }

    private DoubleFieldDisplayAttribute Value(string fieldName, string displayTitle, double initial) =>
        new(fieldName, displayTitle, initial, minimum, maximum, postfix);
}
