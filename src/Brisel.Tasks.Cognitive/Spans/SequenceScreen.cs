using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>Something that somebody did while they tapped a sequence back.</summary>
/// <param name="Action">1: a place was tapped; 0: everything was cleared; 9: the answer was sent, or its time was up.</param>
/// <param name="Place">-1 where it wasn't a place.</param>
/// <param name="Dwell">How long the finger was down, in ms; -1 when time was up.</param>
/// <param name="Time">In ms since 1970.</param>
public readonly record struct TapAction(int Action, int Place, bool IsTimeOut, double Dwell, double Time)
{
    public const int Tap = 1, Clear = 0, Send = 9;
}

/// <summary>The screen of the span tasks: a title, the board, and below it two buttons to clear and to send an answer.</summary>
public sealed class SequenceScreen
{
    private readonly Node column;
    private readonly Label title;
    private double? pressed;
    private double deadline;
    private double seconds;

    public SequenceScreen(Node room, bool withHoles)
    {
        column = room.Column("Sequence", Theme.Gap).Fill().Stretched();
        title = column.Text("", Theme.HeadingSize, bold: true, Align.Center);
        title.Node.Sized(height: 80);
        Board = new(column.Add("Places").Flexible(), withHoles);
        var buttons = column.Row("Buttons", Theme.Gap * 2, alignment: Align.Center).Sized(height: Theme.LargeControlHeight);
        ClearButton = buttons.Button("Clear", Clear).Large();
        ClearButton.TakesDoubleClickAsOne = true;
        DoneButton = buttons.Button("Done", Send, ButtonStyle.Primary).Large();
        Board.Tapped += Tap;
        foreach (var button in Board.Places.Select(place => place.Button).Append(ClearButton).Append(DoneButton))
        {
            button.Pressed += _ => pressed = Time.Real;
            // What a key does next has nothing to do with the second half of a double-click.
            button.Clicked += _ => pressed = null;
        }
        Close();
    }

    public PlacesBoard Board { get; }

    public Button ClearButton { get; }

    public Button DoneButton { get; }

    public bool Visible
    {
        set => column.Active = value;
    }

    public string Title
    {
        set => title.Text = value;
    }

    /// <summary>What has been tapped, without what was cleared.</summary>
    public List<int> Taps { get; } = [];

    public int ClearCount { get; private set; }

    /// <summary>All that was done since <see cref="Begin"/>.</summary>
    public List<TapAction> Actions { get; } = [];

    /// <summary>How the answer ended; null while it is open.</summary>
    public TapAction? End { get; private set; }

    /// <summary>A place has got its number.</summary>
    public event Action<int>? Tapped;

    public event Action? Cleared;

    /// <summary>Forgets the last answer.</summary>
    public void Begin()
    {
        Taps.Clear();
        Actions.Clear();
        ClearCount = 0;
        Board.ClearNumbers();
    }

    /// <summary>Asks for more: what was tapped so far can't be cleared any longer, and numbers begin anew.</summary>
    public void NextStep()
    {
        Taps.Clear();
        Board.ClearNumbers();
    }

    /// <summary>Puts a picture on each side of the title.</summary>
    public Node[] AddBesideTitle(VectorPicture picture) =>
        [.. new[] { -1, 1 }.Select(side => title.Node.Image(picture, "Kind").Node.At(Align.Center, new(side * 380, 0), new(100)))];

    /// <summary>Takes taps until they are sent, or time is up.</summary>
    /// <param name="eachAction">Whether there is so much time after each action, and not for all of them.</param>
    public Wait Ask(double seconds, bool eachAction)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            this.seconds = eachAction ? seconds : 0;
            deadline = Time.Now + seconds;
            End = null;
            Board.Open = ClearButton.Interactable = true;
            try
            {
                yield return Wait.Until(() => End is not null || Time.Now >= deadline);
                End ??= new(TapAction.Send, -1, IsTimeOut: true, Dwell: -1, Epoch.Time);
            }
            finally
            {
                Close();
            }
        }
    }

    private void Close() => Board.Open = ClearButton.Interactable = DoneButton.Interactable = false;

    private void Tap(int place)
    {
        Taps.Add(place);
        Note(TapAction.Tap, place);
        Board.Places[place].Number = $"{Taps.Count}";
        Tapped?.Invoke(place);
    }

    private void Clear()
    {
        Taps.Clear();
        ClearCount++;
        Note(TapAction.Clear);
        Board.ClearNumbers();
        Cleared?.Invoke();
    }

    private void Send()
    {
        End = Note(TapAction.Send);
        // What is tapped before the next frame came too late.
        Close();
    }

    private TapAction Note(int action, int place = -1)
    {
        // Keys are used at once.
        var dwell = pressed is { } down ? (Time.Real - down) * 1000 : 0;
        pressed = null;
        var done = new TapAction(action, place, IsTimeOut: false, Math.Round(dwell, 3), Epoch.Time);
        if (action != TapAction.Send) Actions.Add(done);
        deadline = Math.Max(deadline, Time.Now + seconds);
        return done;
    }
}
