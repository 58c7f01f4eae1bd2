using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A document's name, the folder to which it belongs, and the file that holds it.</summary>
internal readonly record struct Place(string Name, BatteryFolder Folder, string FilePath);

/// <summary>
/// What researchers make: by name in memory, one file each on the disk. Documents are changed only through here, and come in as
/// copies, so that what is stored never depends on what an editor goes on doing.
/// </summary>
/// <param name="kind">What a document is called in messages.</param>
internal abstract class DocumentStore<T>(string kind, DocumentUpgrades upgrades) where T : class, IPropertyGroup
{
    private const string NameKey = "Name";

    /// <summary>Where the program has its own documents, by the names of their files.</summary>
    private static readonly PerHost<ConcurrentDictionary<string, string>> Originals = new(() => new());

    private readonly OrderedDictionary<string, Entry> entries = [];

    public IReadOnlyList<string> Names => [.. entries.Keys];

    /// <summary>Reads all files of a folder. One that is bad is set aside, and the others are read all the same.</summary>
    public void ReadFolder(BatteryFolder folder)
    {
        var files = DataManagement.GetDataFiles(DirectoryOf(folder), "*.json").AsParallel().AsOrdered().Select(path => Read(path, folder));
        var sameNames = files.ToArray().OfType<(Place Place, JsonObject Data)>().GroupBy(file => file.Place.Name);
        // Copies come last, so that the new names that they get are nobody else's.
        foreach (var (_, (place, data)) in sameNames.SelectMany(same => same.OrderBy(file => GetRank(file.Place)).Index()).OrderBy(file => file.Index))
        {
            TakeIn(place, data);
        }
    }

    /// <summary>
    /// Puts documents that come with the program among the standard ones: each one once, and again when a newer program brings it
    /// changed. What somebody has deleted or replaced stays so, also when the replacement comes from another device; what is damaged is
    /// there again at once.
    /// </summary>
    /// <param name="folder">A folder of files as the app stores them.</param>
    /// <param name="mark">Under which name the device remembers what it has got.</param>
    /// <returns>The names of those that are new on this device. They can be read from now on.</returns>
    public IReadOnlyList<string> Install(string folder, string mark)
    {
        List<string> added = [];
        var installed = Engine.Current.Preferences;
        var replaced = FindReplaced();
        foreach (var path in Directory.GetFiles(folder, "*.json"))
        {
            var content = File.ReadAllBytes(path);
            var fileName = Path.GetFileName(path);
            Originals.Value[fileName] = path;
            var (key, version) = ($"{mark} {fileName}", Convert.ToHexString(SHA256.HashData(content)));
            var name = NameOf(StrictJson.Parse(content));
            var place = DataManagement.PathForDataFile(DirectoryOf(BatteryFolder.Standard), fileName, create: true);
            if (replaced.Contains(name))
            {
                DeleteFile(place);
                continue;
            }
            if (installed.Get(key, "") == version) continue;

            if (ReadName(place) != name) added.Add(name);
            DurableFile.Replace(place, file => file.Write(content));
            installed.Set(key, version);
        }
        return added;
    }

    /// <summary>The names that a folder's files give their documents, before anything is read.</summary>
    public IEnumerable<string> ReadNames(BatteryFolder folder) =>
        DataManagement.GetDataFiles(DirectoryOf(folder), "*.json").AsParallel().Select(ReadName);

    /// <summary>The names that no standard document may have: beside it, somebody's own would lose its name.</summary>
    public HashSet<string> FindReplaced() => [.. ReadNames(BatteryFolder.Custom)];

    public bool Contains(string name) => entries.ContainsKey(name);

    /// <summary>The document of this name. It stays the same object until it is replaced.</summary>
    public T? Find(string name)
    {
        if (!entries.TryGetValue(name, out var entry)) return null;
        try
        {
            return entry.Document.Value;
        }
        catch (Exception failure)
        {
            Log.Error($"Error parsing file at {entry.Place.FilePath}: {failure.Message}");
            entries.Remove(name);
            var (_, folder, path) = entry.Place;
            if (!SetAside(path, folder, failure) || Read(path, folder) is not var (place, data)) return null;
            TakeIn(place, data);
            return Find(name);
        }
    }

    /// <summary>Keeps a copy of a document, in memory and on the disk. When the disk fails, a dialog says so and nothing changes.</summary>
    /// <param name="replace">Whether it may take the place of another document with its name.</param>
    public SaveDataResult Save(T edited, bool replace)
    {
        var place = GetPlace(edited);
        var old = entries.GetValueOrDefault(place.Name)?.Place;
        var isLocked = old is { Folder: not BatteryFolder.Custom };
        if (old is not null && !replace) return isLocked ? SaveDataResult.OverwriteLocked : SaveDataResult.OverwriteQuery;

        // A standard document that somebody has changed is kept among the custom ones, where no download replaces it.
        if (old is not null) place = place with { Folder = BatteryFolder.Custom };
        place = place with { FilePath = old is { } custom && !isLocked ? custom.FilePath : FilePath.NextAvailableFilePath(GetDesiredFilePath(place)) };
        var data = edited.Serialize();
        data[DocumentUpgrades.VersionKey] = upgrades.Version;
        if (!FileWriter.WriteJson(place.FilePath, () => data))
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Not saved",
                $"\"{place.Name}\" could not be saved. The disk may be full or protected, or the name too long. What was saved before is unchanged.");
            return SaveDataResult.None;
        }

        entries[place.Name] = new(place, new(() => Create(data, place)));
        if (isLocked) DeleteFile(old!.Value.FilePath);
        return old is null ? SaveDataResult.SavedNew : SaveDataResult.Overwritten;
    }

    /// <returns>Whether the document was there and is gone.</returns>
    public bool Delete(string name) =>
        entries.TryGetValue(name, out var entry) && DeleteFile(entry.Place.FilePath) && entries.Remove(name);

    /// <summary>Whether the stored document of this name, if there is one, differs from an edited one.</summary>
    public bool HasUnsavedChanges(T edited)
    {
        var place = GetPlace(edited);
        return Find(place.Name) is not { } stored || Text(stored) != Text(edited);

        // An older file lacks settings that the editor has completed meanwhile. They don't count as a change.
        string Text(T document)
        {
            var copy = Create(document.Serialize(), place);
            copy.BuildPartialPropertyGroup();
            return copy.Serialize().ToJsonText();
        }
    }

    /// <summary>The name that a file gives its document.</summary>
    public static string NameOf(JsonNode? data) => data?[NameKey].ToText() ?? "";

    /// <summary>The name of a folder below the data folder.</summary>
    public abstract string DirectoryOf(BatteryFolder folder);

    /// <summary>The file that is named after a document.</summary>
    public string GetDesiredFilePath(Place place) => DataManagement.PathForDataFile(
        DirectoryOf(place.Folder), FilePath.AsComponent(FilePath.SanitizeForFilename(place.Name.AddJsonExtension(), ' ', fallback: "")), create: true);

    protected abstract T Create(JsonObject data, Place place);

    protected abstract Place GetPlace(T document);

    /// <summary>The name under which a document is read whose own name is taken, or null when it is to be set aside.</summary>
    protected abstract string? FindOtherName(Place place);

    /// <returns>An empty text for a bad file, and for none. Whoever reads a bad one says what is wrong.</returns>
    public static string ReadName(string path)
    {
        try
        {
            return File.Exists(path) ? NameOf(StrictJson.Parse(File.ReadAllText(path))) : "";
        }
        catch (Exception)
        {
            return "";
        }
    }

    private (Place Place, JsonObject Data)? Read(string path, BatteryFolder folder)
    {
        (Place, JsonObject)? file = null;
        FileReader.ReadJsonFile(path, data =>
        {
            if (upgrades.Apply(data)) FileWriter.WriteJson(path, () => data);
            file = (new(NameOf(data), folder, path), data);
        }, overrideExceptionHandling: (_, failure) =>
        {
            if (!FileReader.IsDiskFailure(failure) && SetAside(path, folder, failure)) file = Read(path, folder);
        });
        return file;
    }

    /// <summary>Sets a bad file aside. The program's own takes its place, but not twice: it may be the bad one.</summary>
    /// <returns>Whether there is another file now.</returns>
    private bool SetAside(string path, BatteryFolder folder, Exception failure)
    {
        string? original = null;
        var isOwn = folder == BatteryFolder.Standard && Originals.Value.TryRemove(Path.GetFileName(path), out original);
        FileReader.HandleException(path, failure, isOwn ? "It was installed anew." : $"This {kind.ToLowerInvariant()} is missing.", original);
        return isOwn;
    }

    /// <summary>
    /// Of several files with one name, that with the lowest rank keeps it: the one that the store would call so, or else that with the
    /// shortest name. A copy that somebody has made beside it, such as "Part (1).json", is longer.
    /// </summary>
    private int GetRank(Place place) => place.FilePath == GetDesiredFilePath(place) ? 0 : place.FilePath.Length;

    private void TakeIn(Place place, JsonObject data)
    {
        var isTaken = Contains(place.Name);
        if (isTaken)
        {
            if (FindOtherName(place) is not { } name) return;
            place = place with { Name = name };
        }

        // Standard files keep the names under which the next download replaces them.
        if (place.Folder == BatteryFolder.Custom) place = place with { FilePath = CorrectFileName(place) };
        if (isTaken)
        {
            data[NameKey] = place.Name;
            FileWriter.WriteJson(place.FilePath, () => data);
        }
        entries.Add(place.Name, new(place, new(() => Create(data, place))));
    }

    /// <summary>Names a file after its document, unless another file has that name.</summary>
    private string CorrectFileName(Place place)
    {
        var desired = GetDesiredFilePath(place);
        if (desired == place.FilePath || File.Exists(desired)) return place.FilePath;
        if (!OnDisk(() => File.Move(place.FilePath, desired))) return place.FilePath;
        Log.Warning($"{kind} Name/Path Mismatch, corrected: \"{place.FilePath}\" to \"{desired}\"");
        return desired;
    }

    private static bool DeleteFile(string path) => OnDisk(() => File.Delete(path));

    /// <returns>Whether it worked. If not, the log says why.</returns>
    private static bool OnDisk(Action act)
    {
        try
        {
            act();
            return true;
        }
        catch (Exception failure) when (FileReader.IsDiskFailure(failure))
        {
            Log.Error("A stored file could not be moved or deleted.", failure);
            return false;
        }
    }

    /// <param name="Document">Built when somebody asks for it, because building a thousand batteries would hold up the start.</param>
    private sealed record Entry(Place Place, Lazy<T> Document);
}
