using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>
/// Asks PulseAudio or PipeWire. A thread of its own hears of every change, so nobody else waits for a server that is busy or hangs.
/// </summary>
internal sealed unsafe partial class PulseVolume : SystemVolume
{
    private const int ChangesOfDevices = 0x1, ChangesOfMicrophones = 0x2, ChangesOfSounds = 0x4, ChangeOfUsualDevice = 0x80;
    private const double FullVolume = 0x10000;

    // Where the description of a device keeps what we ask for. A volume is a count of channels, then a number for each.
    private const int DeviceName = 16, DeviceFormat = 24, DeviceRate = 28, DeviceVolume = 172, DeviceMuted = 304, DeviceFlags = 336;
    private const int DevicePorts = 376, DevicePort = 392, PortName = 8;

    /// <summary>Of 16 bits, in either order of their bytes.</summary>
    private const int ShortSamples = 3, ShortSamplesReversed = 4;

    /// <summary>Says that the volume of each sound already contains the device's.</summary>
    private const int FlatVolume = 0x40;

    // Where the description of a sound that the server plays for a program keeps what we ask for, and where that of the program does.
    private const int SoundProgram = 20, SoundDevice = 24, SoundVolume = 172, SoundMuted = 336;
    private const int ProgramProperties = 32;

    private static readonly string Process = $"{Environment.ProcessId}";

    private readonly PulseConnection connection = new();
    private readonly Thread listener;
    private GCHandle self;

    /// <summary>The listener's own, as all that follows: something is different since it asked.</summary>
    private bool changed;

    /// <summary>Under which numbers the server knows this program. It counts each connection as one.</summary>
    private readonly HashSet<uint> programs = [];

    /// <summary>What this program plays: the number of its device, and its own volume.</summary>
    private (uint Device, float Volume)? sound;

    private (string? Name, float Volume, bool IsFlat, int Rate, bool Has16Bits)? device;

    /// <summary>What everybody may know.</summary>
    private volatile State state = new(SoundWay.Unknown, null, null, null, false, null);

    public PulseVolume()
    {
        self = GCHandle.Alloc(this);
        listener = new(Listen) { IsBackground = true, Name = "Sound volume" };
        listener.Start();
    }

    public override SoundWay Way => state.Way;

    public override string? Device => state.Device;

    public override int? Rate => state.Rate;

    public override bool Has16Bits => state.Has16Bits;

    public override IReadOnlyList<PulseMicrophone>? Microphones => state.Microphones;

    public override float? Read() => state.Volume;

    public override void Dispose()
    {
        connection.Stop();
        listener.Join();
        connection.Dispose();
        self.Free();
    }

    private void Listen()
    {
        while (!connection.IsStopped)
        {
            if (connection.Open()) Follow();
            connection.Close();
            state = new(state.Way == SoundWay.Unknown ? SoundWay.Unknown : SoundWay.Closed, null, null, null, false, null);
            for (var pause = 0; pause < 25 && !connection.IsStopped; pause++) Thread.Sleep(20);
        }
    }

    /// <summary>Asks at each change, until the server is gone.</summary>
    private void Follow()
    {
        pa_context_set_subscribe_callback(connection.Context, &Change, GCHandle.ToIntPtr(self));
        connection.Complete(pa_context_subscribe(
            connection.Context, ChangesOfDevices | ChangesOfMicrophones | ChangesOfSounds | ChangeOfUsualDevice, 0, 0));
        changed = true;
        while (!connection.IsStopped && connection.IsReady)
        {
            if (changed) Ask();
            connection.RunUntil(() => changed || !connection.IsReady);
        }
    }

    private void Ask()
    {
        changed = false;
        programs.Clear();
        (sound, device) = (null, null);
        var me = GCHandle.ToIntPtr(self);
        if (!Complete(pa_context_get_client_info_list(connection.Context, &TakeProgram, me))) return;
        if (!Complete(pa_context_get_sink_input_info_list(connection.Context, &TakeSound, me))) return;
        var question = sound is var (number, _)
            ? pa_context_get_sink_info_by_index(connection.Context, number, &TakeDevice, me)
            : pa_context_get_sink_info_by_name(connection.Context, "@DEFAULT_SINK@", &TakeDevice, me);
        if (!Complete(question)) return;
        var microphones = connection.ListMicrophones();
        changed |= microphones is null;

        var own = sound?.Volume ?? 1;
        state = new(
            sound is not null ? SoundWay.Open : state.Way == SoundWay.Unknown ? SoundWay.Unknown : SoundWay.Lost,
            device?.Name,
            device is not var (_, volume, isFlat, _, _) ? null : isFlat && sound is not null ? own : own * volume,
            sound is null ? null : device?.Rate,
            sound is not null && device?.Has16Bits == true,
            microphones);
    }

    /// <summary>Waits for the answer. A server that hangs is asked again later.</summary>
    private bool Complete(nint question)
    {
        var answered = connection.Complete(question);
        changed |= !answered;
        return answered;
    }

    private static PulseVolume At(nint self) => (PulseVolume)GCHandle.FromIntPtr(self).Target!;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Change(nint connection, int kind, uint index, nint self) => At(self).changed = true;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void TakeProgram(nint connection, byte* program, int end, nint self)
    {
        if (end != 0 || program == null) return;
        var process = Marshal.PtrToStringUTF8(pa_proplist_gets(*(nint*)(program + ProgramProperties), "application.process.id"));
        if (process == Process) At(self).programs.Add(*(uint*)program);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void TakeSound(nint connection, byte* sound, int end, nint self)
    {
        if (end != 0 || sound == null || !At(self).programs.Contains(*(uint*)(sound + SoundProgram))) return;
        At(self).sound = (*(uint*)(sound + SoundDevice), GetVolume(sound + SoundVolume, sound + SoundMuted));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void TakeDevice(nint connection, byte* device, int end, nint self)
    {
        if (end != 0 || device == null) return;
        var name = Marshal.PtrToStringUTF8(*(nint*)(device + DeviceName));
        // The headphones and the loudspeakers of a laptop are ports of one device. Where there is no choice, a port may change its name all the same.
        if (*(uint*)(device + DevicePorts) > 1 && *(byte**)(device + DevicePort) is not null and var port)
        {
            name = $"{Marshal.PtrToStringUTF8(*(nint*)(port + PortName))} ({name})";
        }
        At(self).device = (
            name, GetVolume(device + DeviceVolume, device + DeviceMuted),
            (*(int*)(device + DeviceFlags) & FlatVolume) != 0,
            *(int*)(device + DeviceRate), *(int*)(device + DeviceFormat) is ShortSamples or ShortSamplesReversed);
    }

    private static float GetVolume(byte* volume, byte* muted)
    {
        var channels = new ReadOnlySpan<uint>(volume + sizeof(uint), volume[0]);
        uint quietest = uint.MaxValue, loudest = 0;
        foreach (var channel in channels) (quietest, loudest) = (Math.Min(quietest, channel), Math.Max(loudest, channel));
        // One ear that hears too much matters more than another that hears too little.
        return *(int*)muted != 0 || channels.IsEmpty ? 0 : (float)((loudest > FullVolume ? loudest : quietest) / FullVolume);
    }

    private sealed record State(
        SoundWay Way, string? Device, float? Volume, int? Rate, bool Has16Bits, IReadOnlyList<PulseMicrophone>? Microphones);

    [LibraryImport(PulseConnection.Library)]
    private static partial void pa_context_set_subscribe_callback(
        nint connection, delegate* unmanaged[Cdecl]<nint, int, uint, nint, void> callback, nint self);

    [LibraryImport(PulseConnection.Library)]
    private static partial nint pa_context_subscribe(nint connection, int kinds, nint callback, nint data);

    [LibraryImport(PulseConnection.Library)]
    private static partial nint pa_context_get_client_info_list(
        nint connection, delegate* unmanaged[Cdecl]<nint, byte*, int, nint, void> callback, nint self);

    [LibraryImport(PulseConnection.Library)]
    private static partial nint pa_context_get_sink_input_info_list(
        nint connection, delegate* unmanaged[Cdecl]<nint, byte*, int, nint, void> callback, nint self);

    [LibraryImport(PulseConnection.Library)]
    private static partial nint pa_context_get_sink_info_by_index(
        nint connection, uint index, delegate* unmanaged[Cdecl]<nint, byte*, int, nint, void> callback, nint self);

    [LibraryImport(PulseConnection.Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_get_sink_info_by_name(
        nint connection, string name, delegate* unmanaged[Cdecl]<nint, byte*, int, nint, void> callback, nint self);

    [LibraryImport(PulseConnection.Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_proplist_gets(nint properties, string name);
}
