using System.Collections.Frozen;
using System.Text;
using System.Text.RegularExpressions;
using Quarl.Host;

namespace Quarl.IO;

/// <summary>Names that a file system accepts, and names that are still free.</summary>
public static partial class FilePath
{
    /// <summary>In bytes. File systems take 255 for a whole name, of which we need some for the time and for copies.</summary>
    private const int LongestStart = 180;

    /// <summary>What neither a path nor a file name may hold on this platform.</summary>
    public static FrozenSet<char> InvalidChars { get; } = Path.GetInvalidPathChars().Concat(Path.GetInvalidFileNameChars()).ToFrozenSet();

    /// <summary>The local date and time, to the second, as it stands in the names of logs and reports.</summary>
    public static string TimeStamp => Time.UtcNow.ToLocalTime().ToString("yy_MM_dd_HH_mm_ss");

    public static void ReplaceInvalidCharacters(ref string path, string replacementValue = "")
    {
        foreach (var invalid in Path.GetInvalidFileNameChars()) path = path.Replace(invalid.ToString(), replacementValue);
    }

    public static string SanitizeForFilename(string? name, string fallback) => SanitizeForFilename(name, [], fallback);

    public static string SanitizeForFilename(string? name, char additionalExclusion, string fallback) =>
        SanitizeForFilename(name, [additionalExclusion], fallback);

    public static string SanitizeForFilename(string? name, IEnumerable<char> additionalExclusions, string fallback) =>
        Rewrite(name, additionalExclusions, replacement: null, fallback);

    public static string SanitizeAndReplaceForFilename(string? name, char replacementValue, string fallback) =>
        SanitizeAndReplaceForFilename(name, replacementValue, [], fallback);

    public static string SanitizeAndReplaceForFilename(string? name, char replacementValue, char additionalExclusion, string fallback) =>
        SanitizeAndReplaceForFilename(name, replacementValue, [additionalExclusion], fallback);

    public static string SanitizeAndReplaceForFilename(
        string? name, char replacementValue, IEnumerable<char> additionalExclusions, string fallback) =>
        Rewrite(name, additionalExclusions, replacementValue, fallback);

    /// <summary>As much of the beginning of a file's name as leaves room for the time behind it.</summary>
    public static string Shorten(string start)
    {
        while (Encoding.UTF8.GetByteCount(start) > LongestStart) start = start[..^1];
        return start;
    }

    /// <summary>
    /// The name as one step of a path that leads neither up nor further down, and means the same on every system: "a/b" becomes "a_b", ".."
    /// becomes "__".
    /// </summary>
    public static string AsComponent(string name)
    {
        var component = ReplaceSeparators(name);
        // Windows drops points and blanks at the end of a name, so two names would share one folder.
        var end = component.TrimEnd('.', ' ').Length;
        return DeviceName.Replace(component[..end] + new string('_', component.Length - end), "$&_");
    }

    /// <summary>Where something lies that is kept under a name. What has been there for long may have one that new names can't have.</summary>
    public static string ForName(string folder, string name, string extension = "")
    {
        var (component, before) = (AsComponent(name), ReplaceSeparators(name) + extension);
        var isKept = component + extension != before && name.Trim('.', ' ') != "" && Directory.Exists(folder)
            && Directory.EnumerateFileSystemEntries(folder).Any(path => Path.GetFileName(path) == before);
        return Path.Combine(folder, isKept ? before : component + extension);
    }

    /// <summary>
    /// The path itself when no file has it, else the first free one with a copy number: "scores (2).json",
    /// "scores (3).json"…
    /// </summary>
    public static string NextAvailableFilePath(string filepath) => NextAvailable(filepath, File.Exists);

    internal static string NextAvailable(string filepath, Predicate<string> isTaken)
    {
        if (!isTaken(filepath)) return filepath;

        var folder = Path.GetDirectoryName(filepath) ?? "";
        var extension = Path.GetExtension(filepath);
        var cleanName = GetCleanFileName(Path.GetFileNameWithoutExtension(filepath), out var number);
        string candidate;
        do
            candidate = Path.Combine(folder, $"{cleanName} ({number++}){extension}");
        while (isTaken(candidate));
        return candidate;
    }

    /// <summary>Takes a copy number off a file's base name, and tells the number that the next copy gets.</summary>
    public static string GetCleanFileName(string fileName, out int modifierValue)
    {
        var start = fileName.LastIndexOf(" (", StringComparison.Ordinal);
        if (start >= 0 && fileName.EndsWith(')') && int.TryParse(fileName.AsSpan(start + 2)[..^1], out var number) && number > 0)
        {
            modifierValue = number + 1;
            return fileName[..start];
        }

        modifierValue = 2;
        return fileName;
    }

    /// <summary>What Windows takes for a device, whatever follows behind a point.</summary>
    [GeneratedRegex(@"^(con|prn|aux|nul|(com|lpt)[0-9¹²³])(?= *(\.|$))", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex DeviceName { get; }

    private static string ReplaceSeparators(string name) => SanitizeAndReplaceForFilename(name, '_', ['/', '\\'], fallback: "");

    private static string Rewrite(string? name, IEnumerable<char> additionalExclusions, char? replacement, string fallback)
    {
        if (string.IsNullOrEmpty(name)) return fallback;

        char[] excluded = [.. additionalExclusions];
        bool IsExcluded(char character) => InvalidChars.Contains(character) || excluded.Contains(character);
        var result = replacement is { } other
            ? string.Concat(name.Select(character => IsExcluded(character) ? other : character))
            : string.Concat(name.Where(character => !IsExcluded(character)));
        return result.Length == 0 ? fallback : result;
    }
}
