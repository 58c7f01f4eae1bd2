using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>
/// The base of tasks that were once done with paper and pencil. They have a sheet, and beside it a title, a few words on what to
/// do, tools of their own, and the button that leads on.
/// </summary>
/// <example>
/// <code>
/// LayOut(texts.ContinueButtonText, texts.TapArrowText);
/// Title.SetText("Word List");
/// Sheet.Text(word, Theme.TitleSize).Node.Fill();
/// yield return Continued();
/// </code>
/// </example>
public abstract class PaperPanel<TStage> : TaskPanel<TStage> where TStage : PaperStageInfo
{
    private readonly TapArrow arrow = new();
    private Desk desk = null!;
    private Node arrowRoom = null!;
    private Label waiting = null!;
    private string tapText = "";

    /// <summary>The white sheet. It has no arrangement: a child lies where it is put.</summary>
    protected Node Sheet => desk.Sheet;

    /// <remarks>A blank text takes its line off the screen: see <see cref="LocalizedText"/>.</remarks>
    protected Label Title { get; private set; } = null!;

    /// <summary>A few words beside the sheet. They shrink when they are many, and scroll when there is still no room for them.</summary>
    protected Label Instructions { get; private set; } = null!;

    /// <summary>A column between the words and the button that leads on, for whatever else can be pressed.</summary>
    protected Node Tools { get; private set; } = null!;

    /// <summary>The button that leads on. <see cref="OfferToContinue"/> shows and hides it.</summary>
    protected Button DoneButton { get; private set; } = null!;

    /// <summary>Whether it has been pressed since it was offered.</summary>
    protected bool IsDone { get; private set; }

    /// <summary>When it was pressed, on the clock of <see cref="Time.Played"/>.</summary>
    protected double DoneTime { get; private set; }

    protected override QuitWords QuitWords => QuitWords.OfBattery;

    protected override void OnCreated()
    {
        base.OnCreated();
        desk = Desk.AddTo(Room);
        var column = desk.Column;
        Title = column.Text("", Theme.TitleSize, bold: true);
        Title.SmallestSize = Theme.HeadingSize;
        Instructions = column.Text("", Theme.ReadingSize);
        Instructions.Node.Name = "Instructions";
        Instructions.SmallestSize = 30;
        Tools = column.Column("Tools").Stretched();
        Tools.Add<SpareRoom>();
        arrowRoom = column.Add("Room for the arrow").Sized(height: TapArrow.Height);
        var bottom = column.Add("Bottom").Sized(height: Theme.LargeControlHeight);
        bottom.Add(new Overflow { Overflows = ScrollInstructions });
        waiting = bottom.Text("", Theme.ReadingSize, alignment: Align.Center);
        (waiting.SmallestSize, waiting.Tint) = (Theme.TextSize, Theme.Muted);
        waiting.Node.Fill();
        DoneButton = bottom.Button("Continue", () => (IsDone, DoneTime) = (true, Time.Played), ButtonStyle.Primary).Large();
        DoneButton.Node.Name = "Done";
        DoneButton.TakesDoubleClickAsOne = true;
        DoneButton.Node.Fill();
    }

    /// <summary>Prepares the desk for the stage: with an empty sheet, and nothing beside it.</summary>
    /// <param name="tapText">What the arrow says that points at the button.</param>
    /// <param name="landscape">Lays the sheet on its side.</param>
    /// <param name="fillsRoom">Lets the sheet take all the room that there is, whatever its shape.</param>
    protected void LayOut(string continueText, string tapText, bool landscape = false, bool fillsRoom = false)
    {
        (desk.Landscape, desk.FillsRoom) = (landscape, fillsRoom);
        this.tapText = tapText;
        arrowRoom.Active = StageInfo.ShowContinueArrow;
        DoneButton.SetText(continueText);
        Title.SetText("");
        Instructions.SetText("");
        OfferToContinue(false);
    }

    /// <summary>Says in the place of the button that leads on what has to be done before.</summary>
    protected void AskFor(string answer) => waiting.SetText(answer);

    /// <summary>Shows the button that leads on, with its arrow if the stage wants one, or hides it.</summary>
    protected void OfferToContinue(bool offered = true)
    {
        if (DoneButton.Node.Active == offered) return;
        IsDone = false;
        DoneButton.Node.Active = offered;
        if (offered) AskFor("");
        if (offered && StageInfo.ShowContinueArrow) arrow.PointAt(DoneButton.Node, Align.UpperCenter, tapText);
    }

    /// <summary>Waits until the button that leads on has been pressed, and takes it away again.</summary>
    protected Wait Continued()
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            OfferToContinue();
            yield return Wait.Until(() => IsDone);
            OfferToContinue(false);
        }
    }

    /// <summary>Waits while somebody is asked whether to stop. Whoever stays finds the sheet as it was.</summary>
    /// <param name="log">Writes what happens.</param>
    private protected Wait Interruption(Pen pen, Action<string> log)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            pen.Lift();
            log("Pause");
            yield return Wait.Until(() => !Paused);
            log("Resume");
        }
    }

    /// <summary>Shows beside the sheet what a stage says, or else the help that belongs to its title.</summary>
    protected void ShowInstructions(string text, string help) => Instructions.SetText(string.IsNullOrWhiteSpace(text) ? help : text);

    /// <summary>Lets the participant read a page. It stands on the sheet.</summary>
    /// <param name="seconds">After how long it turns by itself. With 0 the participant turns it.</param>
    protected Wait Instruct(string title, string text, double seconds = 0)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            Title.SetText(title);
            var page = Sheet.Add("Text").Fill(Theme.Edge);
            page.Scroll(givesWay: true).Reading(text);
            DoneButton.Passes = page.Get<ScrollView>();
            yield return seconds > 0 ? Wait.Seconds(seconds) : QuickPresses.Without(Room, Continued());
            page.Destroy();
        }
    }

    private void ScrollInstructions()
    {
        var view = desk.Column.Add("Words");
        view.Order = Instructions.Node.Order;
        Instructions.Node.MoveTo(view.Scroll(givesWay: true));
        DoneButton.Passes = view.Get<ScrollView>();
    }

    /// <summary>Gives a node what room there is to spare. It keeps what its content needs.</summary>
    private sealed class SpareRoom : Component, ISized
    {
        public AxisSize? Wish(Axis axis) => axis == Axis.X ? null : new(0, 0, 1);
    }

    /// <summary>Tells when the last node of a column has no room any more.</summary>
    private sealed class Overflow : Component, IArranger
    {
        private bool isOut;

        public required Action Overflows { get; init; }

        public void Arrange(Axis axis) => isOut = axis == Axis.Y && Node.OffsetMin.Y < -1;

        protected override void OnLateFrame()
        {
            if (!isOut) return;
            Enabled = false;
            Overflows();
        }
    }
}
