using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>
/// The base of tasks. <see cref="Play"/> tells a task from its first page to its last record, in the order in which it happens;
/// then the battery gets the output fields of the stage's settings, and goes on.
/// </summary>
public abstract class TaskPanel<TStage> : StagePage<TStage> where TStage : BatteryStageInfo
{
    private bool read;

    /// <summary>Where the task shows what it has to show. While a page is read, it is hidden.</summary>
    protected Node Room { get; private set; } = null!;

    protected abstract IEnumerator<Wait?> Play();

    /// <summary>A battery may run the same stage again. Results that the task counts in its settings then begin anew.</summary>
    public sealed override void BeginTask(TStage stageInfo, GlobalRuntimeContext scriptContext) =>
        base.BeginTask((TStage)BatteryInfo.CreateStageClone(stageInfo)!, scriptContext);

    protected override void OnCreated()
    {
        base.OnCreated();
        Room = Page.Parent!.Add("Room").Flexible();
        Room.Add<QuickPresses>();
        Room.Active = false;
    }

    protected sealed override void Begin() => Run(PlayAndGoOn());

    /// <summary>Shows a page of text. The wait is over when the participant has pressed its button.</summary>
    /// <param name="addPicture">Shows something below the text.</param>
    protected Wait Explain(string header, string text, string button, Action<Node>? addPicture = null)
    {
        Content.DestroyChildren();
        AddTexts(header, text);
        addPicture?.Invoke(Content);
        ContinueButton.SetText(button);
        Turn(toPage: true);
        return Wait.Until(() => read);
    }

    protected sealed override void Continue() => Turn(toPage: false);

    private IEnumerator<Wait?> PlayAndGoOn()
    {
        var task = Run(PlayAndHandOver());
        yield return Wait.Until(() => task.Ended);
        if (task.Failure is null) GoOn();
        else BatteryManager.SkipFailedStage();
    }

    private IEnumerator<Wait?> PlayAndHandOver()
    {
        yield return Wait.For(Play());
        StageInfo.PopulateScriptContextOutputs(ScriptContext);
    }

    private void Turn(bool toPage)
    {
        read = !toPage;
        Page.Active = toPage;
        Room.Active = !toPage;
    }
}
