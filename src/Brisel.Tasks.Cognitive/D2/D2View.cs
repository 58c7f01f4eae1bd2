using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a participant sees between the pages: a row, the time that is left, and in practice a hand and what it has to say.</summary>
internal sealed class D2View
{
    private const float MessageWidth = 1900;
    private const float MessageHeight = 240;
    private const float HandSize = 200;

    private readonly Node room;
    private readonly Label message;
    private readonly VectorImage hand;
    private CancellationRow? row;

    public D2View(Node room)
    {
        this.room = room;
        Countdown = new(room);
        message = room.Text("", Theme.HeadingSize, alignment: Align.Center);
        message.Node.Name = "Message";
        message.Node.At(Align.UpperCenter, new(0, -MessageHeight * 0.7f), new(MessageWidth, MessageHeight));
        hand = room.Image(Drawings.Hand, "Hand");
        hand.CatchesPointer = false;
        hand.Node.Size = new(HandSize);
        hand.Node.Active = false;
        Face = new(room);
    }

    public Countdown Countdown { get; }

    public FeedbackFace Face { get; }

    public CancellationRow ShowRow(D2Stimulus[] stimuli) => row = new(room, Array.ConvertAll(stimuli, stimulus => stimulus.AddTo));

    public void Clear()
    {
        row?.Node.Destroy();
        Say("");
        hand.Node.Active = false;
    }

    public void Say(string text) => message.Text = text;

    /// <summary>Points at something from below, unless the hand already points.</summary>
    public void PointAt(Node place)
    {
        if (hand.Node.Active) return;
        hand.Node.Active = true;
        // The row came later.
        hand.Node.Order = int.MaxValue;
        var corners = place.WorldCorners();
        hand.Node.WorldPosition = new Vector2((corners[0].X + corners[2].X) / 2, Math.Min(corners[0].Y, corners[2].Y)) - new Vector2(0, HandSize / 2);
    }

    /// <summary>Colours a letter. Animals have their own colours.</summary>
    public static void Emphasize(Node picture)
    {
        foreach (var part in picture.GetAll<Graphic>().Where(part => part is not VectorImage)) part.Tint = Theme.Success;
    }

    public void StopPointing() => hand.Node.Active = false;
}
