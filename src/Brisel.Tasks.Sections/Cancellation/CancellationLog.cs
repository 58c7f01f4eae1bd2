/*
 * Turns what happened in the cancellation task into named log entries. Row, Start and Action
 * describe a played row, the beginning of a section and a single action, while Summary describes a
 * finished section through the Section record. Each entry has a name, sometimes a unit, a
 * description and a function that computes the value from the object being logged. Nothing is
 * counted here: scores, places and times have to be complete in that object before it is logged.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Tasks.Cognitive;

namespace Brisel.Tasks.Sections;

/// <summary>What the cancellation task writes down of each section.</summary>
internal static class CancellationLog
{
    /// <summary>
    /// Places count from 0. If Targets is false, true, false, true, Index pairs each value with its
    /// place and TargetSequence becomes "1, 3"; without any target it is empty. ProcessingTime is
    /// measured from the start of the pause before the row, so that pause is included: from 1000 to
    /// 5200 gives "4200". HitAccuracy is rounded to a float and widened again, so two thirds is
    /// written as 0.6666666865348816. Where an entry has a second function, it tells whether the
    /// value means anything, as LastTapped &gt;= 0 does for -1.
    /// </summary>
    public static readonly LogRecord<PlayedRow> Row = new("RUDirCancellationTrial", "After each row:")
    {
        { "Event", "\"Trial\".", _ => "Trial" },
        { "Stage", "Which pets were to be found: \"Dogs\", \"Cats\" or \"DogsAndCats\".", row => $"{row.Pets}" },
        { "Row", "Number of the row within its section, from 0.", row => row.Number },
        { "LastSelectedIndex", "Place of the last pet that was tapped, from 0; -1 without any.", row => row.LastTapped, row => row.LastTapped >= 0 },
        { "Hits", "How many pets were rightly tapped.", row => row.Score.Hits },
        { "Misses", "How many weren't tapped: overlooked, or not reached in time.", row => row.Score.Misses },
        { "FalseAlarms", "How many were tapped, though they were others.", row => row.Score.FalseAlarms },
        { "CorrectRejections", "How many were rightly left alone.", row => row.Score.CorrectRejections },
        { "TimedOut", "Whether the row's time was up before the arrow was pressed.", row => row.TimedOut },
        {
            "StimSequence",
            "The pets from left to right. 0 is the dog to find, 1 the cat to find. 2, 3 and 4 are the dogs with other ears, tail and "
            + "spots; 5, 6 and 7 the cats with other ears, tail and stripes.",
            row => string.Join(", ", row.Animals)
        },
        { "TargetSequence", "The places of those to find.", row => string.Join(", ", row.Targets.Index().Where(place => place.Item).Select(place => place.Index)) },
        { "ResponseSequence", "The places that were tapped.", row => string.Join(", ", row.Taps) },
        {
            "HitAccuracy", "Hits as a share of hits, misses and false alarms, from 0 to 1.",
            row => (double)(float)row.Score.HitAccuracy, row => row.Score.HasAccuracy
        },
        { "TrialStartTime", "ms since 1970", "When the pause before the row began, as text.", row => $"{row.StartTime}" },
        { "TrialEndTime", "ms since 1970", "When the arrow was pressed or time was up, as text.", row => $"{row.EndTime}" },
        { "ProcessingTime", "ms", "From the one to the other, as text.", row => $"{row.EndTime - row.StartTime}" },
    };

    /// <summary>
    /// Shares its log name with Action, and the "Event" entry tells them apart. The time is that of
    /// the row it is given, so this has to be the first row of the section. Unlike the start time
    /// in Row, it is written as a number and not as text.
    /// </summary>
    public static readonly LogRecord<PlayedRow> Start = new("RUDirCancellationAction", "A section begins:")
    {
        { "Event", "\"Start\".", _ => "Start" },
        { "StimSet", "Which pets are to be found.", row => $"{row.Pets}" },
        { "Time", "ms since 1970", "When the section's trials began.", row => row.StartTime },
    };

    /// <summary>
    /// The end of a row has no place and comes with -1. So SelectedStim checks the place before it
    /// looks into Animals, and SelectionIsTarget relies on &amp;&amp; to leave Targets alone and
    /// give false. With the animals 3, 0, 5, a tap at place 1 gives SelectedStim 0, the dog to
    /// find. Any other place has to lie within the row, as only negative ones are caught.
    /// </summary>
    public static readonly LogRecord<PlayedRow.Action> Action = new("RUDirCancellationAction", "For each tap that counted, and for the end of each row:")
    {
        { "Event", "\"Action\".", _ => "Action" },
        { "Task", "\"Cancellation\".", _ => "Cancellation" },
        { "Row", "Number of the row within its section, from 0.", action => action.Row.Number },
        { "Action", "\"ButtonPress\" for a pet, \"NextPress\" for the arrow, \"TimeOut\" when time was up.", action => $"{action.Code}" },
        { "CharacterPosition", "The place that was tapped, from 0; -1 for the end of the row.", action => action.Place, action => action.Place >= 0 },
        {
            "SelectedStim", "Which pet stood there, by its number; else -1.",
            action => action.Place < 0 ? -1 : action.Row.Animals[action.Place], action => action.Place >= 0
        },
        { "ItemsProcessedSinceLastAction", "places", "How far it lies from the last tap, or from the first place.", action => action.Passed },
        { "TimeSinceLastSelectionOrRowStart", "ms", "Since the last tap, or since the row was shown.", action => action.Pause },
        { "SelectionIsTarget", "Whether it was a pet to find.", action => action.Place >= 0 && action.Row.Targets[action.Place] },
        { "ActionTime", "ms since 1970", "When it happened.", action => action.Time },
    };

    /// <summary>
    /// The variables are cloned because a JsonNode can have only one parent, and so that later
    /// changes to them don't reach the logged copy. TotalTrials and TotalRowsProcessed both come
    /// from Score.Rows and are equal. The accuracy goes through a float as it does in Row, and
    /// HasAccuracy tells whether there is one.
    /// </summary>
    public static readonly LogRecord<Section> Summary = new("BatteryLog", "`Cancellation`: a section of the cancellation task has ended, also one of practice.")
    {
        { "Parameters", "The battery's variables.", section => section.Variables.DeepClone() },
        { "TotalTrials", "How many rows there were.", section => section.Score.Rows },
        { "StimSet", "The task's set of pictures.", section => $"{section.StimSet}" },
        { "Hits", "How many pets were rightly tapped.", section => section.Score.Hits },
        { "Misses", "How many weren't tapped: overlooked, or not reached in time.", section => section.Score.Misses },
        { "FalseAlarms", "How many were tapped, though they were others.", section => section.Score.FalseAlarms },
        { "CorrectRejections", "How many were rightly left alone.", section => section.Score.CorrectRejections },
        { "TotalItemsProcessed", "How many pets the rows held.", section => section.Score.Pictures },
        { "TotalPerfectRows", "Rows without any error.", section => section.Score.PerfectRows },
        { "TotalRowsProcessed", "How many rows there were.", section => section.Score.Rows },
        {
            "TotalHitAccuracy", "Hits as a share of hits, misses and false alarms, from 0 to 1.",
            section => (double)(float)section.Score.HitAccuracy, section => section.Score.HasAccuracy
        },
        { "ConcentrationPerformance", "Hits without false alarms.", section => section.Score.ConcentrationPerformance },
        { "TotalPerformance", "Pets in all rows without misses and false alarms.", section => section.Score.TotalPerformance },
    };

    /// <summary>
    /// Keeps a reference to the variables and not a copy. The copy is made when Summary reads them,
    /// so until then they must still hold the values that belong to this section.
    /// </summary>
    public sealed record Section(JsonObject Variables, RUDirCancellationTaskStageInfo.StimSetType StimSet, CancellationScore Score);
}
