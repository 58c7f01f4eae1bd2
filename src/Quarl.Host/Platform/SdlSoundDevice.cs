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
    /// <summary>Milliseconds after which a device that asks for nothing is taken to be gone. A busy machine lets it wait for long, too.</summary>
    private const int MostPatience = 1000;

    /// <summary>What sound systems of Linux call the device that they make up where there is none.</summary>
    private const string Nothing = "Dummy Output";

    private readonly SDL_AudioStream* stream;
    private readonly float[] buffer = new float[2 * 4096];
    private readonly SystemVolume? volume = SystemVolume.Find();
    private readonly bool missing;
    private GCHandle self;
    private volatile SoundCallback? fill;

    /// <summary>How often the device has been given what it asked for.</summary>
    private int requests;

    public SdlSoundDevice()
    {
        // What we hand over is what shall be heard: none of the system's effects.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_RAW_STREAM, "1"u8);
        QuietAlsa();
        self = GCHandle.Alloc(this);
        stream = Open();
        missing = stream == null;
        if (!missing) return;

        Log.Warning($"There is no sound device ({SDL_GetError()}): nothing will be heard. Connect one and start Brisel again.");
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, "dummy"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);
        stream = Open();
        if (stream == null) throw new PlatformException($"Not even silence can be played: {SDL_GetError()}.");
    }

    private static bool IsDummy => SDL_GetCurrentAudioDriver() == "dummy";

    public string? Name
    {
        get
        {
            if (missing || IsDummy) return null;
            var name = SDL_GetAudioDeviceName(SDL_GetAudioStreamDevice(stream));
            // A device that was unplugged keeps its name, but not its place among the others.
            using var devices = SDL_GetAudioPlaybackDevices();
            for (var i = 0; i < (devices?.Count ?? 0); i++)
            {
                if (SDL_GetAudioDeviceName(devices![i]) == name) return name == Nothing ? null : name;
            }
            return null;
        }
    }

    public float? Volume => Name is null ? null : volume?.Read();

    public IReadOnlyList<string> Microphones => [.. Recorders().Select(recorder => recorder.Name)];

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
        SDL_PauseAudioStreamDevice(stream);
        SDL_ClearAudioStream(stream);
        fill = null;
    }

    public IMicrophone? OpenMicrophone(string? name, int channels, int sampleRate)
    {
        var device = SDL_AUDIO_DEVICE_DEFAULT_RECORDING;
        if (missing) return null;
        if (name is not null)
        {
            var named = Recorders().FirstOrDefault(recorder => recorder.Name == name);
            if (named.Name is null) return null;
            device = named.Id;
        }

        var stream = Listen(device, channels, sampleRate);
        return stream == null ? null : new Microphone(this, device, stream, channels, sampleRate);
    }

    public void Dispose()
    {
        if (!self.IsAllocated) return;
        SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        volume?.Dispose();
        self.Free();
    }

    private SDL_AudioStream* Open()
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return null;
        // About 10 ms at a time. The device that plays into nothing waits for whole milliseconds, so it needs exactly that.
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, IsDummy ? "441"u8 : "512"u8);
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = ISoundDevice.SampleRate };
        return SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, &Fill, GCHandle.ToIntPtr(self));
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

    private static SDL_AudioStream* Listen(SDL_AudioDeviceID device, int channels, int sampleRate)
    {
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = channels, freq = sampleRate };
        var stream = SDL_OpenAudioDeviceStream(device, &spec, null, 0);
        if (stream != null && SDL_ResumeAudioStreamDevice(stream)) return stream;
        Log.Warning($"The microphone can't be opened: {SDL_GetError()}.");
        SDL_DestroyAudioStream(stream);
        return null;
    }

    private List<(SDL_AudioDeviceID Id, string Name)> Recorders()
    {
        var recorders = new List<(SDL_AudioDeviceID, string)>();
        if (missing) return recorders; // those that SDL would name exist no more than the silent device does
        using var devices = SDL_GetAudioRecordingDevices();
        for (var i = 0; i < (devices?.Count ?? 0); i++)
        {
            recorders.Add((devices![i], SDL_GetAudioDeviceName(devices[i]) ?? $"Microphone {i + 1}"));
        }
        return recorders;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint device, SDL_AudioStream* stream, int missing, int total) =>
        ((SdlSoundDevice)GCHandle.FromIntPtr(device).Target!).Fill(missing / sizeof(float));

    private void Fill(int missing)
    {
        while (missing > 0)
        {
            var samples = buffer.AsSpan(0, Math.Min(missing, buffer.Length));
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

            fixed (float* data = samples) SDL_PutAudioStreamData(stream, (nint)data, samples.Length * sizeof(float));
            missing -= samples.Length;
        }

        Volatile.Write(ref requests, requests + 1);
    }

    private sealed class Microphone(SdlSoundDevice device, SDL_AudioDeviceID id, SDL_AudioStream* stream, int channels, int sampleRate) : IMicrophone
    {
        private readonly Lock gate = new();
        private SDL_AudioDeviceID id = id;
        private SDL_AudioStream* stream = stream;
        private List<(SDL_AudioDeviceID, string)> known = device.Recorders();

        public int Read(Span<float> interleaved)
        {
            lock (gate)
            {
                if (stream == null) return 0;
                fixed (float* data = interleaved)
                    return Math.Max(0, SDL_GetAudioStreamData(stream, (nint)data, interleaved.Length * sizeof(float))) / sizeof(float);
            }
        }

        /// <summary>A stream whose microphone was unplugged stays silent, also when that comes back.</summary>
        public void Renew()
        {
            var present = device.Recorders();
            if (present.SequenceEqual(known)) return;
            known = present;
            if (present.Count == 0) return;
            id = SDL_AUDIO_DEVICE_DEFAULT_RECORDING;
            Restart();
        }

        public void Restart()
        {
            lock (gate)
            {
                // The system begins anew only when nobody listens any more.
                SDL_DestroyAudioStream(stream);
                stream = Listen(id, channels, sampleRate);
            }
        }

        public void Dispose()
        {
            lock (gate)
            {
                SDL_DestroyAudioStream(stream);
                stream = null;
            }
        }
    }
}
