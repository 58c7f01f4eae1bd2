/*
 * Plays the n-back task in a TaskHost and checks its log, stored highest level, settings and
 * sounds; blocks from NBackBlock are also checked on their own. Where a whole run is needed, an
 * NBackParticipant plays it and keeps a diary. The NearTransfer records, one per trial, and the
 * BatteryLog records, one per block, are then compared with that diary or with fixed lists.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class NBackTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<NBackStageInfo, NBackPanel>());

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(4, 5)]
    [InlineData(0, 3)]
    public void Whoever_holds_some_items_ends_one_level_above(int span, int level)
    {
        // A highest level is already stored. With span 0 the run ends at 3 and must leave the 4
        // alone; with span 4 it ends at 5 and must replace it.
        PlayerData.SetInt("highestNBackLevelNearTransfer", 4);
        var participant = new NBackParticipant(task.Host, span);
        task.Play(participant.Play, new NBackStageInfo());
        Assert.Equal(Math.Max(4, level), PlayerData.GetInt("highestNBackLevelNearTransfer", 0));

        List<string> images = [];
        var records = TaskHost.Records("NearTransfer");
        Assert.Equal(
            participant.Diary.Select(trial => $"{trial.Level} {trial.Picture} {trial.Seconds * 1000 ?? -1:0}"),
            records.Select(record =>
            {
                // The log names images, while the diary numbers pictures. Numbering the names by
                // their first appearance makes the two comparable, and shows that a name stands
                // for the same picture throughout.
                var image = $"{record!["image"]}";
                if (!images.Contains(image)) images.Add(image);
                // A negative response time means no tap and becomes -1, as null does on the
                // diary's side. Otherwise both times are on one clock, and their difference is the
                // reaction time in milliseconds.
                var tapped = record["response_time"]!.GetValue<double>();
                return $"N-Level = {record["n_level"]} {images.IndexOf(image)} "
                    + $"{(tapped < 0 ? -1 : tapped - record["presentation_time"]!.GetValue<double>()):0}";
            }));

        var blocks = TaskHost.Records("BatteryLog");
        Assert.Equal(
            [.. new[] { 1, 1, 2, 2, 3, 3, 4, 5 }.TakeWhile(n => n <= level)],
            blocks.Select(block => block!["CurrentNLevel"]!.GetValue<int>()));
        // Levels 1 to 3 have a practice block and a scored one, levels 4 and 5 only a scored one.
        // So a run that ends at 3 has six blocks, and one that ends at 5 has eight.
        Assert.Equal(
            [.. new[] { "0 true", "1 false", "2 true", "3 false", "4 true", "5 false", "6 false", "7 false" }.Take(blocks.Count)],
            TaskHost.Records("NearTransfer").Select(trial => $"{trial!["block"]} {trial["IsPractice"]}").Distinct());
        // The last block lies above the span, so the participant taps nothing in it: all 0.3 * 30
        // = 9 targets are missed, and there is no false alarm.
        Assert.Equal(
            $"Trials=30 Hits=0 Misses=9 FalseAlarms=0 CurrentNLevel={level} HighestNLevel={level} NearTransferStimulusSet=Animals IsPractice=false",
            string.Join(' ', TaskHost.OwnFields(blocks[^1]!).Skip(1).Select(field => $"{field.Key}={field.Value}")));
        Assert.Contains($"Highest N-level: {level}", participant.Pages[^1]);
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void Only_a_block_that_is_begun_again_says_so()
    {
        var participant = new NBackParticipant(task.Host, span: 0);
        task.Begin(new NBackStageInfo());
        participant.PlayUntil(() => participant.Diary.Count == 5);
        task.Host.Press("Quit");
        task.Host.Run(1);
        task.Host.Press("No, go on");
        participant.Play();
        // The fifth picture had only just been seen when the task was interrupted, so attempt 0
        // has four records. Going on begins block 0 anew, as attempt 1 from trial 0.
        Assert.Equal(
            ["0 0 0", "0 0 1", "0 0 2", "0 0 3", "0 1 0", "0 1 1", "0 1 2"],
            TaskHost.Records("NearTransfer").Take(7).Select(trial => $"{trial!["block"]} {trial["attempt"]} {trial["trial"]}"));
        var blocks = TaskHost.Records("BatteryLog");
        Assert.Equal(["1", .. Enumerable.Repeat("", blocks.Count - 1)], blocks.Select(block => $"{block!["Interruptions"]}"));
        // With a single block, the line above would say nothing about blocks without an
        // interruption.
        Assert.True(blocks.Count > 1);
    }

    [Fact]
    public void Its_settings_are_stored_under_the_names_that_batteries_have() => Assert.Equal(
        "Type=nBackTask StimSet=Animals ShowScore=true EnableSlowMode=false ThresholdToAdvance=3 ProgressCutoff=3 BlockProgressCutoff=3 "
        + "MinNLevel=1 MaxNLevel=20 TrialPerLevelAmount=30 PracticeTrialBatchSize=10 AudioSoundLevel=80 StageLabel=nBack Task",
        string.Join(' ', new NBackStageInfo().Serialize().Select(setting => $"{setting.Key}={setting.Value}")));

    [Fact]
    public void Tones_are_as_loud_as_the_settings_say()
    {
        var loudness = new[] { 80, 60 }.Select(level =>
        {
            using var host = new TaskHost(StageKind.Of<NBackStageInfo, NBackPanel>());
            host.Begin(new NBackStageInfo { StimSet = NearTransferSet.AudioTones, AudioSoundLevel = level });
            for (var page = 0; page < 3; page++)
            {
                host.Host.Press("Next");
                host.Host.Run(1);
            }
            host.Host.Press("Break");
            host.Host.Run(2);
            return host.Host.Played.Max();
        }).ToArray();
        // Loudness is the peak of what was played. From 80 to 60 is 20 decibels, so the first peak
        // must be about ten times the second.
        Assert.Equal(20, 20 * Math.Log10(loudness[0] / loudness[1]), 0.5);
    }

    [Fact]
    public void Only_letters_with_a_recording_are_used()
    {
        SpokenCharacters.Write("1ABCDKZ");
        task.Play(new NBackParticipant(task.Host, span: 0).Play, new NBackStageInfo { StimSet = NearTransferSet.AudioLetters });
        // The first argument is the superset. The 1 was written to the list as well, but it is no
        // letter and must not turn up in a trial.
        Assert.Subset("ABCDKZ".ToHashSet(), TaskHost.Records("NearTransfer").Select(record => $"{record!["image"]}"[0]).ToHashSet());
    }

    [Fact]
    public void Without_any_letter_the_battery_goes_on()
    {
        SpokenCharacters.Write("1");
        task.Begin(new NBackStageInfo { StimSet = NearTransferSet.AudioLetters }, new InstructionsStageInfo("Next part", "Go on"));
        Assert.True(task.Host.Shows("None of the letters has a recording."));
        Assert.All(task.Host.Problems, problem => Assert.Contains("None of the letters has a recording.", $"{problem}"));
        task.Host.Press("Ok");
        task.Host.Run(0.5);
        Assert.True(task.Host.Shows("Next part"));
    }

    [Theory]
    [InlineData(1, 60, 8)]
    [InlineData(1, 999, 8)]
    [InlineData(2, 10, 8)]
    [InlineData(2, 999, 8)]
    [InlineData(3, 30, 5)]
    [InlineData(20, 400, 26)]
    public void Every_trial_is_what_it_is_said_to_be(int n, int trials, int stimuli)
    {
        var block = NBackBlock.Construct(n, trials, stimuli);
        Assert.Equal(n + trials, block.Count);
        Assert.Equal((int)Math.Round(0.3 * trials), block.Count(trial => trial.Type == StimulusType.Target));
        Assert.InRange(block.Count(trial => trial.Type == StimulusType.Lure), 0.25 * trials, 0.3 * trials + 0.5);
        var reach = stimuli > 6 ? 2 : 1;
        for (var i = n; i < block.Count; i++)
        {
            // Looks for the same stimulus near the place n back, but not at it. With n = 2 and a
            // reach of 2, trial 10 is compared with 6, 7 and 9: a match at 8 would make it a
            // target, and 10 is the trial itself.
            var isNeighbour = Enumerable.Range(i - n - reach, 2 * reach + 1)
                .Any(place => place >= 0 && place < i && place != i - n && block[place].Stimulus == block[i].Stimulus);
            Assert.Equal(
                block[i].Stimulus == block[i - n].Stimulus ? StimulusType.Target : isNeighbour ? StimulusType.Lure : StimulusType.NonTarget,
                block[i].Type);
            if (i >= 4) Assert.True(Enumerable.Range(i - 3, 4).Select(place => block[place].Stimulus).Distinct().Count() > 1);
        }
        Assert.DoesNotContain("TTT", string.Concat(block.Select(trial => $"{trial.Type}"[0])));
    }
}
