using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Mathematics;

namespace Brisel.Tasks.Paper;

/// <summary>An answer to the question whether a word was in the list. Times are in milliseconds since 1970.</summary>
/// <param name="UndisturbedTime">The answer's, had nobody been away since the word appeared.</param>
internal sealed record RecognizedWord(
    string Word, double DisplayTime, double AnswerTime, double UndisturbedTime, bool IsCorrect, bool IsYes);

internal static class RecognitionLog
{
    /// <summary>What answers are counted by: a part of the fields' names, and what it means.</summary>
    private static readonly (string Name, string Meaning, Func<RecognizedWord, bool> Includes)[] Kinds =
    [
        ("", "All answers", _ => true),
        ("Correct", "The right ones", answer => answer.IsCorrect),
        ("Incorrect", "The wrong ones", answer => !answer.IsCorrect),
        ("Yes", "Those that said yes", answer => answer.IsYes),
        ("No", "Those that said no", answer => !answer.IsYes),
        ("CorrectYes", "Hits: a word of the list, recognised", answer => answer is { IsCorrect: true, IsYes: true }),
        ("CorrectNo", "Correct rejections: another word, known as such", answer => answer is { IsCorrect: true, IsYes: false }),
        ("IncorrectYes", "False alarms: another word, taken for one of the list", answer => answer is { IsCorrect: false, IsYes: true }),
        ("IncorrectNo", "Misses: a word of the list, not recognised", answer => answer is { IsCorrect: false, IsYes: false }),
    ];

    public static readonly LogRecord<(WordListRecognitionStageInfo Stage, List<RecognizedWord> Answers)> Battery =
        new("BatteryLog", "`WordListRecognition`: the participant has said of words whether they were in the list.")
        {
            {
                "FirstAnswerTime", "ms since 1970", "When the first answer was given; 0 without any.",
                end => end.Answers.FirstOrDefault()?.AnswerTime ?? 0, end => end.Answers.Count > 0
            },
            {
                "LastAnswerTime", "ms since 1970", "When the last one was given.",
                end => end.Answers.LastOrDefault()?.AnswerTime ?? 0, end => end.Answers.Count > 0
            },
            { "Parameters", "The stage's settings.", end => end.Stage.Serialize() },
            { "Summary", "The answers: see below.", end => Summarize(end.Answers) },
        };

    private static readonly LogRecord<List<RecognizedWord>> Summary = DeclareSummary();

    private static readonly LogRecord<RecognizedWord> Word = new("BatteryLog", "Each of the `WordResults` holds:")
    {
        { "Word", "The word.", answer => answer.Word },
        { "DisplayTime", "ms since 1970", "When it appeared.", answer => answer.DisplayTime },
        { "AnswerTime", "ms since 1970", "When the answer was pressed.", answer => answer.AnswerTime },
        { "IsCorrect", "Whether the answer was right.", answer => answer.IsCorrect },
        { "IsYes", "Whether it was yes.", answer => answer.IsYes },
    };

    private static JsonObject Summarize(List<RecognizedWord> answers) => Summary.Of(answers);

    private static LogRecord<List<RecognizedWord>> DeclareSummary()
    {
        var record = new LogRecord<List<RecognizedWord>>(
            "BatteryLog",
            "In a record of `WordListRecognition`, the `Summary` counts the answers, and says how long they took from the word's appearance:");
        foreach (var (name, meaning, includes) in Kinds) record.Add($"Num{name}Answers", $"{meaning}.", answers => answers.Count(includes));
        foreach (var (name, meaning, includes) in Kinds)
        {
            record.Add(
                $"TimeBefore{name}AnswerAvg", "ms", $"{meaning}: the mean; 0 without any.", answers => TimesOf(answers, includes).Mean,
                answers => answers.Exists(answer => includes(answer)));
            record.Add(
                $"TimeBefore{name}AnswerStdDev", "ms", "Their standard deviation; 0 below two.", answers => TimesOf(answers, includes).StdDev,
                answers => answers.Count(includes) > 1);
        }
        record.Add("WordResults", "One for each answer: see below.", answers => new JsonArray([.. answers.Select(Word.Of)]));
        return record;
    }

    private static StatsAccumulator TimesOf(List<RecognizedWord> answers, Func<RecognizedWord, bool> includes)
    {
        var times = new StatsAccumulator();
        foreach (var answer in answers.Where(includes)) times.Append(answer.UndisturbedTime - answer.DisplayTime);
        return times;
    }
}
