using System.Text.Json.Nodes;
using Quarl.IO;
using Quarl.Web;

namespace Quarl.Data;

/// <summary>
/// What games tell the study platform. Only for participants who are signed in there: for all others every call does nothing.
/// </summary>
public sealed class CorvaneIntegration
{
    private static readonly CorvaneIntegration Integration = new();

    private CorvaneIntegration()
    {
    }

    /// <summary>The integration, or null on a device that knows no study platform.</summary>
    public static CorvaneIntegration? Instance => PlatformAccount.Address.Length > 0 ? Integration : null;

    public static bool IsCorvaneSignedIn => PlatformAccount.Current is not null;

    private static PlatformSession? Session => PlatformAccount.Current?.Session;

    /// <summary>
    /// For the start of the app: lets users' logs go to the platform where their configuration says so, and offers it what the last run
    /// left.
    /// </summary>
    public static void Initialize()
    {
        AWSServer.AddLogRouter<CorvaneLogRouter>();
        _ = PlatformSession.SendFinishedAsync();
    }

    /// <summary>
    /// Signs a participant in with the code that the platform gave out, and then sends what waits on this device.
    /// </summary>
    /// <returns>Whether the platform knows the code, and the participant is still the user of this device.</returns>
    public static async Task<bool> SignInAsync(string code, string game, IProgress<int>? remainingFiles = null)
    {
        SignOut();
        var guest = new PlatformAccount(token: "", CorvaneGlobalVar.NoTask);
        var answer = await guest.SendAsync(HttpMethod.Post, "/sign-in/", new() { ["code"] = code });
        var account = answer.HasError ? null : FileReader.SafeReadJsonString(answer.DownloadAsString);
        // Whoever has taken over the device meanwhile must not go on under this account.
        if (account is not JsonObject || account["token"].ToText() is not { Length: > 0 } token || guest.LoggingName != PlayerData.LoggingName)
        {
            return false;
        }

        var participant = new PlatformAccount(token, account["participantTaskId"].ToText() ?? CorvaneGlobalVar.NoTask);
        PlatformAccount.Current = participant;
        CorvaneGlobalVar.ParticipantTaskID = participant.TaskId;
        await PlatformSession.SendFinishedAsync();
        await LogFilesTos3.MigrateUser(new(participant.LoggingName), remainingFiles, game);
        return true;
    }

    /// <summary>Signs the participant out, and sends what is still here of theirs: they may never sign in again.</summary>
    public static void SignOut()
    {
        if (PlatformAccount.Current is not { } participant) return;
        PlatformAccount.Current = null;
        _ = PlatformSession.SendFinishedAsync(participant.Session);
    }

    /// <summary>Begins the record of one play of a game, and sends the one before.</summary>
    public static void StartSession(string gameName)
    {
        if (PlatformAccount.Current is not { } participant) return;
        var ended = participant.Session;
        participant.Session = new(participant, gameName);
        _ = PlatformSession.SendFinishedAsync(ended);
    }

    public static void ModifySessionData(IEnumerable<KeyValuePair<string, object?>> values) => Session?.AddSessionData(values);

    public static void AddSessionValues(
        IEnumerable<KeyValuePair<string, object?>> sessionData, IEnumerable<KeyValuePair<string, object?>> clientData)
    {
        Session?.AddSessionData(sessionData);
        Session?.AddClientData(clientData);
    }

    public static void AddCustomSessionData(IEnumerable<KeyValuePair<string, object?>> values) => Session?.AddCustomData(values);

    public static void AddTrialData(IEnumerable<KeyValuePair<string, object?>> trial) => Session?.AddTrial(trial);

    /// <summary>Begins a new measurement when the condition is another one than before.</summary>
    public static void CheckCondition(string condition) => Session?.CheckCondition(condition);
}
