namespace Quarl.Host;

public sealed partial class Node
{
    /// <summary>The first component of a type on this node, or null.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in Components)
            if (component is T found) return found;
        return null;
    }

    /// <summary>The component of a type on this node, added if it isn't there.</summary>
    public T Need<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>The first component of a type on this node or above it, or null.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>All components of a type on this node and below it, in drawing order.</summary>
    public IEnumerable<T> GetAll<T>(bool inactive = false) where T : class =>
        Descendants(inactive).Prepend(this).SelectMany(node => node.Components).OfType<T>();

    /// <summary>All nodes below this one, each before its own children.</summary>
    public IEnumerable<Node> Descendants(bool inactive = false)
    {
        foreach (var child in Children)
        {
            if (!inactive && !child.Active) continue;
            yield return child;
            foreach (var below in child.Descendants(inactive)) yield return below;
        }
    }

    /// <summary>
    /// The first node below this one with a name, or at a path of names that begins at any child ("Menu/Start").
    /// </summary>
    public Node? Find(string path, bool inactive = false)
    {
        var names = path.Split('/');
        return Descendants(inactive).FirstOrDefault(node => node.Ends(names));
    }

    /// <summary>Whether this is the other node or lies below it.</summary>
    public bool IsWithin(Node other)
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node == other) return true;
        return false;
    }

    private bool Ends(ReadOnlySpan<string> names)
    {
        var node = this;
        for (var i = names.Length - 1; i >= 0; i--, node = node.Parent)
            if (node is null || node.Name != names[i]) return false;
        return true;
    }
}
