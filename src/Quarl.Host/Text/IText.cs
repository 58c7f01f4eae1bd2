namespace Quarl.Host;

/// <summary>A component that shows a text to the user.</summary>
public interface IText
{
    string Text { get; }
}
