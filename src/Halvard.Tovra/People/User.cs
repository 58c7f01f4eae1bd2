using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>
/// What the map knows of whoever takes part: a few facts, and how far they have come. It belongs to their profile, and a study's
/// database keeps it in the same form.
/// </summary>
/// <remarks>
/// A playthrough is one pass through all games. They have a number, so that a game counts as played as long as that of the running
/// one stands beside it.
/// </remarks>
public sealed class User
{
    public const string Female = "FEMALE", Male = "MALE", Other = "OTHER", Undefined = "UNDEFINED";
    public const int Youngest = 1, Oldest = 149;

    /// <summary>Where it stands in the profile.</summary>
    private const string ProfileKey = "data.users";

    private static readonly JsonSerializerOptions Form = new() { PropertyNamingPolicy = JsonNamingPolicy.CamelCase };

    /// <summary>By which the database knows them: that of the app's user, unless another had it there before.</summary>
    public string Username { get; set; } = PlayerData.UserName;

    public string Gender { get; set; } = Undefined;

    /// <summary>In years; -1 until somebody has asked.</summary>
    public int Age { get; set; } = -1;

    /// <summary>A group of the study.</summary>
    public string Section { get; set; } = "None";

    /// <summary>In seconds since 1970, as <see cref="UpdatedAt"/>.</summary>
    public long CreatedAt { get; set; }

    public long UpdatedAt { get; set; }

    public MapStage GamesMapDialogStage { get; set; }

    /// <summary>The number of the running playthrough.</summary>
    public int TimesFinishedGame { get; set; }

    /// <summary>How many playthroughs ended because somebody stayed away.</summary>
    public int TimesSessionExpired { get; set; }

    public List<GameScore> GamesScores { get; set; } = [];

    public List<GamePlayCount> GamesPlayCount { get; set; } = [];

    /// <summary>The games that were played since the map was last seen.</summary>
    public List<string> UnacknowledgedGames { get; set; } = [];

    /// <summary>The hand that they write with is known to all tasks.</summary>
    [JsonIgnore]
    public bool IsLeftHanded => WritingHand.IsLeft;

    [JsonIgnore]
    public bool IsComplete => Age > 0 && Gender != Undefined && WritingHand.IsKnown;

    /// <summary>Whether they have ever had the map before them.</summary>
    [JsonIgnore]
    public bool KnowsMap => GamesMapDialogStage != MapStage.Starting || TimesFinishedGame > 0;

    /// <summary>Who takes part now, as they were last saved.</summary>
    public static User Load() => Load(PlayerData.User);

    public static User Load(UserData profile) =>
        profile.GetJsonValue(ProfileKey, null).Deserialize<User>(Form) ?? new() { Username = profile.UserName };

    /// <summary>The age that somebody has typed; null unless it is one in whole years.</summary>
    public static int? ReadAge(string text) =>
        int.TryParse(Digits.ToPlain(text).Trim(), NumberStyles.None, null, out var age) && age is >= Youngest and <= Oldest ? age : null;

    /// <summary>Forgets what everybody on this device has reached, and told about themselves.</summary>
    public static void ForgetAll() => Users.ForgetOfAll(ProfileKey);

    /// <param name="isNew">Whether this is newer than all that the database has told, also when another device's clock is ahead.</param>
    public void Save(bool isNew = true)
    {
        if (isNew) UpdatedAt = Math.Max(Time.UtcNow.ToUnixTimeSeconds(), UpdatedAt + 1);
        if (CreatedAt == 0) CreatedAt = UpdatedAt;
        PlayerData.SetJsonValue(ProfileKey, JsonSerializer.SerializeToNode(this, Form));
        PlayerData.Save();
        if (isNew) Account.Send();
    }

    public GameScore? FindGameScore(string game) => GamesScores.Find(score => score.GameName == game);

    public int GetPlayCountForGame(string game) => FindPlays(game)?.PlayCount ?? 0;

    public bool HavePlayedGameForThisSession(string game) => FindPlays(game)?.LastPlaySession == TimesFinishedGame;

    /// <summary>Keeps the result of a game. The map lights a light for it when it is seen next.</summary>
    public void SetScoreForGame(string game, int score)
    {
        Replace(GamesPlayCount, FindPlays(game), new(game, GetPlayCountForGame(game) + 1, TimesFinishedGame));
        var before = FindGameScore(game);
        Replace(GamesScores, before, new(game, score, Math.Max(score, before?.HighScore ?? score)));
        UnacknowledgedGames.Add(game);
    }

    /// <summary>Begins the next playthrough, after everything was played.</summary>
    public void MarkCurrentPlaythroughAsEnded()
    {
        UnacknowledgedGames.Clear();
        TimesFinishedGame++;
        GamesMapDialogStage = MapStage.Ended;
    }

    /// <summary>
    /// Begins the next playthrough, because somebody stayed away for too long. Whoever has played nothing in this one is still at its
    /// beginning, and hears again what there is to do.
    /// </summary>
    public void ResetSessionByInactivity()
    {
        if (!GamesPlayCount.Exists(plays => plays.LastPlaySession == TimesFinishedGame))
        {
            GamesMapDialogStage = MapStage.Starting;
            return;
        }
        MarkCurrentPlaythroughAsEnded();
        TimesSessionExpired++;
    }

    private GamePlayCount? FindPlays(string game) => GamesPlayCount.Find(plays => plays.GameName == game);

    private static void Replace<T>(List<T> list, T? old, T entry) where T : class
    {
        if (old is null) list.Add(entry);
        else list[list.IndexOf(old)] = entry;
    }
}
