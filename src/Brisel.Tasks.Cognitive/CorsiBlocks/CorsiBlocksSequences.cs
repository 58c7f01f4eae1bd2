using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

[PropertyChoiceTitle("Default Sequences", "DefaultSequences")]
[PropertyChoiceInfo("The usual sequences.")]
public sealed class CorsiBlocksDefaultSequences : DefaultSequencesType;

[PropertyChoiceTitle("Custom Sequences", "CustomSequences")]
[PropertyChoiceInfo("You write down the sequences.")]
public sealed class CorsiBlocksCustomSequences : CustomSequencesType;
