namespace Quarl.Audio;

/// <summary>A sound that can't be put together as asked: nothing of it is played.</summary>
public class StreamCompositionException(string message) : Exception(message);
