using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Where a game takes place: a part of the night sky, and below it the buttons to answer with. Its tutorial shows the same.</summary>
internal sealed class PlayField
{
    public const float ButtonHeight = 240;

    /// <summary>The sky above the map, without anything that could distract.</summary>
    public static readonly Color Night = Color.Rgb(0x1A1446);

    public static readonly Color Good = Color.Rgb(0x5FD38A), Gold = Color.Rgb(0xFFD25E), Bad = Color.Rgb(0xFF7B6B);

    private static readonly Dictionary<AnswerResult, (VectorPicture Picture, Color Color)> Marks = new()
    {
        [AnswerResult.Correct] = (Pictures.Check, Good),
        [AnswerResult.LateAnswer] = (Pictures.Ring, Gold),
        [AnswerResult.Wrong] = (Pictures.Cross, Bad),
        [AnswerResult.Unanswered] = (Pictures.Cross, Bad),
    };

    private readonly float keySize;
    private readonly VectorImage mark;

    /// <param name="keySize">The size in which the buttons tell which keys press them; 0 where there are none.</param>
    public PlayField(Node parent, float keySize)
    {
        this.keySize = keySize;
        var column = parent.Column("Field").Fill().Stretched();
        Board = column.Add("Board").Flexible();
        Board.Add(new Box { Tint = Color.Clear });
        Buttons = column.Row("Answers", 2 * Theme.Gap).Stretched().Sized(height: ButtonHeight);
        mark = Board.Image(Pictures.Check, "Mark");
        mark.Node.Size = new(220);
        mark.Node.Active = false;
    }

    public Node Board { get; }

    public Node Buttons { get; }

    /// <summary>Adds a button that always looks the same, so that it tells nothing about the trial.</summary>
    public Button AddAnswer<T>(Answers<T> answers, string name, T answer, params Key[] keys) where T : struct
    {
        var button = answers.Add(Buttons, name, answer, keys);
        button.Text = "";
        button.Colors = button.Colors with { Disabled = button.Colors.Normal };
        button.Node.Sized(height: ButtonHeight).Flexible();
        if (keySize > 0) button.Node.AddKeyCap(keys[0], keySize).At(Align.UpperRight, new(-Theme.SmallGap - keySize / 2), new(keySize));
        return button;
    }

    /// <summary>Puts a picture on a button.</summary>
    public static VectorImage AddPicture(Button button, VectorPicture picture, Color color, float offset = 0)
    {
        var image = button.Node.Image(picture, "Picture");
        image.Tint = color;
        image.CatchesPointer = false;
        image.Node.At(Align.Center, new(offset, 0), new(150));
        return image;
    }

    /// <summary>Says how it went beside what lies in the middle of the board.</summary>
    public void PlaceMark(Vector2 place) => mark.Node.At(Align.Center, place, mark.Node.Size);

    /// <summary>Says how it went.</summary>
    public void ShowMark(AnswerResult result)
    {
        (mark.Picture, mark.Tint) = Marks[result];
        mark.Node.Active = true;
    }

    public void HideMark() => mark.Node.Active = false;

    /// <summary>Where the middle of each button is, in pixels of the window, from its lower left.</summary>
    public JsonObject DescribeButtons() => new(Buttons.GetAll<Button>().Select(button =>
    {
        var place = button.Node.ToWorld((Align.Center - button.Node.Pivot) * button.Node.Size) * Engine.Current.Screen.Scale;
        return KeyValuePair.Create(button.Node.Name, (JsonNode?)new JsonObject { ["x"] = (int)place.X, ["y"] = (int)place.Y });
    }));
}

internal static class KeyCaps
{
    /// <summary>Adds a key as it looks on a keyboard.</summary>
    public static Node AddKeyCap(this Node parent, Key key, float size)
    {
        var cap = parent.Add($"Key {key}");
        cap.Add(new Box { Tint = Theme.Surface, Edge = Theme.Outline, Corner = 12, CatchesPointer = false });
        cap.Add("Label").Fill().Add(new Label { Text = $"{key}", Size = size * 0.6f, Alignment = Align.Center, Bold = true, CatchesPointer = false });
        return cap;
    }
}
