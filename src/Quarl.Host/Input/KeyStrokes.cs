namespace Quarl.Host;

/// <summary>Keys that do something wherever the focus is, as long as the component runs: right for what else takes a drag.</summary>
public sealed class KeyStrokes(IReadOnlyDictionary<Key, Action> actions) : Component
{
    private double offeredSince;

    protected override void OnEnabled()
    {
        offeredSince = Time.Real;
        Engine.Input.Claim(this, Take);
    }

    protected override void OnDisabled() => Engine.Input.Release(this);

    private bool Take(KeyEvent key)
    {
        if (!actions.TryGetValue(key.Key, out var act)) return false;
        // A key that is still held was pressed for what stood here before. So was one that goes down twice.
        var presses = Engine.Input.Presses;
        if (!key.Repeated && !presses.IsTooEarly(presses.Last, Node, offeredSince)) act();
        return true;
    }
}
