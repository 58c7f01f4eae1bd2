using System.Text.Json.Nodes;
using Brisel.Shell;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>A sound is heard again and again, and changes with a dial, until the participant says that it is right.</summary>
public sealed class DialPanel : RepeatingPanel<IDialTaskParameters>
{
    private static readonly LogRecord<DialPanel> Trial = new("Hearing tasks", "Dial, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        { "SubmissionTime", "ms since 1970", "When the participant said that the sound was right.", task => task.Answers.Reaction.ResponseTime },
        { "PresentationSteps", "The steps that were heard, in their order. The last is the answer.", task => new JsonArray([.. task.heardSteps.Select(step => (JsonNode)step)]) },
        {
            "Sound", "How the sound that was heard last was made: what was drawn by chance, the calibration, and the volume of the device (1 is full). "
                + "Where a value is drawn for each interval, it was another one each time before.", task => task.Sound.DeepClone()
        },
        { "QuestionTime", "ms since 1970", "When the question was shown, and the sound began.", task => task.Answers.Reaction.PresentationTime },
    };

    private readonly List<int> heardSteps = [];
    private DialView view = null!;

    protected override Answers<int> Answers => view.Answers;

    protected override void CreateView() => view = new(Room, Task);

    protected override void PrepareTrial()
    {
        // After the last answer the dial stays where it was.
        if (Task.GetAlgorithm().IsDone()) return;
        heardSteps.Clear();
        view.Dial.Initialize(Task.MaskBounds, Task.StepRange, Task.InitialStepValue, Task.RotationsPerStep);
    }

    protected override void ChooseSound() => Task.SetStepValue(view.Dial.GetCurrentStep());

    protected override void HearSound()
    {
        heardSteps.Add(Task.HeardStep);
        ShowParameters();
    }

    protected override int TakeAnswer()
    {
        // The next sound may have been on its way already.
        Task.SetStepValue(heardSteps[^1]);
        Measurement.LogTrial(Trial, this);
        return heardSteps[^1];
    }
}
