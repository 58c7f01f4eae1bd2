namespace Quarl.IO;

/// <summary>Content that could be read but makes no sense, with what its author can do about it.</summary>
public class ParsingException(string message, string correctiveAction, Exception? cause = null) : Exception(message, cause)
{
    public readonly string correctiveAction = correctiveAction;
}
