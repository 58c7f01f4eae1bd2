using Quarl.Host;
using Quarl.IO;

namespace Brisel;

/// <summary>What keeps the app from its data folder, for whoever has opened it.</summary>
public sealed record Obstacle(string Title, string Explanation);

/// <summary>The claim of one running copy on the data folder: two at once would overwrite each other's participants.</summary>
public sealed class OnlyCopy : IDisposable
{
    /// <summary>In megabytes. With less than this on the disk, the app would begin without its batteries.</summary>
    private const int LeastRoom = 1;

    private readonly FileStream file;

    private OnlyCopy(FileStream file) => this.file = file;

    /// <summary>Null when there is an obstacle. The system lets go of a claim whose program has died.</summary>
    public static OnlyCopy? TryClaim(out Obstacle? obstacle)
    {
        FileStream? file = null;
        try
        {
            file = new(Path.Combine(Folders.Data, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            DiskRoom.Demand(LeastRoom);
            obstacle = null;
            return new(file);
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            file?.Dispose();
            obstacle = Explain(failure);
            return null;
        }
    }

    public void Dispose() => file.Dispose();

    private static Obstacle Explain(Exception failure)
    {
        if (Utility.IsInUseException(failure))
        {
            return new("Brisel is already open", "Go on in its other window. Two at once would mix up the records.");
        }
        if (Utility.IsDiskFullException(failure))
        {
            return new("The disk of this device is full", "Brisel couldn't save any answers. Please make some room, and start it again.");
        }
        return new(
            "Brisel can't save anything on this device",
            "It needs a folder of its own that it may write to. Please show this to the person who looks after the device, and start "
            + $"Brisel again when it is mended:\n\n{failure.Message}");
    }
}
