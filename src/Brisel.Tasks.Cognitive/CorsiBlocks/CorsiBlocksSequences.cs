using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

[PropertyChoiceTitle("Default Sequences", "DefaultSequences")]
[PropertyChoiceInfo("The usual sequences.")]
public sealed class CorsiBlocksDefaultSequences : DefaultSequencesType;

[PropertyChoiceTitle("Custom Sequences", "CustomSequences")]
[PropertyChoiceInfo("You write down the sequences.")]
public sealed class CorsiBlocksCustomSequences : CustomSequencesType
{
    /// <summary>The usual sequences stand in for a list that nobody can read.</summary>
    public override SettingsFault? FindFault() => base.FindFault() is { } fault ? fault with { LetsRun = true, HoldsForm = true } : null;
}
