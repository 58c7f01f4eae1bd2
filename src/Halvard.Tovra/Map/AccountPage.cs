/*
 * Builds a form on a card and guards its submission. `OnStarted` lays out the page around the
 * content that a derived page adds in `AddContent`. The button and a confirmed field both lead to
 * `Begin`, which starts `Check`; that runs the derived page's `Submit` and keeps the button
 * disabled until it ends.
 */
using Brisel.Shell;
using Quarl.Host;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>A page with fields to fill in, and a button that has them checked.</summary>
internal abstract class AccountPage : MapPage
{
    private readonly List<Label> errors = [];
    private Node card = null!;
    private Node waiting = null!;
    private Button go = null!;

    /// <summary>Fills the card with texts and fields.</summary>
    protected abstract void AddContent();

    /// <summary>Checks what was entered, and lets the panel go on if it is right.</summary>
    protected abstract IEnumerator<Wait?> Submit();

    protected sealed override void OnStarted()
    {
        Node.AddLandscape(MapPictures.MapBackground);
        card = Node.Centered(1500, "Card", Theme.Gap, Margins.All(Theme.Edge)).AsCard().Stretched();
        // The card has to exist by now, since `AddTexts`, `AddHint` and `AddField` put their parts
        // on it. At least one field must be added here, or `First` below throws.
        AddContent();
        card.Add<TypingBeside>();
        var bottom = card.Row("Bottom", Theme.Gap, alignment: Align.MiddleRight);
        waiting = bottom.Row("Waiting", Theme.SmallGap);
        waiting.Add("Spinner").Sized(80, 80).Add<Spinner>();
        waiting.Text(Say("Auth_PleaseWait"));
        waiting.Active = false;
        AddFurtherButton(bottom);
        go = bottom.Button(Say("Games_Continue"), Begin, ButtonStyle.Primary).Large();
        card.GetAll<TextField>().First().TakeFocus();
    }

    /// <summary>
    /// Called before the main button is made, so whatever an override adds comes ahead of it in the
    /// row.
    /// </summary>
    protected virtual void AddFurtherButton(Node bottom)
    {
    }

    /// <param name="name">Takes its place in both texts.</param>
    protected void AddTexts(string title, string text, string name)
    {
        card.Text(Say(title, new { Name = name }), Theme.HeadingSize, bold: true).Plain = true;
        card.Text(Say(text, new { Name = name })).Plain = true;
    }

    protected void AddHint(string text) => card.Text(Say(text), Theme.SmallSize).Tint = Theme.Muted;

    protected Entry AddField(string title, TextFieldKind kind)
    {
        var place = card.Column(title, Theme.SmallGap / 2).Stretched();
        place.Text(Say(title), Theme.SmallSize, bold: true);
        var field = place.Field(kind: kind);
        place.Add<Touchable>().Pressed += _ => field.TakeFocus();
        field.Confirmed += Begin;
        var error = place.Text("", Theme.SmallSize);
        error.Tint = Theme.Danger;
        error.Node.Active = false;
        errors.Add(error);
        return new(field, error);
    }

    private void Begin()
    {
        // A field can be confirmed while the button is disabled, so this keeps a second check from
        // starting beside the first.
        if (go.Interactable) Run(Check());
    }

    private IEnumerator<Wait?> Check()
    {
        foreach (var error in errors) error.Node.Active = false;
        go.Interactable = false;
        // Runs beside `Submit`, so the message only appears if the answer takes longer than
        // `TimeBeforeMessage`. It is stopped before the row is hidden, or it could still show the
        // row after a quick answer.
        var message = Run(ShowWaiting());
        yield return Wait.For(Submit());
        message.Stop();
        waiting.Active = false;
        go.Interactable = true;
    }

    private IEnumerator<Wait?> ShowWaiting()
    {
        yield return Wait.Seconds(TimeBeforeMessage);
        waiting.Active = true;
    }

    protected sealed record Entry(TextField Field, Label Error)
    {
        public string Text => Field.Text.Trim();

        /// <summary>Says what is wrong, and lets it be typed anew.</summary>
        public void Refuse(string reason)
        {
            Error.SetText(Say(reason));
            Field.TakeFocus();
            Field.SelectAll();
        }
    }
}
