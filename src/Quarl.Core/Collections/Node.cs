namespace Quarl.DataStructures.Generic;

/// <summary>A value in a tree. Copies of a node share its children.</summary>
public readonly struct Node<T>(T value, List<Node<T>> children)
{
    public readonly T Value = value;
    public readonly List<Node<T>> Children = children;

    public Node(T value) : this(value, new List<Node<T>>()) { }

    public Node(T value, Node<T>[] children) : this(value, new List<Node<T>>(children)) { }

    public bool IsLeaf => Children.Count == 0;

    public bool IsInternalNode => !IsLeaf;
}
