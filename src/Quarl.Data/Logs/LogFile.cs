using System.Buffers;
using System.Text;
using Microsoft.Win32.SafeHandles;
using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>
/// An open text file that only grows. What was flushed survives the end of this process at any moment, and everything
/// reaches the disk itself within about a second, without the caller waiting for it. Text that finds no room on the disk
/// stays here and is written as soon as there is some.
/// </summary>
internal sealed class LogFile
{
    private const int LargestBuffer = 1 << 16;
    private static readonly TimeSpan DiskInterval = TimeSpan.FromSeconds(1);

    private readonly Lock gate = new();

    /// <summary>Held while the system writes to the disk itself, which can take long. Nobody else needs to wait for it, except who closes the file.</summary>
    private readonly Lock disk = new();

    private readonly ArrayBufferWriter<byte> pending = new(4096);
    private readonly SafeFileHandle handle;
    private long length;

    /// <summary>Whether something lies behind what was written for good.</summary>
    private bool hasDraft;
    private bool insideLine;
    private int diskFlushDue;
    private bool heldUp;

    /// <summary>Creates the file; one that exists already is an error.</summary>
    public LogFile(string path) => handle = File.OpenHandle(path, FileMode.CreateNew, FileAccess.Write, FileShare.Read);

    /// <summary>Takes the text, also when this throws because the disk doesn't: it must not be written again.</summary>
    public void Append(string text, bool buffered)
    {
        lock (gate)
        {
            ObjectDisposedException.ThrowIf(handle.IsClosed, this);
            Encoding.UTF8.GetBytes(text, pending);
            insideLine = !text.EndsWith('\n');
            FlushToDiskSoon();
            if (!buffered || pending.WrittenCount > LargestBuffer) Flush();
        }
    }

    /// <summary>Hands the text over to the system.</summary>
    public void Flush()
    {
        lock (gate)
        {
            if (pending.WrittenCount == 0) return;

            // What a full disk took of it before it failed is written again, at the same place.
            RandomAccess.Write(handle, pending.WrittenSpan, length);
            length += pending.WrittenCount;
            pending.ResetWrittenCount();
            if (hasDraft) RandomAccess.SetLength(handle, length);
            hasDraft = false;
        }
    }

    /// <summary>Writes text that the next text replaces. Only where none comes any more, it stays.</summary>
    public void WriteDraft(string text)
    {
        lock (gate)
        {
            ObjectDisposedException.ThrowIf(handle.IsClosed, this);
            Flush();
            var draft = Encoding.UTF8.GetBytes(text);
            hasDraft = true;
            RandomAccess.Write(handle, draft, length);
            RandomAccess.SetLength(handle, length + draft.Length);
            FlushToDiskSoon();
        }
    }

    /// <summary>
    /// Ends the last line, as one without an end is the mark of a crash. When the system doesn't take all of the text, this throws and
    /// more can be written.
    /// </summary>
    public void End()
    {
        lock (gate)
        {
            if (insideLine) Append("\n", buffered: true);
            Flush();
        }
    }

    /// <summary>Closes a file that has ended, once it is on the disk, which can take long.</summary>
    public void Close()
    {
        // While another thread uses the handle, the file stays open, and on Windows nobody could read it.
        lock (disk)
        {
            using (handle) RandomAccess.FlushToDisk(handle);
        }
    }

    private void FlushToDiskSoon()
    {
        if (Interlocked.Exchange(ref diskFlushDue, 1) == 0) _ = FlushToDiskAsync();
    }

    private async Task FlushToDiskAsync()
    {
        await Task.Delay(DiskInterval).ConfigureAwait(false);
        Volatile.Write(ref diskFlushDue, 0);
        try
        {
            lock (disk)
            {
                Flush();
                RandomAccess.FlushToDisk(handle);
            }
            heldUp = false;
        }
        catch (ObjectDisposedException)
        {
            // The file was closed meanwhile, which has written everything.
        }
        catch (IOException failure)
        {
            if (!heldUp) Log.Error($"A trial log waits for the disk to take it: {failure.Message}");
            heldUp = true;
            FlushToDiskSoon();
        }
    }
}
