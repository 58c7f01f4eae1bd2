/*
 * Maps SDL's key codes to the engine's keys with a single switch that keeps no state.
 * SdlInput.Translate calls it for presses and releases alike, so both ends of a keystroke carry
 * the same Key as long as SDL gives the same code. A key without a name here still causes an
 * event, with Key.None.
 */
using SDL;

namespace Quarl.Host.Platform;

/// <summary>
/// Letters, digits and function keys are mapped by their distance from the first of their range:
/// SDLK_C lies 2 after SDLK_A and gives Key.A + 2. So these members of Key must stay in unbroken
/// runs in the same order. The keypad's 0 has its own line because SDL numbers it after the
/// keypad's 9, not before the 1. Some codes share a key: both decimal signs of the keypad, Tab with
/// left Tab, and right Alt with Mode.
/// </summary>
internal static class SdlKeys
{
    /// <summary>What a key means in the user's layout; <see cref="Key.None"/> for those that we have no name for.</summary>
    public static Key From(SDL_Keycode code) => code switch
    {
        >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z => Key.A + (int)(code - SDL_Keycode.SDLK_A),
        >= SDL_Keycode.SDLK_0 and <= SDL_Keycode.SDLK_9 => Key.Digit0 + (int)(code - SDL_Keycode.SDLK_0),
        SDL_Keycode.SDLK_KP_0 => Key.Keypad0,
        >= SDL_Keycode.SDLK_KP_1 and <= SDL_Keycode.SDLK_KP_9 => Key.Keypad1 + (int)(code - SDL_Keycode.SDLK_KP_1),
        >= SDL_Keycode.SDLK_F1 and <= SDL_Keycode.SDLK_F12 => Key.F1 + (int)(code - SDL_Keycode.SDLK_F1),
        SDL_Keycode.SDLK_KP_PERIOD or SDL_Keycode.SDLK_KP_COMMA => Key.KeypadPeriod,
        SDL_Keycode.SDLK_KP_DIVIDE => Key.KeypadDivide,
        SDL_Keycode.SDLK_KP_MULTIPLY => Key.KeypadMultiply,
        SDL_Keycode.SDLK_KP_MINUS => Key.KeypadMinus,
        SDL_Keycode.SDLK_KP_PLUS => Key.KeypadPlus,
        SDL_Keycode.SDLK_KP_ENTER => Key.KeypadEnter,
        SDL_Keycode.SDLK_RETURN => Key.Enter,
        SDL_Keycode.SDLK_ESCAPE => Key.Escape,
        SDL_Keycode.SDLK_BACKSPACE => Key.Backspace,
        SDL_Keycode.SDLK_TAB or SDL_Keycode.SDLK_LEFT_TAB => Key.Tab,
        SDL_Keycode.SDLK_SPACE => Key.Space,
        SDL_Keycode.SDLK_DELETE => Key.Delete,
        SDL_Keycode.SDLK_INSERT => Key.Insert,
        SDL_Keycode.SDLK_LEFT => Key.Left,
        SDL_Keycode.SDLK_RIGHT => Key.Right,
        SDL_Keycode.SDLK_UP => Key.Up,
        SDL_Keycode.SDLK_DOWN => Key.Down,
        SDL_Keycode.SDLK_HOME => Key.Home,
        SDL_Keycode.SDLK_END => Key.End,
        SDL_Keycode.SDLK_PAGEUP => Key.PageUp,
        SDL_Keycode.SDLK_PAGEDOWN => Key.PageDown,
        SDL_Keycode.SDLK_LSHIFT => Key.LeftShift,
        SDL_Keycode.SDLK_RSHIFT => Key.RightShift,
        SDL_Keycode.SDLK_LCTRL => Key.LeftControl,
        SDL_Keycode.SDLK_RCTRL => Key.RightControl,
        SDL_Keycode.SDLK_LALT => Key.LeftAlt,
        SDL_Keycode.SDLK_RALT or SDL_Keycode.SDLK_MODE => Key.RightAlt,
        SDL_Keycode.SDLK_LGUI => Key.LeftMeta,
        SDL_Keycode.SDLK_RGUI => Key.RightMeta,
        SDL_Keycode.SDLK_CAPSLOCK => Key.CapsLock,
        SDL_Keycode.SDLK_MINUS => Key.Minus,
        SDL_Keycode.SDLK_EQUALS => Key.Equals,
        SDL_Keycode.SDLK_COMMA => Key.Comma,
        SDL_Keycode.SDLK_PERIOD => Key.Period,
        SDL_Keycode.SDLK_SLASH => Key.Slash,
        SDL_Keycode.SDLK_BACKSLASH => Key.Backslash,
        SDL_Keycode.SDLK_SEMICOLON => Key.Semicolon,
        SDL_Keycode.SDLK_APOSTROPHE => Key.Quote,
        SDL_Keycode.SDLK_GRAVE => Key.BackQuote,
        SDL_Keycode.SDLK_LEFTBRACKET => Key.LeftBracket,
        SDL_Keycode.SDLK_RIGHTBRACKET => Key.RightBracket,
        _ => Key.None,
    };
}
