namespace Quarl.Host;

/// <summary>Fades its node with all below it, and says whether the pointer reaches them.</summary>
public sealed class Group : Component
{
    private float opacity = 1;
    private bool touchable = true;
    private bool interactable = true;

    /// <summary>From 0 to 1, multiplied with the opacity of the groups above.</summary>
    public float Opacity
    {
        get => opacity;
        set => Change(ref opacity, Math.Clamp(value, 0, 1));
    }

    /// <summary>When false, the pointer passes through everything below as if it weren't there.</summary>
    public bool Touchable
    {
        get => touchable;
        set => Change(ref touchable, value);
    }

    /// <summary>When false, buttons and fields below can't be used, and look so.</summary>
    public bool Interactable
    {
        get => interactable;
        set => Change(ref interactable, value);
    }

    /// <summary>Whether the groups above a node let it be used.</summary>
    public static bool AllowsUse(Node node)
    {
        for (var above = node; above is not null; above = above.Parent)
            if (above.Get<Group>() is { Enabled: true, Interactable: false }) return false;
        return true;
    }
}

/// <summary>Cuts off what its children draw outside of its node's rectangle.</summary>
public sealed class Clip : Component;

/// <summary>Lifts its node with all below it into a layer of its own.</summary>
public sealed class Layer : Component
{
    private int order;

    /// <summary>Layers of a higher order are drawn in front, whatever their place in the tree. Everything else lies at 0.</summary>
    public int Order
    {
        get => order;
        set => Change(ref order, value);
    }

    /// <summary>Whether keys reach nothing but this layer, and those in front of it, while it is there.</summary>
    public bool Modal { get; init; }

    /// <summary>Who has the keyboard while this is the foremost modal layer.</summary>
    internal IKeyboardFocus? Focus { get; set; }

    /// <summary>What the escape key does while this is the foremost modal layer, where the focus has no use for it.</summary>
    public Action? Escaped { get; set; }

    protected override void OnEnabled()
    {
        if (Modal) Engine.Input.FollowFront();
    }

    protected override void OnDisabled()
    {
        if (!Modal) return;
        Engine.Input.Presses.Uncovered = Time.Real;
        Engine.Input.FollowFront();
    }
}
