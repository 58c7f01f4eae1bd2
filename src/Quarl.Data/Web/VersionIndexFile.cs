using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>One file of a study and the version that the device has.</summary>
public sealed class VersionIndexFileEntry(string filename, int fileVersion)
{
    public string Filename = filename;
    public int FileVersion = fileVersion;
}

/// <summary>Which versions of a study's files the device has.</summary>
public sealed class VersionIndexFile
{
    public string Filename;
    public string LastDateModified;
    public string ArchivePrefix;
    public List<VersionIndexFileEntry> Files;
    private VersionIndexFile? previousFile;

    public VersionIndexFile(string filename, string archivePrefix, DateTime lastDateModified, IEnumerable<VersionIndexFileEntry> files)
    {
        Filename = filename;
        ArchivePrefix = archivePrefix;
        LastDateModified = lastDateModified.ToString("o");
        Files = [.. files];
    }

    public VersionIndexFile(JsonObject json)
    {
        Filename = json["Filename"].ToText() ?? "";
        ArchivePrefix = json["ArchivePrefix"].ToText() ?? "";
        LastDateModified = json["LastDateModified"].ToText() ?? DateTime.MinValue.ToString("o");
        Files = json.TryGetArray("Files").JsonArrayToList(
            file => new VersionIndexFileEntry((string)file!["Filename"]!, file["FileVersion"].ToInteger()));
    }

    public JsonObject ToJson() => new()
    {
        ["Filename"] = Filename,
        ["LastDateModified"] = LastDateModified,
        ["ArchivePrefix"] = ArchivePrefix,
        ["Files"] = JsonUtility.ToJsonArray(
            Files, file => new JsonObject { ["Filename"] = file.Filename, ["FileVersion"] = file.FileVersion }),
    };

    /// <summary>Sets the state that <see cref="RevertFile"/> returns to.</summary>
    public void SetPreviousFile(VersionIndexFile previousFile) => this.previousFile = previousFile;

    /// <summary>Adds the files of another index and raises versions to its own, never lowers them.</summary>
    public void UpdateFile(VersionIndexFile inputFile)
    {
        Dictionary<string, VersionIndexFileEntry> known = Files.ToDictionary(file => file.Filename);
        previousFile = new(ToJson());
        foreach (var file in inputFile.Files)
        {
            if (known.TryGetValue(file.Filename, out var own)) own.FileVersion = Math.Max(own.FileVersion, file.FileVersion);
            else Files.Add(new(file.Filename, file.FileVersion));
        }

        LastDateModified = Time.UtcNow.UtcDateTime.ToString("o");
    }

    /// <summary>Returns to the state before the last update, also in the index's file.</summary>
    public void RevertFile(string filepath)
    {
        if (previousFile is null) return;

        (Filename, LastDateModified, ArchivePrefix, Files) =
            (previousFile.Filename, previousFile.LastDateModified, previousFile.ArchivePrefix, previousFile.Files);
        DurableFile.Replace(filepath, ToJson().ToJsonText());
    }
}

/// <param name="IndexFileB64">The server's index in Base64.</param>
/// <param name="ShouldDownloadNewFiles">Whether it lists anything new.</param>
public sealed record CheckVersionIndexFileResponse(string IndexFileB64, bool ShouldDownloadNewFiles);

/// <summary>A file of a study as the server sends it.</summary>
public sealed record VersionedFileLambdaResponse(string FileName, string FileData, bool IsNewVersion);

/// <summary>Files for the store, in one request.</summary>
public sealed record UploadFilesRequest(string Game, UploadFilesData[] Files);

public sealed record UploadFilesData(string Prefix, string Data);
