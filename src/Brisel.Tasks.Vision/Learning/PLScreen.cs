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

    /// <summary>The opacity of pictures on buttons that take no answer now.</summary>
    private const float Faint = 0.3f;

    private readonly PLTask task;
    private readonly Node answers;
    private readonly Node feedback;
    private readonly Node mark;
    private readonly List<(Node Button, Vector2 Side)> buttons = [];
    private readonly List<Group> pictures = [];

    public PLScreen(Node room, PLTask task)
    {
        this.task = task;
        Stimulus = room.Add("Stimulus").At(Align.Center, default, default);
        mark = room.Add("Fixation").At(Align.Center, default, new(72));
        feedback = room.Add("Feedback").At(Align.Center, default, new(FeedbackSize));
        answers = room.Add("Answers").Fill();
        Answers = answers.Add(new Answers<int> { HighlightSeconds = 0.5 });
        Answers.Opened += open =>
        {
            answers.Active = open || task.AlwaysShowResponseButtons;
            foreach (var picture in pictures) picture.Opacity = open ? 1 : Faint;
        };
        answers.Active = task.AlwaysShowResponseButtons;
    }

    /// <summary>The square in the middle, as large as the room allows.</summary>
    public Node Stimulus { get; }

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

    /// <summary>The side of that square on a screen: the answers have their place around it.</summary>
    public static float GetStimulusSize(PLTask task, Screen screen) =>
        (StageFrame.GetRoom(screen) - 2 * new Vector2(ButtonWidth + Theme.Gap, task.HasAnswersAllAround ? FlatButtonHeight + Theme.Gap : 0))
        .Min();

    public void AddAnswers(params IReadOnlyList<PLAnswer> choices)
    {
        foreach (var choice in choices)
        {
            var button = Answers.Add(answers, choice.Text, choice.Answer, choice.Keys);
            button.Node.Size = choice.Side.Y == 0 ? new(ButtonWidth, 420) : new(420, FlatButtonHeight);
            button.Label!.Size = Theme.TitleSize;
            ((Box)button.Face!).Edge = Theme.Outline;
            buttons.Add((button.Node, choice.Side));
            var draw = task.Buttons switch
            {
                ResponseType.Gabor => choice.Picture,
                ResponseType.Line => choice.Line,
                _ => null,
            };
            if (draw is null) continue;
            button.Text = "";
            var picture = AddPicture(button.Node, default, button.Node.Size.Min() * 0.88f, task.Buttons == ResponseType.Gabor);
            pictures.Add(picture.Parent!.Add(new Group { Opacity = Faint }));
            draw(picture);
        }
        Arrange();
    }

    /// <summary>Puts everything where it belongs in the window as it is now.</summary>
    public void Arrange()
    {
        Stimulus.Size = new(GetStimulusSize(task, Engine.Current.Screen));
        foreach (var (button, side) in buttons)
        {
            var distance = (Stimulus.Width + Vector2.Dot(button.Size, Vector2.Abs(side))) / 2 + Theme.Gap;
            button.At(Align.Center, side * distance, button.Size);
        }
    }

    /// <summary>Shows whether the answer was right.</summary>
    public void ShowFeedback(PLTrials trial)
    {
        switch (task.VisualFeedbackType)
        {
            case VisualFeedbackType.Stimulus:
                trial.ShowSolution(AddSolutionCard());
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

    /// <summary>Adds a card like those of the answers, so that nobody takes the solution for another trial.</summary>
    private Node AddSolutionCard()
    {
        const float caption = 64 + Theme.Gap;
        var card = feedback.Add("Solution").At(Align.Center, default, new Vector2(FeedbackSize + 2 * Theme.Gap) + new Vector2(0, caption));
        card.Add(new Box { Tint = Theme.Surface, Edge = Theme.Outline, Corner = Theme.Corner });
        card.Add("Caption").Anchor(new(0, 1), Vector2.One, new(0, -caption), new(0, -Theme.Gap))
            .Add(new Label { Text = "It was:", Bold = true, Alignment = Align.Center });
        return AddPicture(card, new(0, -caption / 2), FeedbackSize, isStimulus: true);
    }

    /// <summary>Adds a square with room for what may be turned in it.</summary>
    private static Node AddPicture(Node card, Vector2 position, float size, bool isStimulus)
    {
        var square = card.Add("Picture").At(Align.Center, position, new(size));
        // Stimuli are drawn as differences from the mean light, so that must lie below them.
        if (isStimulus) square.Add(new Box { Tint = Light.Mean, CatchesPointer = false });
        return square.Add("Place").At(Align.Center, default, new(size * 0.7f));
    }
}
