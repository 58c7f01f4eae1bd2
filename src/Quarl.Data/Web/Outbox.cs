using System.Text;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;
using Quarl.IO.Logging;
using Quarl.Utility;

namespace Quarl.Web;

/// <summary>
/// Records for a server that may not be there now. Each is a file of lines, which grows as long as something happens, and stays until
/// the server has taken it. One that a crash has ended is sent as far as it came.
/// </summary>
/// <param name="folder">Where they lie in the data folder.</param>
/// <param name="build">Makes one record of the first line and the others, on another thread.</param>
/// <param name="send">
/// Offers a record to the server under its key, which stays the same however often that happens. Tells why the server hasn't taken it;
/// nothing when it has.
/// </param>
public sealed class Outbox(string folder, Func<JsonObject, JsonArray, JsonObject> build, Func<string, JsonObject, Task<string>> send)
{
    private static readonly PerHost<List<Outbox>> ShownBoxes = new(() => []);

    /// <summary>Those whose waiting records are told to whoever looks after the device.</summary>
    public static IReadOnlyList<Outbox> Shown => ShownBoxes.Value;

    /// <summary>What one of its records is called.</summary>
    public string Kind { get; init; } = "record";

    private string[] Files => DataManagement.DataDirectoryExists(folder)
        ? [.. DataManagement.GetDataFiles(folder, searchOption: SearchOption.AllDirectories).Where(path => path.HasJsonsExtension() || path.HasJsonExtension())]
        : [];

    /// <summary>Tells whoever looks after the device what waits here.</summary>
    public void Show()
    {
        if (!ShownBoxes.Value.Contains(this)) ShownBoxes.Value.Add(this);
    }

    /// <param name="owner">The logging name of whom it is about.</param>
    public Entry Begin(string owner)
    {
        var place = LogDirectories.SafeCombine(DataManagement.PathForDataDirectory(folder), owner);
        return new(Path.Combine(place, Guid.NewGuid() + FileExtensions.JSONS));
    }

    public Task<WaitingLogs> FindWaitingAsync() => DiskWork.Run(() => WaitingLogs.Among(Files) with { Kind = Kind });

    /// <summary>Offers every finished record to the server. What is on its way already goes on, and holds up nothing here.</summary>
    /// <param name="ended">One that finishes now.</param>
    /// <param name="others">False leaves all others for later: to read many could cost a task a frame.</param>
    /// <returns>The keys of those that the server has taken.</returns>
    public async Task<IReadOnlyList<string>> SendAsync(Entry? ended = null, bool others = true)
    {
        if (ended is not null) await DiskWork.Write(ended.Finish);
        var hasNews = ended is not null;
        var taken = new List<string>();
        foreach (var path in others ? Files : ended is null ? [] : [ended.FilePath])
        {
            if (!ReservedFiles.ReserveFile(path)) continue;

            try
            {
                // Another call may have sent it since the files were listed.
                if (!File.Exists(path)) continue;
                var problem = await OfferAsync(path);
                // Without a network a hundred records have one problem.
                if (WaitingLogs.Note(path, problem)) Log.Warning($"The {Kind} {path} stays here: {problem}");
                else if (problem is null) taken.Add(KeyOf(path));
                // Even what stays for the same reason as before is no longer on its way.
                hasNews = true;
            }
            finally
            {
                ReservedFiles.UnReserveFile(path);
            }
        }

        if (hasNews) WaitingLogs.TellChanged();
        return taken;
    }

    /// <summary>Drops whatever the server hasn't got.</summary>
    public async Task ClearAsync()
    {
        await DiskWork.Run(() => Array.ForEach(Files, File.Delete));
        WaitingLogs.TellChanged();
    }

    private static string KeyOf(string path) => Path.GetFileNameWithoutExtension(path);

    /// <returns>Why the record stays here; null when it has gone.</returns>
    private async Task<string?> OfferAsync(string path)
    {
        try
        {
            if (await DiskWork.Run(() => Read(path)) is { } record && await send(KeyOf(path), record) is { Length: > 0 } problem) return problem;
            File.Delete(path);
            return null;
        }
        catch (Exception failure)
        {
            return failure.Message;
        }
    }

    /// <summary>Earlier versions kept some records as one document.</summary>
    /// <returns>Null when a crash came before the first line was whole.</returns>
    private JsonObject? Read(string path)
    {
        if (path.HasJsonExtension()) return StrictJson.Parse(File.ReadAllText(path))!.AsObject();
        var text = File.ReadAllText(path);
        if (!text.Contains('\n')) return null;
        var lines = JsonLogger.ConvertReadableJsonLines(text.TrimEnd('\n').Split('\n'), out var unreadable);
        if (unreadable > 0) Log.Warning($"{unreadable} lines of the {Kind} {path} can't be read. It is sent without them.");
        return build(lines[QuarlToJson.RequiredFields.MetaData]!.AsObject(), lines[QuarlToJson.RequiredFields.Data]!.AsArray());
    }

    /// <summary>A record that still grows. Each line is in its file as soon as it is added; the first stands for itself.</summary>
    public sealed class Entry
    {
        /// <summary>What was added while the file couldn't be opened.</summary>
        private readonly StringBuilder unplaced = new();
        private LogFile? file;

        internal Entry(string path)
        {
            FilePath = path;
            ReservedFiles.ReserveFile(path);
        }

        /// <summary>Stays the same until the server has taken the record.</summary>
        public string Key => KeyOf(FilePath);

        internal string FilePath { get; }

        /// <summary>What the disk doesn't take now is written with the next line: whoever plays has nothing to do with it.</summary>
        public void Add(JsonObject line)
        {
            unplaced.Append(line.ToJsonText()).Append('\n');
            try
            {
                Place();
            }
            catch (Exception failure) when (FileReader.IsDiskFailure(failure))
            {
                Log.Error($"A record for a server waits for the disk to take it: {failure.Message}");
            }
        }

        /// <summary>Leaves the file to be sent. When the disk doesn't take all of it, this throws and can be called again.</summary>
        internal void Finish()
        {
            if (unplaced.Length > 0) Place();
            file?.End();
            file?.Close();
            ReservedFiles.UnReserveFile(FilePath);
        }

        private void Place()
        {
            file ??= new(FilePath);
            var text = $"{unplaced}";
            unplaced.Clear();
            file.Append(text, buffered: false);
        }
    }
}
