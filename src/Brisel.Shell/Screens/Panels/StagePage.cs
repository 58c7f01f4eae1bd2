using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// The look of the stages between the tasks: a heading, what the participant is to read or fill in, and one large button
/// that goes on. It always lies in the same place.
/// </summary>
public abstract class StagePage<TStage> : StagePanel<TStage> where TStage : BatteryStageInfo
{
    private bool done;

    protected TStage StageInfo { get; private set; } = null!;

    protected GlobalRuntimeContext ScriptContext { get; private set; } = null!;

    /// <summary>A column for everything that this kind of stage shows. It scrolls when it is long.</summary>
    protected Node Content { get; private set; } = null!;

    /// <summary>Everything below the bar at the top.</summary>
    protected Node Page { get; private set; } = null!;

    protected Button ContinueButton { get; private set; } = null!;

    protected Button QuitButton { get; private set; } = null!;

    protected virtual QuitWords QuitWords => new();

    public override void BeginTask(TStage stageInfo, GlobalRuntimeContext scriptContext)
    {
        (StageInfo, ScriptContext) = (stageInfo, scriptContext);
        stageInfo.InitializeParameters(scriptContext);
        Node.GetAll<ProgressBarUI>(inactive: true).Single().ApplyConfiguration(scriptContext);
        Begin();
    }

    protected override void OnCreated()
    {
        var screen = Node.AddStageFrame(Quit, out var quitButton, QuitWords);
        QuitButton = quitButton;

        Page = screen.Column("Page", Theme.Gap * 1.5f).Flexible().Stretched();
        var middle = Page.Column("Middle", alignment: Align.Center).Flexible();
        var card = middle.Column("Card", Theme.Gap, Margins.All(Theme.Edge)).Sized(width: Theme.PageWidth).AsCard().Stretched();
        Content = card.Add("Content").Scroll(Theme.Gap, givesWay: true);

        ContinueButton = Page.Row("Bottom", alignment: Align.Center).Button("Continue", Continue, ButtonStyle.Primary).Large();
        ContinueButton.TakesDoubleClickAsOne = true;
        ContinueButton.Passes = Content.GetAbove<ScrollView>();
    }

    /// <summary>Fills the page. The stage's settings have their values by now.</summary>
    protected abstract void Begin();

    /// <summary>The participant has pressed the button.</summary>
    protected virtual void Continue() => GoOn();

    /// <summary>The participant wants to stop, and has said so twice.</summary>
    protected virtual void Quit() => BatteryManager.AbortBattery();

    /// <summary>
    /// Writes down what only the end of the stage tells, and all that isn't written yet. The end may have come at any moment after
    /// <see cref="Begin"/>.
    /// </summary>
    protected virtual void WriteResults()
    {
    }

    /// <summary>Hands the results to the battery. Until then the stage has none: its settings may still have those of somebody else.</summary>
    protected virtual void HandOver()
    {
        StageInfo.PopulateScriptContextOutputs(ScriptContext);
        Results = StageInfo;
    }

    /// <summary>Writes the results, once.</summary>
    private protected void KeepResults()
    {
        if (HasKeptResults) return;
        HasKeptResults = true;
        WriteResults();
    }

    /// <summary>
    /// Writes the results as they stand now, in case that the device breaks down. Stages whose answers are written only at their end call this
    /// with each of them.
    /// </summary>
    protected void KeepDraft()
    {
        if (!HasKeptResults) BatteryManager.Visit?.WriteDraft(WriteResults);
    }

    internal override void Interrupt()
    {
        try
        {
            KeepResults();
        }
        finally
        {
            StopRoutines();
        }
    }

    /// <summary>Goes on with the battery, once.</summary>
    protected void GoOn()
    {
        if (done) return;
        done = true;
        try
        {
            KeepResults();
        }
        catch (Exception failure)
        {
            Log.Error($"The results of {this} can't be kept.", failure);
            BatteryManager.SkipFailedStage(failure);
            return;
        }
        BatteryManager.AdvanceBatteryStage();
    }

    protected void AddTexts(string header, string body)
    {
        if (header != "") Content.Reading(header, isHeading: true);
        if (body != "") Content.Reading(body);
    }
}
