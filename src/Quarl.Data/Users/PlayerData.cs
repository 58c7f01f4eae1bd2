using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Reports;

namespace Quarl.Data;

/// <summary>The current user's profile, and the device's. While nobody is logged in, the default profile stands in.</summary>
public static class PlayerData
{
    internal const string DefaultName = "Default";
    private const string Recognized = "RecognizedUser";
    private const string NameInTestRuns = "1";

    private static readonly PerHost<Profiles> OfHost = new(() => new());

    public static GlobalData GlobalData => Current.Global;

    public static string UserName => User.UserName;

    public static string LoggingName => User.LoggingName;

    public static bool IsLoggedIn => Current.User != Current.Default;

    /// <summary>The current user's profile. In a test run it is a copy.</summary>
    public static UserData User => Current.Copy ?? Current.User;

    /// <summary>Whether somebody only tries something out. See <see cref="BeginTestRun"/>.</summary>
    public static bool IsTestRun => Current.Copy is not null;

    /// <summary>Whether the disk hasn't taken what somebody has reached, or what was set on this device.</summary>
    internal static bool IsHeldUp => Current is { HeldUp.Count: > 0 } or { User.IsHeldUp: true } or { Default.IsHeldUp: true } or { Global.IsHeldUp: true };

    private static Profiles Current => OfHost.Value.Read();

    /// <summary>Whether the current user has shown who they are, and nobody else has taken part on this device since.</summary>
    public static bool IsRecognized => GlobalData.GetString(Recognized, "") == UserName;

    /// <summary>The current user has entered their own password.</summary>
    public static void Recognize()
    {
        GlobalData.SetString(Recognized, UserName);
        GlobalData.Serialize();
    }

    /// <summary>When the current user has said who they are, or the last one has signed out.</summary>
    public static DateTimeOffset SignedIn => Current.SignedIn;

    /// <summary>Whether somebody was signed in until then.</summary>
    public static bool HasFollowed => Current.HasFollowed;

    /// <summary>Whether the current user has begun something since then.</summary>
    public static bool HasTakenPart => Current.HasTakenPart;

    /// <summary>The current user does something on this device. Whoever comes after another has to show again who they are.</summary>
    public static void TakePart()
    {
        Current.HasTakenPart = true;
        if (IsRecognized || !GlobalData.HasKey(Recognized)) return;
        GlobalData.RemoveKey(Recognized);
        GlobalData.Serialize();
    }

    /// <summary>
    /// Makes somebody the current user, with the progress of earlier days. Nobody inherits the administrator's access, nor
    /// another's place on the study platform.
    /// </summary>
    public static void LogIn(string userName)
    {
        Save();
        var user = Users.Load(userName) ?? throw new ArgumentException($"There is no user {userName}.", nameof(userName));
        Change(user);
    }

    public static void LogOut()
    {
        Save();
        Change(Current.Default);
    }

    /// <summary>
    /// Lets somebody try something out in the current user's place. The profile changes only for them, and what they do is filed under the
    /// default name. Scripts may want a name, also where nobody has signed in yet. The study's tables stay as they are: see <see cref="DataFile"/>.
    /// </summary>
    public static void BeginTestRun()
    {
        DataFile.ForgetCopies();
        Current.Copy = Current.User.Copy(IsLoggedIn ? UserName : NameInTestRuns, DefaultName);
    }

    /// <summary>The current user is back, with the profile as it was.</summary>
    public static void EndTestRun() => Current.Copy = null;

    /// <summary>
    /// Writes the current user's profile, the default profile and the device's, and those of earlier users that the disk hasn't taken.
    /// </summary>
    public static void Save()
    {
        var profiles = Current;
        profiles.HeldUp.ForEach(user => user.Serialize());
        profiles.HeldUp.RemoveAll(user => !user.IsHeldUp);
        if (IsLoggedIn) profiles.User.Serialize();
        profiles.Default.Serialize();
        profiles.Global.Serialize();
    }

    public static bool HasKey(string key) => User.HasKey(key);

    public static void RemoveKey(string key) => User.RemoveKey(key);

    public static bool GetBool(string key, bool defaultReturn) => User.GetBool(key, defaultReturn);

    public static int GetInt(string key, int defaultReturn) => User.GetInt(key, defaultReturn);

    public static double GetDouble(string key, double defaultReturn) => User.GetDouble(key, defaultReturn);

    public static string GetString(string key, string defaultReturn) => User.GetString(key, defaultReturn);

    public static JsonNode? GetJsonValue(string key, JsonNode? defaultReturn) => User.GetJsonValue(key, defaultReturn);

    public static void SetBool(string key, bool value) => User.SetBool(key, value);

    public static void SetInt(string key, int value) => User.SetInt(key, value);

    public static void SetDouble(string key, double value) => User.SetDouble(key, value);

    public static void SetString(string key, string value) => User.SetString(key, value);

    public static void SetJsonValue(string key, JsonNode? value) => User.SetJsonValue(key, value);

    /// <summary>The profile that is kept of the current user, whatever somebody tries out meanwhile.</summary>
    internal static UserData KeptUser => Current.User;

    /// <summary>The profile that counts the batteries whose logs lie together.</summary>
    internal static UserData LogOwner => IsTestRun ? Current.Default : Current.User;

    /// <summary>What somebody has reached whose profile waits for the disk.</summary>
    internal static UserData? FindHeldUp(string name) =>
        Current.HeldUp.Append(User).FirstOrDefault(user => user.IsHeldUp && user.UserName == name);

    private static void Change(UserData user)
    {
        if (IsLoggedIn && Current.User.IsHeldUp) Current.HeldUp.Add(Current.User);
        Current.HeldUp.Remove(user);
        Administrator.LogOut();
        CorvaneIntegration.SignOut();
        ProtocolManager.AbortSession();
        Current.HasFollowed = IsLoggedIn;
        (Current.User, Current.HasTakenPart, Current.SignedIn) = (user, false, Time.UtcNow);
    }

    private sealed class Profiles
    {
        private readonly Lock gate = new();
        private bool isRead;

        public Profiles() => User = Default;

        public GlobalData Global { get; } = new();

        public UserData Default { get; } = new(DefaultName, DefaultName);

        public UserData User { get; set; }

        /// <summary>Stands in for the user during a test run.</summary>
        public UserData? Copy { get; set; }

        public bool HasFollowed { get; set; }

        public bool HasTakenPart { get; set; }

        public DateTimeOffset SignedIn { get; set; }

        /// <summary>Earlier users whom the disk hasn't taken.</summary>
        public List<UserData> HeldUp { get; } = [];

        /// <summary>Reads the files, once. Whoever writes down that one of them is damaged asks for these profiles meanwhile.</summary>
        public Profiles Read()
        {
            lock (gate)
            {
                if (isRead) return this;
                isRead = true;
                Global.Deserialize();
                Default.Deserialize();
                return this;
            }
        }
    }
}
