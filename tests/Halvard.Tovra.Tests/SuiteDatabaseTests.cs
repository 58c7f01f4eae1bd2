/*
 * Checks how SuiteDatabase reads and changes records over HTTP, against a small server on this
 * machine that notes each request. The constructor prepares the settings, and each test then sets
 * an address and calls ReadAsync or UpdateAsync through Await. Both report failure as a text,
 * which is empty when all went well. The tests also watch that the key reaches neither another
 * host nor a message.
 */
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

public sealed class SuiteDatabaseTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public SuiteDatabaseTests()
    {
        SettingsStore.Declare(SuiteDatabase.Settings);
        Administrator.LogIn();
        // The & at the end has to be escaped in the query, or it would end the key there; the
        // requests below must show %26.
        SettingsStore.SetSetting("GamesDatabaseKey", "s3cret&");
    }

    public void Dispose() => host.Dispose();

    /// <summary>
    /// An answer counts only if its status is 200 and its body is JSON without an error. A body of
    /// null is a good answer too: there is no such record.
    /// </summary>
    [Theory]
    [InlineData(200, """{"age":8}""", true, 8)]
    [InlineData(200, "null", true, null)]
    [InlineData(200, "Please log in to this network", false, null)]
    [InlineData(200, """{"error":"Too many requests"}""", false, null)]
    [InlineData(401, """{"error":"Permission denied"}""", false, null)]
    public void Records_are_read_and_changed_in_the_studys_own_place(int status, string body, bool answered, int? age)
    {
        using var server = new LocalServer(_ => new(status, body));
        // The slash at the end must not be doubled in the request's path.
        SettingsStore.SetSetting("GamesDatabase", server.Url + "/");
        // KeyOf turns a name into one part of a path: letters become small, and dot, slash and
        // space become a dash with their hex code. So "../Mia K" can't lead out of the
        // participants.
        var (problem, record) = Await(SuiteDatabase.ReadAsync($"participants/{SuiteDatabase.KeyOf("../Mia K")}"));
        Assert.Equal((answered, age), (problem == "", (int?)record?["age"]));
        Assert.Equal(answered, Await(SuiteDatabase.UpdateAsync("participants/mia", new() { ["age"] = 9 })) == "");

        Request[] requests = [.. server.Requests];
        Assert.Equal("GET /versions/standard__brisel01/participants/-2e-2e-2fmia-20k.json?auth=s3cret%26", $"{requests[0].Method} {requests[0].Path}");
        Assert.Equal("""PATCH /versions/standard__brisel01/participants/mia.json?auth=s3cret%26 {"age":9}""", $"{requests[1].Method} {requests[1].Path} {requests[1].Body}");
    }

    [Fact]
    public void The_key_is_told_to_no_other_host_and_to_nobody_who_reads()
    {
        using var other = new LocalServer(_ => new(200, "{}"));
        // A 307 asks the client to send the same request to the other server, and the path it
        // names includes the key. Following it would hand the key on.
        using var server = new LocalServer(request => new(307) { Location = other.Url + request.Path });
        // One address redirects, and at the other two no server of this test is listening, so both
        // kinds of failure have to give a message without the key.
        foreach (var address in new[] { server.Url, "http://localhost:1", "https://localhost:1" })
        {
            SettingsStore.SetSetting("GamesDatabase", address);
            foreach (var problem in new[] { Await(SuiteDatabase.ReadAsync("participants/mia")).Problem, Await(SuiteDatabase.UpdateAsync("participants/mia", [])) })
            {
                Assert.StartsWith("The database", problem);
                Assert.DoesNotContain("s3cret", problem);
            }
        }

        Assert.Empty(other.Requests);
        Assert.DoesNotContain(host.Problems, entry => $"{entry}".Contains("s3cret"));
    }

    [Theory]
    [InlineData("https://study.example.com", true)]
    [InlineData("http://127.0.0.1:9000", true)]
    [InlineData("http://study.example.com", false)]
    [InlineData("https://study.example.com?auth=s3cret", false)]
    [InlineData("study", false)]
    public void Only_a_protected_line_or_this_machine_will_do(string address, bool isTaken)
    {
        // An empty text from Check means that the address is accepted. IsSet must agree with it,
        // so a refused address counts as none.
        Assert.Equal(isTaken, SuiteDatabase.Settings[0].Check(address) == "");
        SettingsStore.SetSetting("GamesDatabase", address);
        Assert.Equal(isTaken, SuiteDatabase.IsSet);
    }

    private T Await<T>(Task<T> task)
    {
        // The host has to run until the task is done. Reading Result first would block this thread
        // while the host stands still.
        host.Await(task);
        return task.Result;
    }
}
