using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Quarl.Extensions;
using Quarl.Host;

namespace Quarl.Utility;

/// <summary>Fetches files from the network once, and from then on from the device.</summary>
public sealed partial class DownloadCache : Component
{
    /// <summary>A large file on a slow network takes as long as it takes.</summary>
    private static readonly HttpClient SharedNetwork = new(new SocketsHttpHandler { ConnectTimeout = TimeSpan.FromSeconds(30) })
    {
        Timeout = Timeout.InfiniteTimeSpan,
        // An endless answer ends here, before it fills the memory.
        MaxResponseContentBufferSize = 1 << 28,
    };

    private readonly Dictionary<string, string> urlToCachedPathMap = [];
    private readonly Dictionary<string, Task<byte[]>> downloads = [];
    private readonly CancellationTokenSource ended = new();
    private string path = "";
    private string indexPath = "";

    public string CacheFolderName { get; init; } = "DownloadCache";

    public HttpClient Network { get; init; } = SharedNetwork;

    /// <summary>What the program brings along, by the addresses under which it is asked for.</summary>
    public IReadOnlyDictionary<string, Func<byte[]>> OwnFiles { get; init; } = new Dictionary<string, Func<byte[]>>();

    /// <summary>Whether a file needs no network any more. Addresses must be the same to the letter.</summary>
    public bool IsCached(string url) => urlToCachedPathMap.ContainsKey(url) || OwnFiles.ContainsKey(url);

    /// <summary>Lets a file be fetched anew, for instance because it turned out to be unreadable.</summary>
    public void Forget(string url)
    {
        if (urlToCachedPathMap.Remove(url)) WriteIndexJson();
    }

    /// <summary>Hands over the file, or the reason why there is none, in a later frame.</summary>
    public void GetURL(string url, Action<byte[]> successAction, Action<string> failAction) =>
        Run(Fetch(url, successAction, failAction));

    /// <summary>Adds the entries of an index to those that are known.</summary>
    public void ApplyIndexJson(JsonObject rootObject)
    {
        foreach (var entry in (rootObject["mapping"] as JsonArray ?? []).OfType<JsonObject>())
        {
            var (url, file) = (entry["url"].ToText(), entry["file"].ToText());
            if (string.IsNullOrWhiteSpace(url) || string.IsNullOrWhiteSpace(file) || Path.GetFileName(file) != file) continue;
            urlToCachedPathMap[url] = file;
        }
    }

    public void WriteIndexJson()
    {
        var mapping = urlToCachedPathMap.ConvertToJsonArray(entry => new JsonObject { ["url"] = entry.Key, ["file"] = entry.Value });
        try
        {
            DurableFile.Replace(indexPath, new JsonObject { ["mapping"] = mapping }.ToJsonString());
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error("The index of the download cache could not be written.", exception);
        }
    }

    protected override void OnCreated()
    {
        path = Directory.CreateDirectory(Path.Combine(Folders.Data, CacheFolderName)).FullName;
        indexPath = Path.Combine(path, "index.json");
        if (!File.Exists(indexPath)) return;
        try
        {
            ApplyIndexJson(StrictJson.Parse(File.ReadAllText(indexPath)) as JsonObject
                ?? throw new JsonException("The file holds no object."));
        }
        catch (Exception exception)
        {
            var aside = DurableFile.SetAside(indexPath, "What batteries need from the network is downloaded again.");
            Log.Error($"The index of the download cache could not be read. It was set aside as {Path.GetFileName(aside)}.", exception);
        }
    }

    protected override void OnDestroyed() => ended.Cancel();

    private IEnumerator<Wait?> Fetch(string url, Action<byte[]> successAction, Action<string> failAction)
    {
        if ((OwnFiles.GetValueOrDefault(url) ?? FindCached(url)) is { } read)
        {
            var reading = Work.Run(read);
            yield return Wait.Until(() => reading.IsCompleted);
            if (reading.IsCompletedSuccessfully) successAction(reading.Result);
            else failAction(reading.Exception!.InnerException!.Message);
            yield break;
        }

        // Whoever asks for a file that is on its way waits for the same download.
        if (!downloads.TryGetValue(url, out var download)) downloads.Add(url, download = Download(url));
        yield return Wait.Until(() => download.IsCompleted);
        if (downloads.GetValueOrDefault(url) == download) downloads.Remove(url);
        byte[] bytes;
        try
        {
            bytes = download.GetAwaiter().GetResult();
        }
        catch (Exception exception)
        {
            var message = $"Error downloading \"{url}\"{(exception.Message == "" ? "." : $": {exception.Message}")}";
            failAction(message);
            Log.Error(message);
            yield break;
        }
        successAction(bytes);
    }

    /// <summary>What reads the cached file. One that somebody has deleted is fetched again.</summary>
    private Func<byte[]>? FindCached(string url) =>
        urlToCachedPathMap.TryGetValue(url, out var file) && Path.Combine(path, file) is var cached && File.Exists(cached)
            ? () => File.ReadAllBytes(cached)
            : null;

    private async Task<byte[]> Download(string url)
    {
        var bytes = await Network.GetByteArrayAsync(url, ended.Token);
        var file = Guid.NewGuid() + FileEnding.Match(url.Split('?')[0]).Value;
        try
        {
            await Work.Run(() => DurableFile.Replace(Path.Combine(path, file), stream => stream.Write(bytes)));
            urlToCachedPathMap[url] = file;
            WriteIndexJson();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Caching file failed: {exception.Message}");
        }
        return bytes;
    }

    /// <summary>Anything longer or stranger is no ending but part of some address.</summary>
    [GeneratedRegex(@"\.[0-9A-Za-z]{1,8}\z")]
    private static partial Regex FileEnding { get; }
}
