using System.Buffers;
using System.Text;
using Microsoft.Win32.SafeHandles;
using Quarl.Host;

namespace Quarl.IO.Logging;

/// <summary>
/// An open text file that only grows. What was flushed survives the end of this process at any moment, and reaches the
/// disk itself within about a second, without the caller waiting for it.
/// </summary>
internal sealed class LogFile : IDisposable
{
    private const int LargestBuffer = 1 << 16;
    private static readonly TimeSpan DiskInterval = TimeSpan.FromSeconds(1);

    private readonly ArrayBufferWriter<byte> pending = new(4096);
    private readonly SafeFileHandle handle;
    private long length;
    private int diskFlushDue;
    private bool insideLine;

    /// <summary>Creates the file; one that exists already is an error.</summary>
    public LogFile(string path) => handle = File.OpenHandle(path, FileMode.CreateNew, FileAccess.Write, FileShare.Read);

    public void Append(string text, bool buffered)
    {
        Encoding.UTF8.GetBytes(text, pending);
        insideLine = !text.EndsWith('\n');
        if (!buffered || pending.WrittenCount > LargestBuffer)
            Flush();
    }

    /// <summary>Hands the text over to the system. When that fails, the text stays here for the next try.</summary>
    public void Flush()
    {
        if (pending.WrittenCount == 0)
            return;

        try
        {
            RandomAccess.Write(handle, pending.WrittenSpan, length);
        }
        catch (IOException)
        {
            // A full disk may have taken half a line.
            RandomAccess.SetLength(handle, length);
            throw;
        }

        length += pending.WrittenCount;
        pending.ResetWrittenCount();
        if (Interlocked.Exchange(ref diskFlushDue, 1) == 0)
            _ = FlushToDiskSoon();
    }

    /// <summary>Ends the last line: one without an end is the mark of a crash.</summary>
    public void Dispose()
    {
        using (handle)
        {
            if (insideLine)
                Append("\n", buffered: true);
            Flush();
            RandomAccess.FlushToDisk(handle);
        }
    }

    private async Task FlushToDiskSoon()
    {
        try
        {
            await Task.Delay(DiskInterval).ConfigureAwait(false);
            Volatile.Write(ref diskFlushDue, 0);
            RandomAccess.FlushToDisk(handle);
        }
        catch (ObjectDisposedException)
        {
            // Closed meanwhile, and with that on the disk.
        }
        catch (IOException failure)
        {
            Log.Warning($"A trial log may not have reached the disk: {failure.Message}");
        }
    }
}
