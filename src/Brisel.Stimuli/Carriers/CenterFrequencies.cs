using Quarl.Parameters;

namespace Brisel.Stimuli;

[PropertyGroupTitle("Center Frequency")]
[PropertyGroupInfo("The middle of the band.")]
public interface ICenterFrequency : IPropertyGroup
{
    /// <summary>Hertz.</summary>
    double GetCenterFrequency(bool target);
}

[DoubleFieldDisplay("Value", "Frequency", 1000, 0, 100000, "Hz")]
[DoubleFieldDisplay("StandardValue", "Standard Frequency", 1000, 0, 100000, "Hz")]
public sealed class FixedCenterFrequency : SimpleDoubleValueStore, ICenterFrequency
{
    public double GetCenterFrequency(bool target) => GetValue(target);
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Interval, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Center Frequency Lower Bound", 900, 1, 100000, "Hz")]
[DoubleFieldDisplay("UpperBound", "Center Frequency Upper Bound", 1111, 1, 100000, "Hz")]
[DoubleFieldDisplay("CentralValue", "Center Frequency Central Value", 1000, 1, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadius", "Center Frequency Roving Radius", 100, 0, 100000, "Hz")]
[DoubleFieldDisplay("RovingRadialFactor", "Center Frequency Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingCenterFrequency : RandomizingDoubleProperty, ICenterFrequency
{
    public double GetCenterFrequency(bool target) => DoubleValue;
}
