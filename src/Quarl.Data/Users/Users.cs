using Quarl.Host;
using Quarl.IO;
using Quarl.Utility;

namespace Quarl.Data;

public enum UserNameProblem
{
    None,
    Empty,
    InvalidCharacter,
    TooLong,
    Taken,
}

/// <summary>Everybody who has a profile on this device.</summary>
public static class Users
{
    /// <summary>The names of folders and files begin with it, and have an end.</summary>
    private const int LongestName = 100;

    private static readonly string[] OwnNames = [PlayerData.DefaultName, GlobalData.Name, Administrator.Name];

    /// <summary>By logging name. Reading every profile takes a while, so it is done once, when a log's owner is first looked for.</summary>
    private static readonly PerHost<Dictionary<string, string>> NamesByLoggingName = new(() =>
        Names.Select(Load).OfType<UserData>().Prepend(new(PlayerData.DefaultName, PlayerData.DefaultName))
            .DistinctBy(user => user.LoggingName)
            .ToDictionary(user => user.LoggingName, user => user.UserName));

    /// <summary>The participants' names in alphabetical order.</summary>
    public static IReadOnlyList<string> Names =>
    [
        .. DataManagement.GetDataFiles(ProfileData.Folder, "*.json")
            .Select(path => Path.GetFileNameWithoutExtension(path))
            .Except(OwnNames)
            .Order(StringComparer.OrdinalIgnoreCase),
    ];

    /// <summary>Whether a new user can have this name. Names differ in more than their case: some file systems don't tell it.</summary>
    public static UserNameProblem Check(string name)
    {
        if (string.IsNullOrWhiteSpace(name)) return UserNameProblem.Empty;
        // Characters that file names can't have are replaced in them, so two users could end up with one file.
        if (!S3Helpers.IsValidS3Characters(name) || FilePath.AsComponent(name) != name) return UserNameProblem.InvalidCharacter;
        if (name.Length > LongestName) return UserNameProblem.TooLong;
        return OwnNames.Concat(Names).Concat(NamesByLoggingName.Value.Keys).Contains(name, StringComparer.OrdinalIgnoreCase)
            ? UserNameProblem.Taken
            : UserNameProblem.None;
    }

    /// <summary>A name as new users get it. Nobody sees that they have typed two blanks, and the next time they would be somebody else.</summary>
    public static string WithSingleBlanks(string name) => string.Join(' ', name.Split(' ', StringSplitOptions.RemoveEmptyEntries));

    /// <summary>Whether somebody took part under this name whose profile was damaged, and who hasn't begun anew.</summary>
    public static bool HasLostProgress(string name) =>
        Quarantine.Names(ProfileData.Folder).Contains(name.AddJsonExtension(), StringComparer.OrdinalIgnoreCase)
        && !Names.Contains(name, StringComparer.OrdinalIgnoreCase);

    /// <param name="name">A name that <see cref="Check"/> finds no fault with.</param>
    /// <param name="loggingName">
    /// The name on the user's logs, where a study knows the participant by another. It must be as good as a user's name.
    /// </param>
    public static void Create(string name, string? loggingName = null)
    {
        loggingName ??= name;
        foreach (var wanted in new[] { name, loggingName })
        {
            if (Check(wanted) is not UserNameProblem.None and var problem)
            {
                throw new ArgumentException($"No user can be named \"{wanted}\": {problem}.", nameof(name));
            }
        }

        new UserData(name, loggingName).Serialize();
        if (Load(name) is not null) NamesByLoggingName.Value[loggingName] = name;
    }

    /// <summary>Takes something out of the profiles of all participants.</summary>
    public static void ForgetOfAll(string key)
    {
        PlayerData.RemoveKey(key);
        PlayerData.Save();
        foreach (var user in Names.Select(Load).OfType<UserData>().Where(user => user.HasKey(key)))
        {
            user.RemoveKey(key);
            user.Serialize();
        }
    }

    /// <summary>Takes a secret out of the profiles of all participants.</summary>
    public static void ForgetSecretOfAll(string key)
    {
        foreach (var secret in Names.Select(name => UserData.SecretKey(key, name)).Where(secret => Secrets.Get(secret) != ""))
            Secrets.Set(secret, "");
    }

    /// <summary>Somebody's profile, whoever takes part now; null when there is none, or none that can be read.</summary>
    public static UserData? Find(string name) => name == PlayerData.KeptUser.UserName ? PlayerData.KeptUser : Load(name);

    /// <summary>The profile as it was last saved, or should have been; null when there is none.</summary>
    internal static UserData? Load(string name)
    {
        if (PlayerData.FindHeldUp(name) is { } waiting) return waiting;
        var user = new UserData(name, name);
        return user.Deserialize() ? user : null;
    }

    /// <summary>The profile behind the name on a log. Most users go by one name for everything.</summary>
    internal static UserData? FindByLoggingName(string loggingName)
    {
        if (Load(loggingName) is { } user && user.LoggingName == loggingName) return user;
        return NamesByLoggingName.Value.TryGetValue(loggingName, out var name) ? Load(name) : null;
    }
}
