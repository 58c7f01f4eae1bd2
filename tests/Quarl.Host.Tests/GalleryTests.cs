/*
 * Draws the gallery of widgets, after touching it, and that of pictures at three window sizes
 * without a real window, and fails if the host has noted a problem.
 */
namespace Quarl.Host.Tests;

/// <summary>To look at the pictures, name a folder for them: PICTURES=/tmp ./test</summary>
public class GalleryTests
{
    [Theory]
    [InlineData(2048, 1536)]
    [InlineData(1920, 1080)]
    [InlineData(1024, 768)]
    public void Every_widget_draws_at_every_window_size(int width, int height)
    {
        using var host = new HeadlessHost(width, height);
        host.Show(Gallery.Widgets);
        Gallery.Touch(host);
        Save(host, $"widgets-{width}");
        host.Show(Gallery.Pictures);
        host.Run(2);
        Save(host, $"pictures-{width}");
        Assert.Empty(host.Problems);
    }

    private static void Save(HeadlessHost host, string name)
    {
        // Nothing is written unless PICTURES is set; the width in the name keeps the sizes apart.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) host.SavePicture(Path.Combine(folder, $"{name}.png"));
    }
}
