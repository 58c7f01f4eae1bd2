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

    /// <summary>What was left out, in seconds from the beginning.</summary>
    private readonly List<(double Start, double End)> pauses = [];

    /// <summary>In samples.</summary>
    private long length;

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

    /// <summary>
    /// Where the microphone gave nothing, or what it heard was left out, in seconds from the beginning. Known when the recording has ended.
    /// </summary>
    public IReadOnlyList<(double Start, double End)> Gaps { get; private set; } = [];

    /// <summary>Whether all that was said to the task is in the file, or will be when the disk has taken it.</summary>
    public bool IsComplete { get => field && !failed; private set; } = true;

    /// <param name="lost">How many samples are missing before these. Silence takes their place.</param>
    public void Add(long lost, float[] samples) => Add(lost + samples.Length, () =>
    {
        AddSilence(lost);
        compressor!.CompressSamples(samples);
    });

    /// <summary>Leaves out what the participant didn't say to the task. Silence takes its place.</summary>
    public void LeaveOut(long samples)
    {
        var start = (double)length / SoundOutput.SampleRate;
        if (pauses is [.., var last] && last.End == start)
        {
            start = last.Start;
            pauses.RemoveAt(pauses.Count - 1);
        }
        Add(samples, () => AddSilence(samples));
        pauses.Add((start, (double)length / SoundOutput.SampleRate));
    }

    /// <param name="gaps">Where the microphone gave nothing.</param>
    public void End(IReadOnlyList<(double Start, double End)> gaps)
    {
        var missed = gaps.Where(gap => !pauses.Exists(pause => pause.Start <= gap.Start && gap.End <= pause.End)).ToArray();
        Gaps = Join(missed.Concat(pauses));
        IsComplete = missed.Length == 0;
        steps.Enqueue(() => compressor!.Dispose());
        _ = LogManager.SendBinaryFile(Close(), path);
    }

    /// <summary>A microphone may have gone before the task waited, and come back later.</summary>
    private static List<(double Start, double End)> Join(IEnumerable<(double Start, double End)> gaps)
    {
        List<(double Start, double End)> joined = [];
        foreach (var gap in gaps.Order())
        {
            if (joined is [.., var last] && gap.Start <= last.End) joined[^1] = (last.Start, Math.Max(last.End, gap.End));
            else joined.Add(gap);
        }
        return joined;
    }

    private void Add(long samples, Action step)
    {
        EndTime = Epoch.Time;
        length += samples;
        steps.Enqueue(step);
        // While a slow disk holds up one thread, no others need to wait for it.
        if (saved.IsCompleted) saved = LogManager.Save(Write);
    }

    /// <summary>A device can stand still for hours.</summary>
    private void AddSilence(long samples)
    {
        for (; samples > 0; samples -= SoundOutput.SampleRate) compressor!.CompressSamples(new float[Math.Min(samples, SoundOutput.SampleRate)]);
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
