using Quarl.Host;
using Quarl.Utility;

namespace Quarl.Data;

/// <summary>
/// The researcher's access to what participants don't see. As long as no password is set, anybody has it on request, so
/// that a fresh install opens with one step.
/// </summary>
public static class Administrator
{
    internal const string Name = "Admin";
    private const string PasswordHash = "PasswordHash";

    /// <summary>In the place of a hash that can't be read any more. No password has it.</summary>
    private const string Lost = "lost";

    private static readonly PerHost<Access> Current = new(() => new());

    public static bool HasAccess => Current.Value.Granted;

    public static bool HasPassword => Hash.Length > 0;

    /// <summary>
    /// Whether there was a password, and its file is damaged. A locked device stays locked then: whoever looks after it gets back in by
    /// deleting <see cref="FilePath"/>.
    /// </summary>
    public static bool HasLostPassword => Hash == Lost;

    /// <summary>The file that holds the password.</summary>
    public static string FilePath => Current.Value.Profile.FilePath;

    /// <summary>Whether the screens show what participants are kept from: on an open device to anybody, else to the administrator.</summary>
    public static bool ShowsEverything => HasAccess || !PlayerData.GlobalData.IsLocked;

    /// <summary>Whether only the password opens this device, so that participants follow one another there. A new one is locked, too, but anybody can unlock it.</summary>
    public static bool HasLocked => PlayerData.GlobalData.IsLocked && HasPassword;

    private static string Hash => Current.Value.Profile.GetString(PasswordHash, "");

    /// <returns>Whether the password was right.</returns>
    public static bool LogIn(string password = "") =>
        Current.Value.Granted = !HasPassword || Cryptography.ComparePassword(password, Hash);

    public static void LogOut() => Current.Value.Granted = false;

    /// <summary>Sets the password, or none when it is empty.</summary>
    public static void SetPassword(string password)
    {
        DemandAccess();
        Current.Value.Profile.SetString(PasswordHash, password.Length == 0 ? "" : Cryptography.HashPassword(password));
        Current.Value.Profile.Serialize();
    }

    /// <summary>Opens the device: tasks can be left, and menus show.</summary>
    /// <returns>Whether the password was right.</returns>
    public static bool Unlock(string password = "")
    {
        if (!LogIn(password)) return false;
        SetLocked(false);
        return true;
    }

    /// <summary>Hands the device over to participants. Only the password opens it again, so there must be one.</summary>
    public static void Lock()
    {
        if (!HasPassword) throw new InvalidOperationException("A device can't be locked without a password: anybody could unlock it.");
        SetLocked(true);
        LogOut();
    }

    internal static void DemandAccess()
    {
        if (!HasAccess) throw new UnauthorizedAccessException("Only the administrator can do this.");
    }

    private static void SetLocked(bool locked)
    {
        PlayerData.GlobalData.IsLocked = locked;
        PlayerData.GlobalData.Serialize();
    }

    private sealed class Access
    {
        public Access()
        {
            if (Profile.Deserialize() || !Profile.IsLost) return;
            Profile.SetString(PasswordHash, Lost);
            // A file that the disk holds back may be fine the next time.
            if (!Profile.IsUnread) Profile.Serialize();
        }

        public UserData Profile { get; } = new(Name, Name)
        {
            Loss = "The password is lost. Delete SaveData/Admin.json and start Brisel again, to open what is locked.",
        };

        public bool Granted { get; set; }
    }
}
