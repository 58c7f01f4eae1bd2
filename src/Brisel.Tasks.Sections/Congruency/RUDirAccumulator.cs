using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Mathematics;

namespace Brisel.Tasks.Sections;

/// <summary>Counts the trials of a section: all of them, those of each kind, and those that differed from the trial before.</summary>
public sealed class RUDirAccumulator(JsonObject variables)
{
    private const string Switch = "Switch";
    private const string NonSwitch = "NonSwitch";
    private const string Total = "Total";

    private readonly Dictionary<string, TrialStats> kinds = [];

    /// <summary>Up to where the numbers of the trials can go, where they are about numbers.</summary>
    public int MaxValue { get; set; }

    private JsonObject Variables { get; } = variables;

    /// <param name="kind">What the summary calls trials like this one.</param>
    public void Count<TTrial>(Choice<TTrial> choice, bool isSwitch, string? kind = null) where TTrial : struct
    {
        choice.Reaction.CountIn(choice.IsCorrect, Of(isSwitch ? Switch : NonSwitch), Of(Total));
        if (kind is not null) choice.Reaction.CountIn(choice.IsCorrect, Of(kind));
    }

    /// <summary>Describes the summary that such a count makes.</summary>
    /// <param name="stageType">What the record is called in the battery's log.</param>
    /// <param name="switches">The trials after another one, in words.</param>
    /// <param name="kinds">The name of each kind, and its trials in words.</param>
    internal static LogRecord<RUDirAccumulator> Describe(
        string stageType, string switches, params ReadOnlySpan<(string Name, string Trials)> kinds) =>
        Describe(stageType, switches, remark: "", kinds);

    /// <param name="remark">What researchers should know before they take a number from the summary.</param>
    /// <inheritdoc cref="Describe(string, string, ReadOnlySpan{ValueTuple{string, string}})"/>
    internal static LogRecord<RUDirAccumulator> Describe(
        string stageType, string switches, string remark, ReadOnlySpan<(string Name, string Trials)> kinds)
    {
        var summary = Begin(stageType, remark);
        AddCounts(summary, switches, kinds);
        return summary;
    }

    /// <summary>The fields of a summary of trials about numbers.</summary>
    internal static LogRecord<RUDirAccumulator> DescribeNumbers(string stageType, string switches)
    {
        var summary = Begin(stageType);
        summary.Add("MinValue", "0.", _ => 0);
        summary.Add("MaxValue", "1000 for whole numbers, 1 for fractions.", counts => counts.MaxValue);
        summary.Add("ValueRange", "The difference of the two.", counts => counts.MaxValue);
        AddCounts(summary, switches, [], totalNoResponse: "TotalNoResponses");
        return summary;
    }

    private static LogRecord<RUDirAccumulator> Begin(string stageType, string remark = "") =>
        new("BatteryLog", $"`{stageType}`: a section of a task in sections has ended, also one of practice.{remark}")
        {
            { "Parameters", "The battery's variables.", counts => counts.Variables.DeepClone() },
        };

    private static void AddCounts(
        LogRecord<RUDirAccumulator> summary, string switches, ReadOnlySpan<(string Name, string Trials)> kinds,
        string totalNoResponse = "TotalNoResponse")
    {
        summary.Add("TotalTrials", "How many trials the section had.", counts => counts.Of(Total).Trials);
        foreach (var (name, trials) in kinds) Add(name, trials, $"{name}NoResponse");
        Add(Switch, switches, "SwitchNoResponse");
        Add(NonSwitch, "the other trials", "NonSwitchNoResponse");
        Add(Total, "all trials", totalNoResponse);

        void Add(string name, string trials, string noResponse)
        {
            summary.Add($"{name}Hits", $"Right answers in {trials}.", counts => counts.Of(name).Hits);
            summary.Add($"{name}Misses", $"Wrong answers in {trials}.", counts => counts.Of(name).Misses);
            summary.Add(noResponse, $"How often there was no answer in {trials}.", counts => counts.Of(name).NoResponses);
            summary.Add(
                $"{name}HitAccuracy", $"Share of right answers in {trials}, from 0 to 1.", counts => (double)(float)counts.Of(name).HitAccuracy,
                counts => counts.Of(name).Trials > 0);
            summary.Add(
                $"{name}HitAverageReactionTime", "ms", $"Average reaction time of right answers in {trials}; 0 without any.",
                counts => counts.Of(name).HitAverageReactionTime, counts => counts.Of(name).Hits > 0);
        }
    }

    private TrialStats Of(string kind) => kinds.TryGetValue(kind, out var stats) ? stats : kinds[kind] = new();
}
