using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>An answer with all that can be on its button.</summary>
/// <param name="Side">Where its button is, seen from the middle.</param>
/// <param name="Picture">Draws what the stimulus would look like.</param>
/// <param name="Line">Draws a line or an arrow.</param>
public sealed record PLAnswer(int Answer, Vector2 Side, string Text, Action<Node>? Picture, Action<Node>? Line, params Key[] Keys);

/// <summary>What a participant sees during the trials: a square for the stimulus, the mark for the eyes, and the answers around it.</summary>
public sealed class PLScreen
{
    private const float ButtonWidth = 280;
    private const float FlatButtonHeight = 180;
    private const float FeedbackSize = 320;

    private readonly PLTask task;
    private readonly Node room;
    private readonly Node answers;
    private readonly Node feedback;
    private readonly Node mark;

    public PLScreen(Node room, PLTask task)
    {
        (this.room, this.task) = (room, task);
        Stimulus = room.Add("Stimulus").At(Align.Center, default, default);
        mark = room.Add("Fixation").At(Align.Center, default, new(72));
        feedback = room.Add("Feedback").At(Align.Center, default, new(FeedbackSize));
        answers = room.Add("Answers").Fill();
        Answers = answers.Add(new Answers<int> { LightsUp = true });
        Answers.Opened += open => answers.Active = open || task.AlwaysShowResponseButtons;
        answers.Active = task.AlwaysShowResponseButtons;
    }

    /// <summary>The square in the middle, as large as the room allows.</summary>
    public Node Stimulus { get; }

    public float StimulusSize => Stimulus.Width;

    public Answers<int> Answers { get; }

    /// <summary>The mark that is shown now.</summary>
    public FixationType Fixation
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            mark.DestroyChildren();
            mark.DrawFixation(value);
        }
    }

    /// <summary>Adds the answers, and leaves the rest of the room to the stimulus.</summary>
    public void AddAnswers(params IReadOnlyList<PLAnswer> choices)
    {
        var isFlat = choices.Any(choice => choice.Side.Y != 0);
        var free = room.Size - 2 * new Vector2(ButtonWidth + Theme.Gap, isFlat ? FlatButtonHeight + Theme.Gap : 0);
        Stimulus.Size = new(free.Min());
        foreach (var choice in choices)
        {
            var button = Answers.Add(answers, choice.Text, choice.Answer, choice.Keys);
            var size = choice.Side.Y == 0 ? new Vector2(ButtonWidth, 420) : new(420, FlatButtonHeight);
            var distance = (StimulusSize + Vector2.Dot(size, Vector2.Abs(choice.Side))) / 2 + Theme.Gap;
            button.Node.At(Align.Center, choice.Side * distance, size);
            button.Label!.Size = Theme.TitleSize;
            ((Box)button.Face!).Edge = Theme.Outline;
            var draw = task.Buttons switch
            {
                ResponseType.Gabor => choice.Picture,
                ResponseType.Line => choice.Line,
                _ => null,
            };
            if (draw is null) continue;
            button.Text = "";
            // Stripes are drawn as differences from the mean light, so that must lie below them.
            button.Colors = new(Light.Mean, Light.Mean, Light.Mean, Light.Mean);
            draw(button.Node.Add("Picture").At(Align.Center, default, new(size.Min() * 0.8f)));
        }
    }

    /// <summary>Shows whether the answer was right.</summary>
    public void ShowFeedback(PLTrials trial)
    {
        switch (task.VisualFeedbackType)
        {
            case VisualFeedbackType.Stimulus:
                trial.ShowSolution(feedback);
                break;
            case VisualFeedbackType.Color:
                feedback.Add("Color").Fill().Add(new Box { Tint = trial.IsCorrect ? Color.Rgb(0x00FF00) : Color.Rgb(0xFF0000), Corner = FeedbackSize });
                break;
            case VisualFeedbackType.Emoticon:
                feedback.Image(trial.IsCorrect ? Drawings.HappyFace : Drawings.SadFace, "Face").Node.Fill();
                break;
        }
    }

    public void HideFeedback() => feedback.DestroyChildren();
}
