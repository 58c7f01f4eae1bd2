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
        StartTime = EndTime = Epoch.Time;
        path = LogManager.GetBinaryFileWritePath("Recording", ".ogg");
        ReservedFiles.ReserveFile(path);
        steps.Enqueue(() => compressor = new(file = File.Create(path)));
        Saved = DiskWork.Run(Pack);
    }

    /// <summary>In milliseconds since 1970.</summary>
    public double StartTime { get; }

    /// <inheritdoc cref="StartTime"/>
    public double EndTime { get; private set; }

    public string FileName => Path.GetFileName(path);

    /// <summary>Once the recording has ended, this ends when its file is as whole as it gets. It never fails.</summary>
    public Task Saved { get; private set; }

    /// <summary>False if a part of the recording couldn't be packed or written.</summary>
    public bool IsComplete => !failed;

    public void Add(float[] samples)
    {
        EndTime = Epoch.Time;
        steps.Enqueue(() =>
        {
            if (!failed) compressor!.CompressSamples(samples);
        });
        // While a slow disk holds up one thread, no others need to wait for it.
        if (Saved.IsCompleted) Saved = DiskWork.Run(Pack);
    }

    public void End()
    {
        steps.Enqueue(() => compressor?.Dispose());
        steps.Enqueue(() => file?.Dispose());
        steps.Enqueue(() => ReservedFiles.UnReserveFile(path));
        Saved = DiskWork.Run(Pack);
        _ = LogManager.SendBinaryFile(Saved, path);
    }

    /// <summary>Takes all steps that wait, one after the other.</summary>
    private void Pack()
    {
        lock (gate)
        {
            while (steps.TryDequeue(out var step)) Try(step);
        }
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
