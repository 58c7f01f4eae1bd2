using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>
/// What a microphone hears, from PulseAudio or PipeWire. While another program listens too, the server sends many small pieces at once. SDL
/// takes one of them each time that it wakes up, and falls behind more and more. A thread of its own takes all that there is.
/// </summary>
internal sealed unsafe partial class PulseMicrophoneStream : IMicrophoneStream
{
    /// <summary>Seconds until the server has to answer. Wireless headsets take long to switch their microphone on.</summary>
    private const double Patience = 4;

    /// <summary>Seconds that the server may gather before it sends them.</summary>
    private const double PieceLength = 0.02;

    private const int Ready = 2; // what comes after are failures
    private const int FloatSamples = 5;
    private const uint AsServerLikes = uint.MaxValue;

    /// <summary>A stream whose microphone was unplugged would go on with what the loudspeakers play.</summary>
    private const int DontMove = 0x200;

    private const int AdjustLatency = 0x2000;

    private readonly PulseConnection connection = new(Patience);
    private readonly Thread listener;
    private readonly List<float> heard = [];
    private nint stream;

    private PulseMicrophoneStream() => listener = new(Listen) { IsBackground = true, Name = "Microphone" };

    /// <summary>Asks the server for its microphones, for whoever can't wait until it tells of them by itself.</summary>
    public static IReadOnlyList<PulseMicrophone> List()
    {
        using var connection = new PulseConnection(Patience);
        return connection.Open() ? connection.ListMicrophones() ?? [] : [];
    }

    /// <param name="name">As the system lists it; null for the usual one.</param>
    public static PulseMicrophoneStream? Open(string? name, int channels, int sampleRate)
    {
        var opened = new PulseMicrophoneStream();
        if (opened.Connect(name, channels, sampleRate))
        {
            opened.listener.Start();
            return opened;
        }
        Log.Warning("The sound server doesn't open the microphone.");
        opened.Dispose();
        return null;
    }

    public int Read(Span<float> interleaved)
    {
        lock (heard)
        {
            var count = Math.Min(heard.Count, interleaved.Length);
            CollectionsMarshal.AsSpan(heard)[..count].CopyTo(interleaved);
            heard.RemoveRange(0, count);
            return count;
        }
    }

    public void Dispose()
    {
        connection.Stop();
        if (listener.IsAlive) listener.Join();
        if (stream != 0)
        {
            pa_stream_disconnect(stream);
            pa_stream_unref(stream);
        }
        connection.Dispose();
    }

    private bool Connect(string? name, int channels, int sampleRate)
    {
        if (!connection.Open()) return false;
        var source = name is null ? null : connection.ListMicrophones()?.FirstOrDefault(microphone => microphone.Name == name).ServersName;
        if (name is not null && source is null) return false;

        var format = new Format { Samples = FloatSamples, Rate = (uint)sampleRate, Channels = (byte)channels };
        stream = pa_stream_new(connection.Context, "Microphone", &format, 0);
        if (stream == 0) return false;
        var buffer = new BufferSizes
        {
            Most = AsServerLikes, Piece = (uint)(PieceLength * sampleRate) * (uint)channels * sizeof(float),
        };
        return pa_stream_connect_record(stream, source, &buffer, DontMove | AdjustLatency) >= 0
            && connection.RunUntil(() => pa_stream_get_state(stream) >= Ready)
            && pa_stream_get_state(stream) == Ready;
    }

    private void Listen()
    {
        while (!connection.IsStopped && pa_stream_get_state(stream) == Ready && connection.Step()) TakeAll();
    }

    private void TakeAll()
    {
        while (pa_stream_peek(stream, out var data, out var length) >= 0 && length > 0)
        {
            var samples = (int)length / sizeof(float);
            lock (heard)
            {
                // A piece without data is a hole.
                if (data is null) heard.AddRange(new float[samples]);
                else heard.AddRange(new ReadOnlySpan<float>(data, samples));
            }
            pa_stream_drop(stream);
        }
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct Format
    {
        public int Samples;
        public uint Rate;
        public byte Channels;
    }

    [StructLayout(LayoutKind.Sequential)]
    private struct BufferSizes
    {
        public uint Most;
        public uint Played, FirstPlayed, LeastPlayed;
        public uint Piece;
    }

    [LibraryImport(PulseConnection.Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_stream_new(nint connection, string name, Format* format, nint channels);

    [LibraryImport(PulseConnection.Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int pa_stream_connect_record(nint stream, string? source, BufferSizes* buffer, int flags);

    [LibraryImport(PulseConnection.Library)]
    private static partial int pa_stream_get_state(nint stream);

    [LibraryImport(PulseConnection.Library)]
    private static partial int pa_stream_peek(nint stream, out float* data, out nuint length);

    [LibraryImport(PulseConnection.Library)]
    private static partial int pa_stream_drop(nint stream);

    [LibraryImport(PulseConnection.Library)]
    private static partial int pa_stream_disconnect(nint stream);

    [LibraryImport(PulseConnection.Library)]
    private static partial void pa_stream_unref(nint stream);
}
