/*
 * Serves HTTP on a loopback port for tests, with answers given by a callback and faults on demand.
 * The constructor starts listening and a background loop hands each client to a task of its own,
 * so a silent connection doesn't hold up the others. Each task reads one request, records it, asks
 * the callback and then answers or fails as the reply says. Dispose cancels the waiting tasks and
 * stops the listener.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Quarl.Data.Tests;

public sealed record Request(string Method, string Path, IReadOnlyDictionary<string, string> Headers, string Body);

public enum Fault
{
    None,
    /// <summary>
    /// The connection closes without a byte of answer, though the request has been read and
    /// recorded.
    /// </summary>
    HangUp,
    /// <summary>
    /// The header promises ten bytes more than are sent, so a body of 2 is announced as 12.
    /// </summary>
    CutAnswer,
    /// <summary>
    /// Nothing is sent, and the connection stays open until the client leaves or the server closes.
    /// </summary>
    Silence,
    /// <summary>
    /// The body has no stated length and goes on until the client leaves or the server closes.
    /// </summary>
    Endless,
}

public sealed record Reply(int Status, byte[] Body, Fault Fault = Fault.None)
{
    public Reply(int status = 200, string body = "", Fault fault = Fault.None) : this(status, Encoding.UTF8.GetBytes(body), fault)
    {
    }

    /// <summary>Where to go instead.</summary>
    public string? Location { get; init; }
}

/// <summary>A web server on this machine that also fails as real ones do.</summary>
public sealed class LocalServer : IDisposable
{
    /// <summary>
    /// Port 0 lets the system choose a free one, so servers of parallel tests don't collide.
    /// </summary>
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly Func<Request, Task<Reply>> answer;
    private readonly CancellationTokenSource closing = new();

    public LocalServer(Func<Request, Reply> answer) : this(request => Task.FromResult(answer(request)))
    {
    }

    public LocalServer(Func<Request, Task<Reply>> answer)
    {
        this.answer = answer;
        // The real port is known only after this, so it must come before anyone reads Url. Clients
        // may connect at once and wait for the loop.
        listener.Start();
        // What the server does isn't done by the test's host.
        using (ExecutionContext.SuppressFlow()) Task.Run(AcceptAsync);
    }

    public string Url => $"http://{listener.LocalEndpoint}";

    public ConcurrentQueue<Request> Requests { get; } = new();

    /// <summary>How many clients have hung up on the server's silence.</summary>
    public int GivenUp { get; private set; }

    public void Dispose()
    {
        closing.Cancel();
        listener.Stop();
    }

    private async Task AcceptAsync()
    {
        while (!closing.IsCancellationRequested)
        {
            var client = await listener.AcceptTcpClientAsync(closing.Token);
            _ = Task.Run(() => ServeAsync(client));
        }
    }

    private async Task ServeAsync(TcpClient client)
    {
        using (client)
        {
            Stream stream = client.GetStream();
            var request = await ReadAsync(stream);
            Requests.Enqueue(request);
            var reply = await answer(request);
            if (reply.Fault == Fault.Silence)
            {
                try
                {
                    // Reading ends when the client closes, and throws if it resets the connection.
                    // The finally block counts both, but not the end caused by Dispose.
                    await stream.CopyToAsync(Stream.Null, closing.Token);
                }
                finally
                {
                    if (!closing.IsCancellationRequested) GivenUp++;
                }
                return;
            }
            if (reply.Fault == Fault.HangUp) return;

            if (reply.Fault == Fault.Endless)
            {
                // Without Content-Length, the end of the connection is the end of the body, so the
                // client can't know the size beforehand.
                await stream.WriteAsync("HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n"u8.ToArray());
                while (true) await stream.WriteAsync(new byte[1 << 20], closing.Token);
            }

            var head = $"HTTP/1.1 {reply.Status} Status\r\nContent-Length: {reply.Body.Length + (reply.Fault == Fault.CutAnswer ? 10 : 0)}\r\nConnection: close\r\n{(reply.Location is null ? "" : $"Location: {reply.Location}\r\n")}\r\n";
            await stream.WriteAsync(Encoding.ASCII.GetBytes(head));
            await stream.WriteAsync(reply.Body);
        }
    }

    private static async Task<Request> ReadAsync(Stream stream)
    {
        var head = new StringBuilder();
        var one = new byte[1];
        // Reading one byte at a time stops exactly behind the empty line, so that no part of the
        // body is swallowed with the head.
        while (!head.ToString().EndsWith("\r\n\r\n"))
        {
            await stream.ReadExactlyAsync(one);
            head.Append((char)one[0]);
        }

        var lines = head.ToString().Split("\r\n", StringSplitOptions.RemoveEmptyEntries);
        // Splitting into two parts at most keeps a value whole if it contains the separator
        // itself. Names are looked up without regard to case, as HTTP demands.
        var headers = lines.Skip(1).Select(line => line.Split(": ", 2)).ToDictionary(parts => parts[0], parts => parts[1], StringComparer.OrdinalIgnoreCase);
        // A request without this header is taken to have an empty body.
        var body = new byte[int.Parse(headers.GetValueOrDefault("Content-Length", "0"))];
        await stream.ReadExactlyAsync(body);
        var first = lines[0].Split(' ');
        return new(first[0], first[1], headers, Encoding.UTF8.GetString(body));
    }
}
