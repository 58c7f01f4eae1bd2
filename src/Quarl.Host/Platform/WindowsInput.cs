using SDL;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>
/// Puts right when input has come on Windows, which stamps it with a clock that moves only every 10 to 16 ms. The program waits for input,
/// so it mostly hears of a press within a fraction of that. Only what has waited for longer, during a slow frame, keeps its stamp.
/// </summary>
internal static unsafe class WindowsInput
{
    private const ulong LongestTick = 16 * (ulong)SDL_NS_PER_MS;

    /// <summary>For each input event, at the moment at which the program hears of it.</summary>
    public static void Correct(SDL_Event* e)
    {
        if (OperatingSystem.IsWindows()) e->common.timestamp = Correct(e->common.timestamp, SDL_GetTicksNS());
    }

    internal static ulong Correct(ulong stamp, ulong now) => stamp + LongestTick > now ? now : stamp;
}
