namespace Brisel.EndToEnd;

/// <summary>A page in docs/ that is made from declarations in the code.</summary>
internal static class MadePage
{
    /// <summary>Compares a page with what it should say, or writes it anew.</summary>
    /// <param name="variable">The environment variable that names the file to write. A relative path begins at the top of the repository.</param>
    /// <param name="warning">What else a difference can mean.</param>
    public static void Check(string name, string variable, string made, string warning = "")
    {
        if (Environment.GetEnvironmentVariable(variable) is { Length: > 0 } path)
        {
            File.WriteAllText(Path.Combine(FindRepository(), path), made);
            return;
        }

        var lines = File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, name));
        string[] madeLines = made.TrimEnd('\n').Split('\n');
        string[] gone = [.. lines.Except(madeLines)];
        string[] added = [.. madeLines.Except(lines)];
        Assert.True(
            lines.SequenceEqual(madeLines),
            $"docs/{name} isn't what the code says. {warning}\nTo write it anew, run this test with {variable}=docs/{name} in the environment.\n"
            + string.Join('\n', gone.Take(10).Select(line => "- " + line).Concat(added.Take(10).Select(line => "+ " + line))));
    }

    private static string FindRepository()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (folder is not null && !File.Exists(Path.Combine(folder.FullName, "Brisel.slnx"))) folder = folder.Parent;
        return folder?.FullName ?? Environment.CurrentDirectory;
    }
}
