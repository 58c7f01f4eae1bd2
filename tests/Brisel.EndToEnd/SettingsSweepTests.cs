using System.Collections.Concurrent;
using Brisel.Tasks.Paper;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>
/// Sets each number of each kind of stage to what somebody may type by mistake. Either the battery is refused, and the number is named, or
/// people can answer, and get results.
/// </summary>
public sealed class SettingsSweepTests
{
    /// <summary>So many settings are played one after another on the same device. Devices play side by side.</summary>
    private const int SettingsPerDevice = 8;

    /// <summary>These take longest, and begin first, so that nothing waits for them in the end.</summary>
    private static readonly string[] LongTasks = ["MatrixReasoning", "RaradovoDedazTask"];

    /// <summary>Only built, which is quick.</summary>
    private const int SoundsPerDevice = 50;

    /// <summary>
    /// Whether these fit depends on what else the sound is made of: a truncator makes any number of pulses short, and a delay has to be
    /// shorter than what it delays. Only the finished sound tells.
    /// </summary>
    private static readonly string[] ToldBySound = ["FixedCycleCount", "FixedSmallTimeDelay"];

    [Fact]
    public void Each_number_gives_results_or_is_refused_by_name()
    {
        ConcurrentBag<string> faults = [];
        var parts = FindParts();
        Parallel.ForEach(Partitioner.Create(parts, EnumerablePartitionerOptions.NoBuffering), part =>
        {
            using var device = new SweptDevice(part.Kind);
            if (device.UsualFault is { } usual) faults.Add($"{part.Kind.Name}, as it is: {usual}");
            foreach (var setting in device.UsualFault is null ? part.Settings : [])
            {
                if (device.FindFault(setting) is { } fault) faults.Add($"{part.Kind.Name}, {setting}: {fault}");
            }
        });
        Assert.True(faults.IsEmpty, string.Join('\n', faults.Order()));
    }

    [Fact]
    public void Each_number_of_a_sound_lets_it_be_heard_or_is_refused_by_name()
    {
        ConcurrentBag<string> faults = [];
        Parallel.ForEach(Partitioner.Create(FindSoundSettings(), EnumerablePartitionerOptions.NoBuffering), settings =>
        {
            using var device = new SweptSounds();
            foreach (var setting in settings)
            {
                if (device.FindFault(setting) is { } fault) faults.Add($"{setting}: {fault}");
            }
        });
        Assert.True(faults.IsEmpty, string.Join('\n', faults.Order()));
    }

    /// <summary>Most of these record, and the swept device has no microphone: hours of silence would take long.</summary>
    [Fact]
    public void Tasks_with_words_let_nobody_wait_for_hours()
    {
        // People can go on before these times are over.
        string[] harmless = ["Strict Time Limit", "Max Recording Time"];
        using var host = new HeadlessHost();
        BriselApp.Begin(host.Engine);
        host.Run(1);
        SweptSetting[] waits =
        [
            .. from kind in SweptKind.All
               let stage = kind.CreateStage()
               where stage is PaperStageInfo
               let panel = typeof(WordListPanel<>).MakeGenericType(stage.GetType())
               where panel.Assembly.GetTypes().Any(type => type.IsSubclassOf(panel))
               from setting in SweptSetting.Of(kind, [])
               where setting.Value >= int.MaxValue && !harmless.Contains(setting.Title)
               select setting,
        ];
        Assert.NotEmpty(waits);
        Assert.All(waits, wait => Assert.Contains(wait.CreateStage().FindFaults(), fault => !fault.LetsRun));
    }

    private static SweptSetting[][] FindSoundSettings()
    {
        using var host = new HeadlessHost();
        BriselApp.Begin(host.Engine);
        host.Run(1);
        var typed = SweptSetting.Of(SweptKind.Sounds, []).Where(setting => !ToldBySound.Contains(setting.Group));
        return [.. typed.Concat(SweptSetting.BlankOf(SweptKind.Sounds)).Chunk(SoundsPerDevice)];
    }

    /// <summary>What the declarations have, in parts for one device each.</summary>
    private static (SweptKind Kind, SweptSetting[] Settings)[] FindParts()
    {
        using var host = new HeadlessHost();
        BriselApp.Begin(host.Engine);
        host.Run(1);
        HashSet<Type> known = [];
        return
        [
            .. from kind in SweptKind.Wanted
               orderby LongTasks.Contains(kind.Name) descending
               from settings in SweptSetting.Of(kind, known).Chunk(SettingsPerDevice)
               select (kind, settings),
        ];
    }
}
