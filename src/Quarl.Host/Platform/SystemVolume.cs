using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>
/// Asks the system how loud it plays. Levels that were calibrated at full volume are true at full volume only, so a
/// guess would be worse than no answer.
/// </summary>
internal abstract class SystemVolume : IDisposable
{
    /// <summary>Null where we know no way to ask.</summary>
    public static SystemVolume? Find() =>
        OperatingSystem.IsWindows() ? new WindowsVolume()
        : OperatingSystem.IsLinux() && NativeLibrary.TryLoad(PulseVolume.Library, out _) ? new PulseVolume()
        : null;

    /// <summary>0 when muted, 1 at full volume, more where the system amplifies beyond that; null when it doesn't answer.</summary>
    public abstract float? Read();

    public virtual void Dispose()
    {
    }
}

/// <summary>Asks PulseAudio, or PipeWire, which answers in its place on newer systems.</summary>
internal sealed unsafe partial class PulseVolume : SystemVolume
{
    public const string Library = "libpulse.so.0";

    private const int Ready = 4; // what comes after are failures
    private const int NoAutospawn = 1;
    private const double FullVolume = 0x10000;

    // Where the description of a device keeps its volume (a count of channels, then a number for each) and its mute switch.
    private const int VolumeOffset = 172, MuteOffset = 304;

    private static readonly TimeSpan Patience = TimeSpan.FromMilliseconds(100);

    private readonly nint loop = pa_mainloop_new();
    private nint connection;

    public override float? Read()
    {
        if (!Connect()) return null;
        float answer = -1;
        var question = pa_context_get_sink_info_by_name(connection, "@DEFAULT_SINK@", &Answer, &answer);
        if (question == 0) return null;
        var answered = RunUntil(() => pa_operation_get_state(question) != 0);
        if (!answered) pa_operation_cancel(question); // its answer has no place to go any more
        pa_operation_unref(question);
        return answer < 0 ? null : answer;
    }

    public override void Dispose()
    {
        Disconnect();
        pa_mainloop_free(loop);
    }

    private bool Connect()
    {
        if (connection != 0 && pa_context_get_state(connection) == Ready) return true;
        Disconnect();
        connection = pa_context_new(pa_mainloop_get_api(loop), "Brisel");
        return pa_context_connect(connection, null, NoAutospawn, 0) >= 0
            && RunUntil(() => pa_context_get_state(connection) >= Ready)
            && pa_context_get_state(connection) == Ready;
    }

    private void Disconnect()
    {
        if (connection == 0) return;
        pa_context_disconnect(connection);
        pa_context_unref(connection);
        connection = 0;
    }

    private bool RunUntil(Func<bool> condition)
    {
        var start = Stopwatch.GetTimestamp();
        while (!condition())
        {
            var left = Patience - Stopwatch.GetElapsedTime(start);
            if (left <= TimeSpan.Zero) return false;
            if (pa_mainloop_prepare(loop, (int)left.TotalMicroseconds) < 0) return false;
            if (pa_mainloop_poll(loop) < 0 || pa_mainloop_dispatch(loop) < 0) return false;
        }

        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Answer(nint connection, byte* device, int end, float* answer)
    {
        if (end != 0 || device == null) return;
        var muted = *(int*)(device + MuteOffset) != 0;
        var channels = new ReadOnlySpan<uint>(device + VolumeOffset + sizeof(uint), device[VolumeOffset]);
        uint quietest = uint.MaxValue, loudest = 0;
        foreach (var channel in channels) (quietest, loudest) = (Math.Min(quietest, channel), Math.Max(loudest, channel));
        // One ear that hears too much matters more than another that hears too little.
        *answer = muted || channels.IsEmpty ? 0 : (float)((loudest > FullVolume ? loudest : quietest) / FullVolume);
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

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_get_sink_info_by_name(
        nint connection, string name, delegate* unmanaged[Cdecl]<nint, byte*, int, float*, void> callback, float* answer);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_cancel(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);
}

/// <summary>Asks the usual output device of Windows.</summary>
internal sealed class WindowsVolume : SystemVolume
{
    private const int Playback = 0, Multimedia = 1, AnyContext = 23;

    public override float? Read()
    {
        try
        {
            var device = ((IDevices)new Devices()).GetDefault(Playback, Multimedia);
            var volume = (IVolume)device.Activate(typeof(IVolume).GUID, AnyContext, 0);
            return volume.GetMute() ? 0 : volume.GetScalar();
        }
        catch (COMException)
        {
            return null; // no device is connected
        }
    }

    // The system's own interfaces: only the order of their functions counts, up to the last that we call.
    [ComImport, Guid("BCDE0395-E52F-467C-8E3D-C4579291692E")]
    private class Devices;

    [ComImport, Guid("A95664D2-9614-4F35-A746-DE8DB63617E6"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IDevices
    {
        void List();

        IDevice GetDefault(int direction, int role);
    }

    [ComImport, Guid("D666063F-1587-4E43-81F1-B948E807363F"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IDevice
    {
        [return: MarshalAs(UnmanagedType.IUnknown)]
        object Activate(in Guid type, int context, nint parameters);
    }

    [ComImport, Guid("5CDF2C82-841E-4546-9722-0CF74078229A"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    private interface IVolume
    {
        void Register();

        void Unregister();

        void CountChannels();

        void SetDecibels();

        void SetScalar();

        void GetDecibels();

        float GetScalar();

        void SetChannelDecibels();

        void SetChannelScalar();

        void GetChannelDecibels();

        void GetChannelScalar();

        void SetMute();

        [return: MarshalAs(UnmanagedType.Bool)]
        bool GetMute();
    }
}
