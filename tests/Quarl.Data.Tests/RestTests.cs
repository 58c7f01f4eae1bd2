/*
 * Checks how `Rest` sends requests and what it makes of good, broken and missing answers, against
 * small servers on this machine. A `LocalServer` runs a handler for the requests, keeps them in
 * `Requests`, and can spoil a reply with a `Fault`. Requests are made in two ways: the async
 * methods are finished with `Await`, while those with a callback need `WaitUntil` to keep things
 * going until the answer is there. Most failures come back as answers with an error; spent retries
 * and cancelled requests are the exceptions that are tested on their own.
 */
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Quarl.Web;
using Quarl.Web.Utility;

namespace Quarl.Data.Tests;

public class RestTests : TestHost
{
    /// <summary>
    /// Shared by the tests, so nothing may be added to it. That it is empty matters too: a download
    /// with headers of its own doesn't follow to another host.
    /// </summary>
    private static readonly Dictionary<string, string> NoHeaders = [];

    [Fact]
    public void At_most_twenty_downloads_share_the_line_even_when_callbacks_throw()
    {
        // The handlers run side by side, so `now` and `most` are changed under protection.
        // `answered` is touched only by callbacks on the test's own thread.
        int now = 0, most = 0, answered = 0;
        // Holds back the replies until twenty requests are open at once. If fewer were let
        // through, none would be answered and the wait below would fail.
        var full = new TaskCompletionSource();
        using var server = new LocalServer(async _ =>
        {
            var open = Interlocked.Increment(ref now);
            lock (full) most = Math.Max(most, open);
            // The count can reach 20 again later, and a second plain `SetResult` would throw.
            if (open == 20) full.TrySetResult();
            await full.Task;
            // Time for one too many to come.
            await Task.Delay(20);
            Interlocked.Decrement(ref now);
            return new Reply();
        });

        var thread = Environment.CurrentManagedThreadId;
        for (var request = 0; request < 50; request++)
        {
            Rest.GetRequest(server.Url, NoHeaders, answer =>
            {
                // This stands before the count on purpose: exceptions in callbacks are swallowed,
                // so a wrong thread shows only in `answered` staying below 50.
                Assert.Equal(thread, Environment.CurrentManagedThreadId);
                answered++;
                // A callback that throws must still free its place in the line, or the other
                // thirty requests would never start.
                throw new InvalidOperationException("The screen is gone.");
            });
        }

        WaitUntil(() => answered == 50);
        Assert.Equal(20, most);
    }

    [Fact]
    public void An_endless_answer_ends_before_it_fills_the_memory()
    {
        // The server doesn't stop sending, so the client has to break off by itself at some
        // length.
        using var server = new LocalServer(_ => new Reply(fault: Fault.Endless));
        var answer = Await(Rest.GetRequestAsync(server.Url, NoHeaders));
        Assert.Equal("The answer is too long.", answer!.Error);
        // What had arrived by then is dropped, so nobody takes a part for the whole.
        Assert.Empty(answer.DownloadBytes);
    }

    [Fact]
    public void A_query_is_encoded_and_headers_go_out_as_given()
    {
        using var server = new LocalServer(_ => new Reply(201, "taken"));
        var headers = new Dictionary<string, string> { ["x-api-key"] = "k", ["Content-Type"] = "text/odd" };
        // The blank and the slash have to be escaped to stay inside the value, and 1.5 needs its
        // point whatever the language of the system.
        var answer = Await(Rest.GetRequestAsync(server.Url, headers, queryParams: new Dictionary<string, IConvertible> { ["a"] = "b c/d", ["n"] = 1.5 }));
        // The content type is given twice here, and the one among the headers wins over the
        // argument.
        Await(Rest.PostRequestAsync(server.Url, headers, "é", "application/json"));

        Request[] requests = [.. server.Requests];
        Assert.Equal("/?a=b%20c%2Fd&n=1.5", requests[0].Path);
        Assert.Equal(("k", "text/odd"), (requests[0].Headers["x-api-key"], requests[0].Headers["Content-Type"]));
        Assert.Equal(("text/odd", "é"), (requests[1].Headers["Content-Type"], requests[1].Body));
        // For a GET, 201 is as good as 200.
        Assert.Equal((201, false, "taken"), (answer!.StatusCode, answer.HasError, answer.DownloadAsString));
    }

    [Fact]
    public void Only_a_plain_download_follows_to_another_host()
    {
        using var page = new LocalServer(_ => new Reply(200, "Please log in to this network"));
        // The redirect leads to a server of another address, as a network with a login page does
        // to those who aren't logged in yet.
        using var server = new LocalServer(_ => new Reply(302) { Location = page.Url });
        Assert.Equal(200, Await(Rest.GetRequestAsync(server.Url, NoHeaders))!.StatusCode);

        // A POST carries data and the next request a key, and neither may reach a stranger. The
        // redirect therefore ends as an error, and the page has seen only the first request.
        Assert.True(Await(Rest.PostRequestAsync(server.Url, NoHeaders, "a trial log", "text/plain"))!.HasError);
        Assert.True(Await(Rest.GetRequestAsync(server.Url, new Dictionary<string, string> { ["x-api-key"] = "k" }))!.HasError);
        Assert.Single(page.Requests);
    }

    /// <summary>
    /// The status is what arrived before the failure: an answer that is cut off still has its 200
    /// but counts as a connection error, while 0 means that no status came at all.
    /// </summary>
    [Theory]
    [InlineData(200, Fault.None, TransportResult.Success, false)]
    [InlineData(500, Fault.None, TransportResult.ProtocolError, true)]
    [InlineData(200, Fault.CutAnswer, TransportResult.ConnectionError, true)]
    [InlineData(0, Fault.HangUp, TransportResult.ConnectionError, true)]
    [InlineData(0, Fault.Silence, TransportResult.ConnectionError, true)]
    public void Failures_are_answers(int status, Fault fault, TransportResult result, bool hasError)
    {
        using var server = new LocalServer(_ => new Reply(status, "text", fault));
        WebRequestResponseWithHandler? answer = null;
        // Only silence needs a time limit, as the other faults end the request by themselves.
        var timeout = fault == Fault.Silence ? 1 : 0;
        Rest.PostRequest(server.Url, NoHeaders, "{}", "application/json", response => answer = response, timeout);
        WaitUntil(() => answer is not null);
        Assert.Equal((status, result, hasError), (answer!.StatusCode, answer.Result, answer.HasError));
    }

    /// <summary>A device whose clock is wrong takes every certificate for one like this.</summary>
    [Fact]
    public void A_certificate_that_is_out_of_date_is_the_reason()
    {
        using var key = RSA.Create(2048);
        // Valid for a single day in 1970, so it is out of date by any reasonable clock.
        using var expired = new CertificateRequest("CN=127.0.0.1", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1)
            .CreateSelfSigned(DateTimeOffset.UnixEpoch, DateTimeOffset.UnixEpoch.AddDays(1));
        // The way through PFX gives the certificate a private key that TLS on Windows can use as
        // well.
        using var certificate = X509CertificateLoader.LoadPkcs12(expired.Export(X509ContentType.Pfx), password: null);
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        // The server's side fails too when the client refuses the certificate. Its task is
        // dropped, so that this doesn't end the test.
        _ = Task.Run(async () =>
        {
            using var client = await listener.AcceptTcpClientAsync();
            await new SslStream(client.GetStream()).AuthenticateAsServerAsync(certificate);
        });
        // The certificate is also self-signed, but the text has to name the date first and then
        // the clock, which is what people can put right.
        Assert.Matches("NotTimeValid.*clock right", Await(Rest.GetRequestAsync($"https://{listener.LocalEndpoint}", NoHeaders))!.Error);
    }

    /// <summary>
    /// Here 201 counts as an error, and the body of the answer becomes its explanation, unlike the
    /// GET above that takes 201 for a success.
    /// </summary>
    [Fact]
    public void Only_200_and_204_are_beyond_explanation_for_the_short_answer()
    {
        using var server = new LocalServer(_ => new Reply(201, "made"));
        var answer = Await(Rest.PutRequestAsync(server.Url, NoHeaders, "x"));
        Assert.Equal(("made", true), (answer!.DetailedErrorMessage, answer.HasError));
    }

    /// <summary>
    /// With two retries a 500 leads to three requests and is told as 504 with a text of its own. A
    /// 404 won't change by asking again, so it is passed on after one request.
    /// </summary>
    [Theory]
    [InlineData(500, 504, "The download timed out and retries have been exceeded.", 3)]
    [InlineData(404, 404, "HTTP/1.1 404 Status", 1)]
    public void A_failing_file_download_is_repeated_while_there_is_hope(int status, int told, string error, int requests)
    {
        using var server = new LocalServer(_ => new Reply(status, "no"));
        var file = Path.Combine(Root, "module.zip");
        WebRequestResponseWithHandler? answer = null;
        Rest.GetRequest(server.Url, NoHeaders, file, callBack: response => answer = response, retries: 2);
        WaitUntil(() => answer is not null);
        Assert.Equal((told, error, requests), (answer!.StatusCode, answer.Error, server.Requests.Count));
        Assert.False(File.Exists(file));
    }

    [Fact]
    public void Spent_retries_throw_and_cancelled_requests_have_no_answer()
    {
        using var server = new LocalServer(request => new Reply(500, "", request.Path == "/silent" ? Fault.Silence : Fault.None));
        // Without retries a 500 is an ordinary answer; with them, the next call throws once they
        // are spent.
        Assert.Equal(500, Await(Rest.GetRequestAsync(server.Url, NoHeaders))!.StatusCode);
        Assert.Equal(
            $"Unable to download {server.Url}/a. Retries exceeded.",
            Assert.Throws<WebException>(() => Await(Rest.GetRequestAsync(server.Url + "/a", NoHeaders, retries: 1))).Message);

        using var cancel = new CancellationTokenSource(50);
        // Cancelling gives null here, but the file download below throws, as it has no null to
        // return. The token has already run out by then.
        Assert.Null(Await(Rest.PostRequestAsync(server.Url + "/silent", NoHeaders, "", "text/plain", abortToken: cancel.Token)));
        var file = Path.Combine(Root, "part.bin");
        Assert.ThrowsAny<OperationCanceledException>(() => Await(Rest.GetRequestAsync(server.Url + "/silent", NoHeaders, file, abortToken: cancel.Token)));
        // Neither the file nor a part of it may be left.
        Assert.Empty(Directory.GetFiles(Root));
    }

    [Fact]
    public void A_file_is_there_when_it_is_whole()
    {
        var content = new byte[300_000];
        // The handler reads this at the time of a request, so changing it below mends the server
        // for the second download.
        var cut = true;
        using var server = new LocalServer(_ => new Reply(200, content, cut ? Fault.CutAnswer : Fault.None));
        var file = Path.Combine(Root, "module.zip");
        Assert.True(Await(Rest.GetRequestAsync(server.Url, NoHeaders, file)).HasError);
        // The cut download leaves nothing under any name, so a file that exists can be taken as
        // complete.
        Assert.Empty(Directory.GetFiles(Root));

        cut = false;
        Assert.False(Await(Rest.GetRequestAsync(server.Url, NoHeaders, file)).HasError);
        Assert.Equal(content.Length, new FileInfo(file).Length);
    }

    [Fact]
    public void Interleaved_tasks_come_in_the_order_of_their_ends()
    {
        TaskCompletionSource<string>[] sources = [new(), new(), new()];
        // The result is a list of tasks that end with tasks: place 0 holds whichever source ends
        // first, not the first source. That is why the values are awaited twice.
        var ended = MultithreadingHelpers.Interleaved(sources.Select(source => source.Task));
        sources[1].SetResult("B");
        sources[2].SetException(new IOException());
        sources[0].SetResult("A");
        Assert.Equal("B", Await(Await(ended[0])));
        // A failed task is handed over like the others and takes its place in the order; waiting
        // for the outer task doesn't throw.
        Assert.True(Await(ended[1]).IsFaulted);
        Assert.Equal("A", Await(Await(ended[2])));
    }
}
