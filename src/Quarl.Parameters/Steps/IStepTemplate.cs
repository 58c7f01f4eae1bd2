namespace Quarl.Parameters;

/// <summary>The rule behind a number template: which value each step has.</summary>
[PropertyGroupTitle("Step Template")]
[PropertyGroupInfo("Which value each step has.")]
public interface ISimpleStepTemplate<out T> : IQualifiedGroup
{
    /// <summary>Prepares for queries with the settings as they are now.</summary>
    void Initialize();

    bool CouldStepTo(int stepNumber);

    T GetValue(int stepNumber);

    double GetPartialValue(double stepNumber);

    /// <summary>Who sets the steps learns here what this device makes of them.</summary>
    string? IQualifiedGroup.FindReservation() =>
        (this.GetAbove<ControlledParameterTemplate>()?.ControlledParameter as IQualifiedGroup)?.FindReservation();
}

public interface ISimpleDoubleStepTemplate : ISimpleStepTemplate<double>;

public interface ISimpleIntStepTemplate : ISimpleStepTemplate<int>;
