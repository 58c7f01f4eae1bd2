using System.Numerics;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>A hand that points and presses, for whoever shows how something is done.</summary>
public sealed class PointingHand
{
    /// <summary>How many seconds it takes to get anywhere.</summary>
    public const double WayTime = 0.7;

    private const double PressTime = 0.25;
    private const float Size = 260;

    /// <summary>Where the finger's tip lies in the drawing.</summary>
    private static readonly Vector2 Fingertip = new(0.36f, 0.98f);

    private readonly Node room;
    private readonly VectorImage hand;

    /// <summary>The drawing is of a right hand.</summary>
    private readonly Vector2 scale;

    public PointingHand(Node room, bool isLeft = false)
    {
        this.room = room;
        scale = new(isLeft ? -1 : 1, 1);
        hand = room.Image(Drawings.Hand, "Hand");
        hand.CatchesPointer = false;
        hand.Node.Pivot = Fingertip;
        hand.Node.Scale = scale;
        hand.Node.At(new(0.5f, 0), new(0, -Size), new(Size));
    }

    /// <summary>Puts the finger to a place on the screen at once.</summary>
    public Vector2 Place { set => hand.Node.WorldPosition = value; }

    /// <summary>Moves the hand there.</summary>
    /// <param name="beside">How far from the middle the finger stays, so that the hand hides no picture there.</param>
    public Wait PointAt(Node place, Vector2 beside = default)
    {
        // The hand lies in front of whatever has come meanwhile.
        hand.Node.Order = int.MaxValue;
        var corners = place.WorldCorners();
        var middleBelow = room.Size * (new Vector2(0.5f, 0) - room.Pivot);
        return hand.Move(room.FromWorld((corners[0] + corners[2]) / 2) - middleBelow + beside, WayTime);
    }

    /// <param name="press">Shows that what lies below the hand is pressed.</param>
    public Wait Press(Action press)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return hand.Grow(0.85f * scale, PressTime / 2);
            press();
            yield return Wait.Seconds(PressTime);
            yield return hand.Grow(scale, PressTime / 2);
        }
    }
}
