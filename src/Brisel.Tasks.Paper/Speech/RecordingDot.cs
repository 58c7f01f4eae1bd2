using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Paper;

/// <summary>
/// A red dot while what the microphone hears is kept. It grows with the voice, so that everybody sees whether they are heard. Where nothing
/// is heard at all, words in its place say what to do.
/// </summary>
internal sealed class RecordingDot : Component
{
    /// <summary>How much of the sheet belongs to it, from below.</summary>
    public const float Room = 264;

    private const float Small = 40, Large = 150;

    private readonly SpeechRecorder recorder;
    private readonly Node dot;
    private readonly Label warning;
    private float loudness;

    public RecordingDot(Node sheet, SpeechRecorder recorder)
    {
        this.recorder = recorder;
        dot = sheet.Add("Recording dot").At(Align.LowerCenter, new(0, Large), new(Small));
        dot.Add(new Box { Tint = Theme.Danger, Corner = Large });
        warning = sheet.Text(
            "We can't hear you. Is the microphone plugged in and switched on? Please ask for help.", Theme.ReadingSize, bold: true, Align.Center);
        warning.Tint = Theme.Danger;
        warning.SmallestSize = Theme.SmallSize;
        warning.Node.Name = "Deaf microphone";
        warning.Node.Anchor(Vector2.Zero, Vector2.UnitX, new(Theme.Edge, Theme.Gap), new(-Theme.Edge, Room));
        warning.Node.Active = dot.Active = false;
    }

    protected override void OnFrame()
    {
        warning.Node.Active = recorder.HearsNothing;
        dot.Active = recorder.IsRecording && !recorder.HearsNothing && !Engine.Clock.Stopped;
        if (!dot.Active) return;
        // It follows a voice at once, and falls slowly: else it would flicker with each sound.
        loudness = Math.Max(recorder.Loudness, loudness - 2 * (float)Time.Delta);
        dot.Size = new(Small + (Large - Small) * loudness);
    }
}
