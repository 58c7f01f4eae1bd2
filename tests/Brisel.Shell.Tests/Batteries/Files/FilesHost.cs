/*
 * Gives the file tests a common base, which starts a TestShell for each test and disposes of it
 * afterwards. Paths are relative to the data folder, and PutBattery and OriginOf work as a pair to
 * trace a battery back to its file.
 */
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Brisel.Shell.Tests;

/// <summary>A shell with an empty data folder, and short ways to look at and fill it.</summary>
public abstract class FilesHost : IDisposable
{
    protected readonly TestShell shell = new();

    protected IEnumerable<string> Problems => shell.Host.Problems.Select(problem => problem.Message);

    public virtual void Dispose()
    {
        shell.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Tests write their paths with slashes, and splitting them lets Path.Combine use the separator
    /// of the platform.
    /// </summary>
    protected static string PathOf(string path) => Path.Combine([Folders.Data, .. path.Split('/')]);

    protected static bool Exists(string path) => File.Exists(PathOf(path));

    protected static JsonObject Read(string path) => JsonNode.Parse(File.ReadAllText(PathOf(path)))!.AsObject();

    protected static void Put(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(PathOf(path))!);
        File.WriteAllText(PathOf(path), text);
    }

    /// <summary>
    /// The path goes into the header of the only stage, where OriginOf finds it even after the file
    /// has been renamed. Name and path are inserted as they are, so they must not hold quotes or
    /// backslashes.
    /// </summary>
    protected static void PutBattery(string path, string name, int version = 9) =>
        Put(path, $$"""{"Type":"Custom","Name":"{{name}}","Stages":[{"Type":"Instruction","Header":"From {{path}}"}],"Version":{{version}}}""");

    /// <summary>The file from which a test's battery came.</summary>
    protected static string? OriginOf(string name) => (BatterySerialization.GetBattery(name)?.Stages[0] as InstructionsStageInfo)?.HeaderText;

    protected static BatteryInfo Battery(string name, string text = "Hello") => new(name, "", [new InstructionsStageInfo("Header", text)]);
}
