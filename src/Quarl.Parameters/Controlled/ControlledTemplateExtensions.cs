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
}
