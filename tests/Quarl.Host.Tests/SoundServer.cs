using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Quarl.Host.Tests;

/// <summary>A PulseAudio of our own, with headphones that nobody hears, and microphones in a room in which a tone sounds.</summary>
internal sealed class SoundServer : IDisposable
{
    private readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("sound-");
    private readonly string? serverBefore = Environment.GetEnvironmentVariable("PULSE_SERVER");
    private readonly List<Process> processes = [];
    private readonly string address;

    public SoundServer()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "There is no PulseAudio on this system.");
        var socket = Path.Combine(folder.FullName, "native");
        address = $"unix:{socket}";
        // Else it may bring a device to the rate of what is played.
        folder.CreateSubdirectory(".config/pulse");
        File.WriteAllText(Path.Combine(folder.FullName, ".config/pulse/daemon.conf"), "default-sample-rate = 48000\nalternate-sample-rate = 48000");
        try
        {
            Begin(
                "pulseaudio", "-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "--log-level=0",
                "-L", $"module-native-protocol-unix socket={socket} auth-anonymous=1", "-L", "module-null-sink sink_name=headphones",
                "-L", "module-null-sink sink_name=room", "-L", "module-sine sink=room frequency=441");
        }
        catch (Win32Exception)
        {
            folder.Delete(recursive: true);
            Assert.Skip("PulseAudio isn't installed; ./test does that.");
        }
        NativeEnvironment.Set("PULSE_SERVER", address);
        Assert.True(SpinWait.SpinUntil(() => File.Exists(socket), TimeSpan.FromSeconds(20)));
    }

    /// <summary>Plugs a microphone in. Returns what pulls it out again.</summary>
    public string PlugIn(string name) => Load("module-remap-source", "master=room.monitor", $"source_name={name}");

    /// <summary>Plugs more headphones in. Returns what pulls them out again.</summary>
    public string PlugInHeadphones() => Load("module-null-sink");

    /// <summary>Lets everybody play with new headphones from now on.</summary>
    /// <param name="format">What the server calls the format of their samples.</param>
    public void ChangeHeadphones(string name, string format, int rate)
    {
        Load("module-null-sink", $"sink_name={name}", $"sink_properties=device.description={name}", $"format={format}", $"rate={rate}");
        Begin("pactl", "set-default-sink", name).WaitForExit();
    }

    /// <summary>What is heard with headphones for so many seconds from now on, interleaved.</summary>
    public float[] Hear(string name, int rate, double seconds)
    {
        var listener = Begin("parec", "--raw", "-d", $"{name}.monitor", "--format=float32le", $"--rate={rate}", "--channels=2", "--latency-msec=20");
        var heard = new byte[(int)(seconds * rate) * 2 * sizeof(float)];
        listener.StandardOutput.BaseStream.ReadExactly(heard);
        listener.Kill();
        return MemoryMarshal.Cast<byte, float>(heard).ToArray();
    }

    public void PullOut(string device) => Begin("pactl", "unload-module", device).WaitForExit();

    /// <summary>Lets another program listen, which wants everything at once. Returns what tells how many seconds it has heard.</summary>
    public Func<double> ListenElsewhere(string name)
    {
        const double bytesPerSecond = 44100 * 2 * sizeof(short);
        var (listener, heard) = (Begin("parec", "--raw", "--latency-msec=2", "-d", name), 0L);
        async Task Take()
        {
            var buffer = new byte[1 << 16];
            while (await listener.StandardOutput.BaseStream.ReadAsync(buffer) is var count and > 0) Interlocked.Add(ref heard, count);
        }

        _ = Take();
        return () => Interlocked.Read(ref heard) / bytesPerSecond;
    }

    /// <summary>Lets the server answer nobody for a while.</summary>
    public void Hang(double seconds) => Begin("sh", "-c", string.Create(
        CultureInfo.InvariantCulture, $"kill -STOP {processes[0].Id}; echo; sleep {seconds}; kill -CONT {processes[0].Id}")).StandardOutput.ReadLine();

    public void Dispose()
    {
        foreach (var process in processes)
        {
            process.Kill();
            process.WaitForExit();
            process.Dispose();
        }
        NativeEnvironment.Set("PULSE_SERVER", serverBefore);
        folder.Delete(recursive: true);
    }

    private string Load(params string[] module) => Begin("pactl", ["load-module", .. module]).StandardOutput.ReadToEnd().Trim();

    private Process Begin(string program, params string[] arguments)
    {
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["HOME"] = start.Environment["XDG_RUNTIME_DIR"] = folder.FullName;
        start.Environment["PULSE_SERVER"] = address;
        var process = Process.Start(start)!;
        processes.Add(process);
        return process;
    }
}
