using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>
/// A connection to PulseAudio, or PipeWire, which answers in its place on newer systems. It belongs to one thread at a time; only
/// <see cref="Stop"/> may come from another.
/// </summary>
internal sealed partial class PulseConnection : IDisposable
{
    public const string Library = "libpulse.so.0";

    private const int Ready = 4; // what comes after are failures
    private const int NoAutospawn = 1;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    private readonly nint loop = pa_mainloop_new();
    private volatile bool stopped;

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

    /// <summary>Waits until something holds, but not for long: a server may hang.</summary>
    public bool RunUntil(Func<bool> condition)
    {
        var start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            if (stopped || Stopwatch.GetElapsedTime(start) > Patience || !Step()) return false;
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
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_cancel(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);
}
