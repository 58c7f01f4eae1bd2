using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>
/// Puts right what SDL makes of input under X.
/// It stamps an event when the program fetches it: a press during a slow frame would seem to have come at its end. The X
/// server's own stamp, in milliseconds, tells how long the event had been waiting.
/// The server also tells of each press twice, for the mouse and for the pointer that all mice move. SDL sees through that
/// only while the button is held: a press that ends at once, as from a touchpad or from afar, would be a double-click.
/// </summary>
internal static unsafe class X11Input
{
    // Types of X events, and where their structures keep the time, counted in machine words.
    private const int KeyPress = 2, MotionNotify = 6, GenericEvent = 35;
    private const int TimeInEvent = 7, DataInGenericEvent = 6, KindInData = 4, TimeInData = 5, DevicesInData = 6;

    // Kinds of generic events.
    private const int ButtonPress = 4, ButtonRelease = 5;

    private static ulong waited;

    /// <summary>The last press and the last release, and the device for which the server told of each first.</summary>
    private static readonly (nint Time, int Source, int Button, int Device)[] Latest = new (nint, int, int, int)[2];

    public static void Listen()
    {
        if (OperatingSystem.IsLinux() && sizeof(nint) == 8) SDL_SetX11EventHook(&Look, 0);
    }

    /// <summary>For each input event, while SDL makes it out of an event of X.</summary>
    public static void Correct(SDL_Event* e) => e->common.timestamp -= Math.Min(waited, e->common.timestamp);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Look(nint userdata, nint xEvent)
    {
        var words = (nint*)xEvent;
        if (*(int*)words == GenericEvent && IsRepeated((nint*)words[DataInGenericEvent])) return false;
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

    /// <summary>Whether this is a press or a release of which the server has told before, for another device.</summary>
    private static bool IsRepeated(nint* data)
    {
        if (data == null) return false;
        // Here the structure goes on with numbers of half a word.
        var kind = ((int*)&data[KindInData])[1];
        if (kind is not (ButtonPress or ButtonRelease)) return false;
        var numbers = (int*)&data[DevicesInData];
        var (device, source, button) = (numbers[0], numbers[1], numbers[2]);
        ref var latest = ref Latest[kind - ButtonPress];
        if (latest.Time == data[TimeInData] && latest.Source == source && latest.Button == button) return latest.Device != device;
        latest = (data[TimeInData], source, button, device);
        return false;
    }
}
