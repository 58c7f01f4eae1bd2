using System.Net.Http.Headers;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using System.Text.Json;
using Quarl.Host;

namespace Quarl.Web;

/// <summary>What to ask of a server. Sending it again sends the same.</summary>
internal sealed record HttpExchange(HttpMethod Method, string Url, IReadOnlyDictionary<string, string>? Headers)
{
    /// <summary>In bytes. No study needs as much, and every device has room for it.</summary>
    public const long LargestUsualAnswer = 1 << 28;

    /// <summary>
    /// For requests with a body or headers, which are meant for one host alone. A redirection would take a key to another,
    /// and turn an upload into a visit to some page, whose "OK" looks like a delivery.
    /// </summary>
    private static readonly HttpClient Direct = CreateClient(followsRedirections: false);

    /// <summary>For plain downloads.</summary>
    private static readonly HttpClient Following = CreateClient(followsRedirections: true);

    public string? Body { get; init; }

    public string? ContentType { get; init; }

    /// <summary>0: as long as it takes.</summary>
    public int TimeoutInSeconds { get; init; }

    /// <summary>In bytes. An answer that is longer, and read into memory, is broken off and counts as none.</summary>
    public long LargestAnswer { get; init; } = LargestUsualAnswer;

    /// <summary>Where to keep the answer's body, instead of in memory. The file is there only when it is whole.</summary>
    public string? FilePath { get; init; }

    /// <summary>
    /// Sends the request and takes the answer in, on worker threads. Only a cancelled <paramref name="abort"/> throws.
    /// </summary>
    /// <param name="abort">Breaks the exchange off.</param>
    /// <param name="progress">Told the received share of the body, on any thread.</param>
    public async Task<HttpAnswer> SendAsync(CancellationToken abort = default, Action<float>? progress = null)
    {
        var sent = Body is null ? [] : Encoding.UTF8.GetBytes(Body);
        if (!Uri.TryCreate(Url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https"))
        {
            return new(0, "No server address is set.", TransportResult.ConnectionError, [], sent);
        }

        long status = 0;
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(abort);
        if (TimeoutInSeconds > 0) limit.CancelAfter(TimeSpan.FromSeconds(TimeoutInSeconds));

        try
        {
            using var request = CreateRequest(sent);
            var client = Body is null && Headers is null or { Count: 0 } ? Following : Direct;
            using var response =
                await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, limit.Token).ConfigureAwait(false);
            status = (long)response.StatusCode;
            var body = await TakeBodyAsync(response, progress, limit.Token).ConfigureAwait(false);
            if (response.IsSuccessStatusCode) return new(status, "", TransportResult.Success, body, sent);

            body = Encoding.Latin1.GetBytes(HideKeys(Encoding.Latin1.GetString(body)));
            return new(status, HideKeys($"HTTP/{response.Version} {status} {response.ReasonPhrase}"), TransportResult.ProtocolError, body, sent);
        }
        catch (OperationCanceledException) when (!abort.IsCancellationRequested)
        {
            // Without a limit that has passed, it is the connection that took too long.
            return new(status, "Request timeout", TransportResult.ConnectionError, [], sent) { FoundNoServer = !limit.IsCancellationRequested };
        }
        catch (Exception failure) when (failure is HttpRequestException or IOException)
        {
            return new(status, ReasonOf(failure), TransportResult.ConnectionError, [], sent)
            {
                FoundNoServer = failure is HttpRequestException
                {
                    HttpRequestError: HttpRequestError.NameResolutionError or HttpRequestError.ConnectionError
                        or HttpRequestError.SecureConnectionError or HttpRequestError.ProxyTunnelError,
                },
            };
        }
    }

    /// <summary>Only the innermost exception knows what is wrong with a certificate. Where an outer one says the same, it also names the host.</summary>
    private static string ReasonOf(Exception failure)
    {
        var reason = failure.GetBaseException().Message;
        if (reason.Contains(nameof(X509ChainStatusFlags.NotTimeValid))) return $"{reason.TrimEnd('.')}. Is this device's clock right?";
        return failure.Message.Contains(reason) ? failure.Message : reason;
    }

    private static HttpClient CreateClient(bool followsRedirections) => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = followsRedirections,
        ConnectTimeout = TimeSpan.FromSeconds(30),
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        // One participant's cookies must not vouch for the next.
        UseCookies = false,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>Some servers repeat the request when they refuse it, and what they say is logged and shown. Nobody should find a key there.</summary>
    private string HideKeys(string said)
    {
        foreach (var (name, value) in Headers ?? new Dictionary<string, string>())
        {
            // After the name of its kind, as in "Bearer …".
            var key = value.Split(' ')[^1];
            if (name == "Content-Type" || key.Length == 0) continue;
            foreach (var written in (string[])[key, key.Encode(), JsonEncodedText.Encode(key).Value]) said = said.Replace(written, "***");
        }
        return said;
    }

    private HttpRequestMessage CreateRequest(byte[] sent)
    {
        var request = new HttpRequestMessage(Method, Url);
        if (Body is not null) request.Content = new ByteArrayContent(sent);
        if (ContentType is not null) request.Content!.Headers.ContentType = MediaTypeHeaderValue.Parse(ContentType);

        foreach (var (name, value) in Headers ?? new Dictionary<string, string>())
        {
            if (request.Headers.TryAddWithoutValidation(name, value)) continue;

            // Headers such as Content-Type belong to a body, even where a GET has none.
            request.Content ??= new ByteArrayContent([]);
            request.Content.Headers.Remove(name);
            request.Content.Headers.TryAddWithoutValidation(name, value);
        }

        return request;
    }

    private async Task<byte[]> TakeBodyAsync(HttpResponseMessage response, Action<float>? progress, CancellationToken cancel)
    {
        await using var body = await response.Content.ReadAsStreamAsync(cancel).ConfigureAwait(false);
        var length = response.Content.Headers.ContentLength;
        if (FilePath is null || !response.IsSuccessStatusCode)
        {
            var memory = new MemoryStream();
            await CopyAsync(body, memory, LargestAnswer, length, progress, cancel).ConfigureAwait(false);
            return memory.ToArray();
        }

        var unfinished = FilePath + ".new";
        try
        {
            await using (var file = File.Create(unfinished))
                await CopyAsync(body, file, long.MaxValue, length, progress, cancel).ConfigureAwait(false);
            DurableFile.Rename(() => File.Move(unfinished, FilePath, overwrite: true));
            return [];
        }
        catch
        {
            File.Delete(unfinished);
            throw;
        }
    }

    private static async Task CopyAsync(Stream from, Stream to, long most, long? length, Action<float>? progress, CancellationToken cancel)
    {
        var buffer = new byte[1 << 16];
        long copied = 0;
        while (await from.ReadAsync(buffer, cancel).ConfigureAwait(false) is var read and > 0)
        {
            await to.WriteAsync(buffer.AsMemory(0, read), cancel).ConfigureAwait(false);
            copied += read;
            if (copied > most) throw new IOException("The answer is too long.");
            if (length > 0) progress?.Invoke((float)copied / length.Value);
        }
    }
}
