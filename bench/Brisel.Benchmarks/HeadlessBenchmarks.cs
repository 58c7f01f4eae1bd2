using BenchmarkDotNet.Attributes;
using Quarl.Host;

namespace Brisel.Benchmarks;

/// <summary>A second of virtual time on a plain screen should pass in under 10 ms, so that tests can play whole batteries.</summary>
[MemoryDiagnoser]
public class HeadlessBenchmarks
{
    private HeadlessHost host = null!;

    [GlobalSetup]
    public void ShowScreen()
    {
        host = new();
        host.Show(root =>
        {
            var column = root.Centered(800);
            column.Text("Which interval held the tone?", bold: true);
            foreach (var answer in (string[])["First", "Second", "Third"]) column.Button(answer);
            host.Engine.Sound.Play(samples => samples.Fill(0.1f));
        });
    }

    [GlobalCleanup]
    public void Close() => host.Dispose();

    [Benchmark]
    public void Second_of_virtual_time() => host.Run(1);
}
