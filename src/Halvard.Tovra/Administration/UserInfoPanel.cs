/*
 * Shows the current participant's facts and progress, or only a hint while nobody is logged in.
 * One User is loaded per build and shared by the rows' callbacks, each of which changes it and
 * saves at once. The password row appears only where this device holds a hash, and the progress
 * below is read once, without any way to edit it.
 */
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>What the map knows of whoever takes part now: facts that can be put right, and how far they have come.</summary>
internal static class UserInfoPanel
{
    /// <summary>
    /// The dropdown shows the names and stores the values, matched by position, so both come from
    /// this one array.
    /// </summary>
    private static readonly (string Name, string Value)[] Genders =
        [("Female", User.Female), ("Male", User.Male), ("Other", User.Other), ("Not known", User.Undefined)];

    public static void AddTo(Node list)
    {
        list.AddHeading("Who takes part now");
        if (!PlayerData.IsLoggedIn)
        {
            list.Text("Nobody yet. You can choose somebody under \"Participants\".");
            return;
        }

        var user = User.Load();
        list.Text(PlayerData.UserName, bold: true).Plain = true;
        AddAge(list, user);
        // FindIndex gives -1 for a stored value that isn't in Genders, so no entry is selected
        // then.
        list.AddSetting("Gender", "").DropDown(
            [.. Genders.Select(gender => gender.Name)], Array.FindIndex(Genders, gender => gender.Value == user.Gender), chosen =>
            {
                user.Gender = Genders[chosen].Value;
                user.Save();
            });
        // -1 selects neither hand, so that an unknown one isn't shown as right.
        list.AddSetting("Writes with", "").DropDown(
            ["Left hand", "Right hand"], !WritingHand.IsKnown ? -1 : WritingHand.IsLeft ? 0 : 1, chosen =>
            {
                WritingHand.IsLeft = chosen == 0;
                user.Save();
            }).Hint = "Not known";
        if (Account.Hash.Length > 0) AddPassword(list);
        AddProgress(list, user);
    }

    private static void AddPassword(Node list)
    {
        // Declared first because the callback refers to the button that this same statement
        // creates. It is assigned before anybody can press it.
        Button button = null!;
        button = list.AddSetting(
            "Password", "Whoever has forgotten it can choose a new one on the map, once their record in the study's database is deleted.")
            .Button("Forget it", () =>
            {
                Account.Forget();
                button.Interactable = false;
            });
    }

    private static void AddAge(Node list, User user)
    {
        // Text that ReadAge can't take leaves the stored age alone: the field goes back to it and
        // the explanation turns red. An emptied field also gets the old age back, but without the
        // red.
        list.AddSetting("Age", $"In whole years, from {User.Youngest} to {User.Oldest}.").AddNumberField("Not known", ToText(), typed =>
        {
            var age = User.ReadAge(typed);
            if (age is { } years)
            {
                user.Age = years;
                user.Save();
            }
            return (age is not null || typed == "", ToText());
        });

        // An age of 0 stands for unknown, and leaves the field empty so that its hint shows.
        string ToText() => user.Age > 0 ? $"{user.Age}" : "";
    }

    private static void AddProgress(Node list, User user)
    {
        var active = GlobalConfig.ActiveGames;
        var played = active.Count(game => user.HavePlayedGameForThisSession(game.Name));
        // The count holds finished playthroughs, so the present one is one more: 0 finished shows
        // as 1.
        list.AddSetting("Playthrough", $"{user.TimesFinishedGame + 1}, with {played} of {active.Count} games played");
        if (user.Section != "None") list.AddSetting("Group", user.Section);
        // Goes through all games, not just the active ones, so scores of games since switched off
        // still show.
        foreach (var game in GlobalConfig.Games)
        {
            if (user.FindGameScore(game.Name) is not { } score) continue;
            var times = user.GetPlayCountForGame(game.Name);
            list.AddSetting(
                GameTexts.Say(game.Title.NameKey),
                $"Played {(times == 1 ? "once" : $"{times} times")}, latest score {GameTexts.Write(score.Score)}, best {GameTexts.Write(score.HighScore)}");
        }
    }
}
