using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A document's name, the folder to which it belongs, and the file that holds it.</summary>
internal readonly record struct Place(string Name, BatteryFolder Folder, string FilePath);

/// <summary>
/// What researchers make: by name in memory, one file each on the disk. Documents come in and are changed only through here,
/// and as copies, so that what is stored never depends on what an editor goes on doing.
/// </summary>
/// <typeparam name="T">A battery, or an assessment.</typeparam>
internal abstract class DocumentStore<T>(DocumentUpgrades upgrades) where T : class, IPropertyGroup
{
    private readonly OrderedDictionary<string, T> documents = [];

    public IReadOnlyList<string> Names => [.. documents.Keys];

    public T? Find(string name) => documents.GetValueOrDefault(name);

    /// <summary>Reads all files of a folder. One that is bad is set aside, and the others are read all the same.</summary>
    public void ReadFolder(BatteryFolder folder)
    {
        var files = DataManagement.GetDataFiles(DirectoryOf(folder), "*.json");
        foreach (var document in files.AsParallel().AsOrdered().Select(path => Read(path, folder)))
            if (document is not null) TakeIn(document);
    }

    /// <summary>Keeps a copy of a document, in memory and on the disk. When the disk fails, a dialog says so and nothing changes.</summary>
    /// <param name="replace">Whether it may take the place of another document with its name.</param>
    public SaveDataResult Save(T edited, bool replace)
    {
        var place = GetPlace(edited);
        Place? old = documents.TryGetValue(place.Name, out var stored) ? GetPlace(stored) : null;
        var isLocked = old is { Folder: not BatteryFolder.Custom };
        if (old is not null && !replace) return isLocked ? SaveDataResult.OverwriteLocked : SaveDataResult.OverwriteQuery;

        // What somebody changed is theirs, even when it began as a standard document.
        if (old is not null) place = place with { Folder = BatteryFolder.Custom };
        place = place with { FilePath = old is { } custom && !isLocked ? custom.FilePath : FilePath.NextAvailableFilePath(GetDesiredFilePath(place)) };
        var copy = Copy(edited, place);
        if (!Write(copy))
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, "Not saved",
                $"\"{place.Name}\" could not be saved. The disk may be full or protected. What was saved before is unchanged.");
            return SaveDataResult.None;
        }

        documents[place.Name] = copy;
        if (isLocked) DeleteFile(old!.Value.FilePath);
        return old is null ? SaveDataResult.SavedNew : SaveDataResult.Overwritten;
    }

    /// <returns>Whether the document was there and is gone.</returns>
    public bool Delete(string name) => Find(name) is { } document && DeleteFile(GetPlace(document).FilePath) && documents.Remove(name);

    /// <summary>Whether the stored document of this name, if there is one, differs from an edited one.</summary>
    public bool HasUnsavedChanges(T edited)
    {
        var place = GetPlace(edited);
        return Find(place.Name) is not { } stored || Text(stored) != Text(edited);

        // A document that was read from an older file lacks what an editor completes.
        string Text(T document)
        {
            var copy = Copy(document, place);
            copy.BuildPartialPropertyGroup();
            return copy.Serialize().ToJsonText();
        }
    }

    /// <summary>The name of a folder below the data folder.</summary>
    public abstract string DirectoryOf(BatteryFolder folder);

    protected abstract T Create(JsonObject data);

    protected abstract Place GetPlace(T document);

    protected abstract void SetPlace(T document, Place place);

    /// <summary>The name under which a document is read whose own name is taken, or null when it is to be set aside.</summary>
    protected abstract string? FindOtherName(Place place);

    private T? Read(string path, BatteryFolder folder)
    {
        T? document = null;
        FileReader.ReadJsonFile(path, data =>
        {
            var isOld = upgrades.Apply(data);
            document = Create(data);
            SetPlace(document, GetPlace(document) with { Folder = folder, FilePath = path });
            if (isOld) FileWriter.WriteJson(path, () => data);
        });
        return document;
    }

    private void TakeIn(T document)
    {
        var place = GetPlace(document);
        var isTaken = documents.ContainsKey(place.Name);
        if (isTaken)
        {
            if (FindOtherName(place) is not { } name) return;
            place = place with { Name = name };
        }

        // Standard files keep the names under which the next download replaces them.
        if (place.Folder == BatteryFolder.Custom) place = place with { FilePath = CorrectFileName(place) };
        SetPlace(document, place);
        documents.Add(place.Name, document);
        if (isTaken) Write(document);
    }

    /// <summary>Names a file after its document, unless another file has that name.</summary>
    private string CorrectFileName(Place place)
    {
        var desired = GetDesiredFilePath(place);
        if (desired == place.FilePath || File.Exists(desired)) return place.FilePath;
        Log.Warning($"{typeof(T).Name} \"{place.Name}\" is in a file of another name. \"{place.FilePath}\" becomes \"{desired}\".");
        return OnDisk(() => File.Move(place.FilePath, desired)) ? desired : place.FilePath;
    }

    /// <summary>The file that is named after a document.</summary>
    public string GetDesiredFilePath(Place place) => DataManagement.PathForDataFile(
        DirectoryOf(place.Folder), FilePath.SanitizeForFilename(place.Name.AddJsonExtension(), ' ', fallback: ""), create: true);

    private T Copy(T document, Place place)
    {
        var copy = Create(document.Serialize());
        SetPlace(copy, place);
        return copy;
    }

    private bool Write(T document) => FileWriter.WriteJson(GetPlace(document).FilePath, () =>
    {
        var data = document.Serialize();
        data[DocumentUpgrades.VersionKey] = upgrades.Version;
        return data;
    });

    private static bool DeleteFile(string path) => OnDisk(() => File.Delete(path));

    /// <returns>Whether it worked. If not, the log says why.</returns>
    private static bool OnDisk(Action act)
    {
        try
        {
            act();
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error("A stored file could not be moved or deleted.", failure);
            return false;
        }
    }
}
