using Quarl.Host;

namespace Quarl.Core;

/// <summary>Takes its object along when it is destroyed.</summary>
public sealed class DestroyOnDestroy : Component
{
    protected override void OnDestroyed() => Node.Destroy();
}
