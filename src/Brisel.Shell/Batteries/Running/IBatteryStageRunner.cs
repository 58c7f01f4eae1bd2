namespace Brisel.Shell;

/// <summary>Walks one battery from stage to stage.</summary>
public interface IBatteryStageRunner
{
    /// <summary>The stage that was begun last, also within a sub-battery.</summary>
    BatteryStageInfo? CurrentStage { get; }

    /// <summary>Where that stage stands in the battery, from 1; "3.1" is the first one of the battery that the third runs. Empty without a stage.</summary>
    string CurrentPlace { get; }

    /// <summary>Goes on until a stage needs the participant.</summary>
    /// <returns>Whether one does. If not, the battery has ended.</returns>
    Task<bool> RunNextStage();

    /// <summary>Leaves the innermost sub-battery.</summary>
    /// <returns>Whether one was running.</returns>
    bool PopSubBattery();

    /// <summary>Whether the innermost battery itself has set options of this type.</summary>
    bool HasConfiguration<T>() where T : class, IBatteryStageConfiguration;

    /// <summary>The options of this type that the innermost battery has set, or one around it; null when none has.</summary>
    T? GetConfiguration<T>() where T : class, IBatteryStageConfiguration;

    /// <summary>Releases what the runner holds. Afterwards it shows nothing more.</summary>
    void Cleanup();
}
