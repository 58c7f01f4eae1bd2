using System.Text.RegularExpressions;

namespace Quarl.Utility;

public static partial class S3Helpers
{
    /// <summary>
    /// Whether a text can name an object in the file store and a folder on this device. Names of dots alone can't: they
    /// would lead out of the folder.
    /// </summary>
    public static bool IsValidS3Characters(string value) => ValidName.IsMatch(value);

    [GeneratedRegex(@"^(?!\.+\z)[0-9A-Za-z!\-_.*'() ]+\z")]
    private static partial Regex ValidName { get; }
}
