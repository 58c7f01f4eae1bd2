using System.Collections.Concurrent;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A kind of stage, by the class of its settings.</summary>
public sealed record StageKind(Type Settings)
{
    /// <summary>Stands for it in stored batteries, and names its window.</summary>
    public string StoredName => Settings.GetSelectionSerializationName();

    /// <summary>Makes the panel in which the stage is played, where the kind brings one.</summary>
    public Func<StagePanel>? CreatePanel { get; private init; }

    /// <summary>The texts of the panel, which a battery can change: the options that its class holds.</summary>
    public Type? Texts { get; private init; }

    /// <summary>A task: its settings, and the panel that <see cref="BaseBatteryStageRunner.Show(BatteryStageInfo)"/> opens for them.</summary>
    public static StageKind Of<TStage, TPanel>() where TStage : BatteryStageInfo where TPanel : StagePanel, IPlays<TStage>, new() =>
        Of<TStage>() with { CreatePanel = () => new TPanel(), Texts = TextsOf<TPanel>() };

    /// <summary>A way to make a stage. No battery holds it.</summary>
    public static StageKind ThatMakes<TCreation>() where TCreation : CreationStageInfo => new(typeof(TCreation));

    /// <summary>A stage without a window, or one that the shell itself plays: see <see cref="ShellScreens"/>.</summary>
    public static StageKind Of<TStage>() where TStage : BatteryStageInfo => new(typeof(TStage));

    internal static Type? TextsOf<TPanel>() =>
        Array.Find(typeof(TPanel).GetNestedTypes(), type => type.IsAssignableTo(typeof(IBatteryStageConfiguration)));
}

/// <summary>A kind of hearing task: the settings that an assessment can hold, and the panel that plays it.</summary>
public sealed record HearingTask(Type Settings)
{
    /// <inheritdoc cref="StageKind.CreatePanel"/>
    public Func<StagePanel>? CreatePanel { get; private init; }

    /// <inheritdoc cref="StageKind.Texts"/>
    public Type? Texts { get; private init; }

    public static HearingTask Of<TTask, TPanel>() where TTask : ITaskConfiguration where TPanel : StagePanel, IPlays<LocalAssessmentStageInfo>, new() =>
        new(typeof(TTask)) { CreatePanel = () => new TPanel(), Texts = StageKind.TextsOf<TPanel>() };

    /// <summary>The name of the window in which assessments with this task are played.</summary>
    internal static string WindowOf(Type task) => $"Assessment {task.GetSelectionSerializationName()}";
}

/// <summary>Kinds of stages that are for the same, under the title that people see.</summary>
public sealed record StagePurpose(string Title, IReadOnlyList<StageKind> Kinds);

/// <summary>What batteries can be made of. The program lists it once, at its start, in the order that people see.</summary>
public static class StageKinds
{
    private static readonly ConcurrentDictionary<Type, int> Games = new();

    /// <summary>The kinds that editors offer to add, by what they are for.</summary>
    public static IReadOnlyList<StagePurpose> New { get; set; } = [];

    /// <summary>Lets batteries hold stages of these kinds.</summary>
    public static void Offer(params IEnumerable<StageKind> kinds) =>
        OpenChoices.Offer<BatteryInfo>(nameof(BatteryInfo.Stages), kinds.Select(kind => kind.Settings));

    /// <summary>Makes kinds known that no battery can hold. People choose them themselves.</summary>
    public static void OfferToPlay(params IEnumerable<StageKind> kinds)
    {
        foreach (var kind in kinds) Games.TryAdd(kind.Settings, Games.Count);
    }

    /// <summary>Lets assessments hold these tasks.</summary>
    public static void Offer(params IEnumerable<HearingTask> tasks) =>
        OpenChoices.Offer<AssessmentInfo>(nameof(AssessmentInfo.TaskConfiguration), tasks.Select(task => task.Settings));

    /// <summary>Lets the kinds that bring a panel open its window.</summary>
    public static void RegisterWindows(SceneManager scenes, params IEnumerable<StageKind> kinds)
    {
        foreach (var kind in kinds) Register(scenes, kind.StoredName, kind.CreatePanel);
    }

    /// <inheritdoc cref="RegisterWindows(SceneManager, IEnumerable{StageKind})"/>
    public static void RegisterWindows(SceneManager scenes, params IEnumerable<HearingTask> tasks)
    {
        foreach (var task in tasks) Register(scenes, HearingTask.WindowOf(task.Settings), task.CreatePanel);
    }

    /// <summary>Lets configuration stages hold options of these classes.</summary>
    public static void OfferConfigurations(params IEnumerable<Type> kinds) =>
        OpenChoices.Offer<ConfigurationStageInfo>(nameof(ConfigurationStageInfo.BatteryStageConfiguration), kinds);

    /// <summary>A new stage of each kind whose settings are a <typeparamref name="T"/>, and whose window this program has.</summary>
    public static IEnumerable<BatteryStageInfo> Create<T>(SceneManager scenes) =>
        from type in typeof(BatteryInfo).GetProperty(nameof(BatteryInfo.Stages))!.GetListAdditionTypes()
            .Concat(Games.OrderBy(game => game.Value).Select(game => game.Key))
        where type.IsAssignableTo(typeof(T)) && scenes.IsRegistered(type.GetSelectionSerializationName())
        select (BatteryStageInfo)Activator.CreateInstance(type)!;

    private static void Register(SceneManager scenes, string window, Func<StagePanel>? create)
    {
        if (create is not null) scenes.Register(window, root => root.Add(create()));
    }
}
