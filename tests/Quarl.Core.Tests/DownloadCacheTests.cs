/*
 * Tests a download cache that keeps fetched files on disk, with an HTTP handler in place of the
 * network. Server counts requests and answers with the requested address, so a test sees both
 * whether the network was used and which file came back. Fetch turns the cache's two callbacks
 * into a task, and Get steps the host until that task ends. NewCache adds another cache over the
 * same folder and server, as a later run would have.
 */
using System.Net;
using System.Text;
using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Core.Tests;

public sealed class DownloadCacheTests : IDisposable
{
    private const string Address = "http://files.test/q/set1.json?v=3";
    private readonly HeadlessHost host = TestHost.Start();
    private readonly Server server = new();
    private DownloadCache cache;

    /// <summary>
    /// Done in the constructor because NewCache uses the host and the server, which the field
    /// initializers have made by then.
    /// </summary>
    public DownloadCacheTests() => cache = NewCache();

    private static string Folder => Path.Combine(Folders.Data, "DownloadCache");

    /// <summary>
    /// The index lies in the same folder. Its short name tells it from the cached files, whose
    /// names have more than 30 characters.
    /// </summary>
    private static string[] CachedFiles => [.. Directory.GetFiles(Folder).Where(path => Path.GetFileName(path).Length > 30)];

    public void Dispose() => host.Dispose();

    private sealed class Server : HttpMessageHandler
    {
        /// <summary>
        /// A field and not a property, since Interlocked needs a reference to it.
        /// </summary>
        public int Requests;

        public HttpStatusCode Answer { get; set; } = HttpStatusCode.OK;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            Interlocked.Increment(ref Requests);
            // Keeps the first request under way while a second caller asks for the same address.
            await Task.Delay(20, cancellation);
            return new HttpResponseMessage(Answer) { Content = new StringContent(request.RequestUri!.AbsoluteUri) };
        }
    }

    private DownloadCache NewCache() => host.Scenes.Active!.Root.Add(new DownloadCache { Network = new HttpClient(server) });

    /// <summary>
    /// Either callback completes the task, so a failure message arrives as the result, like file
    /// content. Even a cached file must not be delivered before GetURL returns.
    /// </summary>
    private Task<string> Fetch(string url)
    {
        var end = new TaskCompletionSource<string>();
        cache.GetURL(url, bytes => end.SetResult(Encoding.UTF8.GetString(bytes)), message => end.SetResult(message));
        Assert.False(end.Task.IsCompleted);
        return end.Task;
    }

    private string Get(string url)
    {
        var fetch = Fetch(url);
        host.Await(fetch);
        return fetch.Result;
    }

    [Fact]
    public void A_file_is_fetched_once_for_all_who_ask_and_for_later_runs()
    {
        var (one, other) = (Fetch(Address), Fetch(Address));
        host.Await(Task.WhenAll(one, other));
        Assert.Equal((Address, Address), (one.Result, other.Result));
        Assert.True(cache.IsCached(Address));
        Assert.EndsWith(".json", Assert.Single(CachedFiles));

        cache = NewCache();
        Assert.Equal(Address, Get(Address));
        // One request served two simultaneous callers and the new cache, which found the file on
        // disk.
        Assert.Equal(1, server.Requests);
        // The query belongs to the key: v=31 is a different file from v=3.
        Assert.False(cache.IsCached(Address + "1"));
    }

    [Fact]
    public void A_cached_file_that_has_gone_is_fetched_again()
    {
        Get(Address);
        // The cache still has an entry for the address, but must notice that its file is missing.
        File.Delete(CachedFiles.Single());
        Assert.Equal(Address, Get(Address));
        Assert.Equal(2, server.Requests);
    }

    [Fact]
    public void A_failure_says_why_and_caches_nothing()
    {
        server.Answer = HttpStatusCode.NotFound;
        var message = Get(Address);

        Assert.StartsWith($"Error downloading \"{Address}\": ", message);
        Assert.Contains("404", message);
        Assert.False(cache.IsCached(Address));
        // Not an absolute address, yet this too ends in the error callback instead of an
        // exception.
        Assert.StartsWith("Error downloading \"nowhere\": ", Get("nowhere"));
        server.Answer = HttpStatusCode.OK;
        // The earlier failure isn't remembered, so the same address is requested again.
        Assert.Equal(Address, Get(Address));
    }

    /// <summary>
    /// Dots in a folder name or in the query make no ending. Endings that are very long or hold an
    /// escaped slash are dropped, and the file is cached without one.
    /// </summary>
    [Theory]
    [InlineData("data", ""), InlineData("a.b/c", ""), InlineData("a.mp3?x=.y/z", ".mp3")]
    [InlineData("a.verylongtail", ""), InlineData("a.b%2Fc", "")]
    public void Only_plain_endings_are_kept(string path, string ending)
    {
        Get($"http://files.test/{path}");
        Assert.Equal(ending, Path.GetExtension(CachedFiles.Single()));
    }

    [Fact]
    public void A_damaged_index_is_set_aside()
    {
        // JSON that breaks off in the middle. The cache must still work, keep the damaged text
        // under another name and report the matter as a problem.
        File.WriteAllText(Path.Combine(Folder, "index.json"), "{\"mapping\":[{\"url\":");
        cache = NewCache();
        Get(Address);

        var aside = Assert.Single(Directory.GetFiles(Folder, "index.json.damaged*"));
        Assert.Equal("{\"mapping\":[{\"url\":", File.ReadAllText(aside));
        Assert.Contains("set aside", host.Problems[0].Message);
    }
}
