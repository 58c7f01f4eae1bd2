/*
 * Explains the distress signals, then asks a fixed number of them and logs each as soon as it is
 * over.
 */
using Brisel.Shell;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Sections;

/// <summary>The questions of complex Corsi, without anything to remember.</summary>
public sealed class RUDirCorsiDistractorPanel : TaskPanel<RUDirCorsiDistractorTaskStageInfo>
{
    private const int Questions = 24;

    private SectionLog? log;

    protected override IEnumerator<Wait?> Play()
    {
        yield return Explain(
            "Distress Signals",
            "Somebody calls for help from space, and needs to get home. Tap on the planet where they live. Above them you see how many you "
            + "got right.",
            "Let's Go!",
            DistressSignals.AddExample);
        var signals = new DistressSignals();
        log = new SectionLog(StageInfo.Serialize(), ScriptContext.Serialize(), Epoch.Time);
        for (var question = 0; question < Questions; question++)
        {
            yield return InOneGo(() => signals.Ask(Room, StageInfo.ResponseTime));
            // There is only one section here, so the same log is both where to write and what the
            // question belongs to.
            signals.Write(log, log);
        }
    }

    /// <summary>
    /// The log is still null if the task ends during the explanation.
    /// </summary>
    protected override void WriteResults() => log?.End();
}
