using System.Text.Json.Nodes;
using Brisel.Shell;

namespace Brisel.Tasks.Paper;

internal static class RecordingFields
{
    /// <summary>Adds what researchers have to know before they listen to a recording.</summary>
    public static void Add<T>(this LogRecord<T> record, Func<T, SpokenAnswer?> recording)
    {
        record.Add(
            "IsComplete", "Whether the microphone was there all the time. False, too, where there is no recording, or nothing in it.",
            source => recording(source) is { IsComplete: true });
        record.Add(
            "Gaps", "s",
            "When the microphone gave nothing, because it was unplugged or switched off, or the device stood still, and when the task waited, which "
            + "leaves a recording complete: `[from, to]` for each time, from the beginning of the file, which is silent there.",
            source => new JsonArray([.. (recording(source)?.Gaps ?? []).Select(gap => new JsonArray(Math.Round(gap.Start, 3), Math.Round(gap.End, 3)))]));
    }
}
