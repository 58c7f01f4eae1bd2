using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.YesNo;
using Brisel.Tests;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic.Tests;

/// <summary>What every hearing task has from its base.</summary>
public sealed class LifeCycleTests : IDisposable
{
    private readonly AssessmentHost task = new();
    private readonly HeadlessHost host;

    public LifeCycleTests() => host = task.Host;

    public void Dispose() => task.Dispose();

    [Theory]
    [InlineData(0.1)]
    [InlineData(0.1037)]
    [InlineData(0.1099)]
    [InlineData(0.1151)]
    public void What_a_press_plays_is_heard_within_a_frame_and_a_buffer(double delay)
    {
        const double buffer = 0.01;
        Begin<Echo>();
        host.Run(0.5);
        var pressed = host.Engine.Clock.Real + delay;
        host.PressAfter(delay, "Now");
        var heard = buffer + Array.FindIndex(host.Played, sample => sample != 0) / 2 / 44100.0;
        Assert.InRange(heard - pressed, 0, host.FrameSeconds + buffer);
    }

    [Fact]
    public void An_assessment_of_another_kind_is_left_out()
    {
        Begin<Stranger>();
        Assert.True(host.Shows("The stranger received inappropriate Stimulus type."));
        host.Press("Ok");
        host.Run(0.5);
        Assert.False(BatteryManager.IsRunning);
    }

    private void Begin<TEngine>() where TEngine : AssessmentPanel, new()
    {
        host.Scenes.Register($"{TaskType.YesNo}", root => root.Add(new TEngine()));
        var assessment = Assessments.New(stimuli => stimuli.AddTone(1000, 200, Assessments.Level(50)));
        assessment.Choose<YesNoTask>("TaskConfiguration");
        task.Begin(assessment);
    }

    /// <summary>Answers a press with a sound.</summary>
    private sealed class Echo : AssessmentEngine<IYesNoTask>
    {
        protected override string TaskName => "Echo";

        protected override IEnumerator<Wait?> Play()
        {
            BeginTrial(true);
            yield return Wait.For(PrepareSound(0));
            var answer = new Reaction<bool>();
            Room.AnswerButton("Now", () => answer.Respond(true));
            yield return answer.Within(double.PositiveInfinity);
            Player.Play();
            yield return Wait.Until(() => !Player.IsPlaying);
        }
    }

    private sealed class Stranger : AssessmentEngine<IOpenIntervalTask>
    {
        protected override string TaskName => "The stranger";

        protected override IEnumerator<Wait?> Play() => throw new InvalidOperationException("It has no task.");
    }
}
