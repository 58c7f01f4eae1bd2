/*
 * Gathers what the system tells about this machine into one DeviceDescription. The helpers read
 * the registry on Windows and small system files elsewhere, while SDL tells the memory and the
 * languages. Where nothing is found, model, speed and language fall back to an empty text, 0 and
 * "en"; the identifier falls back to one kept in the data folder.
 */
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Win32;
using static SDL.SDL3;

namespace Quarl.Host.Platform;

internal static class DeviceDescriptions
{
    public static DeviceDescription OfThisMachine(string graphics) => new(
        Environment.MachineName, Model(), RuntimeInformation.OSDescription, Language(), SDL_GetSystemRAM(), UniqueId(), graphics, Megahertz());

    private static string Model()
    {
        if (OperatingSystem.IsWindows())
        {
            return Registry.GetValue(@"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\BIOS", "SystemProductName", null) as string ?? "";
        }
        return FirstLine("/sys/class/dmi/id/product_name") ?? FirstLine("/proc/device-tree/model") ?? "";
    }

    private static int Megahertz()
    {
        if (OperatingSystem.IsWindows())
        {
            return Registry.GetValue(@"HKEY_LOCAL_MACHINE\HARDWARE\DESCRIPTION\System\CentralProcessor\0", "~MHz", null) as int? ?? 0;
        }
        // The kernel counts in kilohertz: 3600000 becomes 3600. Without the file, TryParse gets
        // null and fails, which gives 0.
        return int.TryParse(FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"), out var kilohertz) ? kilohertz / 1000 : 0;
    }

    private static unsafe string Language()
    {
        using var locales = SDL_GetPreferredLocales();
        if (locales is null || locales.Count == 0) return "en";
        var (language, country) = (Marshal.PtrToStringUTF8((nint)locales[0].language), Marshal.PtrToStringUTF8((nint)locales[0].country));
        // "es" with "MX" becomes "es-MX"; without a country, the language stands alone.
        return country is null ? language ?? "en" : $"{language}-{country}";
    }

    /// <summary>The system's own identifier stays on the device: only its hash is told.</summary>
    private static string UniqueId()
    {
        var system = OperatingSystem.IsWindows()
            ? Registry.GetValue(@"HKEY_LOCAL_MACHINE\SOFTWARE\Microsoft\Cryptography", "MachineGuid", null) as string
            : FirstLine("/etc/machine-id");
        // The first 16 of the hash's 32 bytes give 32 hex digits. Another prefix or length would
        // change the identifier of every device.
        return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes("Brisel " + (system ?? KeptId())))[..16]);
    }

    /// <summary>For a system that has no identifier: one that we draw once and keep.</summary>
    private static string KeptId()
    {
        var file = Path.Combine(Folders.Data, "device-id");
        // Looked up before drawing, so that later starts find the same one; an empty file counts
        // as none and is overwritten.
        if (FirstLine(file) is { } known) return known;
        var id = Guid.NewGuid().ToString();
        File.WriteAllText(file, id);
        return id;
    }

    private static string? FirstLine(string file)
    {
        try
        {
            // Device tree texts end in a zero character, which must go. A line with nothing else
            // becomes null, so that the callers' ?? moves on.
            return File.Exists(file) && File.ReadLines(file).FirstOrDefault()?.Trim('\0', ' ') is { Length: > 0 } line ? line : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }
}
