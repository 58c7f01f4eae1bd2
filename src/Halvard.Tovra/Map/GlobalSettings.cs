using Halvard.Tovra.RaradovoDedaz;
using Halvard.Tovra.Rir;
using Halvard.Tovra.RizUruReze;

namespace Halvard.Tovra;

/// <summary>What there is on the map, whatever a study makes of it.</summary>
public static class GlobalSettings
{
    public static IReadOnlyList<SuiteGame> Games { get; } =
    [
        new(RizUruRezeGame.Names, new(-720, -20), () => new RizUruRezeStageInfo()),
        new(RirGame.Names, new(-400, 330), () => new UFOStageInfo()),
        new(RaradovoDedazGame.Names, new(720, 40), () => new RaradovoDedazStageInfo()),
    ];

    /// <summary>The places to which the portal leads, one after each playthrough.</summary>
    public static IReadOnlyList<string> Endings { get; } = ["Reef", "Glacier", "Forest", "Dunes"];

    /// <summary>Where the portal leads at the end of a playthrough.</summary>
    /// <param name="playthrough">Its number, from 0. After the last place, the first follows again.</param>
    public static string EndingOf(int playthrough) => Endings[playthrough % Endings.Count];
}
