namespace Quarl.Host;

/// <summary>Files that somebody may be writing at the same time, as open logs, or tables in a spreadsheet. Windows asks for special words then.</summary>
public static class SharedFile
{
    public static string ReadAllText(string path)
    {
        using var reader = new StreamReader(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        return reader.ReadToEnd();
    }
}
