using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Mathematics;

namespace Brisel.Tasks.Sections;

/// <summary>Counts the trials of a section: all of them, those of each of two kinds, and those that differed from the trial before.</summary>
public sealed class RUDirAccumulator(JsonObject variables)
{
    private readonly TrialStats one = new();
    private readonly TrialStats other = new();
    private readonly TrialStats switches = new();
    private readonly TrialStats nonSwitches = new();
    private readonly TrialStats total = new();

    private JsonObject Variables { get; } = variables;

    /// <param name="isOne">Whether the trial is of the kind that the summary names first.</param>
    public void Count<TTrial>(Choice<TTrial> choice, bool isOne, bool isSwitch) where TTrial : struct =>
        choice.Reaction.CountIn(choice.IsCorrect, isOne ? one : other, isSwitch ? switches : nonSwitches, total);

    /// <summary>Describes the summary that such a count makes.</summary>
    /// <param name="stageType">What the record is called in the battery's log.</param>
    /// <param name="one">The name of the one kind, and its trials in words.</param>
    internal static LogRecord<RUDirAccumulator> Describe(
        string stageType, (string Name, string Trials) one, (string Name, string Trials) other, string switches)
    {
        var summary = new LogRecord<RUDirAccumulator>("BatteryLog", $"`{stageType}`: a section of a task in sections has ended, also one of practice.")
        {
            { "Parameters", "The battery's variables.", counts => counts.Variables.DeepClone() },
            { "TotalTrials", "How many trials the section had.", counts => counts.total.Trials },
        };
        Add(one.Name, one.Trials, counts => counts.one);
        Add(other.Name, other.Trials, counts => counts.other);
        Add("Switch", switches, counts => counts.switches);
        Add("NonSwitch", "the other trials", counts => counts.nonSwitches);
        Add("Total", "all trials", counts => counts.total);
        return summary;

        void Add(string name, string trials, Func<RUDirAccumulator, TrialStats> stats)
        {
            summary.Add($"{name}Hits", $"Right answers in {trials}.", counts => stats(counts).Hits);
            summary.Add($"{name}Misses", $"Wrong answers in {trials}.", counts => stats(counts).Misses);
            summary.Add($"{name}NoResponse", $"How often there was no answer in {trials}.", counts => stats(counts).NoResponses);
            summary.Add($"{name}HitAccuracy", $"Share of right answers in {trials}, from 0 to 1.", counts => stats(counts).HitAccuracy);
            summary.Add(
                $"{name}HitAverageReactionTime", "ms", $"Average reaction time of right answers in {trials}; 0 without any.",
                counts => stats(counts).HitAverageReactionTime);
        }
    }
}
