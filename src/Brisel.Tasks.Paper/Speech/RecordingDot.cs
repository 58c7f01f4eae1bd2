using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>A red dot while the microphone is on. It grows with the voice, so that everybody sees whether they are heard.</summary>
internal sealed class RecordingDot : Component
{
    private const float Small = 40, Large = 150;

    private readonly SpeechRecorder recorder;
    private readonly Node dot;
    private float loudness;

    public RecordingDot(Node sheet, SpeechRecorder recorder)
    {
        this.recorder = recorder;
        dot = sheet.Add("Recording dot").At(Align.LowerCenter, new(0, Large), new(Small));
        dot.Add(new Box { Tint = Theme.Danger, Corner = Large });
        dot.Active = false;
    }

    protected override void OnFrame()
    {
        dot.Active = recorder.IsRecording;
        if (!dot.Active) return;
        // It follows a voice at once, and falls slowly: else it would flicker with each sound.
        loudness = Math.Max(recorder.Loudness, loudness - 2 * (float)Time.Delta);
        dot.Size = new(Small + (Large - Small) * loudness);
    }
}
