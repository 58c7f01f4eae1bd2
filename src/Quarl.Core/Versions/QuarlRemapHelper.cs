namespace Quarl.Utility;

/// <summary>The remappers through which every row of one old log goes.</summary>
public sealed class QuarlRemapHelper(string filePath)
{
    private readonly List<QuarlRemapper> remappers = [];

    /// <summary>The file's name without folder and ending.</summary>
    public readonly string logName = Path.GetFileNameWithoutExtension(filePath);

    public void Add(QuarlRemapper remapper) => remappers.Add(remapper);

    public bool IsEmpty() => remappers.Count == 0;

    public void Apply(string[] columnLabels, string[] data)
    {
        foreach (var remapper in remappers) remapper(logName, columnLabels, data);
    }
}
