using Brisel.Tasks.Cognitive;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

[PropertyChoiceTitle("Default Sequences")]
public sealed class DefaultSequences : DefaultSequencesType;

[PropertyChoiceTitle("Custom Sequences")]
public sealed class CustomSequences : CustomSequencesType, IVerifiedGroup
{
    public string? FindFault() => FindWrongSequence();
}
