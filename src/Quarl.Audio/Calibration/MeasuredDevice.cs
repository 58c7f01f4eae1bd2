using System.Text.RegularExpressions;
using Quarl.Data;
using Quarl.Host;

namespace Quarl.Audio;

/// <summary>
/// Which sound device a calibration was measured with. Another one mostly has other headphones, so the levels are guesses there. The device's
/// settings remember it, since the calibrations' own files have a fixed form.
/// </summary>
public static partial class MeasuredDevice
{
    private const string Key = "CalibrationDevice";

    /// <summary>What is heard now, as the system calls it; empty when there is nothing.</summary>
    public static string Present => PortNumber.Replace(Engine.Current.Sound.DeviceName ?? "", "");

    /// <summary>At another USB port, Windows makes "Speakers (2- Interface)" of "Speakers (Interface)".</summary>
    [GeneratedRegex(@"(?<=\()[0-9]+- ")]
    private static partial Regex PortNumber { get; }

    /// <param name="file">That of the calibration, if there can be several.</param>
    internal static void Write(string device, string file = "")
    {
        PlayerData.GlobalData.SetString(Key + file, device);
        PlayerData.GlobalData.Serialize();
    }

    /// <summary>Empty for calibrations of earlier versions, which nobody can tell of.</summary>
    internal static string Read(string file = "") => PlayerData.GlobalData.GetString(Key + file, "");

    /// <summary>The device, if another one is heard now.</summary>
    public static string? UnlessPresent(string device) =>
        device != "" && Present is not "" and var present && present != device ? device : null;
}
