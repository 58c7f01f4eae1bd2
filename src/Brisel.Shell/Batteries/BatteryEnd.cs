namespace Brisel.Shell;

/// <summary>What became of a battery.</summary>
public enum BatteryEnd
{
    /// <summary>It couldn't begin, or somebody left it.</summary>
    Left,

    /// <summary>The participant saw its end, but some stage of it failed.</summary>
    PartMissing,
    Complete,
}
