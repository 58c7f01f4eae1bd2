using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class LetterNumberTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<LetterNumberStageInfo, LetterNumberSpanEngine>());

    public void Dispose() => task.Dispose();

    [Fact]
    public void The_log_holds_what_the_participant_saw_and_did()
    {
        var participant = new LetterNumberParticipant(task.Host, span: 5);
        task.Play(participant.Play, new LetterNumberStageInfo());
        var records = TaskHost.Records("LetterNumberSpanTrial");
        Assert.Equal(
            participant.Diary.Select(trial => $"{trial.Sequence} {trial.Numbers} {trial.Letters} {trial.Seconds:0.0}"),
            records.Skip(1).SkipLast(1).Select(record =>
                $"{record!["Sequence"]} {record["NumberInput"]} {record["LetterInput"]} "
                + $"{(record["LetterEndTime"]!.GetValue<double>() - record["NumberStartTime"]!.GetValue<double>()) / 1000:0.0}"));
    }
}
