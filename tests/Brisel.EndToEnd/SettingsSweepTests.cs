using System.Collections.Concurrent;
using Brisel.Shell;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Tasks.Vision;

namespace Brisel.EndToEnd;

/// <summary>
/// Sets each number of each kind of stage to what somebody may type by mistake. Either the battery is refused, and the number is named, or
/// people can answer, and get results.
/// </summary>
public sealed class SettingsSweepTests
{
    /// <summary>So many settings are played one after another on the same device. Devices play side by side.</summary>
    private const int SettingsPerDevice = 15;

    /// <summary>Kinds to try by themselves, by their stored names.</summary>
    private static readonly string[]? Wanted = Environment.GetEnvironmentVariable("SWEEP")?.Split(',');

    [Fact]
    public void Each_number_gives_results_or_is_refused_by_name()
    {
        ConcurrentBag<string> faults = [];
        var work =
            from kind in BatteryContents.Stages
            where Wanted?.Contains(kind.StoredName) ?? true
            // Assessments are made of sounds and procedures, which have tests of their own, and the sound box is a device.
            where !kind.Settings.IsAssignableTo(typeof(PodStageInfo)) && !kind.Settings.IsAssignableTo(typeof(AssessmentStageInfo))
                && kind.Settings != typeof(LocalPLAssessmentStageInfo)
            from settings in SweptSetting.Of(kind.Settings).Chunk(SettingsPerDevice)
            select (kind, settings);
        Parallel.ForEach(Partitioner.Create(work, EnumerablePartitionerOptions.NoBuffering), part =>
        {
            using var device = new SweptDevice(part.kind.Settings);
            if (device.UsualFault is { } usual) faults.Add($"{part.kind.StoredName}, as it is: {usual}");
            foreach (var setting in device.UsualFault is null ? part.settings : [])
            {
                if (device.FindFault(setting) is { } fault) faults.Add($"{part.kind.StoredName}, {setting}: {fault}");
            }
        });
        Assert.Equal("", string.Join('\n', faults.Order()));
    }
}
