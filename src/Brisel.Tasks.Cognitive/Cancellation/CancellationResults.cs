using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The results that a cancellation task hands to its battery, each under a name that the battery chooses. Forms ask for the names after
/// the task's own settings.
/// </summary>
public abstract class CancellationResults : GeneralBatteryStageInfo
{
    [OutputField]
    public int CancellationHits { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Cancellation Hits Output")]
    public string CancellationHitsKey { get; set; } = "";

    [OutputField]
    public int CancellationMisses { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Cancellation Misses Output")]
    public string CancellationMissesKey { get; set; } = "";

    [OutputField]
    public int CancellationFalseAlarms { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Cancellation False Alarms Output")]
    public string CancellationFalseAlarmsKey { get; set; } = "";

    [OutputField]
    public int CancellationCorrectRejections { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Cancellation Correct Rejections Output")]
    public string CancellationCorrectRejectionsKey { get; set; } = "";

    [OutputField]
    public float TotalHitAccuracy { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Total Hit Accuracy Output")]
    public string TotalHitAccuracyKey { get; set; } = "";

    [OutputField]
    public double ConcentrationPerformance { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Concentration Performance Output")]
    public string ConcentrationPerformanceKey { get; set; } = "";

    [OutputField]
    public double TotalPerformance { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Total Performance Output")]
    public string TotalPerformanceKey { get; set; } = "";

    [OutputField]
    public double TotalPerfectRows { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Total Perfect Rows Output")]
    public string TotalPerfectRowsKey { get; set; } = "";

    public void NotifyStats(CancellationScore score)
    {
        CancellationHits = score.Hits;
        CancellationMisses = score.Misses;
        CancellationFalseAlarms = score.FalseAlarms;
        CancellationCorrectRejections = score.CorrectRejections;
        TotalHitAccuracy = (float)score.HitAccuracy;
        ConcentrationPerformance = score.ConcentrationPerformance;
        TotalPerformance = score.TotalPerformance;
        TotalPerfectRows = score.PerfectRows;
    }
}
