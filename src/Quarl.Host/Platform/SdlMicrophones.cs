using SDL;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

/// <summary>Sound from one microphone, until that is unplugged.</summary>
internal interface IMicrophoneStream : IDisposable
{
    /// <summary>Takes the samples that have come in since the last call; returns how many. Any thread.</summary>
    int Read(Span<float> interleaved);
}

/// <summary>The microphones that the system lists. They come and go while somebody speaks.</summary>
internal sealed unsafe class SdlMicrophones(SystemVolume? system)
{
    /// <summary>Milliseconds until a microphone that can't be opened is tried again.</summary>
    private const int Pause = 500;

    private readonly List<Microphone> open = [];

    /// <summary>Whether there is a sound system. Without one, those that SDL names don't exist.</summary>
    public bool Exist { get; set; }

    /// <summary>False as long as whoever wants to know would have to wait for the sound server, which may hang.</summary>
    private bool AreKnown => !IsPulse || system?.Microphones is not null;

    private static bool IsPulse => SDL_GetCurrentAudioDriver() == "pulseaudio";

    public IReadOnlyList<string> Names => [.. List().Select(microphone => microphone.Name)];

    public IMicrophone? Open(string? name, int channels, int sampleRate)
    {
        var microphone = new Microphone(this, name, channels, sampleRate);
        if (!microphone.IsOpen) return null;
        lock (open) open.Add(microphone);
        return microphone;
    }

    /// <summary>Lets go of what ends with the sound server. Each goes on with the next one.</summary>
    public void Lose()
    {
        lock (open) open.ForEach(microphone => microphone.Lose());
    }

    private List<(SDL_AudioDeviceID Id, string Name)> List()
    {
        if (!Exist) return [];
        // SDL numbers them in its own way, so the same microphone would seem to be another one a moment later.
        if (IsPulse)
        {
            var known = system?.Microphones ?? PulseMicrophoneStream.List();
            return [.. known.Select(microphone => ((SDL_AudioDeviceID)microphone.Number, microphone.Name))];
        }
        using var devices = SDL_GetAudioRecordingDevices();
        var list = new List<(SDL_AudioDeviceID, string)>();
        for (var i = 0; i < (devices?.Count ?? 0); i++) list.Add((devices![i], SDL_GetAudioDeviceName(devices[i]) ?? $"Microphone {i + 1}"));
        return list;
    }

    /// <param name="name">Null for the usual one.</param>
    private static IMicrophoneStream? Listen(
        List<(SDL_AudioDeviceID Id, string Name)> present, string? name, int channels, int sampleRate)
    {
        if (name is not null) present = [.. present.Where(microphone => microphone.Name == name).Take(1)];
        if (present.Count == 0) return null;
        // Where there is only one, the system may still take another for the usual one, which was unplugged.
        (SDL_AudioDeviceID Id, string? Name) chosen = present is [var only] ? only : (SDL_AUDIO_DEVICE_DEFAULT_RECORDING, null);
        return IsPulse
            ? PulseMicrophoneStream.Open(chosen.Name, channels, sampleRate)
            : SdlMicrophoneStream.Open(chosen.Id, channels, sampleRate);
    }

    private sealed class Microphone : IMicrophone
    {
        private readonly SdlMicrophones all;
        private readonly string? name;
        private readonly int channels, sampleRate;
        private readonly Lock gate = new();
        private IMicrophoneStream? stream;
        private List<(SDL_AudioDeviceID, string)> known = [];
        private long nextTry;

        public Microphone(SdlMicrophones all, string? name, int channels, int sampleRate)
        {
            (this.all, this.name, this.channels, this.sampleRate) = (all, name, channels, sampleRate);
            Restart();
        }

        public bool IsOpen => stream is not null;

        public int Read(Span<float> interleaved)
        {
            lock (gate) return stream?.Read(interleaved) ?? 0;
        }

        /// <summary>A stream whose microphone was unplugged stays silent, also when that comes back.</summary>
        public bool Renew()
        {
            if (!all.AreKnown) return false;
            var isSame = all.List().SequenceEqual(known);
            if (isSame && (IsOpen || Environment.TickCount64 < nextTry)) return false;
            Restart();
            return !isSame;
        }

        public void Restart()
        {
            lock (gate)
            {
                var start = Environment.TickCount64;
                // The system begins anew only when nobody listens any more.
                stream?.Dispose();
                known = all.List();
                stream = Listen(known, name, channels, sampleRate);
                // The window stands still meanwhile, so it gets as much time for itself.
                var end = Environment.TickCount64;
                nextTry = end + (end - start) + Pause;
            }
        }

        public void Lose()
        {
            known = [];
            Close();
        }

        public void Dispose()
        {
            lock (all.open) all.open.Remove(this);
            Close();
        }

        private void Close()
        {
            lock (gate)
            {
                stream?.Dispose();
                stream = null;
            }
        }
    }

    private sealed class SdlMicrophoneStream(SDL_AudioStream* stream) : IMicrophoneStream
    {
        public static SdlMicrophoneStream? Open(SDL_AudioDeviceID device, int channels, int sampleRate)
        {
            var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = channels, freq = sampleRate };
            var stream = SDL_OpenAudioDeviceStream(device, &spec, null, 0);
            if (stream != null && SDL_ResumeAudioStreamDevice(stream)) return new(stream);
            Log.Warning($"The microphone can't be opened: {SDL_GetError()}.");
            SDL_DestroyAudioStream(stream);
            return null;
        }

        public int Read(Span<float> interleaved)
        {
            fixed (float* data = interleaved)
                return Math.Max(0, SDL_GetAudioStreamData(stream, (nint)data, interleaved.Length * sizeof(float))) / sizeof(float);
        }

        public void Dispose() => SDL_DestroyAudioStream(stream);
    }
}
