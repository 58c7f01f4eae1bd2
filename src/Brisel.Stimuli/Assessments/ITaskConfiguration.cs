using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>What an assessment does with its sounds. Each kind also has an interface for its panel.</summary>
[PropertyGroupTitle("Task Configuration")]
[PropertyGroupInfo("What participants do with the sounds, and how their answers lead on.")]
public interface ITaskConfiguration : IPropertyGroup
{
    /// <summary>The task's name in logs.</summary>
    string LogName { get; }

    /// <summary>Whether trials also present standards, from which the targets are to be told.</summary>
    bool HasStandards { get; }

    /// <summary>What comes of standards that sound like their targets; null where they do no harm.</summary>
    string? HarmOfEqualSounds => HasStandards ? "Target and standard are the same sound, so people can only guess." : null;

    /// <summary>How often somebody who hears nothing is right.</summary>
    double GuessRate { get; }

    /// <summary>The procedure that decides what each trial presents.</summary>
    IAlgorithm GetAlgorithm();
}
