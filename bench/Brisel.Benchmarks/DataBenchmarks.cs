/*
 * Compares three ways of writing the same JSON record: through an open logger, as a plain line to
 * an open file, and 500 times into a task log of its own. Setup opens the host first, then the log
 * and the plain file, and cleanup closes them in the opposite order.
 */
using System.Text.Json.Nodes;
using BenchmarkDotNet.Attributes;
using Quarl.Host;
using Quarl.IO.Logging;

namespace Brisel.Benchmarks;

/// <summary>
/// What a trial log costs the main thread: a record, beside a plain append that keeps the file open, and the end of a task
/// of 500 trials.
/// </summary>
[MemoryDiagnoser]
public class TrialLogBenchmarks
{
    private readonly JsonObject record = new()
    {
        ["TrialNumber"] = 17,
        ["StartTime"] = 1767603600123.25,
        ["Condition"] = "Incongruent",
        ["Correct"] = true,
        ["ResponseTime"] = 412.7,
        ["Presses"] = new JsonArray(
            [.. Enumerable.Range(0, 20).Select(press => new JsonObject { ["Key"] = press, ["Time"] = press * 20.5 })]),
    };

    private HeadlessHost? host;
    private JsonLogger? log;
    private StreamWriter? plain;

    [GlobalSetup]
    public void Open()
    {
        host = new();
        log = new JsonLogger.Builder("Brisel", "1").Build();
        log.OpenFile();
        plain = new(Path.Combine(Folders.Data, "plain.txt"));
    }

    [GlobalCleanup]
    public void Close()
    {
        plain?.Dispose();
        log?.Dispose();
        host?.Dispose();
    }

    [Benchmark]
    public void WriteRecord() => log!.WriteJsonObject(record);

    [Benchmark]
    public void CloseTask()
    {
        // Disposal at the end of the method is part of the measured time, so closing the log
        // counts along with the 500 records.
        using var task = new JsonLogger.Builder("Brisel", "1").SetLogTypeName("Task").Build();
        for (var trial = 0; trial < 500; trial++) task.WriteJsonObject(record, buffered: true);
    }

    [Benchmark(Baseline = true)]
    public void AppendPlainLine()
    {
        plain!.WriteLine(record.ToJsonString());
        // Without this the line could wait in the writer's buffer, and many calls would cost no
        // file access.
        plain.Flush();
    }
}
