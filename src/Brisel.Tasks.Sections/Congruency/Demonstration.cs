using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Shows how a trial with two answers is done: somebody looks, considers one button or the other, and presses.</summary>
public sealed class Demonstration
{
    private const double PauseBetweenTrials = 0.6;

    private readonly Guide guide;

    public Demonstration(Node room, AnswerLook left, AnswerLook right)
    {
        Screen = new(room, left, right, isExample: true);
        Screen.Stimulus.Fill(0, SideAnswers.Height, 0, Guide.Height);
        guide = new(room);
    }

    public ChoiceScreen Screen { get; }

    public Wait Say(string thought) => guide.Say(thought);

    /// <summary>Points at a button, and thinks about it.</summary>
    public Wait Consider(Direction side, string thought)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return guide.PointAt(Screen.ButtonFor(side).Node);
            yield return guide.Say(thought);
        }
    }

    /// <summary>Presses a button, and is glad about it.</summary>
    public Wait Choose(Direction side, string thought)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            // The last words were about the other button.
            guide.BeQuiet();
            yield return guide.PointAt(Screen.ButtonFor(side).Node);
            yield return guide.Press(() => Screen.ShowPressed(side));
            yield return guide.Say(thought);
            guide.BeQuiet();
            Screen.ShowPressed(null);
            Screen.Stimulus.DestroyChildren();
            yield return Wait.Seconds(PauseBetweenTrials);
        }
    }
}
