using System.Numerics;
using Quarl.Mathematics;
using Quarl.Parameters.Exceptions;

namespace Quarl.Parameters;

/// <summary>Step n has the n-th value of a list.</summary>
public abstract class SimpleListSteps<T> : StimulusPropertyGroup, ISimpleStepTemplate<T>
    where T : struct, INumber<T>
{
    private static readonly char[] Separators = [',', ' ', '\n', '\r'];
    private T[] values = [];

    [DisplayInputField]
    public string ValueList { get; set; } = "";
    [DisplayInputFieldKey] public string ValueListKey { get; set; } = "";

    public void Initialize()
    {
        values = Array.ConvertAll(ValueList.Split(Separators, StringSplitOptions.RemoveEmptyEntries), value => T.Parse(value, null));
        if (values.Length == 0)
        {
            throw new ParameterizedCompositionException("A list of steps needs at least one value.", this.GetFaultPath());
        }
    }

    public bool CouldStepTo(int stepNumber) => 0 <= stepNumber && stepNumber < values.Length;

    public T GetValue(int stepNumber) => values[GeneralMath.Clamp(stepNumber, 0, values.Length - 1)];

    /// <summary>The value of the nearest step: between two entries of a list lies nothing.</summary>
    public double GetPartialValue(double stepNumber) =>
        double.IsNaN(stepNumber) ? stepNumber
        : double.CreateChecked(GetValue(int.CreateSaturating(Math.Round(stepNumber))));
}

[PropertyChoiceTitle("List")]
[StringFieldDisplay("ValueList", "Values", "1.0, 2.0, 3.0")]
public sealed class SimpleDoubleListSteps : SimpleListSteps<double>, ISimpleDoubleStepTemplate;

[PropertyChoiceTitle("List")]
[StringFieldDisplay("ValueList", "Values", "1, 2, 3")]
public sealed class SimpleIntListSteps : SimpleListSteps<int>, ISimpleIntStepTemplate;
