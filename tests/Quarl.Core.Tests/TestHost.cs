using Quarl.Host;

namespace Quarl.Core.Tests;

internal static class TestHost
{
    /// <summary>A host whose frames take a tenth of a second, with one empty scene.</summary>
    public static HeadlessHost Start(Action<Node>? build = null)
    {
        var host = new HeadlessHost { FrameSeconds = 0.1 };
        host.Show(build ?? (_ => { }));
        return host;
    }

    public static void StepFrames(this HeadlessHost host, int frames)
    {
        for (var i = 0; i < frames; i++) host.StepFrame();
    }
}
