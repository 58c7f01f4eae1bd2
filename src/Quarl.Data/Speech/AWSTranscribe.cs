using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;
using Quarl.Data;
using Quarl.Host;

namespace Quarl.Web;

/// <summary>
/// Sends recorded speech to a transcription service while it is being spoken, and brings the words back. Its callbacks come
/// when the owner calls <see cref="Update"/>.
/// </summary>
public sealed class AWSTranscribe(
    int sampleRate = 16000, string languageCode = "en-US", string region = "us-west-2", string? vocabulary = null) : IDisposable
{
    private const int MaxPacketSize = 2048;

    /// <summary>The longest message that the encoding allows. A length from the network is checked before memory is taken for it.</summary>
    private const int LongestMessage = 1 << 24;

    private static readonly AWSEventStreamHeader[] Headers =
    [
        new(":content-type", "application/octet-stream"), new(":event-type", "AudioEvent"), new(":message-type", "event"),
    ];

    private readonly ConcurrentQueue<Action> actionQueue = new();
    private readonly Channel<byte[]> sendQueue = Channel.CreateUnbounded<byte[]>();
    private readonly CancellationTokenSource disposed = new();
    private WebSocket? webSocket;
    private bool hasConnected;

    /// <summary>Told whether the connection was made.</summary>
    public Action<bool>? OnConnected { get; set; }

    /// <summary>Told each message of the service; <see cref="ParseWordList"/> reads it.</summary>
    public Action<string>? OnReceiveResponse { get; set; }

    /// <summary>Told once why no more messages come.</summary>
    public Action<string>? OnDisconnected { get; set; }

    public int SampleRate => sampleRate;

    public bool Connected => webSocket?.State == WebSocketState.Open;

    /// <summary>Opens a connection to the service.</summary>
    internal Func<Uri, CancellationToken, Task<WebSocket>> Open { private get; init; } = async (address, cancel) =>
    {
        var client = new ClientWebSocket();
        await client.ConnectAsync(address, cancel).ConfigureAwait(false);
        return client;
    };

    public static WordList ParseWordList(string payload) => WordList.Parse(payload);

    /// <summary>Connects, once.</summary>
    public void Connect()
    {
        if (hasConnected || disposed.IsCancellationRequested) return;
        hasConnected = true;
        Task.Run(RunAsync);
    }

    /// <summary>Queues mono sound as 16-bit samples. What is said before the connection stands is sent when it does.</summary>
    public void Send(byte[]? data)
    {
        if (data is { Length: > 0 }) sendQueue.Writer.TryWrite(data);
    }

    /// <summary>Runs the callbacks that are due. For every frame of the owner.</summary>
    public void Update()
    {
        while (!disposed.IsCancellationRequested && actionQueue.TryDequeue(out var action)) action();
    }

    public void Dispose()
    {
        disposed.Cancel();
        sendQueue.Writer.TryComplete();
    }

    /// <summary>An address that is signed for the next 300 seconds.</summary>
    internal Uri CreatePreSignedURL()
    {
        var host = string.Format(ServerSettings.TranscribeHost.ReadText(), region) + ":8443";
        var query = $"&language-code={languageCode}&media-encoding=pcm&sample-rate={sampleRate}"
            + (string.IsNullOrEmpty(vocabulary) ? "" : $"&vocabulary-name={vocabulary}");
        return new AWSSignature(
            ServerSettings.TranscribeKeyId.ReadText(),
            ServerSettings.TranscribeSecretKey.ReadText(),
            region,
            "transcribe").Sign("wss", host, "/stream-transcription-websocket", query, Time.UtcNow.UtcDateTime);
    }

    private async Task RunAsync()
    {
        try
        {
            webSocket = await Open(CreatePreSignedURL(), disposed.Token).ConfigureAwait(false);
        }
        catch (Exception failure)
        {
            if (!disposed.IsCancellationRequested) Log.Warning($"The transcription service could not be reached: {failure.Message}");
        }

        var connected = Connected;
        actionQueue.Enqueue(() => OnConnected?.Invoke(connected));
        if (!connected)
        {
            sendQueue.Writer.TryComplete();
            return;
        }

        using (webSocket)
        {
            var sending = SendLoop(webSocket!);
            var reason = await ReceiveLoop(webSocket!).ConfigureAwait(false);
            sendQueue.Writer.TryComplete();
            actionQueue.Enqueue(() => OnDisconnected?.Invoke(reason));
            await sending.ConfigureAwait(false);
        }
    }

    private async Task SendLoop(WebSocket socket)
    {
        try
        {
            await foreach (var data in sendQueue.Reader.ReadAllAsync(disposed.Token).ConfigureAwait(false))
            {
                for (var start = 0; start < data.Length; start += MaxPacketSize)
                {
                    var piece = new ArraySegment<byte>(data, start, Math.Min(MaxPacketSize, data.Length - start));
                    var message = new AWSEventStreamMessage(Headers, piece).ToByteArray();
                    await socket.SendAsync(message, WebSocketMessageType.Binary, endOfMessage: true, disposed.Token).ConfigureAwait(false);
                }
            }
        }
        catch (Exception failure) when (failure is OperationCanceledException or WebSocketException or InvalidOperationException)
        {
            // A broken line also ends the receiving side, which tells the owner.
        }
    }

    /// <summary>Takes messages in until there are no more, and returns the reason.</summary>
    private async Task<string> ReceiveLoop(WebSocket socket)
    {
        try
        {
            while (true)
            {
                var prelude = new byte[AWSEventStreamMessage.PreludeLength];
                await ReceiveAsync(socket, prelude).ConfigureAwait(false);
                var total = BinaryPrimitives.ReadInt32BigEndian(prelude);
                if (total is < AWSEventStreamMessage.FrameLength or > LongestMessage)
                {
                    return $"The service announced a message of {total} bytes.";
                }

                var buffer = new byte[total];
                prelude.CopyTo(buffer, 0);
                await ReceiveAsync(socket, buffer.AsMemory(prelude.Length)).ConfigureAwait(false);
                var text = Read(new AWSEventStreamMessage(buffer, 0, total));
                actionQueue.Enqueue(() => OnReceiveResponse?.Invoke(text));
            }
        }
        catch (OperationCanceledException)
        {
            return "Connection closed.";
        }
        catch (Exception failure)
        {
            return failure.Message;
        }
    }

    private async Task ReceiveAsync(WebSocket socket, Memory<byte> buffer)
    {
        while (buffer.Length > 0)
        {
            var result = await socket.ReceiveAsync(buffer, disposed.Token).ConfigureAwait(false);
            if (result.MessageType == WebSocketMessageType.Close)
            {
                throw new EndOfStreamException(
                    $"Connection closed unexpectedly. Status: {socket.CloseStatus?.ToString() ?? "None"} "
                    + $"Description: {socket.CloseStatusDescription}");
            }

            buffer = buffer[result.Count..];
        }
    }

    private static string Read(AWSEventStreamMessage message)
    {
        if (message.Payload.Count == 0) return "";
        return message.Headers.TryGetValue(":exception-type", out var type)
            ? $"Server exception: {type.AsString}"
            : Encoding.UTF8.GetString(message.Payload);
    }
}
