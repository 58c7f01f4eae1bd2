/*
 * Turns each SDL event into one PlatformEvent, or null. Translate chooses by type, and Button,
 * Touch and Hide handle the cases that need a rule or a memory. Pointer numbers keep the sources
 * apart: -1 to -3 for the mouse, 0 to 15 for fingers. The table of fingers, the hidden flag and
 * IsComposing last from one event to the next, so events must come in the order in which SDL gave
 * them. Positions leave here in pixels of the window.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>Turns SDL's events into ours.</summary>
internal sealed unsafe class SdlInput(SDL_Window* window)
{
    /// <summary>The fingers on the screen; a finger keeps its index until it leaves.</summary>
    private readonly (SDL_TouchID Device, SDL_FingerID Finger)?[] touches = new (SDL_TouchID, SDL_FingerID)?[16];

    /// <summary>
    /// What Hide last reported. It starts as false, so a window that is shown at the start causes
    /// no event.
    /// </summary>
    private bool hidden;

    /// <summary>
    /// Asked once, at construction, so SDL's video must already be running by then.
    /// </summary>
    public bool IsWayland { get; } = SDL_GetCurrentVideoDriver() == "wayland";

    /// <summary>Whether an input method has letters that it still puts together.</summary>
    public bool IsComposing { get; private set; }

    /// <summary>Null for what the engine has no use for.</summary>
    public PlatformEvent? Translate(in SDL_Event e)
    {
        // SDL counts nanoseconds; 1,500,000,000 becomes 1.5 seconds. Without the cast, the
        // division would drop the fraction.
        var time = e.common.timestamp / (double)SDL_NS_PER_SECOND;
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                SDL_ShowCursor();
                // Moves carry the left button's number, whichever button is held, and a pressure
                // of 1 even when none is.
                return new(PlatformEventKind.PointerMove, time) { Pointer = -1, Position = Pixels(e.motion.x, e.motion.y), Pressure = 1 };
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                return Button(e.button, time);
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                return new(PlatformEventKind.Wheel, time)
                {
                    Pointer = -1,
                    Position = Pixels(e.wheel.mouse_x, e.wheel.mouse_y),
                    Wheel = new(e.wheel.x, e.wheel.y),
                };

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                return Touch(PlatformEventKind.PointerDown, e.tfinger, time);
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                return Touch(PlatformEventKind.PointerMove, e.tfinger, time);
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                return Touch(PlatformEventKind.PointerUp, e.tfinger, time);
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                return Touch(PlatformEventKind.PointerCancel, e.tfinger, time);

            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                // Whoever answers by keys leaves the mouse where it is, and its arrow would lie beside what they are to see.
                SDL_HideCursor();
                // The press of F4 itself isn't passed on then, though its release still arrives as
                // KeyUp.
                if (ClosesWindow(e.key)) return new(PlatformEventKind.Quit, time);
                return new(PlatformEventKind.KeyDown, time) { Key = SdlKeys.From(e.key.key), Repeated = e.key.repeat };
            case SDL_EventType.SDL_EVENT_KEY_UP:
                return new(PlatformEventKind.KeyUp, time) { Key = SdlKeys.From(e.key.key) };
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                return new(PlatformEventKind.Text, time) { Text = e.text.GetText() };
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                var letters = e.edit.GetText();
                // Set before the event is returned, so whoever handles it already sees the new
                // state. Nothing else changes it, not even the arrival of finished text.
                IsComposing = letters != "";
                return new(PlatformEventKind.Composition, time) { Text = letters };

            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED
                or SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED or SDL_EventType.SDL_EVENT_DISPLAY_DESKTOP_MODE_CHANGED:
                return new(PlatformEventKind.Resized, time);
            // Wayland tells nobody that a window was minimised, only that it can't be seen.
            case SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED when IsWayland:
                return Hide(true, time);
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                // One SDL event gives only one of ours. On Wayland, the first exposure after
                // hiding becomes Shown; at later ones Hide returns null, and they become Exposed.
                return (IsWayland ? Hide(false, time) : null) ?? new(PlatformEventKind.Exposed, time);
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                return new(PlatformEventKind.FocusGained, time);
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                return new(PlatformEventKind.FocusLost, time);
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_DID_ENTER_BACKGROUND:
                return Hide(true, time);
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED or SDL_EventType.SDL_EVENT_DID_ENTER_FOREGROUND:
                return Hide(false, time);
            case SDL_EventType.SDL_EVENT_QUIT:
                return new(PlatformEventKind.Quit, time);
            default:
                return null;
        }
    }

    /// <summary>On Linux, Alt+F4 is up to the window manager. A computer that starts nothing but the app may have none.</summary>
    private static bool ClosesWindow(in SDL_KeyboardEvent press) =>
        OperatingSystem.IsLinux() && press.key == SDL_Keycode.SDLK_F4 && (press.mod & SDL_Keymod.SDL_KMOD_ALT) != 0 && !press.repeat;

    private PlatformEvent? Button(in SDL_MouseButtonEvent button, double time)
    {
        var pointer = button.Button switch
        {
            SDLButton.SDL_BUTTON_LEFT => -1,
            SDLButton.SDL_BUTTON_RIGHT => -2,
            SDLButton.SDL_BUTTON_MIDDLE => -3,
            _ => 0,
        };
        // Further buttons are dropped here, before their 0 could be taken for the first finger's
        // index.
        if (pointer == 0) return null;
        return new(button.down ? PlatformEventKind.PointerDown : PlatformEventKind.PointerUp, time)
        {
            Pointer = pointer,
            Position = Pixels(button.x, button.y),
            Pressure = 1,
        };
    }

    private PlatformEvent? Touch(PlatformEventKind kind, in SDL_TouchFingerEvent touch, double time)
    {
        var finger = (touch.touchID, touch.fingerID);
        // Device and finger are compared together, so equal finger numbers on two devices stay
        // apart.
        var index = Array.IndexOf(touches, finger);
        if (index < 0)
        {
            // A finger that we never saw land: it came down elsewhere.
            if (kind != PlatformEventKind.PointerDown) return null;
            // The lowest free place is taken: when the second of three fingers leaves, the next to
            // land gets index 1. A seventeenth finger finds none, and its moves and its lifting
            // are then ignored too.
            index = Array.IndexOf(touches, null);
            if (index < 0) return null;
            touches[index] = finger;
        }

        // Only the place is freed; the event below still carries the finger's old index.
        if (kind is PlatformEventKind.PointerUp or PlatformEventKind.PointerCancel) touches[index] = null;
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        // SDL gives a finger's position as a fraction of the window: 0.5 and 0.25 in 1920 by 1080
        // pixels become 960 and 270. A pressure of 0 counts as full, and more than 1 is cut to 1.
        return new(kind, time)
        {
            Pointer = index,
            Position = new(touch.x * width, touch.y * height),
            Pressure = touch.pressure > 0 ? Math.Min(touch.pressure, 1) : 1,
        };
    }

    /// <summary>
    /// Reports changes only: when a window is minimised and the app then enters the background,
    /// just the first gives Hidden.
    /// </summary>
    private PlatformEvent? Hide(bool hide, double time)
    {
        // "Restored" also tells of a window that was merely as large as the screen.
        if (hide == hidden) return null;
        hidden = hide;
        return new(hide ? PlatformEventKind.Hidden : PlatformEventKind.Shown, time);
    }

    private SKPoint Pixels(float x, float y)
    {
        // Mouse positions come in window units, not pixels; at a density of 2, (100, 50) becomes
        // (200, 100). Asked each time, because the density can change while the window is open.
        var density = SDL_GetWindowPixelDensity(window);
        return new(x * density, y * density);
    }
}
