namespace Brisel.Tasks.Speech;

/// <summary>The sides of a tile, clockwise.</summary>
public enum Side { Left, Top, Right, Bottom }

/// <summary>A pipe by its two openings. Each corner is the one before it after a quarter turn clockwise.</summary>
public enum PipeType { LT = 0, RT = 1, RB = 2, LB = 3, LR = 4, TB = 5, Max = 6 }

/// <summary>How many quarter turns clockwise a tile still needs.</summary>
public enum PipeState { Unrevealed = 0, Rotated90 = 1, Rotated180 = 2, Rotated270 = 3, Correct = 4 }

public static class PipeTypeExtensions
{
    public static Side Opposite(this Side side) => (Side)(((int)side + 2) % 4);

    public static bool IsStraight(this PipeType type) => type is PipeType.LR or PipeType.TB;

    /// <summary>The pipe after some quarter turns clockwise.</summary>
    public static PipeType Turn(this PipeType type, int turns) => type switch
    {
        PipeType.Max => type,
        PipeType.LR => turns % 2 == 0 ? PipeType.LR : PipeType.TB,
        PipeType.TB => turns % 2 == 0 ? PipeType.TB : PipeType.LR,
        _ => (PipeType)(((int)type + turns) % 4),
    };

    /// <summary>How a tile lies that needs some turns to come to this.</summary>
    public static PipeType In(this PipeType solution, PipeState state) => state switch
    {
        PipeState.Unrevealed => PipeType.Max,
        PipeState.Correct => solution,
        _ => solution.Turn(4 - (int)state),
    };

    public static PipeType Joining(Side one, Side other) => (((int)other - (int)one + 4) % 4) switch
    {
        1 => (PipeType)one,
        3 => (PipeType)other,
        _ => one is Side.Left or Side.Right ? PipeType.LR : PipeType.TB,
    };

    /// <summary>Where water comes out that came in at one side; nothing where the pipe has no opening there.</summary>
    public static Side? ExitFrom(this PipeType type, Side entrance)
    {
        foreach (var exit in Enum.GetValues<Side>())
        {
            if (exit != entrance && type != PipeType.Max && Joining(entrance, exit) == type) return exit;
        }
        return null;
    }
}
