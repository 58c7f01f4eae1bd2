using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>
/// The base of the tasks with words, stories and pictures to name. Each of them leaves one record in the battery's log, also when
/// somebody stops in the middle.
/// </summary>
public abstract class WordListPanel<TStage> : PaperPanel<TStage> where TStage : PaperStageInfo
{
    private Moment startTime;
    private bool ended;

    protected ShowWordsPanel.ConfigurationOptions Texts { get; private set; } = null!;

    /// <summary>The words in the middle of the sheet: those to be learned, or a short one on what to do now.</summary>
    protected Label Word { get; private set; } = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        Word = Sheet.Text("", 120, bold: true, Align.Center);
        Word.SmallestSize = Theme.TextSize;
        Word.Node.Name = "Word";
        Word.Node.Fill(Theme.Edge);
        Word.SetText("");

        var skip = QuitButton.Node.Parent!.Button("Skip", AskToSkip);
        skip.Node.Order = 0;
        skip.ComesLast = true;
        skip.Node.Active = !PlayerData.GlobalData.IsLocked;
    }

    protected sealed override IEnumerator<Wait?> Play()
    {
        startTime = Epoch.Time;
        Texts = BatteryManager.GetConfiguration<ShowWordsPanel.ConfigurationOptions>();
        LayOut(Texts.ContinueButtonText, Texts.TapArrowText, Texts.Landscape);
        yield return Wait.For(Present());
        yield return Wait.For(End());
    }

    /// <summary>Tells the task from its first word to its last answer.</summary>
    protected abstract IEnumerator<Wait?> Present();

    /// <summary>Finishes what the record tells of. The task may have been stopped anywhere.</summary>
    protected virtual IEnumerator<Wait?> Close()
    {
        yield break;
    }

    protected abstract void WriteRecord(BatteryLog log, Moment startTime);

    protected sealed override void Quit() => Leave(BatteryManager.AbortBattery);

    /// <summary>Stops the task, and goes on elsewhere when its record is written.</summary>
    private protected void Leave(Action leave)
    {
        StopRoutines();
        Run(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return Wait.For(End());
            leave();
        }
    }

    private IEnumerator<Wait?> End()
    {
        Word.SetText("");
        OfferToContinue(false);
        yield return Wait.For(Close());
        if (ended) yield break;
        ended = true;
        WriteRecord(LogManager.GetBatteryLog(), startTime);
    }

    private void AskToSkip() => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.ConfirmCancel, "Confirm Skip", "Skip remaining word list recall steps?", answer =>
        {
            if (answer == ModalDialog.Response.A) Leave(BatteryManager.AbortSubBattery);
        });
}
