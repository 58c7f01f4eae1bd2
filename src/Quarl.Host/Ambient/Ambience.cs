namespace Quarl.Host;

/// <summary>
/// What code without a component at hand may ask for: the clock, chance and the data folder.
/// It flows with the execution context, so several windowless hosts can run side by side, each with its own
/// time and luck; threads that belong to no host see those of the process.
/// </summary>
internal sealed record Ambience
{
    private static readonly AsyncLocal<Ambience?> Local = new();
    private static readonly Ambience Process = new();

    public static Ambience Current => Local.Value ?? Process;

    public FrameClock Clock { get; init; } = new(TimeProvider.System);

    public Engine? Engine { get; init; }

    public Workers Workers { get; init; } = new();

    public Random Random { get; set; } = Random.Shared;

    public string DataFolder { get; init; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Brisel");

    /// <summary>Makes this the surroundings of the calling code and all that it starts.</summary>
    public void Enter() => Local.Value = this;

    /// <summary>Leaves the surroundings that <see cref="Enter"/> set.</summary>
    public static void Leave() => Local.Value = null;
}
