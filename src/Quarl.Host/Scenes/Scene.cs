namespace Quarl.Host;

/// <summary>A loaded scene: a tree of nodes under one root that covers the virtual screen.</summary>
public sealed class Scene
{
    internal Scene(string name, Engine engine)
    {
        Name = name;
        Engine = engine;
        Root = new(name) { Pivot = default, Position = default, AnchorMin = default, AnchorMax = default, SizeDelta = engine.Screen.Size };
        Root.BelongTo(this);
    }

    public string Name { get; }

    public Engine Engine { get; }

    public Node Root { get; }

    /// <summary>True from the moment in which the scene's components wake until it is unloaded.</summary>
    public bool Loaded { get; internal set; }

    /// <summary>Lets the scene's components come to life.</summary>
    internal void Wake() => Root.BelongTo(this);

    internal void End()
    {
        Root.Destroy();
        Loaded = false;
    }
}
