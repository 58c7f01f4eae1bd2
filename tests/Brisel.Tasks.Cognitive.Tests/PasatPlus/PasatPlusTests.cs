/*
 * Runs the PasatPlus task with a PasatPlusParticipant whose answers each test sets through Think,
 * and compares the log with the participant's diary. NumberChain, which supplies numbers and their
 * sums, is tested without the task.
 */
using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class PasatPlusTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<PasatPlusStageInfo, PasatPlusPanel>());
    private readonly PasatPlusParticipant participant;

    public PasatPlusTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_log_holds_what_the_participant_saw_and_did()
    {
        // Makes some answers wrong, and lets 12 take 30.5 seconds, which is past the limit of 30.
        participant.Think = number => new(number % 5 != 3, number == 12 ? 30.5 : 0.5 + number * 0.01);
        task.Play(participant.Play, new PasatPlusStageInfo());
        var diary = participant.Diary;
        Assert.Equal([5, 9, 5, 9], diary.CountBy(sum => sum.Page).Select(run => run.Value));

        var records = TaskHost.Records("PasatPlus").ToArray();
        // A run's first number completes no sum and is logged as trial 0. Runs of 5, 9, 5 and 9
        // sums thus take 6, 10, 6 and 10 records.
        Assert.Equal(
            [0, 6, 16, 22],
            records.Index().Where(record => (int)record.Item!["trial_number"]! == 0).Select(record => record.Index));
        var sums = records.Where(record => (int)record!["trial_number"]! > 0).ToArray();
        // The logged time includes 3 seconds before the participant's own time, and stops at the
        // limit: 30.5 seconds become 33000.
        Assert.Equal(
            diary.Select(sum => $"{sum.First} {sum.Second} {sum.IsRight} {sum.Pressed is null} {3000 + Math.Min(30, sum.Seconds) * 1000:0}"),
            sums.Select(record => $"{record!["previous_number"]} {record["current_cue"]} {(bool)record["correctly_answered"]!} "
                + $"{(bool)record["timed_out"]!} {Math.Round((double)record["reaction_time"]! / 10) * 10:0}"));
    }

    [Theory]
    [InlineData(2, 28)]
    [InlineData(3, 33)]
    [InlineData(9, 33)]
    public void Whoever_errs_too_often_practises_once_more(int errors, int sums)
    {
        participant.Think = _ => new(errors-- <= 0, 0.4);
        task.Play(participant.Play, new PasatPlusStageInfo());
        // Without repetition there are 5 + 9 + 5 + 9 = 28 sums. Three errors in the first five add
        // another five, but only once: nine errors spoil the repetition too, and the total is
        // still 33.
        Assert.Equal(sums, participant.Diary.Count);
        // Only the two runs of nine count here, not the practice.
        Assert.Equal(18, (int)TaskHost.Records("BatteryLog").Single()!["TotalTrials"]!);
    }

    [Theory]
    [InlineData(6, 10)]
    [InlineData(11, 15)]
    [InlineData(6, 14)]
    public void No_number_and_no_sum_comes_twice_in_a_row(int minSum, int maxSum)
    {
        for (var run = 0; run < 200; run++)
        {
            var chain = new NumberChain(minSum, maxSum);
            chain.Next();
            Assert.InRange(chain.Current, minSum + 1, maxSum - 2);
            for (var i = 0; i < 30; i++)
            {
                var (number, sum) = (chain.Current, chain.Sum);
                chain.Next();
                Assert.Equal(number, chain.Previous);
                Assert.True(chain.Current != number && chain.Sum != sum && minSum <= chain.Sum && chain.Sum <= maxSum);
            }
        }
    }
}
