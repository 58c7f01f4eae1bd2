using System.Text.Json.Nodes;

namespace Quarl.Parameters;

/// <summary>
/// A record of settings: of a task, a stimulus, a procedure or a part of one. Its members are the properties that carry
/// the marks of this namespace. Groups nest, and the groups of a battery stage form one tree.
/// </summary>
public interface IPropertyGroup
{
    /// <summary>The group that holds this one; none at the top.</summary>
    IPropertyGroup? GetParent();

    void SetParent(IPropertyGroup? group);

    JsonObject Serialize();

    void Deserialize(JsonObject data);
}
