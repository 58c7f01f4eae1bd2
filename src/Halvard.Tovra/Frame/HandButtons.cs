using Quarl.Host;

namespace Halvard.Tovra;

internal static class HandButtons
{
    /// <summary>Adds an answer that shows a hand, for those who don't read well yet.</summary>
    /// <param name="picture">Shows the right one.</param>
    public static void AddHand(this Node row, string text, VectorPicture picture, bool isLeft, Action click)
    {
        var button = row.Button(text, click).Large();
        button.Node.Sized(500, 480);
        button.Label!.Node.Anchor(default, new(1, 0.3f), default, default);
        var hand = button.Node.Image(picture, "Hand").Node.Anchor(new(0, 0.3f), new(1, 0.92f), default, default);
        hand.Scale = new(isLeft ? -1 : 1, 1);
    }
}
