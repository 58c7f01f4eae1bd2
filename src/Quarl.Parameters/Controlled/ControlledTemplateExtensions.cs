using System.Numerics;
using Quarl.Host;

namespace Quarl.Parameters;

public static class ControlledTemplateExtensions
{
    /// <summary>What a template arrived at, as text for reports.</summary>
    public static string GetThresholdEstimate(this ControlledParameterTemplate template)
    {
        switch (template)
        {
            case INumberParameterTemplate number:
                return number.GetThresholdEstimate().ToString();
            case IStringParameterTemplate text:
                return text.GetOutput();
            default:
                Log.Error($"Parameter Template Type not supported: {template}");
                return "";
        }
    }

    /// <summary>The values that standards may have where the target has the controlled one. A target with the same can't be told from them.</summary>
    public static IEnumerable<double> FindStandards(this IControlled parameter)
    {
        return parameter.GetAll<SplitStandardBehavior<double>>().Select(standard => standard.StandardValue)
            .Concat(FindValues<double>()).Concat(FindValues<int>());

        IEnumerable<double> FindValues<T>() where T : struct, INumber<T> =>
            from other in parameter.GetRoot(true).GetAll<SimpleValueStore<T>>()
            where other.GetGroupAttribute()?.Title == parameter.GetGroupAttribute()?.Title
            select double.CreateChecked(other.Value);
    }
}
