namespace Brisel.Material;

internal static class PictureFiles
{
    /// <summary>Paints pictures on all processors, each into its own file.</summary>
    /// <param name="pictures">Where each goes below the folder, and what paints it.</param>
    public static Task Write(
        string folder, IReadOnlyList<(string Path, Func<byte[]> Paint)> pictures, IProgress<float>? progress, CancellationToken abort)
    {
        var done = 0;
        return Parallel.ForEachAsync(pictures, abort, async (picture, cancelled) =>
        {
            var path = Path.Combine(folder, picture.Path);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            await File.WriteAllBytesAsync(path, picture.Paint(), cancelled);
            progress?.Report(Interlocked.Increment(ref done) / (float)pictures.Count);
        });
    }
}
