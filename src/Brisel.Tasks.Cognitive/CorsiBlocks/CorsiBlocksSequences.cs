using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

[PropertyChoiceTitle("Default Sequences", "DefaultSequences")]
public sealed class CorsiBlocksDefaultSequences : DefaultSequencesType;

[PropertyChoiceTitle("Custom Sequences", "CustomSequences")]
public sealed class CorsiBlocksCustomSequences : CustomSequencesType;
