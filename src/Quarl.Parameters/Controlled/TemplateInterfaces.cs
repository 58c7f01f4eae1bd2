namespace Quarl.Parameters;

/// <summary>Turns step numbers into the values of a controlled parameter.</summary>
public interface IParameterTemplate<out T>
{
    /// <summary>Whether the step's value lies within the template's bounds, and within what can be presented.</summary>
    bool CouldStepTo(int stepNumber);

    /// <summary>The step's value, or the nearest within the bounds.</summary>
    T GetValue(int stepNumber);
}

public interface INumberParameterTemplate
{
    /// <summary>The rule that somebody has chosen for the steps.</summary>
    IPropertyGroup StepRule { get; }

    /// <summary>Whether harder steps have lower values.</summary>
    bool IsFalling { get; }

    /// <summary>The value at a fractional step.</summary>
    double GetPartialValue(double stepNumber);

    /// <summary>The lowest and the highest value of all steps; null where only the run will tell.</summary>
    (double Lowest, double Highest)? FindRange();

    double GetThresholdEstimate();
}

public interface IDoubleParameterTemplate : IParameterTemplate<double>, INumberParameterTemplate;

public interface IIntParameterTemplate : IParameterTemplate<int>, INumberParameterTemplate;

public interface IStringParameterTemplate : IParameterTemplate<string>
{
    string GetOutput();
}
