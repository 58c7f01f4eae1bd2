using Quarl.Host;

namespace Quarl.IO;

public static class Utility
{
    private const int HandleDiskFull = unchecked((int)0x80070027);
    private const int DiskFull = unchecked((int)0x80070070);
    private const int NoSpaceLeft = 28;
    private const int SharingViolation = unchecked((int)0x80070020);
    private const int WouldBlock = 11;
    private const int WouldBlockOnMac = 35;

    /// <summary>
    /// Moves a file. Where the destination exists, it is replaced if <paramref name="deleteOnDuplicate"/>, else nothing happens.
    /// </summary>
    public static void SafeMove(string srcPath, string dstPath, bool deleteOnDuplicate)
    {
        if (!File.Exists(srcPath)) Log.Error($"SafeMove: {srcPath} does not exist.");
        else if (deleteOnDuplicate || !File.Exists(dstPath)) File.Move(srcPath, dstPath, overwrite: deleteOnDuplicate);
    }

    /// <summary>Windows tells a full disk by one of two codes of its own, the others by the system's error number.</summary>
    public static bool IsDiskFullException(Exception ex) =>
        ex.HResult is HandleDiskFull or DiskFull || (!OperatingSystem.IsWindows() && ex is IOException && ex.HResult == NoSpaceLeft);

    /// <summary>Whether anybody has the file open, be it another program.</summary>
    public static bool IsInUse(string path)
    {
        try
        {
            using var alone = File.Open(path, FileMode.Open, FileAccess.Read, FileShare.None);
            return false;
        }
        catch (IOException)
        {
            return true;
        }
        catch (UnauthorizedAccessException)
        {
            // Whoever wants to do something with it will learn what is wrong.
            return false;
        }
    }

    /// <summary>Whether another program has the file to itself.</summary>
    public static bool IsInUseException(Exception ex) => ex is IOException
        && ex.HResult == (OperatingSystem.IsWindows() ? SharingViolation : OperatingSystem.IsMacOS() ? WouldBlockOnMac : WouldBlock);
}
