using Brisel.Shell;
using Brisel.Testing;

namespace Brisel.Tasks.Cognitive.Tests;

public sealed class CorsiBlocksTests : IDisposable
{
    private readonly TaskHost task = new(StageKind.Of<CorsiBlocksStageInfo, NeoCorsiBlocksEngine>());
    private readonly CorsiBlocksParticipant participant;

    public CorsiBlocksTests() => participant = new(task.Host);

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(CorsiTask.SimpleCorsi, CorsiStimulusType.Blocks)]
    [InlineData(CorsiTask.ComplexCorsi, CorsiStimulusType.Gophers)]
    [InlineData(CorsiTask.SequencingCorsi, CorsiStimulusType.DogsAndGophers)]
    public void The_logs_hold_what_the_participant_saw_and_did(CorsiTask kind, CorsiStimulusType stimulus)
    {
        var settings = new CorsiBlocksStageInfo { CorsiTask = kind, CorsiStimulusType = stimulus, ShowScore = true };
        task.Play(participant.Play, settings);
        Assert.Equal("", string.Join("\n", participant.Pages));
    }
}
