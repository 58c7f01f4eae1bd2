using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>
/// The system's usual sound device. Where there is none, sound goes nowhere, at the pace at which it would have been
/// heard.
/// </summary>
internal sealed unsafe class SdlSoundDevice : ISoundDevice, IDisposable
{
    /// <summary>Milliseconds for which a device may ask for nothing at the end. A busy machine lets it wait for long, too.</summary>
    private const int MostPatience = 1000;

    /// <summary>Milliseconds between two looks at the device.</summary>
    private const int Pause = 100;

    /// <summary>Milliseconds in which most systems hand the sound of a lost device over to another one by themselves.</summary>
    private const int HandoverTime = 500;

    /// <summary>Our frames in reserve, about 40 ms: with less, busy machines leave holes in the sound.</summary>
    private const int Reserve = 2048;

    private const double ReserveSeconds = (double)Reserve / ISoundDevice.SampleRate;

    /// <summary>Frames after which also what lay in reserve has been heard.</summary>
    private const int LongSilence = ISoundDevice.SampleRate / 2;

    /// <summary>What sound systems of Linux call the device that they make up where there is none.</summary>
    private const string Nothing = "Dummy Output";

    /// <summary>Nothing else than the sound server should be opened after it was lost: it would keep the server from its card.</summary>
    private readonly string? driver;

    private readonly float[] mix = new float[2 * 4096], converted = new float[2 * 4096];
    private readonly Dither dither = new();
    private readonly SystemVolume? volume = SystemVolume.Find();
    private readonly SdlMicrophones microphones;
    private GCHandle self;
    private SDL_AudioStream* stream;

    /// <summary>Brings the mix to the device's rate.</summary>
    private SDL_AudioStream* converter;

    /// <summary>Only where the device has less of its own.</summary>
    private SoundReserve? reserve;

    private volatile SoundCallback? fill;
    private double delay;
    private long nextLook;
    private bool missing;

    /// <summary>What the library calls the device; null once that has gone.</summary>
    private string? listedName;

    /// <summary>The device that we have opened.</summary>
    private (string? Name, int Rate) opened;

    /// <summary>Since when the device should be opened anew.</summary>
    private long? lostSince;

    /// <summary>For how many frames there has been nothing to hear.</summary>
    private long silentFrames;

    /// <summary>How often the device has been given what it asked for.</summary>
    private int requests;

    public SdlSoundDevice()
    {
        // What we hand over is what shall be heard: none of the system's effects.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_RAW_STREAM, "1"u8);
        QuietAlsa();
        self = GCHandle.Alloc(this);
        microphones = new(volume);
        if (!Open(isThere: true, out var reason)) Log.Warning($"There is no sound device ({reason}): nothing will be heard. Connect one and start Brisel again.");
        driver = SDL_GetCurrentAudioDriver();
    }

    private static bool IsDummy => SDL_GetCurrentAudioDriver() == "dummy";

    public string? Name
    {
        get
        {
            if (missing || IsDummy) return null;
            var name = Way switch
            {
                SoundWay.Unknown => listedName,
                SoundWay.Open => volume!.Device,
                _ => null,
            };
            return name == Nothing ? null : name;
        }
    }

    /// <summary>A sound server tells when there is something again. Without one, silence that has taken a device's place stays.</summary>
    public bool FindsNewDevices => !missing || Way != SoundWay.Unknown;

    public float? Volume => Name is null ? null : volume?.Read();

    public double Delay => Volatile.Read(ref delay);

    private SoundWay Way => volume?.Way ?? SoundWay.Unknown;

    /// <summary>What the library plays with now, and how many frames that takes each second.</summary>
    private (string? Name, int Rate) Device
    {
        get
        {
            var device = SDL_GetAudioStreamDevice(stream);
            SDL_AudioSpec format;
            return (SDL_GetAudioDeviceName(device), SDL_GetAudioDeviceFormat(device, &format, null) ? format.freq : 0);
        }
    }

    public IReadOnlyList<string> Microphones => microphones.Names;

    public void Start(SoundCallback fill)
    {
        this.fill = fill;
        SDL_ResumeAudioStreamDevice(stream);
    }

    public void Stop()
    {
        // The request that is under way may have begun too early to be the last.
        var last = Volatile.Read(ref requests) + 2;
        for (var waited = 0; Volatile.Read(ref requests) < last && waited < MostPatience; waited++) Thread.Sleep(1);
        Thread.Sleep((int)Math.Ceiling(Delay * 1000));
        SDL_PauseAudioStreamDevice(stream);
        SDL_ClearAudioStream(stream);
        fill = null;
    }

    public IMicrophone? OpenMicrophone(string? name, int channels, int sampleRate) => microphones.Open(name, channels, sampleRate);

    /// <summary>
    /// Opens a lost device anew. The main thread calls this now and then. Nobody else would: for a sound server that has gone, the library goes
    /// on asking for samples, and doesn't look for the next one.
    /// </summary>
    public void Tend()
    {
        var now = Environment.TickCount64;
        if (now < nextLook) return;
        nextLook = now + Pause;
        Look();
        if (IsLost())
        {
            if (now - (lostSince ??= now) >= HandoverTime) Reopen();
            return;
        }
        lostSince = null;
        // In silence, nobody hears the change.
        if (!HasWrongRate() || Volatile.Read(ref silentFrames) < LongSilence) return;
        Close();
        OpenAnew(isThere: true);
    }

    public void Dispose()
    {
        if (!self.IsAllocated) return;
        Close();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        volume?.Dispose();
        self.Free();
    }

    /// <summary>Opens the usual device. Where that fails, silence takes its place.</summary>
    private bool Open(bool isThere, out string? reason)
    {
        stream = isThere ? TryOpen() : null;
        missing = stream == null;
        microphones.Exist = !missing;
        reason = missing ? SDL_GetError() : null;
        if (missing)
        {
            microphones.Lose();
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, "dummy"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);
            stream = TryOpen();
            if (stream == null) throw new PlatformException($"Not even silence can be played: {SDL_GetError()}.");
        }
        if (!IsDummy && GetDeviceDelay() < ReserveSeconds / 2)
        {
            SDL_SetAudioStreamGetCallback(stream, null, 0);
            reserve = new(stream, 2 * GetReserve(Device.Rate), Fill);
        }
        opened = Device;
        Look();
        return !missing;
    }

    private SDL_AudioStream* TryOpen()
    {
        if (SDL_WasInit(SDL_InitFlags.SDL_INIT_AUDIO) == 0 && !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return null;
        SDL_AudioSpec own;
        var rate = GetRate(SDL_GetAudioDeviceFormat(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &own, null) ? own.freq : null);
        // The device that plays into nothing waits for whole milliseconds, so it needs exactly ten.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, IsDummy ? "441" : $"{GetReserve(rate)}");
        var ours = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = ISoundDevice.SampleRate };
        var theirs = ours with { freq = rate };
        var me = GCHandle.ToIntPtr(self);
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &theirs, &Fill, me);
        if (stream == null) return null;
        converter = SDL_CreateAudioStream(&ours, &theirs);
        SDL_SetAudioStreamGetCallback(converter, &Mix, me);
        return stream;
    }

    /// <summary>
    /// The rate at which a device is opened: its own, since some sound servers add low tones to very high ones when they convert to a higher rate.
    /// The library does so when it converts to a lower one.
    /// </summary>
    private static int GetRate(int? own) => Math.Max(own ?? 0, ISoundDevice.SampleRate);

    /// <summary>The reserve in frames of the device.</summary>
    private static int GetReserve(int rate) => (int)((long)Reserve * rate / ISoundDevice.SampleRate);

    private void Reopen()
    {
        microphones.Lose();
        Close();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, driver, SDL_HintPriority.SDL_HINT_OVERRIDE);
        if (OpenAnew(isThere: Way != SoundWay.Closed)) Log.Info("The sound device was lost, and has been opened anew.");
        lostSince = null;
    }

    private bool OpenAnew(bool isThere)
    {
        var isOpen = Open(isThere, out _);
        if (fill is not null) SDL_ResumeAudioStreamDevice(stream);
        return isOpen;
    }

    /// <summary>
    /// The library has gone on with another device by itself, at the rate of the one before. Where the system doesn't tell the device's own rate,
    /// nobody knows: mostly both are the same.
    /// </summary>
    private bool HasWrongRate()
    {
        var now = Device;
        return now != opened && volume?.Rate is { } own && GetRate(own) != now.Rate;
    }

    private bool IsLost()
    {
        switch (Way)
        {
            case SoundWay.Lost: return true;
            case SoundWay.Open: return false;
            case SoundWay.Closed: return !missing; // some libraries ask for nothing then, and sounds would never end
        }
        if (missing || listedName is not null) return false;
        using var devices = SDL_GetAudioPlaybackDevices();
        return devices is { Count: > 0 };
    }

    /// <summary>Asks the library about the device.</summary>
    private void Look()
    {
        var device = SDL_GetAudioStreamDevice(stream);
        Volatile.Write(ref delay, GetDeviceDelay() + (reserve is null ? 0 : ReserveSeconds));

        // A device that was unplugged keeps its name, but not its place among the others.
        var name = SDL_GetAudioDeviceName(device);
        using var devices = SDL_GetAudioPlaybackDevices();
        var isListed = false;
        for (var i = 0; i < (devices?.Count ?? 0); i++) isListed |= SDL_GetAudioDeviceName(devices![i]) == name;
        listedName = isListed ? name : null;
    }

    /// <summary>The device takes one buffer while it plays the one before.</summary>
    private double GetDeviceDelay()
    {
        SDL_AudioSpec format;
        int frames;
        return SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(stream), &format, &frames) ? (double)frames / format.freq : 0;
    }

    private void Close()
    {
        reserve?.Dispose();
        reserve = null;
        SDL_DestroyAudioStream(stream);
        SDL_DestroyAudioStream(converter);
        // The next device may fail to open.
        stream = converter = null;
    }

    /// <summary>The sound library of Linux tells of a missing device in ten lines on the console. We say it in one.</summary>
    private static void QuietAlsa()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libasound.so.2", out var alsa)) return;
        if (!NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var setHandler)) return;
        delegate* unmanaged[Cdecl]<nint, int, nint, int, nint, void> ignore = &Ignore;
        ((delegate* unmanaged[Cdecl]<void*, int>)setHandler)(ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(nint file, int line, nint function, int error, nint message)
    {
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint device, SDL_AudioStream* stream, int missing, int total) =>
        ((SdlSoundDevice)GCHandle.FromIntPtr(device).Target!).Fill(missing / sizeof(float));

    private void Fill(int missing)
    {
        fixed (float* data = converted)
        {
            while (missing > 0)
            {
                var size = SDL_GetAudioStreamData(converter, (nint)data, Math.Min(missing, converted.Length) * sizeof(float));
                if (size <= 0) break;
                var samples = converted.AsSpan(0, size / sizeof(float));
                if (volume is { Has16Bits: true }) dither.AddTo(samples);
                SDL_PutAudioStreamData(stream, (nint)data, size);
                missing -= samples.Length;
            }
        }

        Volatile.Write(ref requests, requests + 1);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Mix(nint device, SDL_AudioStream* converter, int missing, int total) =>
        ((SdlSoundDevice)GCHandle.FromIntPtr(device).Target!).Mix(missing / sizeof(float));

    private void Mix(int missing)
    {
        while (missing > 0)
        {
            var samples = mix.AsSpan(0, Math.Min(missing, mix.Length));
            samples.Clear();
            try
            {
                fill?.Invoke(samples);
            }
            catch (Exception error)
            {
                // Silence is the safe thing to hear from then on.
                fill = null;
                samples.Clear();
                ThreadPool.QueueUserWorkItem(_ => Log.Error("The code that mixes the sound failed, so nothing more will be heard.", error));
            }

            Volatile.Write(ref silentFrames, samples.ContainsAnyExcept(0) ? 0 : silentFrames + samples.Length / 2);
            fixed (float* data = samples) SDL_PutAudioStreamData(converter, (nint)data, samples.Length * sizeof(float));
            missing -= samples.Length;
        }
    }
}
