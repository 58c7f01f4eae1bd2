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
/// only while the button is held: a press that ends at once, as from a touchpad or from afar, would be a double-click. While
/// another window has the keyboard, SDL uses only the second telling.
/// And a key that is held while the window gets the keyboard goes on repeating itself. SDL, which never saw it go down, takes
/// that for a press.
/// </summary>
internal static unsafe partial class X11Input
{
    // Types of X events, and where their structures keep the time, counted in machine words.
    private const int KeyPress = 2, KeyRelease = 3, MotionNotify = 6, FocusIn = 9, KeymapNotify = 11, GenericEvent = 35;
    private const int TimeInEvent = 7, KeyInEvent = 10, KeysInKeymap = 5;
    private const int DataInGenericEvent = 6, KindInData = 4, TimeInData = 5, DevicesInData = 6;

    // Kinds of generic events.
    private const int ButtonPress = 4, ButtonRelease = 5;

    private const int LettersOfLocale = 0;
    private const string AllLetters = "C.UTF-8";

    private static ulong waited;

    /// <summary>The last press and the last release, the device for which the server told of each first, and whether SDL has used that.</summary>
    private static readonly (nint Time, int Source, int Button, int Device, bool IsUsed)[] Latest = new (nint, int, int, int, bool)[2];

    /// <summary>A bit for each key that was down already when the window got the keyboard, and hasn't been let go since.</summary>
    private static readonly byte[] HeldBefore = new byte[32];

    private static int lastType;

    /// <summary>Whether <see cref="CountLetters"/> can do it here.</summary>
    public static bool CanCountLetters => !OperatingSystem.IsLinux() || SetLocale(LettersOfLocale, AllLetters) != 0 && SetLocale(LettersOfLocale, "C") != 0;

    /// <summary>
    /// Lets the library of X count all letters, which it does as the program's locale says. In that of a new program it knows only ASCII, and
    /// would look for the end of some compositions for ever. Windows are opened before: it would write their names so that few can read them.
    /// </summary>
    public static void CountLetters()
    {
        if (OperatingSystem.IsLinux()) SetLocale(LettersOfLocale, AllLetters);
    }

    public static void Listen()
    {
        if (OperatingSystem.IsLinux() && sizeof(nint) == 8) SDL_SetX11EventHook(&Look, 0);
    }

    /// <summary>For each input event, while SDL makes it out of an event of X.</summary>
    public static void Correct(SDL_Event* e)
    {
        e->common.timestamp -= Math.Min(waited, e->common.timestamp);
        if (e->Type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN) Latest[0].IsUsed = true;
        if (e->Type == SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP) Latest[1].IsUsed = true;
    }

    [LibraryImport("libc", EntryPoint = "setlocale", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint SetLocale(int category, string locale);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Look(nint userdata, nint xEvent)
    {
        var words = (nint*)xEvent;
        var type = *(int*)words;
        if (IsHeldBefore(type, words) || type == GenericEvent && IsRepeated((nint*)words[DataInGenericEvent])) return false;
        var time = type switch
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

    /// <summary>Whether this only repeats a key that went down while another window had the keyboard.</summary>
    private static bool IsHeldBefore(int type, nint* words)
    {
        // The server tells which keys are down after it has given the keyboard to the window, and also when the mouse comes in.
        if (type == KeymapNotify && lastType == FocusIn)
        {
            new ReadOnlySpan<byte>(&words[KeysInKeymap], HeldBefore.Length).CopyTo(HeldBefore);
            // No key has a code below 8, so the server leaves them out. Input methods hand over what they have put together as the key 0.
            HeldBefore[0] = 0;
        }
        lastType = type;
        if (type is not (KeyPress or KeyRelease)) return false;
        var key = ((int*)&words[KeyInEvent])[1];
        var bit = 1 << key % 8;
        if (type == KeyPress) return (HeldBefore[key / 8] & bit) != 0;
        HeldBefore[key / 8] &= (byte)~bit;
        return false;
    }

    /// <summary>Whether this is a press or a release that SDL has used before, when the server told of it for another device.</summary>
    private static bool IsRepeated(nint* data)
    {
        if (data == null) return false;
        // Here the structure goes on with numbers of half a word.
        var kind = ((int*)&data[KindInData])[1];
        if (kind is not (ButtonPress or ButtonRelease)) return false;
        var numbers = (int*)&data[DevicesInData];
        var (device, source, button) = (numbers[0], numbers[1], numbers[2]);
        ref var latest = ref Latest[kind - ButtonPress];
        if (latest.Time == data[TimeInData] && latest.Source == source && latest.Button == button) return latest.Device != device && latest.IsUsed;
        latest = (data[TimeInData], source, button, device, false);
        return false;
    }
}
