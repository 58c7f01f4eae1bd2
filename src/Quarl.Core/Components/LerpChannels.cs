using Quarl.Host;

namespace Quarl.Core;

/// <summary>A channel whose actions work on the object that carries it.</summary>
public sealed class LerpGameObjectChannel : LerpChannel<Node>
{
    protected override Node Target => Node;
}

/// <summary>A channel whose actions work on another component of its object.</summary>
public abstract class LerpedComponentActionChannel<T> : LerpChannel<T> where T : class
{
    private T? knownTarget;

    protected override T Target => (knownTarget ??= Node.Get<T>())!;
}

/// <summary>A channel for whatever its object shows.</summary>
public sealed class LerpImageChannel : LerpedComponentActionChannel<Graphic>;
