/*
 * Keeps three lists of battery names in a user's profile, reading them afresh for each question
 * and saving the profile after each note.
 */
using System.Text.Json.Nodes;
using Quarl.Data;

namespace Brisel.Shell;

/// <summary>Which batteries somebody has begun, has done, and has done but for a part that was missing. Their profile has a list of each.</summary>
internal sealed class BatteryHistory(UserData user)
{
    private const string Begun = "BatteriesBegun", Done = "BatteriesDone", PartMissing = "BatteriesWithMissingPart";

    public static BatteryHistory OfCurrentUser => new(PlayerData.User);

    /// <summary>
    /// Whatever is done, even with a part missing, counts as begun without being in that list.
    /// </summary>
    public bool HasBegun(Activity activity) => Lists(Begun, activity) || HasDone(activity) || LacksPart(activity);

    public bool HasDone(Activity activity) => Lists(Done, activity);

    public bool LacksPart(Activity activity) => Lists(PartMissing, activity);

    public void NoteBegun(string battery) => Note(Begun, battery);

    public void NoteDone(string battery, bool isPartMissing) => Note(isPartMissing ? PartMissing : Done, battery);

    /// <summary>
    /// Anything but a battery is in no list, even if it shares a battery's name.
    /// </summary>
    private bool Lists(string list, Activity activity) => activity.IsBattery && Read(list).Contains(activity.Name);

    private void Note(string list, string battery)
    {
        // The union keeps the order and adds no name twice.
        user.SetJsonValue(list, new JsonArray([.. Read(list).Union([battery]).Select(name => (JsonNode)name)]));
        user.Serialize();
    }

    /// <summary>
    /// A missing value, or one that isn't an array, counts as an empty list.
    /// </summary>
    private IEnumerable<string> Read(string list) =>
        (user.GetJsonValue(list, null) as JsonArray ?? []).Select(name => name.ToText()).OfType<string>();
}
