namespace Quarl.Host;

public enum ControlState { Normal, Hovered, Pressed, Disabled }

/// <summary>The colours that a control's face takes on with its states.</summary>
public readonly record struct ControlColors(Color Normal, Color Hovered, Color Pressed, Color Disabled)
{
    /// <summary>Shades of one colour: a little lighter under the pointer, darker when pressed.</summary>
    public static ControlColors Of(Color color) => new(
        color, color.Towards(Color.White, 0.12f), color.Towards(Color.Black, 0.18f), Theme.Sunken);

    /// <summary>
    /// For answers that are given again and again: the pointer rests on the last one, and must not suggest it as the next.
    /// </summary>
    public ControlColors WithoutHover => this with { Hovered = Normal };

    public Color this[ControlState state] => state switch
    {
        ControlState.Hovered => Hovered,
        ControlState.Pressed => Pressed,
        ControlState.Disabled => Disabled,
        _ => Normal,
    };
}

/// <summary>Something that the user can press, and that shows when it can't be.</summary>
public abstract class Control : Touchable, IKeyboardFocus
{
    private bool interactable = true;
    private int pointersOver;
    private int pointersDown;
    private ControlColors colors = ControlColors.Of(Theme.Surface);
    private ControlState? shown;
    private double offeredSince;

    protected Control()
    {
        Entered += _ => pointersOver++;
        Exited += _ => pointersOver = Math.Max(0, pointersOver - 1);
        Pressed += _ => pointersDown++;
        Released += _ => pointersDown = Math.Max(0, pointersDown - 1);
    }

    /// <summary>Whether the control can be used, as far as it alone is concerned.</summary>
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (!Change(ref interactable, value)) return;
            if (value && !HasOnlyRested) OfferAnew();
            // In its first picture already, a button looks as it is.
            if (Running) ShowState();
        }
    }

    /// <summary>Whether the control can be used even while people still press fast what was there before.</summary>
    public bool TakesHastyPresses { get; set; }

    /// <summary>Whether only the tab key comes here, after everything else: right for what leads away from where people are busy.</summary>
    public bool ComesLast { get; set; }

    /// <summary>Whether the control can be used: itself, by the groups that hold it, and already.</summary>
    public bool Usable => interactable && Group.AllowsUse(Node) && !HeldBack;

    internal bool HeldBack => !TakesHastyPresses && Node.Engine?.Input.Haste.HoldsBack(Node) == true;

    public ControlState State =>
        !Usable ? ControlState.Disabled
        : pointersDown > 0 ? ControlState.Pressed
        : pointersOver > 0 ? ControlState.Hovered
        : ControlState.Normal;

    /// <summary>What is coloured with the control's states.</summary>
    public Graphic? Face { get; set; }

    public ControlColors Colors
    {
        get => colors;
        set
        {
            if (Change(ref colors, value)) ShowAnew();
        }
    }

    void IKeyboardFocus.FocusGained()
    {
        Node.GetAbove<ScrollView>()?.LeadTo(Node);
        Invalidate();
    }

    void IKeyboardFocus.FocusLost() => Invalidate();

    void IKeyboardFocus.TextTyped(string text)
    {
    }

    void IKeyboardFocus.KeyPressed(KeyEvent key)
    {
        if (!Usable || !Takes(key)) Engine.Input.Walk(this, key);
    }

    /// <summary>Whether a press means what was here before: a page that the first of two presses has turned, or a question that it has answered.</summary>
    internal virtual bool Ignores(in Press press) => Engine.Input.Presses.IsTooEarly(press, Node, offeredSince);

    /// <summary>Whether the control rested after its own press, so that it is the same afterwards and takes the next one, however soon.</summary>
    private protected virtual bool HasOnlyRested => false;

    /// <summary>Tells that the control means something else from now on, so that it is another one to whoever presses it.</summary>
    protected void OfferAnew() => offeredSince = Time.Real;

    /// <summary>Somebody has used what is no answer, and so on purpose: nobody is in haste any more.</summary>
    private protected void EndHaste()
    {
        if (!QuickPresses.Reach(Node)) Engine.Input.Haste.End();
    }

    /// <summary>Does what a click does.</summary>
    protected abstract void Use();

    /// <summary>Does what a click does, unless the press means what was here before.</summary>
    private protected void UseBy(in Press press)
    {
        if (!Ignores(press)) Use();
    }

    /// <summary>Does what a key means to the focused control; false where it means nothing.</summary>
    protected virtual bool Takes(KeyEvent key)
    {
        if (key.Key is not (Key.Enter or Key.KeypadEnter or Key.Space)) return false;
        // Whoever still holds the key has used what was there before.
        if (!key.Repeated) UseBy(Engine.Input.Presses.Last);
        return true;
    }

    /// <summary>Called when the control looks different from before.</summary>
    protected virtual void Show(ControlState state)
    {
        if (Face is not null) Face.Tint = colors[state];
    }

    /// <summary>Called when the colours of the states have changed.</summary>
    protected void ShowAnew()
    {
        shown = null;
        if (Running) ShowState();
    }

    /// <summary>What appears within a frame is in that frame's picture.</summary>
    protected override void OnEnabled()
    {
        OfferAnew();
        ShowState();
    }

    protected override void OnLateFrame() => ShowState();

    protected override void OnDisabled()
    {
        pointersOver = pointersDown = 0;
        if (Engine.Input.Focus == this) Engine.Input.Focus = null;
    }

    /// <summary>Fingers and the mouse's first button use a control, its other buttons don't.</summary>
    protected override bool Listens(int pointer) => base.Listens(pointer) && pointer >= -1;

    private void ShowState()
    {
        var state = State;
        if (state == shown) return;
        shown = state;
        Show(state);
        Invalidate();
    }
}
