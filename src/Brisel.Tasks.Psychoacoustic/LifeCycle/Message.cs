using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>Takes the place of a task while it has something to say, and waits for an answer.</summary>
internal sealed class Message
{
    private readonly Node page;
    private readonly Label title;
    private readonly Label text;
    private readonly Answers<int> answers;
    private readonly ScrollView view;

    /// <param name="buttons">The answers, from left to right.</param>
    public Message(Node room, string name, params (string Text, Key[] Keys)[] buttons)
    {
        page = room.Add(name).Fill();
        page.Add(new Box { Tint = Theme.Background });
        page.Add<Touchable>();
        answers = page.Add<Answers<int>>();
        var middle = page.Column("Middle", alignment: Align.Center).Fill();
        var card = middle.Column("Card", Theme.Gap * 2, Margins.All(80)).Sized(width: Theme.PageWidth).AsCard().Stretched();
        var texts = card.Add("Texts").Scroll(Theme.Gap * 2);
        view = texts.GetAbove<ScrollView>()!;
        title = texts.Text("", Theme.ReadingHeadingSize, bold: true, Align.Center);
        text = texts.Text("", Theme.ReadingSize, alignment: Align.Center);
        var row = card.Row("Answers", Theme.Gap * 2, alignment: Align.Center);
        foreach (var (index, (label, keys)) in buttons.Index())
        {
            var button = answers.Add(row, "Answer", index, ButtonStyle.Primary, keys).Large();
            button.SetText(label);
            button.Passes = view;
        }
        page.Active = false;
    }

    /// <summary>Which button was pressed, and how long that took.</summary>
    public (int Button, double Seconds) Answer => (answers.Reaction.Response!.Value, answers.Reaction.ReactionTime / 1000);

    /// <summary>Shows a text and waits until a button is pressed.</summary>
    /// <param name="seconds">For so long there is nothing to do but read.</param>
    public IEnumerator<Wait?> Show(string text, double seconds = 0, string title = "")
    {
        this.text.Text = text;
        this.title.Text = title;
        this.title.Node.Active = title.Length > 0;
        page.Active = true;
        view.Begin();
        yield return QuickPresses.Without(page, Wait.For(Read()));
        page.Active = false;

        IEnumerator<Wait?> Read()
        {
            yield return Wait.Seconds(seconds);
            // The answer's time begins when a button can be pressed.
            yield return Wait.Until(() => !Engine.Current.Input.InHaste);
            yield return answers.Ask();
        }
    }
}
