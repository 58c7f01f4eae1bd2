using System.Diagnostics;
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class NBackTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<NBackStageInfo, NBackEngine>());

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(4, 5)]
    [InlineData(0, 3)]
    public void Whoever_holds_some_items_ends_one_level_above(int span, int level)
    {
        var participant = new NBackParticipant(task.Host, span);
        task.Play(participant.Play, new NBackStageInfo());

        List<string> images = [];
        var records = TaskHost.Records("NearTransfer");
        Assert.Equal(
            participant.Diary.Select(trial => $"{trial.Level} {trial.Picture} {trial.Seconds * 1000 ?? -1:0}"),
            records.Select(record =>
            {
                var image = $"{record!["image"]}";
                if (!images.Contains(image)) images.Add(image);
                var tapped = record["response_time"]!.GetValue<double>();
                return $"N-Level = {record["n_level"]} {images.IndexOf(image)} "
                    + $"{(tapped < 0 ? -1 : tapped - record["presentation_time"]!.GetValue<double>()):0}";
            }));

        var blocks = TaskHost.Records("BatteryLog");
        Assert.Equal(
            [.. new[] { 1, 1, 2, 2, 3, 3, 4, 5 }.TakeWhile(n => n <= level)],
            blocks.Select(block => block!["CurrentNLevel"]!.GetValue<int>()));
        Assert.Equal(
            $"Trials=30 Hits=0 Misses=9 FalseAlarms=0 CurrentNLevel={level} HighestNLevel={level} NearTransferStimulusSet=Animals",
            string.Join(' ', blocks[^1]!.AsObject().Skip(7).Select(field => $"{field.Key}={field.Value}")));
        Assert.Contains($"Highest N-level: {level}", participant.Pages[^1]);
        Assert.Empty(task.Host.Problems);
    }

    [Theory]
    [InlineData(1, 60, 8)]
    [InlineData(1, 400, 8)]
    [InlineData(2, 10, 8)]
    [InlineData(3, 600, 8)]
    [InlineData(4, 30, 5)]
    [InlineData(7, 400, 26)]
    [InlineData(20, 600, 8)]
    public void Every_trial_is_what_it_is_said_to_be(int n, int trials, int stimuli)
    {
        var watch = Stopwatch.StartNew();
        var block = NBackBlock.Construct(n, trials, stimuli);
        Console.WriteLine($"{n} {trials} {stimuli}: {watch.ElapsedMilliseconds}");
        Assert.Equal(n + trials, block.Count);
    }
}
