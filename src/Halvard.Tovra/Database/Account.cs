using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>
/// What ties the current user to their record in a study's database, where there is one: a password. A device on which it was right
/// keeps its hash, and asks for it again once somebody else has taken part there.
/// </summary>
internal static class Account
{
    private const string PasswordHash = "GamesPasswordHash";
    private const string InDoubt = "data.gamesNameInDoubt";
    private const string NoPassword = "Whoever played has yet to open the map of the games again, and to choose or enter a password there.";
    private const int Attempts = 3;

    private static readonly PerHost<Sending> Current = new(() => new());

    public static bool IsUsed => SuiteDatabase.IsSet && PlayerData.IsLoggedIn && !GlobalConfig.DemoMode;

    /// <summary>Empty until somebody has chosen a password, or entered theirs.</summary>
    public static string Hash
    {
        get => PlayerData.User.GetSecret(PasswordHash);
        set
        {
            PlayerData.User.SetSecret(PasswordHash, value);
            PlayerData.RemoveKey(InDoubt);
            PlayerData.Save();
            PlayerData.Recognize();
        }
    }

    private static bool MaySend => IsUsed && !PlayerData.IsTestRun && Hash.Length > 0;

    /// <param name="name">As the database knows somebody.</param>
    /// <inheritdoc cref="SuiteDatabase.ReadAsync"/>
    public static Task<(string Problem, JsonObject? Record)> FindAsync(
        string name, int timeoutInSeconds = SuiteDatabase.TimeoutInSeconds, string? version = null) =>
        SuiteDatabase.ReadAsync(PathOf(name), timeoutInSeconds, version);

    /// <summary>Whether the current user may go on from a record, and change it. Nobody has it yet when it is null.</summary>
    public static bool Opens(JsonObject? record) => Opens(record, Hash);

    /// <summary>Somebody is asked whether a name is theirs. Until they have shown it, nothing that they play is filed under it.</summary>
    public static void Doubt()
    {
        PlayerData.SetBool(InDoubt, true);
        PlayerData.Save();
    }

    /// <summary>Lets the current user choose a new password. Until the record in the database is deleted, that still asks for the old one.</summary>
    public static void Forget() => PlayerData.User.SetSecret(PasswordHash, "");

    /// <summary>
    /// Finds the key under which the sessions of somebody on this device belong. Whoever has been on the map may have played there under
    /// a name that is another's in the database, so theirs is looked up first. People who only play batteries have no password.
    /// </summary>
    /// <param name="version">The place of the study for which they played.</param>
    /// <returns>The key, or why nobody can know it yet.</returns>
    public static async Task<(string Key, string Problem)> FindKeyAsync(string userName, string version)
    {
        if (Users.Find(userName) is not { } profile) return ("", "The profile of whoever played can't be read.");
        var (user, hash) = (User.Load(profile), profile.GetSecret(PasswordHash));
        if (profile.GetBool(InDoubt, false)) return ("", NoPassword);
        if (hash.Length == 0) return user.KnowsMap ? ("", NoPassword) : (SuiteDatabase.KeyOf(userName), "");
        var (problem, record) = await FindAsync(user.Username, version: version);
        if (problem.Length == 0 && !Opens(record, hash)) problem = NoPassword;
        return (SuiteDatabase.KeyOf(user.Username), problem);
    }

    /// <summary>Takes the current user's progress to the database, in the background. What doesn't arrive goes there on the next visit.</summary>
    public static void Send()
    {
        if (MaySend) _ = Current.Value.SendAsync();
    }

    /// <summary>Asks everybody on this device for their password again.</summary>
    public static void ForgetAll()
    {
        Users.ForgetSecretOfAll(PasswordHash);
        Users.ForgetOfAll(InDoubt);
    }

    private static bool Opens(JsonObject? record, string hash) =>
        hash.Length > 0 && (record is null || ParticipantRecord.HashIn(record) == hash);

    private static string PathOf(string name) => $"participants/{SuiteDatabase.KeyOf(name)}";

    /// <summary>One after another, so that no older progress arrives last.</summary>
    private sealed class Sending
    {
        private bool isDue;
        private bool isRunning;

        public async Task SendAsync()
        {
            isDue = true;
            if (isRunning) return;
            isRunning = true;
            try
            {
                for (var failures = 0; isDue && failures < Attempts;)
                {
                    if (failures > 0) await Task.Delay(TimeSpan.FromSeconds(Math.Pow(2, failures)), Time.Provider);
                    isDue = false;
                    if (await TrySendAsync()) continue;
                    isDue = true;
                    failures++;
                }
            }
            finally
            {
                isRunning = false;
            }
        }

        /// <summary>Reads first: another device may know more, or the name may have become another's.</summary>
        /// <returns>False if it is worth another attempt.</returns>
        private static async Task<bool> TrySendAsync()
        {
            if (!MaySend) return true;
            var sender = PlayerData.User;
            var (problem, record) = await FindAsync(User.Load().Username);
            if (PlayerData.User != sender) return true;
            if (problem.Length > 0) return false;
            if (!Opens(record)) return true;
            var user = User.Load();
            if (record is not null) ParticipantRecord.MergeInto(user, record);
            return await SuiteDatabase.UpdateAsync(PathOf(user.Username), ParticipantRecord.Write(user, Hash)) == "";
        }
    }
}
