using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Options that a configuration stage puts in force for the rest of its battery.</summary>
[PropertyGroupTitle("Battery Stage Type", "BatteryStageType")]
[PropertyGroupInfo("The type of battery stage to configure.")]
public interface IBatteryStageConfiguration : IPropertyGroup
{
    /// <summary>What the options are for.</summary>
    string BatteryStageName { get; }
}
