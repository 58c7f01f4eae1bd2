using Quarl.Host;

namespace Quarl.Utility.FileBrowser;

/// <summary>
/// A text in pieces, one below the other in a scroll view. Each is laid out when it comes into view, since all of a long log would take
/// many seconds.
/// </summary>
internal sealed class LongText : Component
{
    private Label[] pieces = [];

    public required ScrollView View { get; init; }

    /// <summary>Shows a text from its beginning, in the place of the one before.</summary>
    public void Show(IEnumerable<string> texts)
    {
        Node.DestroyChildren();
        View.Offset = 0;
        pieces = [.. texts.Select(AddPiece)];
        Engine.Arrange();
        LayOutPiecesInSight();
    }

    protected override void OnLateFrame() => LayOutPiecesInSight();

    private Label AddPiece(string text)
    {
        var place = Node.Add("Piece");
        // Whoever scrolls up sees a piece from its lower edge, which stays where it is when the height turns out.
        place.Pivot = Align.LowerCenter;
        return place.Add("Text").Fill().Add(new Label { Text = text, Size = Theme.SmallSize, Plain = true, Enabled = false });
    }

    private void LayOutPiecesInSight()
    {
        var top = 0f;
        foreach (var piece in pieces)
        {
            var place = piece.Node.Parent!;
            piece.Enabled = top < View.Offset + View.Node.Height && top + place.Height > View.Offset;
            if (piece.Enabled && piece.MeasuredSize.Y is var height && height != place.Height)
            {
                if (top < View.Offset) View.Keep(place, () => place.Height = height);
                else place.Height = height;
                // The others are taken to be like the first until they are seen.
                if (piece == pieces[0])
                {
                    foreach (var other in pieces[1..]) other.Node.Parent!.Height = height * other.Text.Length / piece.Text.Length;
                }
            }
            top += place.Height;
        }
    }
}
