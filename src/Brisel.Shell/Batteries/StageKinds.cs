using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>The kinds of stages that the program knows. It lists them once, at its start.</summary>
public static class StageKinds
{
    /// <summary>Lets batteries hold stages of these classes.</summary>
    public static void Offer(params IEnumerable<Type> kinds) => OpenChoices.Offer<BatteryInfo>(nameof(BatteryInfo.Stages), kinds);

    /// <summary>Lets configuration stages hold groups of these classes.</summary>
    public static void OfferConfigurations(params IEnumerable<Type> kinds) =>
        OpenChoices.Offer<ConfigurationStageInfo>(nameof(ConfigurationStageInfo.BatteryStageConfiguration), kinds);
}
