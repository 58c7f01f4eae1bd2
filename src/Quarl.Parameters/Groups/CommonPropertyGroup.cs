using System.Text.Json.Nodes;

namespace Quarl.Parameters;

/// <summary>
/// The base of the settings records. A new one has every field at its initial value; its nested groups are empty until
/// <see cref="PropertyGroupExtensions.BuildPartialPropertyGroup"/> completes it or a document is read.
/// </summary>
/// <example>
/// All that a task declares to have its settings edited, stored, fed by script variables and reported:
/// <code>
/// [PropertyChoiceTitle("Cognitive: Digit Span", "DigitSpan")]
/// public sealed class DigitSpanSettings : CommonPropertyGroup
/// {
///     [IntFieldDisplay("Longest Sequence", initial: 9, minimum: 2, maximum: 20, postfix: "digits")]
///     public int LongestSequence { get; set; }
///     [DisplayInputFieldKey] public string LongestSequenceKey { get; set; } = "";
///
///     [EnumDropdownDisplay("Direction", Direction.Forward, nameof(Directions))]
///     public Direction Direction { get; set; }
///
///     [AppendSelection(typeof(SpokenDigits), typeof(WrittenDigits))]
///     public IDigitPresentation Presentation { get; set; } = null!;
///
///     [OutputField]
///     public int Span { get; set; }
///     [DisplayOutputFieldKey, StringFieldDisplay("Span Output")] public string SpanKey { get; set; } = "";
///
///     private static List&lt;ValueNamePair&gt; Directions() => [new(Direction.Forward, "Forward"), new(Direction.Backward, "Backward")];
/// }
/// </code>
/// </example>
public abstract class CommonPropertyGroup : IPropertyGroup
{
    private IPropertyGroup? parent;

    protected CommonPropertyGroup() => this.InitializeProperties();

    public IPropertyGroup? GetParent() => parent;

    public void SetParent(IPropertyGroup? group) => parent = group;

    public virtual JsonObject Serialize() => this.Internal_GetSerializedData();

    public virtual void Deserialize(JsonObject data) => this.Internal_Deserialize(data);
}
