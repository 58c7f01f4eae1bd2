using Brisel.Shell;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>The records that all logs of a pen share. Places count in pixels from the sheet's lower left.</summary>
internal static class PenRecords
{
    /// <summary>What needs no more than its name.</summary>
    /// <param name="log">The name of the log.</param>
    public static LogRecord<string> Plain(string log, string meaning) => new(log, meaning)
    {
        { "Event", "What has happened.", what => what },
        { "t", "ms since 1970", "When.", _ => Epoch.Time },
    };

    public static LogRecord<(PenAct Act, Pixel Place)> Touch(string log) => new(log, "`Down` and `Up`: the pen touched the sheet, and was lifted.")
    {
        { "Event", "\"Down\" or \"Up\".", touch => $"{touch.Act}" },
        { "t", "ms since 1970", "When.", _ => Epoch.Time },
        { "x", "pixels", "Where, from the sheet's lower left.", touch => touch.Place.X },
        { "y", "pixels", "", touch => touch.Place.Y },
    };

    public static LogRecord<(Pixel Place, float Pressure)> Drag(string log) => new(log, "`Drag`: the pen moved on. There is at most one for each frame.")
    {
        { "Event", "\"Drag\".", _ => "Drag" },
        { "t", "ms since 1970", "When.", _ => Epoch.Time },
        { "x", "pixels", "Where it is now.", drag => drag.Place.X },
        { "y", "pixels", "", drag => drag.Place.Y },
        { "p", "The pressure from 0 to 1; 0 for a mouse.", drag => drag.Pressure },
    };
}
