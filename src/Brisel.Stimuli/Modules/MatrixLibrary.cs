using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Stimuli;

/// <summary>The problems of the matrix task: those that come with the program, or a laboratory's own.</summary>
public static class MatrixLibrary
{
    /// <summary>Goes up when the program brings other problems than before, or draws them in another way.</summary>
    private const int Version = 7;
    private const string VersionKey = "MRVersion";

    private static Module Module => ModuleLibrary.Get(ModuleType.MatrixReasoning);

    /// <summary>Brings the program's problems onto this device, if it has none or older ones. A laboratory's own ones stay.</summary>
    public static async Task Prepare()
    {
        var module = Module;
        var isUpToDate = PlayerData.GlobalData.GetInt(VersionKey, 0) >= Version && module.IsPresent;
        if (isUpToDate || module.FindOrigins().HasFlag(ModuleOrigins.Laboratory)) return;
        var installation = ModuleLibrary.Install(module).Task;
        await Work.Run(() => installation.GetAwaiter().GetResult());
        PlayerData.GlobalData.SetInt(VersionKey, Version);
    }

    /// <param name="name">The name of the file that lists the problems.</param>
    /// <exception cref="InvalidDataException">The file holds no problems, or one without a number.</exception>
    public static MatrixSet Load(string name) => new(name, Path.Combine(Module.Location, "MatrixReasoning"));

    /// <summary>One of the four pictures that the instructions show.</summary>
    public static Picture? LoadExample(int number) => Read(Path.Combine(Module.Location, "MRTutorial"), $"MR{number}");

    internal static Picture? Read(string folder, string name)
    {
        var path = Path.Combine(folder, FilePath.AsComponent($"{name}.png"));
        if (File.Exists(path)) return KnowledgeBuilderLibrary.Read(path);
        Log.Warning($"Skipping assetname: {name}");
        return null;
    }
}

/// <summary>
/// Problems in the order of their list, which names the picture of each and the right alternative, from 1. A picture holds the nine
/// cells, of which the last is to be filled, and beside them the eight alternatives.
/// </summary>
public sealed class MatrixSet
{
    // In pixels.
    private const int CellSize = 178;
    private const int Pitch = 190;

    private readonly string folder;
    private readonly OrderedDictionary<string, int> answers = [];

    internal MatrixSet(string name, string folder)
    {
        (Name, this.folder) = (name, folder);
        foreach (var line in File.ReadLines(Path.Combine(folder, name)).TakeWhile(line => line.Length > 0)) Read(line);
        if (answers.Count == 0) throw new InvalidDataException($"{name} lists no problems.");
    }

    public string Name { get; }

    public int Count => answers.Count;

    /// <summary>The right alternative, from 0.</summary>
    public int GetAnswer(int problem) => answers.GetAt(problem).Value;

    /// <summary>The problem's nine cells and its eight alternatives, both row by row. Without a picture there are none.</summary>
    public Picture[] LoadPictures(int problem)
    {
        using var picture = MatrixLibrary.Read(folder, answers.GetAt(problem).Key);
        if (picture is null) return [];
        return
        [
            .. Enumerable.Range(0, 9).Select(cell => picture.Cut(cell % 3 * Pitch, cell / 3 * Pitch, CellSize, CellSize)),
            // The alternatives on the right begin a pixel earlier than the pitch has it.
            .. Enumerable.Range(0, 8).Select(cell => picture.Cut(3 * Pitch + cell % 2 * (Pitch - 1), cell / 2 * Pitch, CellSize, CellSize)),
        ];
    }

    private void Read(string line)
    {
        if (line.Split(',') is not [var name, var number, ..])
        {
            Log.Error($"Invalid Line: {line}");
            return;
        }

        if (!int.TryParse(number, out var answer))
        {
            throw new InvalidDataException($"{Name} doesn't tell the right alternative of {name}: \"{number}\".");
        }

        if (answer is < 1 or > 8) Log.Error($"Invalid answer index: {answer - 1}");
        if (!answers.TryAdd(name, answer - 1)) Log.Error($"Asset listed twice: {name}");
    }
}
