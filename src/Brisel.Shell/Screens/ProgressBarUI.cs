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
        var row = Node.Row().Fill();
        row.Get<Stack>()!.Alignment = Align.Center;
        bar = row.ProgressBar();
        bar.Node.Flexible();
        text = row.Text("", Theme.SmallSize);
        text.Tint = Theme.Muted;
        // The bar keeps its length whatever the number says.
        text.Node.Sized(width: 100);
    }
}
