/*
 * Keeps the figures of a cancellation task as output fields, each beside a text property for the
 * name it is handed on under. The setters of the figures are private, so a derived task fills them
 * through NotifyStats, which copies one CancellationScore into all of them. Until that call they
 * stay at 0.
 */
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
    [FieldInfo("How many targets were marked.")]
    public string CancellationHitsKey { get; set; } = "";

    [OutputField]
    public int CancellationMisses { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Cancellation Misses Output")]
    [FieldInfo("How many targets were passed over.")]
    public string CancellationMissesKey { get; set; } = "";

    [OutputField]
    public int CancellationFalseAlarms { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Cancellation False Alarms Output")]
    [FieldInfo("How many look-alikes were marked by mistake.")]
    public string CancellationFalseAlarmsKey { get; set; } = "";

    /// <summary>
    /// The four counts add up to the pictures shown. In a row of 8 with 4 targets, 3 hits and 1
    /// false alarm leave 1 miss and 3 correct rejections.
    /// </summary>
    [OutputField]
    public int CancellationCorrectRejections { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Cancellation Correct Rejections Output")]
    [FieldInfo("How many look-alikes were rightly left alone.")]
    public string CancellationCorrectRejectionsKey { get; set; } = "";

    /// <summary>
    /// 12 hits, 3 misses and 1 false alarm give 12 / 16 = 0.75. It is 0 without hits, also when
    /// nothing was scored.
    /// </summary>
    [OutputField]
    public float TotalHitAccuracy { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Total Hit Accuracy Output")]
    [FieldInfo("Hits as a share of hits, misses and false alarms, from 0 to 1.")]
    public string TotalHitAccuracyKey { get; set; } = "";

    /// <summary>
    /// Falls below 0 when false alarms outnumber hits: 2 hits and 5 false alarms give -3.
    /// </summary>
    [OutputField]
    public double ConcentrationPerformance { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Concentration Performance Output")]
    [FieldInfo("Hits less false alarms.")]
    public string ConcentrationPerformanceKey { get; set; } = "";

    /// <summary>
    /// The score takes 8 pictures for each row, so 10 rows with 3 misses and 2 false alarms give 80
    /// - 5 = 75.
    /// </summary>
    [OutputField]
    public double TotalPerformance { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Total Performance Output")]
    [FieldInfo("All pictures less misses and false alarms.")]
    public string TotalPerformanceKey { get; set; } = "";

    [OutputField]
    public double TotalPerfectRows { get; private set; }

    [DisplayOutputFieldKey, OverrideDefaultOrdering(1), StringFieldDisplay("Total Perfect Rows Output")]
    [FieldInfo("How many rows had no mistake at all.")]
    public string TotalPerfectRowsKey { get; set; } = "";

    /// <summary>
    /// Each call replaces the figures and adds nothing to them. For a total over several rows, sum
    /// their scores with + first and pass the sum.
    /// </summary>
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
