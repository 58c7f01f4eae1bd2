namespace Brisel.Tasks.Cognitive;

/// <summary>How a block went.</summary>
/// <param name="block">Its number, from 0.</param>
internal sealed class NBackScore(int block)
{
    public int Block => block;

    public int Hits { get; set; }

    public int Misses { get; set; }

    public int FalseAlarms { get; set; }

    public int Errors => Misses + FalseAlarms;
}
