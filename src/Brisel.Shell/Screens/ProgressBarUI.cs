using System.Numerics;
using Quarl.Host;
using Quarl.Scripting;

namespace Brisel.Shell;

/// <summary>Shows how much of the battery is done, where the battery wants that.</summary>
public sealed class ProgressBarUI : Component
{
    private ProgressBar bar = null!;
    private Label text = null!;

    public void ApplyConfiguration(GlobalRuntimeContext context)
    {
        var options = BatteryManager.HasConfiguration<ProgressConfigurationOptions>()
            ? BatteryManager.GetConfiguration<ProgressConfigurationOptions>()
            : null;
        Node.Active = options is { MaxProgress: > 0 } && context.VariableExists(options.CurProgressKey);
        if (!Node.Active) return;
        bar.Share = (float)(context.GetExistingValue<double>(options!.CurProgressKey) / options.MaxProgress);
        text.Text = options.ShowProgressText ? $"{bar.Share * 100:0}%" : "";
    }

    protected override void OnCreated()
    {
        bar = Node.ProgressBar();
        bar.Node.Anchor(new(0, 0.5f), new(1, 0.5f), new(0, -12), new(0, 12));
        // The number stands outside, so that the bar is in the middle with and without it.
        text = Node.Text("", Theme.SmallSize);
        text.Tint = Theme.Muted;
        text.Node.Anchor(new(1, 0), Vector2.One, new(Theme.Gap, 0), new(Theme.Gap + 100, 0));
    }
}
