using System.Text;

namespace Quarl.IO;

/// <summary>
/// Replaces a file as a whole: after a crash or on a full disk it holds either all of the old content or all of the new.
/// </summary>
public static class SafeFile
{
    /// <summary>Ends the name of a file that is still being written. A crash can leave one behind; nobody reads it.</summary>
    public const string UnfinishedExtension = ".unfinished";

    private static readonly UTF8Encoding Utf8 = new(encoderShouldEmitUTF8Identifier: false);

    public static void Write(string path, string text) => Write(path, Utf8.GetBytes(text));

    /// <param name="path">The file to replace or create. Its folder exists.</param>
    /// <param name="content">All that the file will hold.</param>
    /// <param name="throughToDisk">Waits until the disk itself holds the content, so that even a power cut can't halve it.</param>
    public static void Write(string path, ReadOnlySpan<byte> content, bool throughToDisk = true)
    {
        string unfinished = path + UnfinishedExtension;
        try
        {
            using (var stream = new FileStream(unfinished, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0))
            {
                stream.Write(content);
                stream.Flush(throughToDisk);
            }

            File.Move(unfinished, path, overwrite: true);
        }
        catch
        {
            TryDelete(unfinished);
            throw;
        }
    }

    private static void TryDelete(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // The failure that brought us here is the one to tell.
        }
    }
}
