using System.Collections.Concurrent;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A kind of stage: the class of its settings, or only its names while this version lacks the task.</summary>
public sealed record StageKind(string Title, string StoredName, Type? Settings)
{
    /// <summary>Makes the panel in which the stage is played, where the kind brings one.</summary>
    public Func<ModePanel>? CreatePanel { get; private init; }

    /// <summary>A task: its settings, and the panel that <see cref="BaseBatteryStageRunner.Show{TStage}(TStage)"/> opens for them.</summary>
    public static StageKind Of<TStage, TPanel>() where TStage : BatteryStageInfo where TPanel : StagePanel<TStage>, new() =>
        Of<TStage>() with { CreatePanel = () => new TPanel() };

    /// <summary>A stage without a window, or one that the shell itself plays: see <see cref="ShellScreens"/>.</summary>
    public static StageKind Of<TStage>() where TStage : BatteryStageInfo =>
        new(typeof(TStage).GetSelectionTitle(), typeof(TStage).GetSelectionSerializationName(), typeof(TStage));

    /// <summary>The name of the window in which stages of a class are played.</summary>
    internal static string WindowOf<TStage>() where TStage : BatteryStageInfo => typeof(TStage).GetSelectionSerializationName();

    public static StageKind Missing(string title, string storedName) => new(title, storedName, null);
}

/// <summary>What batteries can be made of. The program lists it once, at its start, in the order that people see.</summary>
public static class StageKinds
{
    private static readonly ConcurrentDictionary<string, string> Titles = new();

    /// <summary>Lets batteries hold stages of these kinds.</summary>
    public static void Offer(params IEnumerable<StageKind> kinds)
    {
        OpenChoices.Offer<BatteryInfo>(nameof(BatteryInfo.Stages), Available(kinds));
        foreach (var kind in kinds) Titles[kind.StoredName] = kind.Title;
    }

    /// <summary>Lets the kinds that bring a panel open its window.</summary>
    public static void RegisterWindows(SceneManager scenes, params IEnumerable<StageKind> kinds)
    {
        foreach (var kind in kinds)
            if (kind.CreatePanel is { } create) scenes.Register(kind.StoredName, root => root.Add(create()));
    }

    /// <summary>Lets editors add stages of these kinds, as far as they can run.</summary>
    public static void OfferNew(params IEnumerable<StageKind> kinds) =>
        OpenChoices.Offer<CreateNewBatteryStageInfo>(nameof(CreateNewBatteryStageInfo.Stage), Available(kinds));

    /// <summary>Lets configuration stages hold options of these classes.</summary>
    public static void OfferConfigurations(params IEnumerable<Type> kinds) =>
        OpenChoices.Offer<ConfigurationStageInfo>(nameof(ConfigurationStageInfo.BatteryStageConfiguration), kinds);

    internal static string TitleOf(string storedName) => Titles.GetValueOrDefault(storedName, storedName);

    private static IEnumerable<Type> Available(IEnumerable<StageKind> kinds) => kinds.Select(kind => kind.Settings).OfType<Type>();
}
