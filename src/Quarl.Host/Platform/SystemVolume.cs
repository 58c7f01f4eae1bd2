using System.Runtime.InteropServices;

namespace Quarl.Host.Platform;

/// <summary>What the system does with the sound of the program.</summary>
internal enum SoundWay
{
    /// <summary>The system doesn't tell.</summary>
    Unknown,

    /// <summary>It goes on to a device.</summary>
    Open,

    /// <summary>There is no sound server any more that would take it.</summary>
    Closed,

    /// <summary>The sound server knows nothing of it, since it has started again, say. What was opened before stays silent.</summary>
    Lost,
}

/// <summary>
/// Asks the system how loud it plays, and where, and which microphones it has. Levels that were calibrated at full volume are true at full
/// volume only, so a guess would be worse than no answer.
/// </summary>
internal abstract class SystemVolume : IDisposable
{
    /// <summary>Null where we know no way to ask.</summary>
    public static SystemVolume? Find() =>
        OperatingSystem.IsWindows() ? new WindowsVolume()
        : OperatingSystem.IsLinux() && NativeLibrary.TryLoad(PulseConnection.Library, out _) ? new PulseVolume()
        : null;

    /// <summary>
    /// The device's volume and the program's own in the system's mixer together: 0 when muted, 1 at full volume, more where the system amplifies
    /// beyond that; null when it doesn't answer.
    /// </summary>
    public abstract float? Read();

    public virtual SoundWay Way => SoundWay.Unknown;

    /// <summary>What the sound is heard with, while its way is open.</summary>
    public virtual string? Device => null;

    /// <summary>How many frames the device that the sound goes to takes each second; null where the system doesn't tell.</summary>
    public virtual int? Rate => null;

    /// <summary>Whether the sound goes to a device of only 16 bits, as far as the system tells. Any thread.</summary>
    public virtual bool Has16Bits => false;

    /// <summary>Null where the system doesn't tell.</summary>
    public virtual IReadOnlyList<PulseMicrophone>? Microphones => null;

    public virtual void Dispose()
    {
    }
}
