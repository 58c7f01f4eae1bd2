using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>
/// Under X, SDL stamps an event when the program fetches it: a press during a slow frame would seem to have come at
/// its end. The X server's own stamp, in milliseconds, tells how long the event had been waiting.
/// </summary>
internal static unsafe class X11Times
{
    // Types of X events, and where their structures keep the time, counted in machine words.
    private const int KeyPress = 2, MotionNotify = 6, GenericEvent = 35;
    private const int TimeInEvent = 7, DataInGenericEvent = 6, TimeInData = 5;

    private static ulong waited;

    public static void Listen()
    {
        if (OperatingSystem.IsLinux() && sizeof(nint) == 8) SDL_SetX11EventHook(&Remember, 0);
    }

    /// <summary>For each input event, while SDL makes it out of an event of X.</summary>
    public static void Correct(SDL_Event* e) => e->common.timestamp -= Math.Min(waited, e->common.timestamp);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Remember(nint userdata, nint xEvent)
    {
        var words = (nint*)xEvent;
        var time = *(int*)words switch
        {
            >= KeyPress and <= MotionNotify => words[TimeInEvent],
            GenericEvent when words[DataInGenericEvent] != 0 => ((nint*)words[DataInGenericEvent])[TimeInData],
            _ => 0,
        };

        // A server on this machine counts on the same clock as we do; of another's clock we know nothing.
        var milliseconds = (uint)(Stopwatch.GetTimestamp() / (Stopwatch.Frequency / 1000)) - (uint)time;
        waited = time != 0 && milliseconds is > 1 and < 10_000 ? milliseconds * (ulong)SDL_NS_PER_MS - SDL_NS_PER_MS / 2 : 0;
        return true;
    }
}
