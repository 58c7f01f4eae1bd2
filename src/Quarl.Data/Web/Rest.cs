/*
 * Turns calls for GET, POST, PUT and PATCH into HttpExchange values, sends them and wraps each
 * HttpAnswer for the caller. Download and Upload describe an exchange; Get, Post and Put then send
 * it and keep count of what is running, while PATCH is sent directly and counted nowhere. GETs may
 * also pass through GetRepeatedly, which tries again, and GetOrThrow, which turns spent retries
 * into an exception. The methods that return nothing hand the outcome to a callback, the others to
 * whoever awaits them. The state shared by all callers is the semaphore for GETs and the two
 * counters for POSTs and PUTs.
 */
using System.Net;

namespace Quarl.Web.Utility;

/// <summary>
/// The app's road to HTTP. Callbacks come on the thread that asked, which is the main thread, and awaiting code goes on
/// there. An error of the server or the line is an answer like any other; only spent retries and broken-off requests throw.
/// </summary>
public static class Rest
{
    /// <summary>So many GETs may be on the line at once; more wait their turn.</summary>
    private const int MaxNumActiveGets = 20;

    /// <summary>
    /// Has no upper bound of its own, so each Release has to match one wait that succeeded; a
    /// surplus one would raise the limit for good.
    /// </summary>
    private static readonly SemaphoreSlim GetPlaces = new(MaxNumActiveGets);
    /// <summary>
    /// The pause between two looks at the progress of an exchange, which makes for about 33 reports
    /// a second at most.
    /// </summary>
    private static readonly TimeSpan ProgressInterval = TimeSpan.FromMilliseconds(30);
    /// <summary>
    /// Changed only through Interlocked, because requests may begin and end on different threads at
    /// once.
    /// </summary>
    private static int numActivePosts;
    private static int numActivePuts;

    /// <summary>
    /// Derived from the free places: with 15 of 20 left, 5 GETs are running. Those that still wait
    /// for a place aren't counted.
    /// </summary>
    public static int GetNumActiveGets => MaxNumActiveGets - GetPlaces.CurrentCount;

    public static int GetNumActivePosts => numActivePosts;

    public static int GetNumActivePuts => numActivePuts;

    /// <summary>
    /// Tries once, so an error reaches the callback as an answer. Without a callback the request is
    /// sent all the same and its answer dropped.
    /// </summary>
    public static void GetRequest(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        Action<WebRequestResponseWithHandler>? callBack = null,
        int timeoutInSeconds = 0,
        IReadOnlyDictionary<string, IConvertible>? queryParams = null) =>
        Get(Download(url, headers, timeoutInSeconds, queryParams)).Deliver(answer => callBack?.Invoke(new(answer)));

    public static void GetRequestWithBody(
        string url,
        string content,
        IReadOnlyDictionary<string, string>? headers,
        Action<WebRequestResponseWithHandler>? callBack = null,
        int timeoutInSeconds = 0,
        IReadOnlyDictionary<string, IConvertible>? queryParams = null) =>
        Get(Download(url, headers, timeoutInSeconds, queryParams) with { Body = content }).Deliver(answer => callBack?.Invoke(new(answer)));

    /// <summary>Downloads into a file, trying again up to <paramref name="retries"/> times unless the server has no such thing.</summary>
    public static void GetRequest(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string absoluteFilePath,
        IProgress<float>? progressReporter = null,
        Action<WebRequestResponseWithHandler>? callBack = null,
        int retries = 0,
        int timeoutInSeconds = 0,
        IReadOnlyDictionary<string, IConvertible>? queryParams = null)
    {
        var download = Download(url, headers, timeoutInSeconds, queryParams) with { FilePath = absoluteFilePath };
        // Goes through GetRepeatedly rather than GetOrThrow, so that spent retries reach the
        // callback instead of throwing. Any error but a 404 is told as 504 with the same text: a
        // 403 or a 500 on the last try arrives as 504 too, and its own status and message are lost
        // here.
        GetRepeatedly(download, retries, progressReporter).Deliver(answer => callBack?.Invoke(answer switch
        {
            { Error: "" } => new(answer),
            { StatusCode: 404 } => new(404, answer.Error, [], []),
            _ => new(504, "The download timed out and retries have been exceeded.", [], []),
        }));
    }

    /// <returns>The answer, or null when cancelled.</returns>
    public static Task<WebRequestResponseWithHandler?> GetRequestAsync(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        int retries = 0,
        int timeoutInSeconds = 0,
        IProgress<float>? progressReporter = null,
        IReadOnlyDictionary<string, IConvertible>? queryParams = null,
        CancellationToken abortToken = default) => UnlessCancelled(GetOrThrow(
            Download(url, headers, timeoutInSeconds, queryParams), retries, progressReporter, abortToken));

    /// <returns>The answer, or null when cancelled.</returns>
    public static Task<WebRequestResponseWithHandler?> GetRequestWithBodyAsync(
        string url,
        string content,
        IReadOnlyDictionary<string, string>? headers,
        int retries = 0,
        int timeoutInSeconds = 0,
        IProgress<float>? progressReporter = null,
        IReadOnlyDictionary<string, IConvertible>? queryParams = null,
        CancellationToken abortToken = default) => UnlessCancelled(GetOrThrow(
            Download(url, headers, timeoutInSeconds, queryParams) with { Body = content }, retries, progressReporter, abortToken));

    /// <summary>Downloads into a file. Cancelled, it throws and leaves no part of the file.</summary>
    public static async Task<WebRequestResponse> GetRequestAsync(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string absoluteFilePath,
        int retries = 0,
        int timeoutInSeconds = 0,
        IProgress<float>? progressReporter = null,
        IReadOnlyDictionary<string, IConvertible>? queryParams = null,
        CancellationToken abortToken = default)
    {
        var download = Download(url, headers, timeoutInSeconds, queryParams) with { FilePath = absoluteFilePath };
        return new(await GetOrThrow(download, retries, progressReporter, abortToken).ConfigureAwait(false));
    }

    public static void PostRequest(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string body,
        string contentType,
        Action<WebRequestResponseWithHandler>? callBack = null,
        int timeoutInSeconds = 0) =>
        Post(Upload(HttpMethod.Post, url, headers, body, timeoutInSeconds, contentType)).Deliver(answer => callBack?.Invoke(new(answer)));

    /// <returns>The answer, or null when cancelled.</returns>
    public static Task<WebRequestResponseWithHandler?> PostRequestAsync(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string body,
        string contentType,
        int timeoutInSeconds = 0,
        IProgress<float>? progressReporter = null,
        CancellationToken abortToken = default,
        long largestAnswer = HttpExchange.LargestUsualAnswer) => UnlessCancelled(Post(
            Upload(HttpMethod.Post, url, headers, body, timeoutInSeconds, contentType) with { LargestAnswer = largestAnswer },
            progressReporter,
            abortToken));

    /// <summary>
    /// Passes no content type, unlike POST and PATCH, so ContentType stays null in the exchange.
    /// </summary>
    public static void PutRequest(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string body,
        Action<WebRequestResponse>? callBack = null,
        int timeoutInSeconds = 0) =>
        Put(Upload(HttpMethod.Put, url, headers, body, timeoutInSeconds)).Deliver(answer => callBack?.Invoke(new(answer)));

    /// <returns>The answer, or null when cancelled beforehand. Cancelled later, it throws.</returns>
    public static async Task<WebRequestResponse?> PutRequestAsync(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string body,
        int timeoutInSeconds = 0,
        CancellationToken abortToken = default) => abortToken.IsCancellationRequested
            ? null
            : new(await Put(Upload(HttpMethod.Put, url, headers, body, timeoutInSeconds), abortToken).ConfigureAwait(false));

    /// <summary>
    /// Neither waits for a place nor shows in the numbers of active requests, and it can't be
    /// cancelled from here.
    /// </summary>
    public static async Task<WebRequestResponse> PatchRequestAsync(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string body,
        string contentType,
        int timeoutInSeconds = 0) =>
        new(await Upload(HttpMethod.Patch, url, headers, body, timeoutInSeconds, contentType).SendAsync().ConfigureAwait(false));

    private static HttpExchange Download(
        string url,
        IReadOnlyDictionary<string, string>? headers,
        int timeoutInSeconds,
        IReadOnlyDictionary<string, IConvertible>? queryParams)
    {
        if (queryParams is not null)
        {
            // Expects a url without a query, as the question mark is always added, even for an
            // empty dictionary. Only the values are encoded; keys go in as they stand and must
            // already fit a url.
            url += "?" + string.Join('&', queryParams.Select(parameter => $"{parameter.Key}={parameter.Value.Encode()}"));
        }
        return new(HttpMethod.Get, url, headers) { TimeoutInSeconds = timeoutInSeconds };
    }

    private static HttpExchange Upload(
        HttpMethod method,
        string url,
        IReadOnlyDictionary<string, string>? headers,
        string body,
        int timeoutInSeconds,
        string? contentType = null) =>
        new(method, url, headers) { Body = body, TimeoutInSeconds = timeoutInSeconds, ContentType = contentType };

    /// <summary>
    /// Only cancellation becomes null. The WebException for spent retries passes through, so a
    /// caller has to expect both.
    /// </summary>
    private static async Task<WebRequestResponseWithHandler?> UnlessCancelled(Task<HttpAnswer> exchange)
    {
        try
        {
            return new(await exchange.ConfigureAwait(false));
        }
        catch (OperationCanceledException)
        {
            return null;
        }
    }

    /// <summary>
    /// Throws only when the caller asked for retries and the last answer still has an error. With
    /// retries at 0 the failed answer itself is returned, and so is a 404 for a download into a
    /// file, which callers can thus tell from a bad line.
    /// </summary>
    private static async Task<HttpAnswer> GetOrThrow(
        HttpExchange exchange, int retries, IProgress<float>? progressReporter, CancellationToken abort)
    {
        var answer = await GetRepeatedly(exchange, retries, progressReporter, abort).ConfigureAwait(false);
        return answer.Error.Length == 0 || retries < 1 || (answer.StatusCode == 404 && exchange.FilePath is not null)
            ? answer
            : throw new WebException($"Unable to download {exchange.Url}. Retries exceeded.");
    }

    /// <summary>A file that isn't there won't be there the next moment; of other answers one can't be so sure.</summary>
    private static async Task<HttpAnswer> GetRepeatedly(
        HttpExchange exchange, int retries, IProgress<float>? progressReporter, CancellationToken abort = default)
    {
        // The first try isn't a retry: with retries at 2, three failing tries are made, as the
        // count goes 2, 1, 0 and the check at 0 returns the last answer. Tries follow each other
        // without a pause, and the same exchange is sent each time.
        while (true)
        {
            // With a reporter the loop has to come back to the caller's context, since the next
            // try reports from wherever it starts. Without one, any thread will do.
            var answer = await Get(exchange, progressReporter, abort).ConfigureAwait(progressReporter is not null);
            if (answer.Error.Length == 0 || retries-- < 1 || (answer.StatusCode == 404 && exchange.FilePath is not null)) return answer;
        }
    }

    private static async Task<HttpAnswer> Get(
        HttpExchange exchange, IProgress<float>? progressReporter = null, CancellationToken abort = default)
    {
        // Stands before the try block: a wait that is cancelled has taken no place, so it mustn't
        // release one. The place is held for a single try, which lets other GETs in between
        // retries.
        await GetPlaces.WaitAsync(abort).ConfigureAwait(progressReporter is not null);
        try
        {
            return await Send(exchange, progressReporter, abort).ConfigureAwait(false);
        }
        finally
        {
            GetPlaces.Release();
        }
    }

    private static async Task<HttpAnswer> Post(
        HttpExchange exchange, IProgress<float>? progressReporter = null, CancellationToken abort = default)
    {
        Interlocked.Increment(ref numActivePosts);
        try
        {
            return await Send(exchange, progressReporter, abort).ConfigureAwait(false);
        }
        finally
        {
            Interlocked.Decrement(ref numActivePosts);
        }
    }

    private static async Task<HttpAnswer> Put(HttpExchange exchange, CancellationToken abort = default)
    {
        // Counts from the call until the exchange ends; the finally block takes it back after an
        // error or a cancellation too, or the number would stay too high.
        Interlocked.Increment(ref numActivePuts);
        try
        {
            return await exchange.SendAsync(abort).ConfigureAwait(false);
        }
        finally
        {
            Interlocked.Decrement(ref numActivePuts);
        }
    }

    /// <summary>Reports the received share from the thread that asked, as screens need it.</summary>
    private static async Task<HttpAnswer> Send(HttpExchange exchange, IProgress<float>? progressReporter, CancellationToken abort)
    {
        if (progressReporter is null) return await exchange.SendAsync(abort).ConfigureAwait(false);

        float progress = 0;
        // The exchange may call back on another thread, so it only stores the latest share, and
        // the loop below reads it. Shares that come between two looks are skipped.
        var answer = exchange.SendAsync(abort, received => Volatile.Write(ref progress, received));
        while (!answer.IsCompleted)
        {
            progressReporter.Report(Volatile.Read(ref progress));
            // Awaits without ConfigureAwait(false), which keeps the reports in the caller's
            // context. The delay ignores the abort token because the exchange itself ends on it,
            // and WhenAny doesn't throw when that happens.
            await Task.WhenAny(answer, Task.Delay(ProgressInterval, CancellationToken.None));
        }

        // The loop may end before the last share was reported, or never run for an exchange that
        // is already over, so one more report follows. It comes before the await, which throws if
        // the exchange failed or was cancelled.
        progressReporter.Report(Volatile.Read(ref progress));
        return await answer;
    }
}
