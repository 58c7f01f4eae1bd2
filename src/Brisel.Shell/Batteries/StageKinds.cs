using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>The kinds of stages that the program knows. It lists them once, at its start, in the order that people see.</summary>
public static class StageKinds
{
    /// <summary>Lets batteries hold stages of these classes.</summary>
    public static void Offer(params IEnumerable<Type> kinds) => OpenChoices.Offer<BatteryInfo>(nameof(BatteryInfo.Stages), kinds);

    /// <summary>Lets editors add stages of these classes, as far as this version can run them.</summary>
    public static void OfferNew(params IEnumerable<Type> kinds) => OpenChoices.Offer<CreateNewBatteryStageInfo>(
        nameof(CreateNewBatteryStageInfo.Stage), kinds.Where(kind => !kind.IsAssignableTo(typeof(UnavailableStageInfo))));

    /// <summary>Lets configuration stages hold groups of these classes.</summary>
    public static void OfferConfigurations(params IEnumerable<Type> kinds) =>
        OpenChoices.Offer<ConfigurationStageInfo>(nameof(ConfigurationStageInfo.BatteryStageConfiguration), kinds);
}
