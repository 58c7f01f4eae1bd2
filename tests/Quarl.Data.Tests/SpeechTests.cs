/*
 * Checks the speech client: the binary messages it exchanges, the words it reads from an answer,
 * and its behaviour on a live connection. The first tests turn messages into bytes and back
 * without a network. The later ones call `Connect`, which joins an `AWSTranscribe` to a web socket
 * in `service` that plays the other side. There `Receive` and `Answer` speak for the service, and
 * `client.Update()` has to be called repeatedly until the callbacks have filled `told`.
 */
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using Quarl.Web;

namespace Quarl.Data.Tests;

public class SpeechTests : TestHost
{
    /// <summary>
    /// The three callbacks write into one list, so their order can be compared as well.
    /// </summary>
    private readonly List<string> told = [];
    /// <summary>
    /// The service's end of the connection, which stays null in tests that don't connect.
    /// </summary>
    private WebSocket? service;

    public override void Dispose()
    {
        service?.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The frame has 16 bytes: its total length (hex 10), the length of the headers (0), a checksum
    /// over these two, and one over all that comes before it. Numbers go with the highest byte
    /// first.
    /// </summary>
    [Fact]
    public void An_empty_message_is_a_frame_of_checksums() => Assert.Equal(
        "000000100000000005C248EB7D98C8FF", Convert.ToHexString(new AWSEventStreamMessage([], default).ToByteArray()));

    [Fact]
    public void Every_type_of_value_travels()
    {
        // One header for each type that is supported, with values at the edges: a byte above 127,
        // a negative short, the smallest long, text beyond ASCII, and a time with milliseconds.
        AWSEventStreamHeader[] headers =
        [
            new("a", true), new("b", false), new("c", (byte)200), new("d", (short)-2), new("e", 1), new("f", long.MinValue), new("g", [1, 2]),
            new("h", "é"), new("i", new DateTime(2026, 1, 2, 3, 4, 5, 6, DateTimeKind.Utc)), new("j", Guid.Parse("00112233-4455-6677-8899-aabbccddeeff")),
        ];
        var bytes = new AWSEventStreamMessage(headers, new byte[] { 7 }).ToByteArray();
        // A stray byte on either side shows that the reader keeps to the offset and length it is
        // given.
        var message = new AWSEventStreamMessage([0, .. bytes, 0], 1, bytes.Length);
        Assert.Equal(headers.Select(header => header.Value), message.Headers.Values.Select(header => header.Value));
        Assert.Equal([7], message.Payload.ToArray());
        Assert.Equal("00000001", Convert.ToHexString(headers[4].ValueBytes));
        // The first three groups of the `Guid` go out with their bytes reversed, as .NET lays them
        // out, and the rest in reading order.
        Assert.Equal("33221100554477668899AABBCCDDEEFF", Convert.ToHexString(headers[9].ValueBytes));
    }

    [Fact]
    public void A_damaged_message_is_refused()
    {
        // The message has 23 bytes: 12 before the headers, 7 for the header (length of the name,
        // "a", type, four bytes of value) and 4 for the last checksum.
        var bytes = new AWSEventStreamMessage([new("a", 1)], default).ToByteArray();
        Assert.Equal(
            "EventStreamMessage data is not the correct length. Got 22 bytes, expected 23 bytes.",
            Assert.Throws<InvalidDataException>(() => new AWSEventStreamMessage(bytes, 0, bytes.Length - 1)).Message);
        // Byte 12 is the length of the name and 13 the name, so this is the type. The known types
        // are 0 to 9, which makes 10 the first unknown one.
        bytes[14] = 10;
        Assert.Equal(
            "AWSEventStreamHeader type from network not supported: 10",
            Assert.Throws<InvalidDataException>(() => new AWSEventStreamMessage(bytes, 0, bytes.Length)).Message);
    }

    /// <summary>
    /// The expected text reads partial words, full words and error, parted by bars. Punctuation is
    /// left out, and a result that isn't marked as partial counts as final. An array is valid JSON
    /// but not the object that is needed, so it is refused as well.
    /// </summary>
    [Theory]
    [InlineData("""{"Transcript":{"Results":[{"IsPartial":true,"Alternatives":[{"Items":[{"Type":"pronunciation","Content":"hello"},{"Type":"punctuation","Content":"."}]}]}]}}""", "hello||")]
    [InlineData("""{"Transcript":{"Results":[{"Alternatives":[{"Items":[{"Type":"pronunciation","Content":"hi"}]}]}]}}""", "|hi|")]
    [InlineData("""{"Transcript":{}}""", "||Results is missing")]
    [InlineData("""{"Message":"busy"}""", "||busy")]
    [InlineData("[]", "||Payload is invalid JSON")]
    public void Words_are_told_from_the_rest(string payload, string expected)
    {
        var words = AWSTranscribe.ParseWordList(payload);
        // Both kinds of error are joined, so a row doesn't tell which of the two was set.
        Assert.Equal(expected, $"{string.Join(',', words.PartialWords ?? [])}|{string.Join(',', words.FullWords ?? [])}|{words.Error}{words.FatalError}");
    }

    /// <summary>The signing key that the scheme's own documentation derives as its example.</summary>
    [Fact]
    public void The_signing_key_follows_the_scheme() => Assert.Equal(
        "c4afb1cc5771d871763a393e44b703571b55cc28424d1a5e86da6ed3c154a4b9",
        Convert.ToHexStringLower(new AWSSignature("", "wJalrXUtnFEMI/K7MDENG+bPxRfiCYEXAMPLEKEY", "us-east-1", "iam").SigningKey(new(2015, 8, 30))));

    [Fact]
    public void Speech_goes_out_in_packets_and_words_come_back()
    {
        using var client = Connect(out var address);
        client.Send(new byte[5000]);
        // 5000 bytes are cut into packets of at most 2048, and the last takes the remaining 904.
        Assert.Equal([2048, 2048, 904], Enumerable.Range(0, 3).Select(_ => Receive().Payload.Count));
        Assert.StartsWith("wss://speech.us-west-2.example:8443/stream-transcription-websocket?X-Amz-Algorithm=AWS4-HMAC-SHA256&X-Amz-Credential=ID/20260105/us-west-2/", address.ToString());
        Assert.Contains("&media-encoding=pcm&sample-rate=16000&vocabulary-name=digits&X-Amz-Signature=", address.ToString());

        Answer(new AWSEventStreamMessage([], Encoding.UTF8.GetBytes("{}")).ToByteArray());
        // The header alone makes this an error. Its value is told, and the payload isn't passed
        // on.
        Answer(new AWSEventStreamMessage([new(":exception-type", "Busy")], new byte[1]).ToByteArray());
        // Only the service's side closes, without waiting for the client's reply, which the client
        // has to give in its own time.
        Await(service!.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, "bye", default));
        WaitUntil(() =>
        {
            // The count includes "Connected True" from `Connect`, so three more entries are
            // awaited here.
            client.Update();
            return told.Count == 4;
        });
        Assert.Equal(
            ["Connected True", "{}", "Server exception: Busy", "Connection closed unexpectedly. Status: NormalClosure Description: bye"], told);
    }

    [Fact]
    public void No_memory_is_taken_for_a_length_that_no_message_has()
    {
        using var client = Connect(out _);
        // The first four bytes announce the largest positive 32-bit number. The client has to
        // judge the length before it makes room for such a message.
        Answer([0x7F, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0, 0, 0, 0, 0]);
        WaitUntil(() =>
        {
            client.Update();
            return told.Count == 2;
        });
        Assert.Equal("The service announced a message of 2147483647 bytes.", told[1]);
    }

    [Fact]
    public void A_service_that_can_not_be_reached_is_told()
    {
        // `Open` stands in for the real connection and throws at once. The failure must reach
        // `OnConnected` as false and not come out of `Connect`.
        using var client = new AWSTranscribe { OnConnected = connected => told.Add($"Connected {connected}"), Open = (_, _) => throw new WebSocketException() };
        client.Connect();
        // A second call in a row must not lead to a second report.
        client.Connect();
        WaitUntil(() =>
        {
            client.Update();
            return told.Count == 1;
        });
        Assert.Equal(["Connected False"], told);
    }

    private AWSTranscribe Connect(out Uri address)
    {
        Administrator.LogIn();
        // The region takes the place of {0}, which gives the "us-west-2" in the expected address.
        SettingsStore.SetSetting("TranscribeHost", "speech.{0}.example");
        SettingsStore.SetSetting("ACCESS_KEY_ID", "ID");
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var near = new TcpClient();
        // The system completes the connection before anybody accepts it, so both ends can be made
        // on one thread, in this order.
        near.Connect((IPEndPoint)listener.LocalEndpoint);
        // Both ends are laid directly on the TCP streams, so there is no HTTP handshake. One must
        // be the server, as the two sides frame their data differently.
        service = WebSocket.CreateFromStream(listener.AcceptTcpClient().GetStream(), new WebSocketCreationOptions { IsServer = true });

        Uri? asked = null;
        var client = new AWSTranscribe(vocabulary: "digits")
        {
            OnConnected = connected => told.Add($"Connected {connected}"),
            OnReceiveResponse = told.Add,
            OnDisconnected = told.Add,
            Open = (uri, _) =>
            {
                asked = uri;
                return Task.FromResult(WebSocket.CreateFromStream(near.GetStream(), new WebSocketCreationOptions()));
            },
        };
        client.Connect();
        // `asked` is set when the client opens the connection, so it may be read only after this.
        WaitUntil(() => client.Connected);
        address = asked!;
        return client;
    }

    private AWSEventStreamMessage Receive()
    {
        // Has room for the largest packet, 2048 bytes, and its headers; the check below would fail
        // if a message didn't fit.
        var buffer = new byte[4096];
        var result = Await(service!.ReceiveAsync(buffer, default));
        Assert.True(result.EndOfMessage);
        return new(buffer, 0, result.Count);
    }

    private void Answer(byte[] message) => Await(service!.SendAsync(message, WebSocketMessageType.Binary, true, default));
}
