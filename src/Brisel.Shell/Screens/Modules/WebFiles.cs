using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>Single files that tasks read from the web. Each is fetched once; those of the program itself need no network.</summary>
public static class WebFiles
{
    /// <summary>For settings that hold such an address.</summary>
    public const string FetchedOnce = "Each computer fetches it only once, so a file that has changed needs a new address.";

    private static readonly PerHost<DownloadCache> Cache =
        new(() => Engine.Current.Scenes.Lasting.Root.Add(new DownloadCache { OwnFiles = ModuleLibrary.Own.Files }));

    /// <summary>Whether a file needs no network any more.</summary>
    public static bool IsHere(string address) => Cache.Value.IsCached(address);

    /// <inheritdoc cref="DownloadCache.Forget"/>
    public static void Forget(string address) => Cache.Value.Forget(address);

    /// <summary>The file's content; a failure says why there is none.</summary>
    public static Task<byte[]> Get(string address)
    {
        var end = new TaskCompletionSource<byte[]>();
        Cache.Value.GetURL(address, end.SetResult, reason => end.SetException(new IOException(reason)));
        return end.Task;
    }
}
