using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>
/// Shows how a trial is done, as somebody would who sits beside the participant: it says what it thinks, and its hand points and
/// presses.
/// </summary>
/// <example>
/// <code>
/// var guide = new Guide(Room);
/// ShowTrial();
/// yield return guide.Say("Pay attention to the center arrow");
/// yield return guide.PointAt(leftButton.Node);
/// yield return guide.Press(() => Darken(leftButton));
/// </code>
/// </example>
public sealed class Guide
{
    // In seconds.
    private const double LeastReadingTime = 1.4;
    private const double ReadingTimeForEachWord = 0.6;

    /// <summary>How much room it takes at the top.</summary>
    public const float Height = 240;

    private const float Width = 1500;

    private readonly Node room;
    private readonly Node bubble;
    private readonly Label words;
    private readonly PointingHand hand;

    public Guide(Node room)
    {
        this.room = room;
        // The figure keeps its place, however much it says.
        var row = room.Row("Guide", Theme.Gap, alignment: Align.MiddleLeft).At(Align.UpperCenter, new(0, -Height / 2), new(Width, Height));
        row.Image(Pictures.Ufo, "Figure").Node.Sized(Height * 1.3f, Height);
        bubble = row.Row("Bubble", 0, Margins.Sides(Theme.Gap * 1.5f, Theme.Gap), Align.Center).AsCard();
        var tail = bubble.Add("Tail").At(Align.MiddleLeft, new(4, 0), new(40));
        tail.Rotation = 45;
        tail.Add(new Box { Tint = Theme.Surface });
        tail.Add<LeaveInPlace>();
        words = bubble.Text("", Theme.ReadingSize, alignment: Align.Center);
        bubble.Active = false;

        hand = new(room);
    }

    /// <summary>Says something, and leaves time to read it.</summary>
    public Wait Say(string text)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            words.Text = text;
            bubble.Active = true;
            yield return Wait.Seconds(LeastReadingTime + ReadingTimeForEachWord * text.Split(' ').Length);
        }
    }

    public void BeQuiet() => bubble.Active = false;

    /// <inheritdoc cref="PointingHand.PointAt"/>
    public Wait PointAt(Node place)
    {
        var corners = place.WorldCorners();
        return hand.PointAt(place, Beside(Vector2.Abs(room.FromWorld(corners[2]) - room.FromWorld(corners[0]))));
    }

    /// <inheritdoc cref="PointingHand.Press"/>
    public Wait Press(Action press) => hand.Press(press);

    /// <summary>Makes an answer final.</summary>
    /// <param name="button">It can be pressed from now on, as after an answer.</param>
    public Wait Submit(Button button)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            button.Interactable = true;
            yield return PointAt(button.Node);
            yield return Press(() => button.Interactable = false);
        }
    }

    /// <summary>
    /// Where the fingertip stays, from the middle of what it points at: beside a picture there, which it doesn't hide, but never beyond
    /// the edge of something small.
    /// </summary>
    private static Vector2 Beside(Vector2 size) => size.X is 0 or > 400 ? new(130, -20) : size * new Vector2(0.35f, -0.3f);
}
