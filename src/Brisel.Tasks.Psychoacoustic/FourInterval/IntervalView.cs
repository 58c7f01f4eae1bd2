using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>An answer to four sounds: which of the two in the middle was another, and in which direction.</summary>
/// <param name="Interval">0 or 1.</param>
internal readonly record struct IntervalChoice(int Interval, bool IsUp = true);

/// <summary>
/// What a participant sees: a button for each sound, which lights up with it. Those in the middle are larger, and can be chosen at the
/// end. Where the direction counts, there are two for each.
/// </summary>
internal sealed class IntervalView
{
    private const float CueSize = 320;
    private const float ChoiceSize = 460;
    private const float QuestionHeight = 240;

    private readonly List<(int Interval, IntervalChoice? Choice, IntervalFace Face)> buttons = [];
    private readonly bool asksDirection;
    private readonly Label question;

    public IntervalView(Node room, IntervalStyle style, bool asksDirection)
    {
        this.asksDirection = asksDirection;
        if (style == IntervalStyle.Cartoon) room.Add("Pond").Fill().Add(new Box { Tint = Color.Rgb(0x2B6C8F), Corner = 120 });
        Answers = room.Add<Answers<IntervalChoice>>();
        Answers.Opened += open =>
        {
            Ask(heard: open);
            if (open) Show(button => button.Choice is null ? IntervalButtonState.Disabled : IntervalButtonState.Clickable);
        };
        question = room.Add("Question").Anchor(new(0, 1), Align.UpperRight, new(0, -QuestionHeight), default)
            .Add(new Label { Size = 84, SmallestSize = Theme.SmallestReadingSize, Bold = true, Alignment = Align.Center, Tint = Color.White });
        Ask(heard: false);

        var row = room.Row("Sounds", 72, alignment: Align.Center).Fill(0, 0, 0, QuestionHeight);
        for (var interval = 0; interval < 4; interval++)
        {
            if (interval is 0 or 3)
            {
                var cue = row.Add("Cue").Sized(CueSize, CueSize);
                cue.Add(new Box { Corner = 48 });
                buttons.Add((interval, null, IntervalFace.Create(style, cue)));
                continue;
            }

            var column = row.Column("Choice", Theme.Gap * 2, alignment: Align.Center);
            if (asksDirection)
            {
                Add(column, new(interval - 1, IsUp: true), "Up");
                Add(column, new(interval - 1, IsUp: false), "Down");
            }
            else
            {
                Key[] keys = interval == 1 ? [Key.Z, Key.A, Key.Left] : [Key.X, Key.D, Key.Right];
                Add(column, new(interval - 1), $"{interval}", keys);
            }
        }
        ShowSound(null);

        void Add(Node column, IntervalChoice choice, string name, params Key[] keys)
        {
            var size = asksDirection ? ChoiceSize * 0.8f : ChoiceSize;
            var button = Answers.Add(column, name, choice, keys);
            button.Node.Sized(size, size);
            button.Text = "";
            var box = (Box)button.Face!;
            (box.Corner, box.Edge, button.Face) = (64, Color.Clear, null);
            var face = IntervalFace.Create(style, button.Node, hasPicture: asksDirection);
            if (asksDirection)
            {
                var arrow = button.Node.Image(Drawings.Arrow, "Arrow");
                (arrow.CatchesPointer, arrow.Tint) = (false, Theme.Text);
                arrow.Node.Fill(size / 4);
                arrow.Node.Rotation = choice.IsUp ? -90 : 90;
            }
            button.Pressed += _ =>
            {
                if (button.Usable) face.Show(IntervalButtonState.Pressed);
            };
            buttons.Add((choice.Interval + 1, choice, face));
        }
    }

    public Answers<IntervalChoice> Answers { get; }

    /// <summary>Lights up what stands for the sound that is heard now.</summary>
    /// <param name="heard">From 0 to 3, or none.</param>
    public void ShowSound(int? heard) =>
        Show(button => button.Interval == heard ? IntervalButtonState.Cued : IntervalButtonState.NonCued);

    /// <summary>Says whether the choice was right, and which would have been where there are directions.</summary>
    public void ShowFeedback(IntervalChoice chosen, IntervalChoice right) => Show(button =>
        button.Choice == chosen ? chosen == right ? IntervalButtonState.FlashingCorrect : IntervalButtonState.FlashingIncorrect
        : button.Choice == right && asksDirection ? IntervalButtonState.FlashingCorrect
        : IntervalButtonState.NonCued);

    /// <summary>People must know what to listen for before they hear it.</summary>
    /// <param name="heard">Whether the sounds have been heard.</param>
    private void Ask(bool heard) => question.Text = (heard, asksDirection) switch
    {
        (false, false) => "Listen: one of the two in the middle is different.",
        (false, true) => "Listen: one of the two in the middle is different.\nIt goes up or down.",
        (true, false) => "Which of the two in the middle was different?",
        (true, true) => "Which of the two in the middle was different?\nDid it go up or down?",
    };

    private void Show(Func<(int Interval, IntervalChoice? Choice, IntervalFace Face), IntervalButtonState> getState)
    {
        foreach (var button in buttons) button.Face.Show(getState(button));
    }
}
