using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Takes the place of a task while it has something to say, and waits for an answer.</summary>
internal sealed class Message
{
    private readonly Node page;
    private readonly Label title;
    private readonly Label text;
    private readonly Button[] buttons;
    private Reaction<int>? reaction;

    /// <param name="buttons">The answers, from left to right.</param>
    public Message(Node room, string name, params string[] buttons)
    {
        page = room.Add(name).Fill();
        page.Add(new Box { Tint = Theme.Background });
        page.Add<Touchable>();
        var card = page.Centered(1640, "Card", Theme.Gap * 2, Margins.All(80)).AsCard();
        card.Get<Stack>()!.Stretch = true;
        title = card.Text("", Theme.HeadingSize, bold: true, Align.Center);
        text = card.Text("", Theme.ReadingSize, alignment: Align.Center);
        var row = card.Row("Answers", Theme.Gap * 2, alignment: Align.Center);
        this.buttons = [.. buttons.Select((label, index) => AddButton(row, label, index))];
        page.Active = false;
    }

    /// <summary>Which button was pressed, and how long that took.</summary>
    public (int Button, double Seconds) Answer => (reaction!.Response!.Value, reaction.ReactionTime / 1000);

    /// <summary>Shows a text and waits until a button is pressed.</summary>
    /// <param name="seconds">For so long there is nothing to do but read.</param>
    public IEnumerator<Wait?> Show(string text, double seconds = 0, string title = "")
    {
        this.text.Text = text;
        this.title.Text = title;
        this.title.Node.Active = title.Length > 0;
        SetUsable(false);
        page.Active = true;
        if (seconds > 0) yield return Wait.Seconds(seconds);
        SetUsable(true);
        yield return Wait.EndOfFrame;
        reaction = new();
        yield return reaction.Within(double.PositiveInfinity);
        page.Active = false;
    }

    private Button AddButton(Node row, string label, int index)
    {
        var button = row.Button("Answer", () => reaction?.Respond(index), ButtonStyle.Primary).Large();
        button.SetText(label);
        return button;
    }

    private void SetUsable(bool usable)
    {
        foreach (var button in buttons) button.Interactable = usable;
    }
}
