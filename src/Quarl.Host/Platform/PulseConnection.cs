using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <param name="Number">Whoever is pulled out and put back gets another one.</param>
/// <param name="ServersName">What the server calls it.</param>
/// <param name="Name">What people call it.</param>
internal readonly record struct PulseMicrophone(uint Number, string ServersName, string Name);

/// <summary>
/// A connection to PulseAudio, or PipeWire, which answers in its place on newer systems. It belongs to one thread at a time; only
/// <see cref="Stop"/> may come from another.
/// </summary>
internal sealed unsafe partial class PulseConnection : IDisposable
{
    public const string Library = "libpulse.so.0";

    private const int Ready = 4; // what comes after are failures
    private const int NoAutospawn = 1;

    // Where the description of a source keeps what we ask for.
    private const int SourceName = 0, SourceNumber = 8, SourceListedName = 16, MonitoredDevice = 308;

    private const uint None = uint.MaxValue;

    private readonly TimeSpan patience;
    private readonly nint loop = pa_mainloop_new();
    private volatile bool stopped;

    /// <param name="patience">For how many seconds each answer may take: a server may hang.</param>
    public PulseConnection(double patience = 1) => this.patience = TimeSpan.FromSeconds(patience);

    /// <summary>What the library's functions call the context.</summary>
    public nint Context { get; private set; }

    public bool IsReady => Context != 0 && pa_context_get_state(Context) == Ready;

    /// <summary>Whether nobody needs it any more.</summary>
    public bool IsStopped => stopped;

    public bool Open()
    {
        Context = pa_context_new(pa_mainloop_get_api(loop), "Brisel");
        return pa_context_connect(Context, null, NoAutospawn, 0) >= 0
            && RunUntil(() => pa_context_get_state(Context) >= Ready)
            && IsReady;
    }

    public void Close()
    {
        if (Context == 0) return;
        pa_context_disconnect(Context);
        pa_context_unref(Context);
        Context = 0;
    }

    /// <summary>Waits until something holds, but not longer than patience lasts.</summary>
    public bool RunUntil(Func<bool> condition)
    {
        var start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            if (stopped || Stopwatch.GetElapsedTime(start) > patience || !Step()) return false;
        }

        return true;
    }

    /// <summary>Waits for something from the server, for a tenth of a second at most, and takes it.</summary>
    public bool Step() => pa_mainloop_prepare(loop, 100_000) >= 0 && pa_mainloop_poll(loop) >= 0 && pa_mainloop_dispatch(loop) >= 0;

    /// <summary>Waits for the answer to a question.</summary>
    public bool Complete(nint question)
    {
        if (question == 0) return false;
        var answered = RunUntil(() => pa_operation_get_state(question) != 0);
        if (!answered) pa_operation_cancel(question); // its answer has no place to go any more
        pa_operation_unref(question);
        return answered;
    }

    /// <summary>
    /// All microphones, without those that the server makes up to hear its own sounds; null when it doesn't answer. SDL's list isn't for
    /// sure: when headphones are pulled out, it may lose a microphone of the same number.
    /// </summary>
    public IReadOnlyList<PulseMicrophone>? ListMicrophones()
    {
        var microphones = new List<PulseMicrophone>();
        var list = GCHandle.Alloc(microphones);
        var answered = Complete(pa_context_get_source_info_list(Context, &TakeSource, GCHandle.ToIntPtr(list)));
        list.Free();
        return answered ? microphones : null;
    }

    /// <summary>Ends all waiting.</summary>
    public void Stop()
    {
        stopped = true;
        pa_mainloop_wakeup(loop);
    }

    public void Dispose()
    {
        Close();
        pa_mainloop_free(loop);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void TakeSource(nint connection, byte* source, int end, nint list)
    {
        if (end != 0 || source == null || *(uint*)(source + MonitoredDevice) != None) return;
        var name = Marshal.PtrToStringUTF8(*(nint*)(source + SourceName))!;
        ((List<PulseMicrophone>)GCHandle.FromIntPtr(list).Target!).Add(
            new(*(uint*)(source + SourceNumber), name, Marshal.PtrToStringUTF8(*(nint*)(source + SourceListedName)) ?? name));
    }

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_new();

    [LibraryImport(Library)]
    private static partial void pa_mainloop_free(nint loop);

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_get_api(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_prepare(nint loop, int microseconds);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_poll(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_dispatch(nint loop);

    [LibraryImport(Library)]
    private static partial void pa_mainloop_wakeup(nint loop);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_new(nint api, string name);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int pa_context_connect(nint connection, string? server, int flags, nint spawn);

    [LibraryImport(Library)]
    private static partial int pa_context_get_state(nint connection);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint connection);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint connection);

    [LibraryImport(Library)]
    private static partial nint pa_context_get_source_info_list(
        nint connection, delegate* unmanaged[Cdecl]<nint, byte*, int, nint, void> callback, nint data);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_cancel(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);
}
