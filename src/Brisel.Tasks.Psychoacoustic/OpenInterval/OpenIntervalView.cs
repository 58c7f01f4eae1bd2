/*
 * Builds the screen of a trial and links its lamp to the button. The panel asks through Answers
 * and reads the reaction there; when answering closes with a response, the Opened handler runs
 * LightUp for the time given to the constructor. The lamp lights for a press without a sound too,
 * so it tells nothing of right or wrong.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What a participant sees while they listen: what to do, a lamp that confirms each press, and one large button.</summary>
internal sealed class OpenIntervalView
{
    private const float ButtonSize = 560;
    private const float LampSize = 150;
    private static readonly Color Lit = Color.Rgb(0xF7C331);

    private readonly Answers<bool> answers;
    private readonly Label instructions;
    private readonly Box lamp;
    private Routine? light;

    public OpenIntervalView(Node room, double feedbackDuration)
    {
        instructions = room.Add("Instructions").Anchor(new(0, 1), new(1, 1), new(200, -300), new(-200, 0))
            .Add(new Label { Size = 72, Bold = true, Alignment = Align.Center });
        // The lamp's place depends on ButtonSize and the button's on LampSize, so changing either
        // size moves the other.
        lamp = room.Add("Lamp").At(Align.Center, new(0, ButtonSize / 2 - 20), new(LampSize))
            .Add(new Box { Corner = LampSize / 2, Edge = Theme.Outline, EdgeWidth = 6, Tint = Theme.Sunken });

        answers = room.Add<Answers<bool>>();
        var button = answers.Add(room, "Heard", true, ButtonStyle.Primary, Key.Space);
        button.Text = "";
        // The second press would answer a sound that hasn't begun.
        button.TakesDoubleClickAsOne = true;
        button.Node.At(Align.Center, new(0, -LampSize), new(ButtonSize));
        ((Box)button.Face!).Corner = ButtonSize / 2;
        button.Picture = button.Node.Add("Picture").Fill(130).Add(new EarPicture { CatchesPointer = false });
        answers.Opened += open =>
        {
            // Opening, and closing without an answer, leave the lamp alone.
            if (open || answers is not { Running: true, Reaction.Response: not null }) return;
            // The earlier light has to stop first. With 0.75 s, a press 0.5 s after another would
            // otherwise lose its light after 0.25 s.
            light?.Stop();
            light = answers.Run(LightUp(feedbackDuration));
        };
    }

    public string Instructions
    {
        set => instructions.Text = value;
    }

    public Answers<bool> Answers => answers;

    private IEnumerator<Wait?> LightUp(double seconds)
    {
        lamp.Tint = Lit;
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            lamp.Tint = Theme.Sunken;
        }
    }
}
