using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>The base of tasks in which the participant draws: a pen, maybe an eraser, and a way to begin anew.</summary>
public abstract class DrawingTaskPanel<TStage> : PaperPanel<TStage> where TStage : DrawingTaskStageInfo
{
    private Pen pen = null!;
    private DrawingLog log = null!;
    private Button clearButton = null!;

    /// <summary>Since the sheet was white last.</summary>
    private double? firstStroke;

    protected DrawingCopyPanel.ConfigurationOptions Texts { get; private set; } = null!;

    /// <summary>What to do, for stages without instructions.</summary>
    protected virtual string Help => "";

    protected sealed override IEnumerator<Wait?> Play()
    {
        Texts = BatteryManager.GetConfiguration<DrawingCopyPanel.ConfigurationOptions>();
        log = new(StageInfo);
        LayOut(Texts.ContinueButtonText, Texts.TapArrowText, Texts.Landscape);
        yield return Wait.For(Prepare());
        if (FindPlaceToDraw() is { } place) yield return Wait.For(Draw(place));
    }

    protected sealed override void Close() => pen?.Lift();

    /// <summary>Whoever stops in the middle leaves their drawing behind.</summary>
    protected sealed override void WriteResults() => log.End();

    /// <summary>What comes before the participant can draw.</summary>
    protected abstract IEnumerator<Wait?> Prepare();

    /// <summary>The part of the sheet on which the participant draws; null if there is nothing to be drawn.</summary>
    protected abstract Node? FindPlaceToDraw();

    /// <summary>Adds what else there is beside the sheet, and returns the column for the buttons.</summary>
    protected virtual Node ArrangeTools() => Tools;

    /// <summary>Adds what else can be pressed.</summary>
    protected virtual void AddButtons(Node column)
    {
    }

    /// <summary>Hands in the drawing, for another to follow.</summary>
    protected Picture? Submit()
    {
        pen.Lift();
        if (log.Save() is not { } picture) return null;
        log.Write("Submit");
        pen.Canvas.Clear();
        return picture;
    }

    private IEnumerator<Wait?> Draw(Node place)
    {
        ShowInstructions(StageInfo.Instructions, Help);
        pen = Pen.AddTo(place);
        pen.Canvas.Prepare();
        TakePen(isEraser: false);
        var buttons = ArrangeTools();
        if (StageInfo.AllowErase) AddPenAndEraser(buttons);
        AddButtons(buttons);
        clearButton = buttons.Button(Texts.ClearButtonText, AskToClear);

        log.Begin(pen, ScriptContext);
        pen.Begins = at =>
        {
            firstStroke ??= PenStats.Now;
            log.BeginStroke(at);
            return at;
        };
        pen.Allowed = true;
        var end = StageInfo.TimeLimit > 0 ? PenStats.Now + StageInfo.TimeLimit * 1000.0 : double.MaxValue;
        while (!IsDone && PenStats.Now <= end)
        {
            if (Paused) yield return Interruption(pen, log.Write);
            // What is drawn stays as it is, so a long line needn't be drawn anew in each frame.
            if (Time.Frame % 60 == 0) pen.Canvas.Settle(pen.TakeLines());
            var mayFinish = StageInfo.ContinueButtonDelay < 1
                || firstStroke is { } first && PenStats.Now - first >= StageInfo.ContinueButtonDelay * 1000.0;
            clearButton.Node.Active = mayFinish;
            OfferToContinue(mayFinish);
            yield return null;
        }
        pen.Allowed = false;
    }

    private void AddPenAndEraser(Node buttons)
    {
        var row = buttons.Row("Pens").Stretched();
        var (draw, erase) = (row.Button(Texts.DrawButtonText), row.Button(Texts.EraseButtonText));
        draw.Click += () => Choose(false);
        erase.Click += () => Choose(true);
        draw.Node.Flexible();
        erase.Node.Flexible();
        Choose(false);

        void Choose(bool isEraser)
        {
            draw.SetButtonState(!isEraser);
            erase.SetButtonState(isEraser);
            TakePen(isEraser);
        }
    }

    private void TakePen(bool isEraser)
    {
        pen.Color = isEraser ? Color.White : Color.Black;
        pen.Radius = pen.Canvas.ToPixels(isEraser ? Texts.EraserSize : Texts.PenSize);
    }

    private void AskToClear()
    {
        if (Sheet.Find("Question") is not null) return;
        var cover = Sheet.Add("Question").Fill();
        cover.Add(new Box { Tint = Theme.Shade });
        cover.Add<Touchable>();
        var card = cover.Centered(640, "Card", Theme.Gap, Margins.All(Theme.Edge)).AsCard().Stretched();
        card.Button(Texts.ClearDrawingConfirmText, () =>
        {
            cover.Destroy();
            Clear();
        }, ButtonStyle.Danger);
        card.Button(Texts.ClearDrawingCancelText, cover.Destroy);
    }

    private void Clear()
    {
        pen.Lift();
        log.Clear();
        pen.Canvas.Clear();
        firstStroke = null;
    }
}
