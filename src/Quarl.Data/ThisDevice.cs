using Quarl.Host.Platform;

namespace Quarl.Data;

/// <summary>The machine as logs describe it. The program hands in what the host knows of it.</summary>
public static class ThisDevice
{
    private static readonly PerHost<DeviceDescription> Current = new(() => new(
        Environment.MachineName,
        Model: "",
        Environment.OSVersion.VersionString,
        Language: "",
        (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20),
        UniqueId: Environment.MachineName));

    public static DeviceDescription Description
    {
        get => Current.Value;
        set => Current.Value = value;
    }

    public static string Id => Description.UniqueId;
}
