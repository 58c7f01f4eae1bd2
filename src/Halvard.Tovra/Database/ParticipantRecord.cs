/*
 * Translates between a User on this device and the JSON record that the study's database keeps.
 * Account reads the record first, merges it into the user, and only then writes the result back,
 * so that progress from another device isn't overwritten. Merging goes by updatedAt for facts that
 * can change either way, and by the larger value for counts and best scores that only grow.
 * Nothing here sends or saves.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>What a study's database keeps of somebody, in its own form.</summary>
internal static class ParticipantRecord
{
    private const string Left = "LEFT", Right = "RIGHT", PasswordHash = "passwordHash";

    /// <summary>
    /// The web defaults write camel-case names and read them in any case.
    /// </summary>
    private static readonly JsonSerializerOptions Form = new(JsonSerializerDefaults.Web);

    /// <summary>
    /// The record is sent as an update in which unnamed members stay. That is why an unknown hand
    /// is removed rather than written: a hand that the database already has survives.
    /// </summary>
    public static JsonObject Write(User user, string passwordHash)
    {
        JsonObject record = new()
        {
            ["participantId"] = SuiteDatabase.KeyOf(user.Username),
            ["username"] = user.Username,
            ["gender"] = user.Gender,
            ["handedness"] = user.IsLeftHanded ? Left : Right,
            ["age"] = user.Age,
            ["section"] = user.Section,
            ["updatedAt"] = user.UpdatedAt,
            ["createdAt"] = user.CreatedAt,
            ["gamesMapDialogStage"] = (int)user.GamesMapDialogStage,
            ["timesFinishedGame"] = user.TimesFinishedGame,
            ["timesSessionExpired"] = user.TimesSessionExpired,
            ["gamesScores"] = JsonSerializer.SerializeToNode(user.GamesScores, Form),
            ["gamesPlayCount"] = JsonSerializer.SerializeToNode(user.GamesPlayCount, Form),
        };
        // Nobody has asked them yet.
        if (!WritingHand.IsKnown) record.Remove("handedness");
        DeviceData.AddTo(record);
        record[PasswordHash] = passwordHash;
        return record;
    }

    /// <summary>Empty for a record that no password opens.</summary>
    public static string HashIn(JsonObject record) => record[PasswordHash].ToText() ?? "";

    /// <summary>
    /// Lets somebody go on from their record: the newer of the two holds. Who has played on two devices, one of them without a
    /// connection, loses nothing: what the older knows of more games stays.
    /// </summary>
    public static void MergeInto(User user, JsonObject record)
    {
        var updatedAt = (long)record["updatedAt"].ToNumber();
        // With equal times the record doesn't count as newer, and the device's own facts stay.
        var isNewer = updatedAt > user.UpdatedAt;
        if (isNewer)
        {
            // A member that the record lacks leaves the user's own value in place.
            user.Gender = record["gender"].ToText() ?? user.Gender;
            user.Section = record["section"].ToText() ?? user.Section;
            if (record.ContainsKey("age")) user.Age = record["age"].ToInteger();
            user.UpdatedAt = updatedAt;
            if (record.ContainsKey("createdAt")) user.CreatedAt = (long)record["createdAt"].ToNumber();
        }

        // Even an older record may fill in a hand that this device doesn't know. Any text other
        // than "LEFT" counts as right.
        if ((isNewer || !WritingHand.IsKnown) && record["handedness"].ToText() is { } hand) WritingHand.IsLeft = hand == Left;

        var playthrough = record["timesFinishedGame"].ToInteger();
        // Compares with the user's old count, so it has to run before that is raised below.
        if (playthrough > user.TimesFinishedGame) user.UnacknowledgedGames.Clear();
        // The further playthrough wins whatever the times say. With 2 here, a record with 3 is
        // taken even if older, one with 2 only if newer, and one with 1 not at all. The dialog
        // stage belongs to its playthrough, so both move together.
        if (playthrough > user.TimesFinishedGame || (isNewer && playthrough == user.TimesFinishedGame))
        {
            user.TimesFinishedGame = playthrough;
            user.GamesMapDialogStage = (MapStage)record["gamesMapDialogStage"].ToInteger();
        }
        user.TimesSessionExpired = Math.Max(user.TimesSessionExpired, record["timesSessionExpired"].ToInteger());

        // Math.Max passes NaN on, so one such score would spoil the best score for good.
        var scores = Read<GameScore>(record, "gamesScores").FindAll(score => double.IsFinite(score.Score) && double.IsFinite(score.HighScore));
        // The latest score comes from the newer side, the best from either: newer 40 with best 70
        // and older best 90 give 40 with best 90.
        user.GamesScores = Merge(user.GamesScores, scores, isNewer, score => score.GameName, (newer, older) =>
            newer with { HighScore = Math.Max(newer.HighScore, older.HighScore) });
        // The larger count is taken, not the sum, because both sides may have counted the same
        // plays: 3 and 5 give 5.
        user.GamesPlayCount = Merge(user.GamesPlayCount, Read<GamePlayCount>(record, "gamesPlayCount"), isNewer, plays => plays.GameName, (newer, older) =>
            newer with
            {
                PlayCount = Math.Max(newer.PlayCount, older.PlayCount),
                LastPlaySession = Math.Max(newer.LastPlaySession, older.LastPlaySession),
            });
    }

    /// <summary>
    /// Entries of the newer side come first, each merged with its namesake if there is one; then
    /// follow those that only the older side has. Both lists are left unchanged, and a new one is
    /// returned.
    /// </summary>
    private static List<T> Merge<T>(List<T> ours, List<T> theirs, bool theirsAreNewer, Func<T, string> nameOf, Func<T, T, T> merge) where T : class
    {
        var (newer, older) = theirsAreNewer ? (theirs, ours) : (ours, theirs);
        return
        [
            .. newer.Select(entry => older.Find(other => nameOf(other) == nameOf(entry)) is { } other ? merge(entry, other) : entry),
            .. older.ExceptBy(newer.Select(nameOf), nameOf),
        ];
    }

    /// <summary>Leaves out what can't be read.</summary>
    private static List<T> Read<T>(JsonObject record, string list) where T : class
    {
        // A missing list reads as empty, and OfType drops entries that came out as null.
        return [.. (record[list] as JsonArray ?? []).Select(Read).OfType<T>()];

        T? Read(JsonNode? entry)
        {
            try
            {
                // Each entry is read on its own, so one that fails costs only itself, not the
                // list.
                return entry.Deserialize<T>(Form);
            }
            catch (JsonException failure)
            {
                Log.Warning($"The database's {list} can't all be read: {failure.Message}");
                return null;
            }
        }
    }
}
