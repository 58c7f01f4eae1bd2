/*
 * Defines what a game with pipes writes down: one trial's data as an immutable record, and tables
 * that pair each column name and its description with a function that reads the value from a
 * source object. PipeGamePanel makes the trial when the sentences are ready, replaces it with
 * fuller copies after playback and after the answer, and passes it to the tables at these moments.
 * Boards, thresholds and presses have tables of their own. The panel writes to the detailed tables
 * only while SpatialReleaseLogging is on, as it has no detailed log otherwise.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli.SpatialRelease;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>A sentence to be answered, and the answer.</summary>
/// <param name="Number">Counts the task's trials from 0.</param>
/// <param name="Grid">Counts the boards from 1.</param>
/// <param name="GridTrial">Counts the trials of the board from 0.</param>
/// <param name="Parameters">What the procedure had chosen for the sounds.</param>
/// <param name="MetaData">Where the procedure stood.</param>
internal sealed record PipeTrial(
    int Number, int Grid, int GridTrial, SpatialReleasePipesRenderer Sentences, JsonObject Parameters, JsonObject MetaData)
{
    /// <summary>
    /// Has its default value until Judge fills it in, so a table used before the answer, such as
    /// DetailedStimulus, must leave it out.
    /// </summary>
    public NamedPlace Response { get; init; }

    /// <summary>
    /// Judge compares the tile objects, so this is true only if the pressed tile is the very one
    /// that was drawn as the target. If no target was left to draw, it is false.
    /// </summary>
    public bool IsCorrect { get; init; }

    /// <summary>When the sentences began, in milliseconds since 1970.</summary>
    public double PresentationTime { get; init; }

    /// <inheritdoc cref="PresentationTime"/>
    public double ResponseTime { get; init; }

    /// <summary>How the sentences were made and heard.</summary>
    public JsonObject Sound { get; init; } = [];
}

/// <summary>What the games with pipes write down, in their trial log and in the detailed log.</summary>
internal static class PipeLog
{
    private const string Log = "Hearing tasks", Detailed = SpatialReleaseLogManager.Name;

    /// <summary>
    /// Both arrays are built anew from Cells at each write, so they need no clone, and their
    /// entries line up: the index is column * 4 + row, so column 2, row 1 (both from 0) is entry 9
    /// in each.
    /// </summary>
    public static readonly LogRecord<PipeGrid> NewGrid = new(Log, "Games with pipes, when a board begins, and at the end of the race:")
    {
        Event<PipeGrid>("NewGrid"),
        {
            "SolvedGrid", "How each pipe lies when it is right, by its openings: `LT` is left and top. Number by number, each from blue to green.",
            grid => grid.SolutionJson
        },
        { "Correct", "In the same order, whether the pipe belongs to the hidden route.", grid => grid.RouteJson },
    };

    /// <summary>
    /// Judge writes this before it submits the answer and raises the counters, so the numbers and
    /// MetaData tell where things stood when the sentences were prepared. The sentence columns read
    /// the renderer that the trials share, so the row must be written before PrepareSentences gives
    /// it the next tiles. MetaData is cloned because a JsonNode can have only one parent, and the
    /// same object also goes into the detailed log.
    /// </summary>
    public static readonly LogRecord<PipeTrial> Trial = new(Log, "Games with pipes, after each answer:")
    {
        Event<PipeTrial>("Trial"),
        { "Trial", "Number of the trial, from 0.", trial => trial.Number },
        { "Grid", "Number of the board, from 1.", trial => trial.Grid },
        { "GridTrial", "Number of the trial on this board, from 0.", trial => trial.GridTrial },
        { "TargetColor", "The colour that the target named.", trial => $"{trial.Sentences.Target.Color}" },
        { "TargetNumber", "Its number: `_1` to `_8`.", trial => $"{trial.Sentences.Target.Number}" },
        { "MaskerAColor", "What the first masker named, or would have if it is disabled.", trial => $"{trial.Sentences.MaskerA.Color}" },
        { "MaskerANumber", "Its number.", trial => $"{trial.Sentences.MaskerA.Number}" },
        { "MaskerBColor", "The same for the second masker.", trial => $"{trial.Sentences.MaskerB.Color}" },
        { "MaskerBNumber", "Its number.", trial => $"{trial.Sentences.MaskerB.Number}" },
        { "ResponseColor", "The row that was pressed.", trial => $"{trial.Response.Color}" },
        { "ResponseNumber", "The column that was pressed: `_1` to `_8`.", trial => $"{trial.Response.Number}" },
        { "CorrectResponse", "Whether both are right.", trial => trial.IsCorrect },
        { "PresentationTime", "ms since 1970", "When the sentences began.", trial => trial.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed.", trial => trial.ResponseTime },
        { "AlgorithmMetaData", "Where the procedure stood.", trial => trial.MetaData.DeepClone() },
        {
            "TargetInfo", "What the target said: `callsign`, `number` (as it is spoken), `color`, `talker` (0 to 3 are men, 4 to 7 women) and `language`.",
            trial => trial.Sentences.Target.Serialize()
        },
        { "MaskerAInfo", "The same for the first masker. One that is disabled has the talker 8.", trial => trial.Sentences.MaskerA.Serialize() },
        { "MaskerBInfo", "The same for the second masker.", trial => trial.Sentences.MaskerB.Serialize() },
        { "Sound", "How the sound was made: what was drawn by chance, the calibration, and the volume of the device (1 is full).", trial => trial.Sound.DeepClone() },
    };

    /// <summary>
    /// Judge writes this after the first answer that completes the procedure; IsProcedureDone keeps
    /// later answers from writing it again. The array is cloned because LogCompletion gets it too,
    /// and a node that has a parent can't be added to another.
    /// </summary>
    public static readonly LogRecord<JsonArray> AlgorithmComplete = new(Log, "Games with pipes, when the procedure is done. The board is played to its end:")
    {
        Event<JsonArray>("AlgorithmComplete"),
        { "Thresholds", "What each controlled parameter arrived at.", thresholds => thresholds.DeepClone() },
    };

    public static readonly LogRecord<int> SolvePressed = new(Log, "The pipes, when the player begins to turn tiles without listening:")
    {
        Event<int>("SolvePressed"),
        { "MaxSolveInputs", "How many presses there are for it.", presses => presses },
    };

    /// <summary>
    /// Names of tuple elements are not part of the type, so Event with a nameless tuple fits here,
    /// while the functions below can still use Count and Response.
    /// </summary>
    public static readonly LogRecord<(int Count, NamedPlace Response)> SolveInput = new(Log, "The pipes, for each of these presses:")
    {
        Event<(int, NamedPlace)>("SolveInput"),
        { "SolveCount", "Number of the press, from 0.", press => press.Count },
        { "ResponseColor", "The row that was pressed.", press => $"{press.Response.Color}" },
        { "ResponseNumber", "The column that was pressed: `_1` to `_8`.", press => $"{press.Response.Number}" },
    };

    /// <summary>
    /// EndGrid passes the same flag here and to DetailedGridComplete, so both logs agree on how a
    /// board ended.
    /// </summary>
    public static readonly LogRecord<bool> GridComplete = new(Log, "Games with pipes, when a board ends:")
    {
        Event<bool>("GridComplete"),
        { "GridSolved", "Whether the water runs or, in the race, the race is won.", isSolved => isSolved },
    };

    public static readonly LogRecord<PipeGrid> DetailedNewGrid = new(Detailed, "In games, when a board begins:")
    {
        { "Label", "`START NEW GRID`.", _ => "START NEW GRID" },
        { "Time", "ms since 1970", "Now.", _ => Epoch.Time },
        { "NewGrid", "As `SolvedGrid` in the trial log.", grid => grid.SolutionJson },
        { "CorrectTile", "As `Correct` in the trial log.", grid => grid.RouteJson },
    };

    /// <summary>
    /// Presses change only a tile's State, and these columns hold its solution and route. They
    /// therefore equal those of DetailedNewGrid for the same board, and don't tell how far the
    /// player has come.
    /// </summary>
    public static readonly LogRecord<PipeGrid> DetailedGrid = new(Detailed, "In games, at the end and when the race's boost is pressed:")
    {
        { "Label", "`CURRENT GRID`.", _ => "CURRENT GRID" },
        { "Time", "ms since 1970", "Now.", _ => Epoch.Time },
        { "SolvedGrid", "As in the trial log.", grid => grid.SolutionJson },
        { "CorrectTile", "As `Correct` in the trial log.", grid => grid.RouteJson },
    };

    /// <summary>
    /// PrepareSentences writes this once the sounds are ready but before they play, so it has no
    /// columns for onset or answer. Places must hold the target, the first masker and the second
    /// masker in this order, as the indices 0 to 2 pair them with the sentences.
    /// </summary>
    public static readonly LogRecord<PipeTrial> DetailedStimulus = new(Detailed, "In games, when the sentences of a trial are ready:")
    {
        { "Label", "`STIMULUS`.", _ => "STIMULUS" },
        { "Time", "ms since 1970", "Now.", _ => Epoch.Time },
        Place,
        {
            "TargetTrackInfo", "As `TargetInfo` in the trial log, with the `level` in dB SPL and the `offset` to the right in degrees.",
            trial => Locate(trial.Sentences.Target, trial.Sentences.Places[0])
        },
        { "MaskerATrackInfo", "The same for the first masker.", trial => Locate(trial.Sentences.MaskerA, trial.Sentences.Places[1]) },
        { "MaskerBTrackInfo", "The same for the second masker.", trial => Locate(trial.Sentences.MaskerB, trial.Sentences.Places[2]) },
        Procedure,
    };

    /// <summary>
    /// Time repeats ResponseTime instead of reading the clock as the other detailed tables do, so
    /// it is the moment of the press and not of the writing.
    /// </summary>
    public static readonly LogRecord<PipeTrial> DetailedResponse = new(Detailed, "In games, after each answer:")
    {
        { "Label", "`RESPONSE`.", _ => "RESPONSE" },
        { "Time", "ms since 1970", "When the answer was pressed.", trial => trial.ResponseTime },
        Place,
        { "ResponseColor", "0 for blue, 1 for red, 2 for white, 3 for green.", trial => (int)trial.Response.Color },
        { "ResponseNumber", "The number that was pressed.", trial => trial.Response.Number.ToInt() },
        { "CorrectResponse", "Whether both are right.", trial => trial.IsCorrect },
        { "PresentationTime", "ms since 1970", "When the sentences began.", trial => trial.PresentationTime },
        { "ResponseTime", "ms since 1970", "When the answer was pressed.", trial => trial.ResponseTime },
        Procedure,
    };

    /// <summary>
    /// The source string is itself the label. LogBoost follows its row here with one from
    /// DetailedGrid, so a boost leaves two rows.
    /// </summary>
    public static readonly LogRecord<string> DetailedPress = new(Detailed, "In games, when a button is pressed:")
    {
        { "Label", "`LISTEN PRESSED` or `BOOST PRESSED`.", label => label },
        { "Time", "ms since 1970", "Now.", _ => Epoch.Time },
    };

    public static readonly LogRecord<bool> DetailedGridComplete = new(Detailed, "In games, when a board ends:")
    {
        { "Label", "`GRID COMPLETION`.", _ => "GRID COMPLETION" },
        { "Time", "ms since 1970", "Now.", _ => Epoch.Time },
        { "HasCompletedRace", "As `GridSolved` in the trial log.", isSolved => isSolved },
    };

    /// <summary>
    /// A property and not a field, because static fields are initialised in textual order: a field
    /// down here would still be null when DetailedStimulus and DetailedResponse above take it in.
    /// </summary>
    private static LogRecord<PipeTrial> Place => new()
    {
        { "Trial", "Number of the trial, from 0.", trial => trial.Number },
        { "GridNumber", "Number of the board, from 1.", trial => trial.Grid },
        { "NumberofTrialsonGrid", "Number of the trial on this board, from 0.", trial => trial.GridTrial },
    };

    /// <summary>
    /// A property for the same reason as Place. One trial's nodes go into both the stimulus row and
    /// the response row, so each row needs its own clone.
    /// </summary>
    private static LogRecord<PipeTrial> Procedure => new()
    {
        { "Parameters", "The values that the procedure had chosen for the trial's sounds.", trial => trial.Parameters.DeepClone() },
        { "MetaData", "Where the procedure stood.", trial => trial.MetaData.DeepClone() },
    };

    /// <summary>
    /// Generic because the entries must fit the source type of the table they join, though they
    /// ignore the source. The time is read inside the function, at each write; a plain value would
    /// freeze it when the class is initialised.
    /// </summary>
    private static LogRecord<T> Event<T>(string type) => new()
    {
        { "EventType", $"`{type}`.", _ => type },
        { "Timestamp", "ms since 1970", "Now.", _ => Epoch.Time },
    };

    private static JsonObject Locate(SpatialReleaseTrackInfo sentence, (double Level, double Offset) place)
    {
        // Setting by key adds an entry or overwrites one of that name, where Add would throw on a
        // duplicate.
        var described = sentence.Serialize();
        (described["level"], described["offset"]) = (place.Level, place.Offset);
        return described;
    }
}
