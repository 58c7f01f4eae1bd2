namespace Brisel.Material;

/// <summary>What lies in this project as files.</summary>
internal static class MaterialFiles
{
    public static string ReadText(string name)
    {
        using var reader = new StreamReader(typeof(MaterialFiles).Assembly.GetManifestResourceStream(name)!);
        return reader.ReadToEnd();
    }

    /// <summary>All lines that aren't empty.</summary>
    public static IEnumerable<string> ReadLines(string name) => ReadText(name).Split(["\r\n", "\n"], StringSplitOptions.RemoveEmptyEntries);
}
