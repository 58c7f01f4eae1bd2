namespace Quarl.Host.Platform;

internal static class SystemVolume
{
    public static float? Read() => null;
}
