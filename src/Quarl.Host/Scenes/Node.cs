using System.Collections.Immutable;

namespace Quarl.Host;

/// <summary>
/// A thing in a scene: a rectangle with a place in its parent, a name, and components that make it do something.
/// Later siblings are drawn in front of earlier ones.
/// </summary>
public sealed partial class Node(string name = "Node")
{
    /// <summary>Set on the root of a scene alone; all other nodes ask their parent.</summary>
    private Scene? scene;

    public string Name { get; set; } = name;

    public Node? Parent { get; private set; }

    /// <summary>The children in drawing order. A snapshot: it stays as it is while children come and go.</summary>
    public ImmutableArray<Node> Children { get; private set; } = [];

    /// <summary>The components in the order in which they were added; a snapshot too.</summary>
    public ImmutableArray<Component> Components { get; private set; } = [];

    /// <summary>False once the node has been destroyed.</summary>
    public bool Exists { get; private set; } = true;

    /// <summary>The scene that holds the node, if any.</summary>
    public Scene? Scene => scene ?? Parent?.Scene;

    public Engine? Engine => Scene?.Engine;

    /// <summary>The names from the scene's root down to this node.</summary>
    public string Path => Parent is null ? Name : $"{Parent.Path}/{Name}";

    /// <summary>Whether the node takes part as far as it alone is concerned.</summary>
    public bool Active
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            UpdateActivity();
            Engine?.Invalidate();
        }
    } = true;

    /// <summary>Whether the node and all above it are active, in a loaded scene.</summary>
    public bool ActiveInTree { get; private set; }

    /// <summary>Place among the siblings; larger is further in front.</summary>
    public int Order
    {
        get => Parent?.Children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is null) return;
            var others = Parent.Children.Remove(this);
            Parent.Children = others.Insert(Math.Clamp(value, 0, others.Length), this);
            Engine?.Invalidate();
        }
    }

    /// <summary>Adds a new child in front of the others.</summary>
    public Node Add(string name) => Add(new Node(name));

    public Node Add(Node child)
    {
        child.MoveTo(this);
        return child;
    }

    public T Add<T>() where T : Component, new() => Add(new T());

    /// <summary>Adds a component; on an active node its first hooks run before this returns.</summary>
    public T Add<T>(T component) where T : Component
    {
        if (component.Node is not null) throw new InvalidOperationException($"{component} already has a node.");
        if (!Exists) throw new InvalidOperationException($"{Path} has been destroyed.");
        component.Node = this;
        Components = Components.Add(component);
        if (ActiveInTree)
        {
            component.Create();
            if (component.Enabled) component.SetRunning(true);
            Engine?.Invalidate();
        }
        return component;
    }

    /// <summary>
    /// Moves the node, with all below it, under another parent. It keeps its offsets from the parent, or its place on
    /// the screen.
    /// </summary>
    public void MoveTo(Node? parent, bool keepWorldPlace = false)
    {
        if (!Exists) throw new InvalidOperationException($"{Path} has been destroyed.");
        if (parent?.IsWithin(this) == true) throw new InvalidOperationException($"{Path} can't move below itself.");
        var before = Engine;
        var world = keepWorldPlace ? WorldMatrix : default;
        var size = Size;
        Detach();
        Parent = parent;
        if (parent is not null) parent.Children = parent.Children.Add(this);
        if (keepWorldPlace)
        {
            Size = size;
            WorldMatrix = world;
        }
        UpdateActivity();
        before?.Invalidate();
        Engine?.Invalidate();
    }

    /// <summary>Ends the node and all below it. It leaves the tree and the layout at once.</summary>
    public void Destroy()
    {
        if (!Exists) return;
        var engine = Engine;
        var all = Descendants(inactive: true).Prepend(this).ToArray();
        // While the hooks run, the tree above can still be asked for.
        foreach (var node in all)
        {
            node.Exists = false;
            node.ActiveInTree = false;
        }
        foreach (var node in all)
            foreach (var component in node.Components) component.End();
        Detach();
        engine?.Invalidate();
    }

    public void DestroyChildren()
    {
        foreach (var child in Children) child.Destroy();
    }

    public override string ToString() => Path;

    internal void Remove(Component component) => Components = Components.Remove(component);

    /// <summary>Makes the node the root of a scene, or takes it out of one.</summary>
    internal void BelongTo(Scene? newScene)
    {
        scene = newScene;
        UpdateActivity();
    }

    private void Detach()
    {
        if (Parent is null) return;
        Parent.Children = Parent.Children.Remove(this);
        Parent = null;
    }

    private void UpdateActivity()
    {
        var active = Active && Exists && (Parent?.ActiveInTree ?? Scene is { Loaded: true });
        if (active == ActiveInTree) return;
        // Every node knows its state before the first hook runs, and a hook may change the tree again.
        var changed = new List<Node>();
        Spread(active, changed);
        if (active)
        {
            foreach (var node in changed)
            {
                foreach (var component in node.Components)
                    if (node.ActiveInTree) component.Create();
            }
        }
        foreach (var node in changed)
        {
            foreach (var component in node.Components)
                if (node.ActiveInTree == active && component.Enabled) component.SetRunning(active);
        }
        if (active) return;
        foreach (var node in changed)
            foreach (var component in node.Components) component.StopRoutines();
    }

    private void Spread(bool active, List<Node> changed)
    {
        ActiveInTree = active;
        changed.Add(this);
        foreach (var child in Children)
            if (child.Active && child.ActiveInTree != active) child.Spread(active, changed);
    }
}
