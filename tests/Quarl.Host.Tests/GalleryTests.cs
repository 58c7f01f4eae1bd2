namespace Quarl.Host.Tests;

public class GalleryTests
{
    [Theory]
    [InlineData(2048, 1536)]
    [InlineData(1920, 1080)]
    [InlineData(1024, 768)]
    public void Every_widget_draws_at_every_window_size(int width, int height)
    {
        using var host = new HeadlessHost(width, height);
        host.Show(Gallery.Build);
        host.Run(1);
        Assert.Empty(host.Problems);
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) host.SavePicture(Path.Combine(folder, $"gallery-{width}.png"));
    }
}
