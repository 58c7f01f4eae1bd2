/*
 * Checks how a patch and an image change over time, and how colors are looked up. xUnit makes a
 * new instance for each test, so each one has its own host and patch. The timed tests start a
 * change, run the host for some seconds and read the value reached by then.
 */
using Quarl.Host;

namespace Brisel.Tasks.Vision.Tests;

public sealed class AnimationTests : IDisposable
{
    private readonly HeadlessHost host = new() { FrameSeconds = 0.1 };
    private Gabor patch = null!;

    public AnimationTests() => host.Show(root => patch = new(root));

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_patch_fades_by_factors_or_within_limits_and_turns_its_stripes_over()
    {
        patch.Show(new(0.9, 0, 0.25, 9));
        patch.ExerpStimulusContrast(to: 0.5, seconds: 1, from: 0);
        host.Run(0.5);
        // Fading by factors cannot leave 0, so halfway the contrast is still 0, and 0.5 comes only
        // with the end.
        Assert.Equal(0, patch.Contrast);
        host.Run(1);
        Assert.Equal(0.5, patch.Contrast);
        patch.ExerpStimulusContrast(to: 0.01, seconds: 1, from: 1);
        host.Run(0.5);
        // Halfway by factors is √(1 × 0.01) = 0.1; a linear fade would be at 0.505.
        Assert.Equal(0.1, patch.Contrast, 0.001);
        host.Run(1);
        Assert.Equal(0.01, patch.Contrast, 0.0001);

        patch.LerpStimulusContrastDelta(delta: 0.1, ratio: 2, highest: 0.5, lowest: 0.2, seconds: 1);
        host.Run(0.5);
        // The middle of the limits, (0.2 + 0.5) / 2, although the contrast was 0.01 before.
        Assert.Equal(0.35, patch.Contrast, 0.001);
        host.Run(1);
        Assert.Equal(0.5, patch.Contrast, 0.001);

        patch.PulseStimulusOffset(1);
        // One frame more than the second. Half a cycle, from 0.25 to -0.25, swaps light and dark.
        host.Run(1.1);
        Assert.Equal(-0.25, patch.Shown!.Value.Phase);
        host.Run(1);
        Assert.Equal(0.25, patch.Shown!.Value.Phase);
    }

    [Fact]
    public void An_image_comes_and_goes()
    {
        var image = patch.Node.Add("Image").Add<Image>();
        image.OscillateImageAlpha(2);
        host.Run(1);
        Assert.Equal(1, image.Tint.A, 0.001);
        host.Run(1);
        Assert.Equal(0, image.Tint.A, 0.001);
        host.Run(0.5);
        Assert.Equal(0.5, image.Tint.A, 0.001);
    }

    [Fact]
    public void A_color_is_found_by_its_name_by_its_value_or_as_the_nearest()
    {
        foreach (var named in StimulusColor.All)
        {
            // Two colors that shared a name or a value would fail here, as one of them would be
            // found for both.
            Assert.Equal((named, named, named), (StimulusColor.Find(named.Name), StimulusColor.Find(named.Color), StimulusColor.FindNearest(named.Color)));
        }
        Assert.Null(StimulusColor.Find(new Color(1, 0, 0, 0.5f)));
        Assert.Equal(["Red", "Gray"], [StimulusColor.FindNearest(new(0.9f, 0.1f, 0.1f, 0)).Name, StimulusColor.FindNearest(new(0.4f, 0.5f, 0.6f)).Name]);
    }
}
