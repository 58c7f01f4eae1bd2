using System.Collections.Concurrent;
using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Brisel.Tasks.Paper;

/// <summary>What somebody says, on its way into an Ogg file among the participant's logs. Another thread packs it.</summary>
internal sealed class SpokenAnswer
{
    private readonly ConcurrentQueue<Action> steps = new();
    private readonly Lock gate = new();
    private readonly string path;
    private FileStream? file;
    private OggCompressor? compressor;
    private volatile bool failed;

    public SpokenAnswer()
    {
        path = LogManager.GetBinaryFileWritePath("Recording", ".ogg");
        ReservedFiles.ReserveFile(path);
        Then(() => compressor = new(file = File.Create(path)));
    }

    /// <summary>In milliseconds since 1970.</summary>
    public double StartTime { get; } = Epoch.Time;

    /// <inheritdoc cref="StartTime"/>
    public double EndTime { get; private set; }

    public string FileName => Path.GetFileName(path);

    /// <summary>Ends when the file holds all that was said until now, as far as the disk took it. It never fails.</summary>
    public Task Saved { get; private set; } = null!;

    /// <summary>False if a part of the recording couldn't be packed or written.</summary>
    public bool IsComplete => !failed;

    public void Add(float[] samples)
    {
        EndTime = Epoch.Time;
        Then(() =>
        {
            if (!failed) compressor!.CompressSamples(samples);
        });
    }

    public void End()
    {
        Then(() => compressor?.Dispose());
        Then(() => file?.Dispose());
        Then(() => ReservedFiles.UnReserveFile(path));
        _ = LogManager.SendBinaryFile(Saved, path);
    }

    /// <summary>One step follows the other, whichever threads take them.</summary>
    private void Then(Action step)
    {
        steps.Enqueue(step);
        Saved = DiskWork.Run(() =>
        {
            lock (gate)
            {
                while (steps.TryDequeue(out var next)) Try(next);
            }
        });
    }

    private void Try(Action step)
    {
        try
        {
            step();
        }
        catch (Exception failure)
        {
            if (!failed) Log.Error($"The recording {FileName} is incomplete.", failure);
            failed = true;
        }
    }
}
