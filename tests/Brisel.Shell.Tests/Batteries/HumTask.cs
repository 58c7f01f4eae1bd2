/*
 * Declares a task choice with fixed answers, among them a guess rate of 0.5, which Whistle
 * inherits unchanged under a title of its own.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Shell.Tests;

[PropertyChoiceTitle("Hum")]
public class HumTask : StimulusPropertyGroup, ITaskConfiguration
{
    public string LogName => "Hum";

    public bool HasStandards => false;

    public double GuessRate => 0.5;

    public IAlgorithm GetAlgorithm() => new FixedPresentationAlgorithm();
}

/// <summary>Nobody has written its panel.</summary>
[PropertyChoiceTitle("Whistle")]
public sealed class WhistleTask : HumTask;
