using Quarl.Host.Platform;

namespace Quarl.Host;

/// <summary>A key going down or up, at the time at which the system received it (on the clock of <see cref="Time.Real"/>).</summary>
public readonly record struct KeyEvent(Key Key, bool Down, bool Repeated, double Time);

/// <summary>Takes typed text and keys while it has the focus.</summary>
public interface IKeyboardFocus
{
    void FocusGained();

    void FocusLost();

    void TextTyped(string text);

    /// <summary>An input method still puts letters together. These take the place of those that it told of before.</summary>
    void TextComposed(string letters)
    {
    }

    void KeyPressed(KeyEvent key);
}

/// <summary>The keyboard, and who listens to it.</summary>
public sealed class Input
{
    private readonly HashSet<Key> held = [];
    private readonly HashSet<Key> pressed = [];
    private readonly Action<Node?> editText;
    private readonly List<(Component Claimant, Func<KeyEvent, bool> Pressed)> claims = [];
    private readonly FocusWalk walk;
    private Action<string>? textTyped;
    private double focusedSince;

    /// <summary>Who has the keyboard while nothing covers the pages.</summary>
    private IKeyboardFocus? focusOnPage;

    internal Input(Action<Node?> editText, FocusWalk walk, Screen screen)
    {
        (this.editText, this.walk) = (editText, walk);
        Presses = new(screen);
    }

    public event Action<KeyEvent>? KeyChanged;

    /// <summary>Typed text that no field took.</summary>
    public event Action<string>? TextTyped
    {
        add => Listen(textTyped + value);
        remove => Listen(textTyped - value);
    }

    /// <summary>Letters that an input method still puts together, and that no field took.</summary>
    internal event Action<string>? TextComposed;

    /// <summary>
    /// The component that receives what is typed. One that lies behind a modal <see cref="Layer"/> gets the keyboard only when that goes.
    /// </summary>
    public IKeyboardFocus? Focus
    {
        get;
        set
        {
            var front = walk.Front();
            var layer = value is Component asking ? FocusWalk.LayerOf(asking.Node) : front;
            if (layer is null) focusOnPage = value;
            else layer.Focus = value;
            if (layer != front || field == value) return;
            var before = field;
            field = value;
            focusedSince = Time.Real;
            if (value is Control control) LastUsed = control;
            Tell(before, focus => focus.FocusLost());
            Tell(value, focus => focus.FocusGained());
        }
    }

    /// <summary>Whether keys have put the focus where it is, so that people look for it.</summary>
    public bool FocusShows { get; private set; }

    /// <summary>The control that was pressed or had the focus last. While none has the focus, keys lead on from there.</summary>
    internal Control? LastUsed { get; set; }

    /// <summary>Whether the last press of a pointer was on no control.</summary>
    internal bool IsPressedBeside { get; private set; }

    /// <summary>Whether people may still answer what is gone, so that what has taken its place takes no press yet.</summary>
    public bool InHaste => Haste.Lasts;

    /// <summary>When somebody has pressed or typed something last, wherever that was.</summary>
    public DateTimeOffset LastPress { get; private set; }

    /// <summary>How long nobody had pressed anything before that. What comes within a second, as a double-click, is one press here.</summary>
    public TimeSpan LastPause { get; private set; }

    /// <summary>The longest time without a press since somebody has set this to zero.</summary>
    public TimeSpan LongestPause { get; set; }

    internal Haste Haste { get; } = new();

    internal Composition Composition { get; } = new();

    /// <summary>Whatever goes down, be it a pointer or a key.</summary>
    internal Presses Presses { get; }

    public bool IsHeld(Key key) => held.Contains(key);

    /// <summary>Whether the key went down since the last frame.</summary>
    public bool WasPressed(Key key) => pressed.Contains(key);

    public bool Shift => IsHeld(Key.LeftShift) || IsHeld(Key.RightShift);

    /// <summary>The key for shortcuts: Control, or Command where there is one.</summary>
    public bool Command => IsHeld(Key.LeftControl) || IsHeld(Key.RightControl) || IsHeld(Key.LeftMeta) || IsHeld(Key.RightMeta);

    /// <summary>Whether text is heard without a field.</summary>
    internal bool HearsText => textTyped is not null;

    /// <summary>
    /// Hands keys that go down to a component before the focus gets them, as long as nobody types a text and no dialog covers it. True
    /// means that the key has done its work.
    /// </summary>
    public void Claim(Component claimant, Func<KeyEvent, bool> pressed) => claims.Add((claimant, pressed));

    public void Release(Component claimant) => claims.RemoveAll(claim => claim.Claimant == claimant);

    /// <summary>A trial or a question begins. Whatever can be pressed again from now on is new, even if it was pressed last.</summary>
    public void AskAnew() => Presses.Used = null;

    internal void NotePress(DateTimeOffset time)
    {
        // Before the first press there was no other.
        if (LastPress != default)
        {
            var pause = time - LastPress;
            if (pause.TotalSeconds > 1) LastPause = pause;
            // The clock may have been set meanwhile.
            if (pause.Duration() > LongestPause) LongestPause = pause.Duration();
        }
        LastPress = time;
    }

    internal void Handle(in PlatformEvent happening)
    {
        if (happening.Kind == PlatformEventKind.Text)
        {
            var text = happening.Text!;
            if (!Composition.End(text)) return;
            // A space that was typed on a button is none.
            if (Focus is null or TextField) Presses.Part();
            if (Focus is null) textTyped?.Invoke(text);
            else Tell(Focus, focus => focus.TextTyped(text));
            return;
        }
        if (happening.Kind == PlatformEventKind.Composition)
        {
            Compose(happening.Text!);
            return;
        }
        var down = happening.Kind == PlatformEventKind.KeyDown;
        var key = new KeyEvent(happening.Key, down, happening.Repeated, Time.Real);
        if (down && !happening.Repeated)
        {
            held.Add(key.Key);
            pressed.Add(key.Key);
            Composition.Part();
            if (key.Key is Key.LeftControl or Key.RightControl && Focus is TextField && Composition.Recover() is { Length: > 0 } letters)
            {
                Tell(Focus, focus => focus.TextTyped(letters));
            }
            Haste.Press(Presses.Begin(key.Key));
        }
        else if (!down)
        {
            held.Remove(key.Key);
        }
        if (down && !IsClaimed(key))
        {
            if (Focus is null) walk.Go(null, key);
            else if (!IsTooEarly(key)) Tell(Focus, focus => focus.KeyPressed(key));
        }
        KeyChanged?.Invoke(key);
    }

    /// <summary>
    /// A modal layer has come or gone. The keyboard is with whoever has it in the foremost one, unless that leads away: whoever was asked
    /// whether to leave, and stays, doesn't want to be asked again.
    /// </summary>
    internal void FollowFront()
    {
        var owner = walk.Front() is { } front ? front.Focus : focusOnPage;
        Focus = owner is Component { Running: true } and not Control { ComesLast: true } ? owner : null;
    }

    private void Compose(string now)
    {
        var lasted = Composition.Lasts;
        var letters = Composition.Renew(now);
        if (!lasted && letters == "") return;
        if (Focus is null or TextField) Presses.Part();
        if (Focus is null) TextComposed?.Invoke(letters);
        else Tell(Focus, focus => focus.TextComposed(letters));
    }

    private bool IsClaimed(KeyEvent key)
    {
        if (Focus is TextField) return false;
        var front = claims.Count > 0 ? walk.Front()?.Node : null;
        for (var i = claims.Count - 1; i >= 0; i--)
        {
            // A claim may end others.
            if (i < claims.Count && (front is null || claims[i].Claimant.Node.IsWithin(front)) && claims[i].Pressed(key)) return true;
        }
        return false;
    }

    private bool IsTooEarly(KeyEvent key) =>
        key.Key is Key.Enter or Key.KeypadEnter && Focus is Component { Running: true } focused && IsTooEarly(focused.Node);

    /// <summary>Whether the enter key would confirm what it has brought itself, as a question that nobody has read.</summary>
    /// <param name="node">What the key would be for.</param>
    internal bool IsTooEarly(Node node) => Presses.IsTooEarly(Presses.Last, node, focusedSince);

    private void Listen(Action<string>? listeners)
    {
        textTyped = listeners;
        // Some systems compose letters in a window of their own, so they are asked for text only while somebody wants it.
        if (Focus is not TextField) editText(null);
    }

    private static void Tell(IKeyboardFocus? focus, Action<IKeyboardFocus> what)
    {
        try
        {
            if (focus is not null) what(focus);
        }
        catch (Exception exception)
        {
            Log.Error($"{focus} failed to take a key or a typed text, which may be lost.", exception);
        }
    }

    /// <summary>Whether no modal <see cref="Layer"/> covers a node.</summary>
    internal bool Reaches(Node node) => FocusWalk.LayerOf(node) == walk.Front();

    /// <summary>Lets people see where the focus is, since keys do something there.</summary>
    internal void ShowFocus()
    {
        FocusShows = true;
        walk.ShowRing();
    }

    /// <summary>Takes the focus away when a press lands outside of whoever has it.</summary>
    internal void MoveFocus(Node? pressed)
    {
        FocusShows = false;
        var control = pressed?.GetAbove<Control>();
        IsPressedBeside = control is null;
        if (control is not null) LastUsed = control;
        if (Focus is Component focused && pressed?.GetAbove<IKeyboardFocus>() != focused) Focus = null;
    }

    /// <summary>Lets a key that means nothing to the focused component move the focus, or use the page's main button.</summary>
    public void Walk(Component focused, KeyEvent key) => walk.Go(focused, key);

    internal void EndFrame()
    {
        if (pressed.Count > 0) pressed.Clear();
    }

    /// <summary>Lets go of all keys, whose release the window won't see.</summary>
    internal void ReleaseAll() => held.Clear();
}
