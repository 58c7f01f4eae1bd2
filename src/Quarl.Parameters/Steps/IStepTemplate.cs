namespace Quarl.Parameters;

/// <summary>The rule behind a number template: which value each step has.</summary>
[PropertyGroupTitle("Step Template")]
[PropertyGroupInfo("Which value each step has.")]
public interface ISimpleStepTemplate<out T> : IPropertyGroup
{
    /// <summary>Prepares for queries with the settings as they are now.</summary>
    void Initialize();

    bool CouldStepTo(int stepNumber);

    T GetValue(int stepNumber);

    double GetPartialValue(double stepNumber);
}

public interface ISimpleDoubleStepTemplate : ISimpleStepTemplate<double>;

public interface ISimpleIntStepTemplate : ISimpleStepTemplate<int>;
