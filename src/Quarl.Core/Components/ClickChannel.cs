using Quarl.Host;

namespace Quarl.Core;

/// <summary>Turns a click on its object into a call that names the target. There is one callback, which can be replaced.</summary>
public abstract class ClickChannel<T> : Component
{
    private Action<T>? callback;

    protected abstract T Target { get; }

    public void Activate(Action<T> callback) => this.callback = callback;

    public void StripCallback() => callback = null;

    protected virtual void OnPointerClick(PointerEvent click)
    {
        OnClickPreCallback(click);
        callback?.Invoke(Target);
        OnClickPostCallback(click);
    }

    protected virtual void OnClickPreCallback(PointerEvent click) { }

    protected virtual void OnClickPostCallback(PointerEvent click) { }

    protected override void OnCreated() => Node.Need<Touchable>().Clicked += OnPointerClick;
}

public sealed class ClickObjectChannel : ClickChannel<Node>
{
    protected override Node Target => Node;
}

public class ClickComponentChannel<T> : ClickChannel<T> where T : class
{
    private T? knownComponent;

    protected override T Target => (knownComponent ??= Node.Get<T>())!;
}
