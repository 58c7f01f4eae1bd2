using Quarl.Data;
using Quarl.Host;
using Quarl.IO.Logging;

namespace Quarl.IO;

/// <summary>Room on the disk for what people do here, and what waits for it.</summary>
public static class DiskRoom
{
    private const int Megabyte = 1 << 20;

    private static readonly TimeSpan OneLook = TimeSpan.FromSeconds(0.1);

    /// <summary>
    /// Whether something that should be saved by now is only in memory, as the disk is full or can't be reached. It is written as soon
    /// as that changes.
    /// </summary>
    public static bool IsAwaited => DiskWork.IsHeldUp || OpenLogs.AreHeldUp || PlayerData.IsHeldUp;

    /// <summary>Ends when the disk has all that was done until now.</summary>
    public static async Task WaitUntilSaved()
    {
        while (DiskWork.IsWriting || IsAwaited) await Task.Delay(OneLook, Time.Provider);
    }

    /// <summary>Throws when the data folder doesn't take so much more. Several copies of the app may ask at once.</summary>
    public static void Demand(int megabytes)
    {
        var claimed = megabytes * (long)Megabyte - Megabyte;
        using var room = new FileStream(Path.Combine(Folders.Data, "room.new"), new FileStreamOptions
        {
            Mode = FileMode.Create,
            Access = FileAccess.Write,
            Share = FileShare.ReadWrite,
            BufferSize = 0,
            PreallocationSize = claimed,
            Options = FileOptions.DeleteOnClose,
        });
        // Some file systems take any claim, and tell only here that there is no room.
        room.Position = claimed;
        room.Write(new byte[Megabyte]);
    }

    public static bool IsThere(int megabytes)
    {
        try
        {
            Demand(megabytes);
            return true;
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            return false;
        }
    }
}
