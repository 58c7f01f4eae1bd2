using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Web;

namespace Halvard.Tovra;

/// <summary>
/// The records of game sessions on their way to a study's database. They are kept first and sent then, so that neither a line that is
/// down nor the end of the app loses any.
/// </summary>
public static class SyncBuffer
{
    private static readonly Outbox Sessions = new("GameSessions", SessionRecord.Build, SendAsync) { Kind = "game session" };

    private static readonly PerHost<Retries> Later = new(() => new(
        GetWaitTime, async () => SuiteDatabase.IsSet && (await FindWaitingAsync()).Count > 0, () => Sessions.SendAsync()));

    /// <summary>For the start of the app: sends what the last run left.</summary>
    public static void Initialize()
    {
        Sessions.Show();
        _ = SyncAsync();
    }

    /// <summary>What the database hasn't got yet, and why.</summary>
    public static Task<WaitingLogs> FindWaitingAsync() => Sessions.FindWaitingAsync();

    /// <summary>Drops for good what the database hasn't got.</summary>
    public static Task ClearAsync() => Sessions.ClearAsync();

    /// <inheritdoc cref="Outbox.Begin"/>
    internal static Outbox.Entry Begin(string owner) => Sessions.Begin(owner);

    /// <summary>Sends what waits, and goes on trying as long as something does. During a battery only what ends there is sent.</summary>
    /// <param name="ended">A session that finishes now.</param>
    internal static async Task SyncAsync(Outbox.Entry? ended = null)
    {
        await Sessions.SendAsync(ended, others: !BatteryManager.IsRunning);
        await Later.Value.GoOnAsync();
    }

    /// <summary>A line that was down for minutes is seldom back within seconds.</summary>
    private static TimeSpan GetWaitTime(int tries) => TimeSpan.FromSeconds(tries < 5 ? tries + 5 : tries < 30 ? 10 : 60);

    /// <summary>The key makes sure that a session is there once, however often it is sent, and that the latest holds.</summary>
    private static async Task<string> SendAsync(string key, JsonObject session)
    {
        // Earlier versions of the app didn't keep it.
        var version = session[SessionRecord.Version].ToText() ?? SuiteDatabase.Version;
        session.Remove(SessionRecord.Version);
        var (participant, problem) = await Account.FindKeyAsync(session[SessionRecord.Participant].ToText()!, version);
        if (problem.Length > 0) return problem;
        session[SessionRecord.Participant] = participant;
        return await SuiteDatabase.UpdateAsync($"sessions/{participant}/{key}", session, version);
    }
}
