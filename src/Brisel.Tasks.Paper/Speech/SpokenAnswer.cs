using System.Collections.Concurrent;
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>
/// What somebody says, on its way into an Ogg file among the participant's logs. Another thread packs and writes it; what a full disk
/// doesn't take waits in memory.
/// </summary>
internal sealed class SpokenAnswer
{
    private readonly ConcurrentQueue<Action> steps = new();
    private readonly Lock gate = new();
    private readonly MemoryStream packed = new();
    private readonly string path;
    private OggCompressor? compressor;
    private FileStream? file;
    private Task saved;
    private volatile bool failed;

    /// <param name="subject">The word, the picture or the question that is answered.</param>
    /// <param name="stage">The name of the stage that asks for it.</param>
    public SpokenAnswer(string subject, string stage)
    {
        StartTime = EndTime = Epoch.Time;
        path = LogManager.GetBinaryFileWritePath("Recording", ".ogg");
        ReservedFiles.ReserveFile(path);
        // The logs tell it, too, but only when the stage has ended. After a crash the file has to speak for itself.
        Dictionary<string, string> comments = new()
        {
            ["TITLE"] = subject, ["ALBUM"] = stage, ["ARTIST"] = PlayerData.LoggingName, ["DATE"] = $"{Time.UtcNow:yyyy-MM-ddTHH:mm:ss.fffZ}",
        };
        steps.Enqueue(() => compressor = new(packed, comments));
        saved = LogManager.Save(Write);
    }

    /// <summary>In milliseconds since 1970.</summary>
    public Moment StartTime { get; }

    /// <inheritdoc cref="StartTime"/>
    public Moment EndTime { get; private set; }

    public string FileName => Path.GetFileName(path);

    /// <summary>Where the microphone gave nothing, in seconds from the beginning. Known when the recording has ended.</summary>
    public IReadOnlyList<(double Start, double End)> Gaps { get; private set; } = [];

    /// <summary>Whether all that was said is in the file, or will be when the disk has taken it.</summary>
    public bool IsComplete => !failed && Gaps.Count == 0;

    /// <param name="lost">How many samples are missing before these. Silence takes their place.</param>
    public void Add(long lost, float[] samples)
    {
        EndTime = Epoch.Time;
        steps.Enqueue(() =>
        {
            // A device can stand still for hours.
            for (; lost > 0; lost -= samples.Length) compressor!.CompressSamples(new float[Math.Min(lost, samples.Length)]);
            compressor!.CompressSamples(samples);
        });
        // While a slow disk holds up one thread, no others need to wait for it.
        if (saved.IsCompleted) saved = LogManager.Save(Write);
    }

    public void End(IReadOnlyList<(double Start, double End)> gaps)
    {
        Gaps = gaps;
        steps.Enqueue(() => compressor!.Dispose());
        _ = LogManager.SendBinaryFile(Close(), path);
    }

    private async Task Close()
    {
        await LogManager.Save(Write);
        file?.Dispose();
        ReservedFiles.UnReserveFile(path);
    }

    private void Write()
    {
        lock (gate)
        {
            while (steps.TryDequeue(out var step)) Try(step);
            if (packed.Length == 0) return;
            file ??= new(path, FileMode.Create, FileAccess.Write, FileShare.Read, bufferSize: 0);
            var end = file.Position;
            try
            {
                packed.WriteTo(file);
                packed.SetLength(0);
            }
            catch
            {
                // What the disk took of it before it was full is written again, at the same place.
                file.Position = end;
                throw;
            }
        }
    }

    private void Try(Action step)
    {
        try
        {
            if (!failed) step();
        }
        catch (Exception failure)
        {
            Log.Error($"The recording {FileName} is incomplete.", failure);
            failed = true;
        }
    }
}
