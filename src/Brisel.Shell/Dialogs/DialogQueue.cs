/*
 * Shows dialogs one at a time and keeps later requests in order until the current one is gone.
 * Show queues a request, ShowNext builds the cover and card for it, and a button or key leads
 * through Answer to Finish, which carries out the request and closes. The field shown holds the
 * cover of the current dialog; comparing a cover with it tells whether an answer still belongs to
 * what is on the screen.
 */
using Quarl.Host;

namespace Brisel.Shell;

internal sealed class DialogQueue(Engine engine)
{
    private const float Width = 1300, Edge = 56;

    private readonly Queue<DialogRequest> waiting = new();
    private Node? shown;
    /// <summary>
    /// True only while AddCover runs. At that moment shown is still null, so without this flag a
    /// Show from inside would open a second dialog at once.
    /// </summary>
    private bool isOpening;

    public bool IsShown => shown is not null;

    public void Show(DialogRequest request)
    {
        waiting.Enqueue(request);
        if (shown is null) ShowNext();
    }

    /// <summary>
    /// Removes the dialog without calling its Answered, then opens the next in line.
    /// </summary>
    public void Close()
    {
        shown?.Destroy();
        shown = null;
        ShowNext();
    }

    private void ShowNext()
    {
        if (isOpening || !waiting.TryDequeue(out var request)) return;
        // A field that loses the keyboard to this dialog may have one of its own, which waits for this.
        isOpening = true;
        var root = shown = engine.AddCover(Cover.Dialog);
        isOpening = false;
        var keys = root.Get<DialogKeys>()!;
        root.Add(new Group { Opacity = 0 }).Fade(1, 0.12).InRealTime = true;

        var card = root.Centered(Width, "Card", Theme.Gap, Margins.All(Edge)).AsCard().Stretched();
        if (request.Header != "") card.Text(request.Header, Theme.HeadingSize, bold: true);
        if (request.Body != "") AddBody(card, request.Body);
        var field = request.Field is { } asked ? card.Field(text: asked.Text, kind: asked.Kind) : null;
        var toggle = request.Toggle is { } offered ? card.Toggle(offered.Text, offered.On) : null;
        AddButtons(card, request.Buttons, Answer);

        (keys.Confirm, keys.Cancel, keys.Field) = (Confirm, () => Answer(request.Escape ?? request.Buttons[^1].Response), field);
        if (field is null) return;
        field.Confirmed += Confirm;
        field.TakeFocus();

        // Enter gives the answer of the first button, so the order of Buttons in a request decides
        // what it means.
        void Confirm() => Answer(request.Buttons[0].Response);

        void Answer(ModalDialog.Response response)
        {
            (keys.Confirm, keys.Cancel, keys.Field) = (null, null, null);
            // The text and the toggle are read now, because Finish may destroy their controls
            // before it passes the answer on.
            Finish(root, card, request, new(response, field?.Text ?? "", toggle?.On ?? false));
        }
    }

    private static void AddButtons(
        Node card, IReadOnlyList<(string Label, ModalDialog.Response Response)> buttons, Action<ModalDialog.Response> answer)
    {
        // The usual answer stands on the right, where the reading ends.
        var place = card.Row("Buttons", Theme.Gap, alignment: Align.MiddleRight);
        Add(buttons.Reverse());
        // The row may be 1300 - 2 * 56 = 1188 wide, which is the card without its edges.
        if (place.Get<Stack>()!.Wish(Axis.X)!.Value.Preferred <= Width - 2 * Edge) return;

        // Buttons too wide for one row stand in a column, with the usual answer on top.
        place.Destroy();
        place = card.Column("Buttons", Theme.SmallGap).Stretched();
        Add(buttons);

        void Add(IEnumerable<(string Label, ModalDialog.Response Response)> inOrder)
        {
            foreach (var (label, response) in inOrder)
            {
                place.Button(label, () => answer(response), response == buttons[0].Response ? ButtonStyle.Primary : ButtonStyle.Normal);
            }
        }
    }

    /// <summary>A long text scrolls, so the buttons stay in reach.</summary>
    private void AddBody(Node card, string text)
    {
        var body = card.Text(text, Theme.SmallestReadingSize);
        // The text has no measured size to compare until the layout has run. On a screen 1080
        // high, up to 540 stays as it is; a taller text is built again inside a scrolling area.
        engine.Arrange();
        var limit = engine.Screen.Height * 0.5f;
        if (body.MeasuredSize.Y <= limit) return;
        body.Node.Destroy();
        card.Add("Body").Sized(height: limit).Scroll().Text(text, Theme.SmallestReadingSize);
    }

    /// <summary>
    /// Nobody awaits this, so failures of the callbacks are caught and logged here.
    /// </summary>
    private async void Finish(Node root, Node card, DialogRequest request, DialogAnswer answer)
    {
        // An answer from a dialog that has already been closed or replaced is dropped.
        if (root != shown) return;
        try
        {
            // Work goes first: when it is set, neither CloseFirst nor Answered is used.
            if (request.Work is { } work)
            {
                card.DestroyChildren();
                card.Text(request.WaitingMessage ?? "One moment, please…");
                await work(answer);
                CloseIf(root);
            }
            else if (request.CloseFirst)
            {
                // Cleared before the callback, so a dialog that the callback asks for can open
                // right away. If earlier requests wait, the first of them opens instead.
                shown = null;
                root.Destroy();
                request.Answered(answer);
                // Opens the next in line only if the callback hasn't caused one to open.
                if (shown is null) ShowNext();
            }
            else
            {
                // The dialog still counts as shown, so a request made by the callback waits until
                // CloseIf.
                request.Answered(answer);
                CloseIf(root);
            }
        }
        catch (Exception exception)
        {
            Log.Error($"The answer to the dialog \"{request.Header}\" could not be carried out.", exception);
            CloseIf(root);
        }
    }

    /// <summary>Closes a dialog unless its answer has closed it already.</summary>
    private void CloseIf(Node root)
    {
        if (root == shown) Close();
    }
}
