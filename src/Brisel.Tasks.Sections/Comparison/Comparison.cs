using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>What there is to compare.</summary>
/// <param name="AddLeft">Fills the card on the left.</param>
/// <param name="More">The side that has more.</param>
public readonly record struct Comparison(Action<Node> AddLeft, Action<Node> AddRight, Direction More);
