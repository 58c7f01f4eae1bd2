namespace Quarl.Utility;

/// <summary>Paths of built-in resources.</summary>
public static class ResourceUtility
{
    public const string ResourcesDirectory = "Resources/";
    public const char FileDelimiter = '/';
    public const char Extension = '.';

    public static string Combine(string? path1, string? path2) =>
        string.IsNullOrEmpty(path1) ? path2 ?? "" : string.IsNullOrEmpty(path2) ? path1 : path1 + FileDelimiter + path2;

    /// <summary>
    /// Turns the path of a file below a folder named Resources into the path by which the resource is loaded: relative
    /// to that folder and without its ending. False when there is no such folder.
    /// </summary>
    public static bool ConvertToValidResourcePath(ref string path)
    {
        var start = (FileDelimiter + path).IndexOf(FileDelimiter + ResourcesDirectory, StringComparison.Ordinal);
        if (start < 0) return false;
        path = path[(start + ResourcesDirectory.Length)..];
        var ending = path.LastIndexOf(Extension);
        if (ending > path.LastIndexOf(FileDelimiter)) path = path[..ending];
        return true;
    }
}
