/*
 * Gives the inherited sequence types a title and a description, under which the setting `Sequence`
 * offers them as choices.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

[PropertyChoiceTitle("Default Sequences")]
[PropertyChoiceInfo("The usual sequences.")]
public sealed class DefaultSequences : DefaultSequencesType;

[PropertyChoiceTitle("Custom Sequences")]
[PropertyChoiceInfo("You write down the sequences.")]
public sealed class CustomSequences : CustomSequencesType;
