using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>
/// Listens to the microphone, and hands over in each frame what somebody has said. While the task's time stands still, nobody sees that they
/// are recorded, so silence takes the place of what they say.
/// </summary>
internal sealed class SpeechRecorder : Component
{
    /// <summary>What a frame may last at most without a gap in the recording, in seconds.</summary>
    private const double BufferLength = 10;

    private const double QuietestVoice = -50, LoudestVoice = -10;

    private Recording? microphone;

    /// <summary>Whether the task's time has stood still since the last samples were taken.</summary>
    private bool paused;

    /// <summary>The recording that runs, or ran last.</summary>
    public SpokenAnswer? Answer { get; private set; }

    public bool IsRecording => microphone is not null;

    /// <summary>Whether a recording runs without anything coming in. The microphone is unplugged, or switched off.</summary>
    public bool HearsNothing => microphone is { HearsNothing: true };

    /// <summary>How loud it is at the moment, from 0 to 1.</summary>
    public float Loudness { get; private set; }

    /// <summary>Whether there is a microphone that may be used. The system may ask the participant.</summary>
    public bool FindMicrophone()
    {
        using var found = Engine.Microphones.Record(BufferLength, looping: true);
        return found is not null;
    }

    /// <summary>Begins a new recording. False if the microphone can't be used.</summary>
    /// <inheritdoc cref="SpokenAnswer(string, string)"/>
    public bool Begin(string subject, string stage)
    {
        End();
        microphone = Engine.Microphones.Record(BufferLength, looping: true);
        if (microphone is null) return false;
        Answer = new(subject, stage);
        paused = Engine.Clock.Stopped;
        return true;
    }

    public void End()
    {
        if (microphone is null) return;
        microphone.Dispose();
        Take();
        Answer!.End(microphone.Gaps);
        if (!Answer.IsComplete) Log.Warning($"The microphone gave nothing for a part of the recording {Answer.FileName}.");
        microphone = null;
    }

    protected override void OnFrame() => Take();

    protected override void OnDisabled() => End();

    private void Take()
    {
        if (microphone is null) return;
        var samples = microphone.TakeNew(out var lost);
        if (samples.Length > 0)
        {
            if (paused) Answer!.LeaveOut(lost + samples.Length);
            else Answer!.Add(lost, samples);
            Loudness = paused ? 0 : GetLoudness(samples);
            paused = false;
        }
        paused |= Engine.Clock.Stopped;
    }

    private static float GetLoudness(float[] samples)
    {
        var level = 20 * Math.Log10(Math.Sqrt(samples.Average(sample => (double)sample * sample)));
        return (float)Math.Clamp((level - QuietestVoice) / (LoudestVoice - QuietestVoice), 0, 1);
    }
}
