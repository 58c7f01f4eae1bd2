namespace Quarl.Host;

/// <summary>What people answer on a page: a field, or a box. Keys and the button that leads on go from one to the next.</summary>
public abstract class FormQuestion : Control
{
    /// <summary>Whether whoever fills in what is left may pass it. Of a box nobody knows whether it has been answered.</summary>
    internal abstract bool IsFilledIn { get; }
}
