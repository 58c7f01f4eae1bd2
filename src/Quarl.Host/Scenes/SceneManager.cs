namespace Quarl.Host;

/// <summary>
/// Loads scenes by name. A load takes place at the start of the next frame; its task ends when all components of the
/// new scene have started, so what runs then finds the scene ready.
/// </summary>
public sealed class SceneManager
{
    private readonly Engine engine;
    private readonly Dictionary<string, Action<Node>> builders = [];
    private readonly List<Scene> loaded = [];
    private readonly Queue<Action> changes = new();

    internal SceneManager(Engine engine)
    {
        this.engine = engine;
        Lasting = new("Lasting", engine) { Loaded = true };
        Lasting.Wake();
    }

    /// <summary>The loaded scenes in drawing order.</summary>
    public IReadOnlyList<Scene> Loaded => loaded;

    /// <summary>Home of the nodes that outlive every load. Drawn in front of the scenes.</summary>
    public Scene Lasting { get; }

    /// <summary>The scene that new things belong to: the one loaded last, unless somebody sets another.</summary>
    public Scene? Active
    {
        get;
        set => field = value is null or { Loaded: true } ? value : throw new ArgumentException($"The scene {value.Name} isn't loaded.");
    }

    /// <summary>Says how the scene of a name is built, below the root that it is given.</summary>
    public void Register(string name, Action<Node> build) => builders[name] = build;

    public bool IsRegistered(string name) => builders.ContainsKey(name);

    /// <summary>Loads a scene in place of all others.</summary>
    public Task<Scene> Load(string name) => Load(name, alone: true);

    /// <summary>Loads a scene in front of the others.</summary>
    public Task<Scene> LoadOnTop(string name) => Load(name, alone: false);

    /// <summary>Ends a scene at the start of the next frame.</summary>
    public Task Unload(Scene scene) => Enqueue(() =>
    {
        End(scene);
        return scene;
    });

    /// <summary>Builds a loaded scene anew, in its old place among the others.</summary>
    public Task<Scene> Reload(Scene scene) => Enqueue(() =>
    {
        var place = loaded.IndexOf(scene);
        if (place < 0) throw new InvalidOperationException($"The scene {scene.Name} isn't loaded.");
        var successor = Build(scene.Name);
        End(scene);
        return Begin(successor, place);
    });

    /// <summary>The first loaded scene of a name, or null.</summary>
    public Scene? Get(string name) => loaded.Find(scene => scene.Name == name);

    /// <summary>The first node with a name or path in any scene, or null.</summary>
    public Node? Find(string path, bool inactive = false) =>
        Roots(inactive).Select(root => root.Name == path ? root : root.Find(path, inactive)).FirstOrDefault(node => node is not null);

    /// <summary>All components of a type in all scenes.</summary>
    public IEnumerable<T> GetAll<T>(bool inactive = false) where T : class => Roots(inactive).SelectMany(root => root.GetAll<T>(inactive));

    /// <summary>The roots of all scenes in drawing order.</summary>
    internal IEnumerable<Node> Roots() => loaded.Append(Lasting).Select(scene => scene.Root);

    private IEnumerable<Node> Roots(bool inactive) => Roots().Where(root => inactive || root.Active);

    internal void ApplyChanges()
    {
        // A change that a change asks for waits for the next frame.
        for (var left = changes.Count; left > 0; left--) changes.Dequeue()();
    }

    internal void Resize(System.Numerics.Vector2 size)
    {
        foreach (var root in Roots()) root.Size = size;
    }

    internal void EndAll()
    {
        foreach (var scene in loaded.ToArray()) End(scene);
        Lasting.End();
    }

    private Task<Scene> Load(string name, bool alone) => Enqueue(() =>
    {
        var scene = Build(name);
        if (alone)
            foreach (var old in loaded.ToArray()) End(old);
        return Begin(scene, loaded.Count);
    });

    private Task<Scene> Enqueue(Func<Scene> change)
    {
        var end = new TaskCompletionSource<Scene>();
        changes.Enqueue(() =>
        {
            try
            {
                var scene = change();
                engine.StartComponents();
                end.SetResult(scene);
            }
            catch (Exception exception)
            {
                Log.Error("A scene could not be loaded.", exception);
                end.SetException(exception);
            }
        });
        return end.Task;
    }

    private Scene Build(string name)
    {
        if (!builders.TryGetValue(name, out var build)) throw new ArgumentException($"There is no scene called \"{name}\".");
        var scene = new Scene(name, engine);
        build(scene.Root);
        return scene;
    }

    private Scene Begin(Scene scene, int place)
    {
        loaded.Insert(place, scene);
        scene.Loaded = true;
        Active = scene;
        scene.Wake();
        return scene;
    }

    private void End(Scene scene)
    {
        if (!loaded.Remove(scene)) return;
        scene.End();
        if (Active == scene) Active = loaded.LastOrDefault();
        engine.Invalidate();
    }
}
