namespace Quarl.Parameters;

/// <summary>Which kind of template drives a controlled parameter.</summary>
public enum ControlledBasis
{
    FloatingPoint = 0,
    Integer = 1,
    String = 2,
    MAX = 3,
}

[Flags]
public enum StepStatus
{
    Success = 0,
    OutOfBounds = 1,

    /// <summary>The template makes values of another kind.</summary>
    TypeError = 2,
}

/// <summary>A setting that a procedure changes from trial to trial. Its values are numbered by steps; step 0 is the first.</summary>
public interface IControlled : IPropertyGroup
{
    ControlledBasis ControlledBasis { get; }

    /// <summary>Whether this device can present a step that the template has.</summary>
    bool CouldStepTo(int stepNumber, ControlledParameterTemplate template) => true;

    StepStatus StepTo(int stepNumber, ControlledParameterTemplate template);

    /// <summary>The value between two steps, where a threshold mostly lies.</summary>
    double GetPartialStepValue(double stepValue, ControlledParameterTemplate template);

    string GetValueString();

    /// <summary>The unit of the value, for those who read the log; empty without one.</summary>
    string Unit => this.SearchHierarchyForConcreteFieldAttribute("BaseValue")?.Postfix switch
    {
        "cpd" => "cycles per degree",
        "°" => "degrees",
        "π" => "π radians",
        var unit => unit ?? "",
    };

    /// <summary>Whether higher values are harder, or lower ones; null where that depends on the task, or on what else is set.</summary>
    bool? IsHardWhenHigh => null;

    /// <summary>Whether a value leaves nothing to perceive, so that nobody is right any more but by luck.</summary>
    bool IsNothing(double value) => value == 0;

    /// <summary>What the value is like at its end, in the words of whoever perceives it.</summary>
    string NameEnd(bool highest) => highest ? "highest value" : "lowest value";
}
