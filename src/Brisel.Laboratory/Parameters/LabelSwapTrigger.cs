using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Hears double clicks: two clicks within a second. A third begins anew.</summary>
public sealed class LabelSwapTrigger : Touchable
{
    private const double DoubleTapWindow = 1;
    private double lastClickTime = double.NegativeInfinity;

    public LabelSwapTrigger() => Clicked += _ =>
    {
        var isSecond = Time.Now - lastClickTime <= DoubleTapWindow;
        lastClickTime = isSecond ? double.NegativeInfinity : Time.Now;
        if (isSecond) OnDoubleClick?.Invoke();
    };

    public event Action? OnDoubleClick;
}
