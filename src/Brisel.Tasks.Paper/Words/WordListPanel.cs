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
        Word.SetText("");
        OfferToContinue(false);
    }

    /// <summary>Tells the task from its first word to its last answer.</summary>
    protected abstract IEnumerator<Wait?> Present();

    protected abstract void WriteRecord(BatteryLog log, Moment startTime);

    protected sealed override void WriteResults() => WriteRecord(LogManager.GetBatteryLog(), startTime);

    private void AskToSkip() => ModalDialog.ShowSimpleModal(
        ModalDialog.Mode.ConfirmCancel, "Confirm Skip", "Skip remaining word list recall steps?", answer =>
        {
            if (answer == ModalDialog.Response.A) BatteryManager.AbortSubBattery();
        });
}
