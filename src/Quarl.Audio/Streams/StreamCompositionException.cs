namespace Quarl.Audio;

/// <summary>A sound that can't be put together as asked: nothing of it is played.</summary>
/// <param name="excess">By how many dB it is louder than the limit in force allows, or than the headphones reach; 0 where something else is wrong.</param>
public class StreamCompositionException(string message, double excess = 0) : Exception(message)
{
    public double Excess => excess;
}
