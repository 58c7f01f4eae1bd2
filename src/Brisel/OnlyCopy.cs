using Quarl.Host;

namespace Brisel;

/// <summary>The claim of one running copy on the data folder: two at once would overwrite each other's participants.</summary>
public sealed class OnlyCopy : IDisposable
{
    private readonly FileStream file;

    private OnlyCopy(FileStream file) => this.file = file;

    /// <summary>Null when another copy has the folder. The system lets go of a claim whose program has died.</summary>
    public static OnlyCopy? TryClaim()
    {
        try
        {
            return new(new FileStream(Path.Combine(Folders.Data, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        catch (IOException)
        {
            return null;
        }
    }

    public void Dispose() => file.Dispose();
}
