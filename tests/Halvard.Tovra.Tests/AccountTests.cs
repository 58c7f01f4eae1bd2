/*
 * Tests how a player's scores and password travel between devices through a shared database, and
 * what happens offline or with damaged data. Visit starts a host on a new or an earlier data
 * folder, logs the name in and opens the games panel. Enter and Play then act on the newest host,
 * while a local server replies through Answer from the records. Tests change those records, or set
 * fails and isSilent, to act as another device or a broken connection. Sending takes time, so they
 * wait with Await before they look.
 */
using System.Collections.Concurrent;
using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Data;
using Quarl.Data.Tests;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

/// <summary>People who play on several devices of a study, and the database between them.</summary>
public sealed class AccountTests : IDisposable
{
    private const string Password = "sunshine";

    /// <summary>
    /// Answer fills this by key while tests read and change it. An empty record put in by a test is
    /// a name that is taken but has no password.
    /// </summary>
    private readonly ConcurrentDictionary<string, JsonObject> records = [];
    private readonly LocalServer database;
    private readonly List<HeadlessHost> visits = [];
    private HeadlessHost host = null!;
    private Func<Request, bool> fails = _ => false;
    private bool isSilent;

    public AccountTests() => database = new(Answer);

    public void Dispose()
    {
        // The first visit to a device has made its folder.
        foreach (var visit in Enumerable.Reverse(visits)) visit.Dispose();
        database.Dispose();
    }

    [Fact]
    public void Only_the_right_password_opens_on_a_second_device_what_somebody_has_reached()
    {
        var first = Visit("Mia");
        Enter("", "", "Please enter a password.");
        Enter(Password, "sunshin", "The two passwords differ.");
        Enter(Password, Password);
        Play("ZAZA", 120);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 1 });

        Visit("Mia");
        foreach (var (guess, reason) in new[] { ("", "Please enter a password."), ("Sunshine", "This isn't the password.") })
        {
            Enter(guess, reason);
            // A wrong guess must leave no trace of the record on this device: no age, no scores
            // and no hash.
            Assert.Equal((-1, 0, ""), (User.Load().Age, User.Load().GamesScores.Count, Account.Hash));
        }
        Enter(Password);
        Assert.Equal((8, 120, true), (User.Load().Age, User.Load().FindGameScore("ZAZA")?.HighScore, WritingHand.IsLeft));
        Assert.True(User.Load().HavePlayedGameForThisSession("ZAZA"));
        Play("TNT", 40);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 2 });

        Visit("Mia", first);
        host.Await(() => User.Load().GamesScores.Count == 2);
        Assert.False(host.Shows("Password"));
        Account.ForgetAll();
        Assert.Equal("", Account.Hash);

        Assert.DoesNotContain(database.Requests, request => request.Body.Contains(Password));
        Assert.DoesNotContain(Directory.GetFiles(first, "*", SearchOption.AllDirectories), file => File.ReadAllText(file).Contains(Password));
    }

    [Fact]
    public void Whoever_comes_after_somebody_else_shows_the_password_again_also_offline()
    {
        var device = Visit("Mia");
        Enter(Password, Password);
        Visit("Mia", device);
        host.Await(() => IsOpen);

        Visit("Ben", device);
        Enter("moonlight", "moonlight");
        // Ben's password is tried for Mia first while all requests get a 503 and then with the
        // database back, so the refusal can't depend on a connection.
        foreach (var isDown in new[] { true, false })
        {
            fails = _ => isDown;
            Visit("Mia", device);
            Enter("moonlight", "This isn't the password.");
            Assert.False(host.Shows("It wasn't me"));
        }
        Enter(Password);
        Visit("Mia", device);
        host.Await(() => IsOpen);
    }

    [Fact]
    public void Whoever_has_pressed_beside_a_password_goes_on_typing_it()
    {
        Visit("Mia");
        host.Await(() => host.Shows("Password"));
        var fields = host.Scenes.GetAll<TextField>().ToArray();
        host.Press(fields[1].Node);
        // Ten units to the left of the second field's corner lies outside it, and this press must
        // not take the typing away from that field.
        host.PressAt(fields[1].Node.WorldCorners()[0] - new Vector2(10, 0));
        host.Type("sun");
        Assert.Equal(["", "sun"], fields.Select(field => field.Text));
    }

    [Fact]
    public void A_name_chosen_without_a_connection_overwrites_nobody()
    {
        Visit("Mia");
        Enter(Password, Password);
        Play("ZAZA", 120);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 1 });
        var before = Record("mia").ToJsonString();
        records["ben"] = [];

        fails = _ => true;
        // On this new device the database can't say that Mia exists, so the map opens without a
        // password and TNT is kept on the device under her name.
        var device = Visit("Mia");
        host.Await(() => IsOpen);
        Play("TNT", 40);
        host.Run(10);
        fails = _ => false;
        Visit("Mia", device);
        Press("It wasn't me");
        foreach (var (name, answer) in new[] { ("Mia", "This name is taken."), ("Mia/K", "Please use only letters"), ("Ben", "This name is taken."), ("Mia K.L", "Choose a password, Mia K.L") })
        {
            host.PressKey(Key.A, Key.LeftControl);
            host.Type(name);
            host.PressKey(Key.Enter);
            host.Await(() => host.Shows(answer));
        }
        Enter("other", "other");
        // The key is the name in lower case, with the space and the full stop written as a hyphen
        // and their hexadecimal codes, -20 and -2e.
        host.Await(() => records.ContainsKey("mia-20k-2el"));

        Assert.Equal(before, Record("mia").ToJsonString());
        Assert.Equal(40, (int)Record("mia-20k-2el")["gamesScores"]![0]!["highScore"]!);
        Visit("Mia", device);
        host.Await(() => IsOpen);

        // A record without a password opens to nobody.
        Visit("Ben");
        host.Await(() => host.Shows("Choose another name"));
    }

    [Fact]
    public void Nothing_is_sent_unread_and_what_has_not_arrived_is_sent_on_the_next_visit()
    {
        var device = Visit("Mia");
        Enter(Password, Password);
        Play("ZAZA", 120);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 1 });

        // This device hasn't seen her for long. Meanwhile another has told more, and this one can't read it.
        var user = User.Load();
        user.UpdatedAt -= 10 * 24 * 3600;
        user.Save(isNew: false);
        Record("mia")["timesFinishedGame"] = 3;
        // Only reading fails, so a write sent without reading first would arrive and show up among
        // the requests.
        fails = request => request.Method == "GET";
        database.Requests.Clear();
        Visit("Mia", device);
        host.Await(() => IsOpen);
        Assert.Equal(0, User.Load().TimesSessionExpired);
        Play("TNT", 40);
        // One on opening the map, and three attempts to send.
        host.Await(() => database.Requests.Count >= 4);
        host.Run(10);
        Assert.All(database.Requests, request => Assert.Equal("GET", request.Method));

        fails = _ => false;
        Visit("Mia", device);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 2 });
        // The 3 told by the other device has reached this one, and sending TNT hasn't overwritten
        // it.
        Assert.Equal((3, 3), (User.Load().TimesFinishedGame, (int)Record("mia")["timesFinishedGame"]!));
    }

    [Fact]
    public void What_a_device_tells_whose_clock_is_ahead_does_not_undo_what_comes_later()
    {
        var device = Visit("Mia");
        Enter(Password, Password);
        Play("ZAZA", 120);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 1 });
        // A time one day ahead makes the record look newer than the score that follows, which must
        // win all the same.
        Record("mia")["updatedAt"] = Time.UtcNow.AddDays(1).ToUnixTimeSeconds();

        Visit("Mia", device);
        host.Await(() => IsOpen);
        Play("ZAZA", 40);
        host.Await(() => (int)Record("mia")["gamesScores"]![0]!["score"]! == 40);
    }

    [Theory]
    [InlineData("\"NaN\"")]
    [InlineData("1e400")]
    public void A_damaged_score_keeps_nobody_from_the_map_and_the_others_stay(string score)
    {
        Visit("Mia");
        Enter(Password, Password);
        Play("ZAZA", 120);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 1 });
        // The damaged entry stands before the good one, so ZAZA would be lost if reading stopped
        // there. One case is a string in place of a number, the other a number beyond the range of
        // a double.
        Record("mia")["gamesScores"]!.AsArray().Insert(0, JsonNode.Parse($$"""{"gameName":"TNT","score":{{score}},"highScore":{{score}}}"""));

        Visit("Mia");
        Enter(Password);
        host.Await(() => IsOpen);
        Assert.Equal(["ZAZA"], User.Load().GamesScores.Select(known => known.GameName));
    }

    [Fact]
    public void Whoever_waits_for_the_database_sees_that_something_happens()
    {
        records["mia"] = [];
        Visit("Mia");
        host.Await(() => host.Shows("Choose another name"));
        isSilent = true;
        host.PressKey(Key.A, Key.LeftControl);
        host.Type("Mia K.L");
        host.PressKey(Key.Enter);
        // The notice comes with a delay: not at once, but within a second.
        Assert.False(host.Shows("Just a moment"));
        host.Run(1);
        Assert.True(host.Shows("Just a moment"));
    }

    [Fact]
    public void Whoever_has_forgotten_a_password_gets_everything_back_once_their_record_is_deleted()
    {
        var old = Visit("Mia");
        Enter(Password, Password);
        Play("ZAZA", 120);
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 1 });
        // This frees the name, so the next visit chooses a password again, and the old device has
        // the only copy of the score.
        records.Clear();

        Visit("Mia");
        Enter("moonlight", "moonlight");
        host.Await(() => records.ContainsKey("mia"));
        Visit("Mia", old);
        Enter("moonlight");
        host.Await(() => Record("mia")["gamesScores"] is JsonArray { Count: 1 });
    }

    [Fact]
    public void Whoever_chooses_a_password_only_after_a_long_absence_begins_anew_all_the_same()
    {
        var device = Visit("Mia", hasDatabase: false);
        Play("ZAZA", 120);
        var user = User.Load();
        // Fourteen days without a visit must count as one expired session, though no password had
        // been chosen when they passed.
        user.UpdatedAt -= 14 * 24 * 3600;
        user.Save(isNew: false);

        Visit("Mia", device);
        Enter(Password, Password);
        host.Await(() => Record("mia")["timesSessionExpired"]?.GetValue<int>() == 1);
        Assert.False(User.Load().HavePlayedGameForThisSession("ZAZA"));
    }

    [Fact]
    public void Without_an_address_nobody_is_asked_and_nothing_is_sent()
    {
        Visit("Mia", hasDatabase: false);
        Assert.True(IsOpen);
        Play("ZAZA", 120);
        host.Run(10);
        Assert.Empty(database.Requests);
    }

    private static bool IsOpen => Engine.Current.Scenes.GetAll<MapPage>().Any(page => page is Introduction or GamesMap or WelcomeBack);

    /// <summary>
    /// A key with a record gives the stored object itself, so tests can change the database through
    /// it. A key without one gives a new empty object: waiting tests read null from it, but a
    /// change made to it is lost.
    /// </summary>
    private JsonObject Record(string key) => records.GetValueOrDefault(key) ?? [];

    /// <summary>Keeps records by their keys, as the study's database does.</summary>
    private Reply Answer(Request request)
    {
        if (isSilent) return new(fault: Quarl.Data.Tests.Fault.Silence);
        if (fails(request)) return new(503);
        // The key is the last part of the path up to .json, so a path that ends in /mia.json gives
        // mia.
        var key = request.Path.Split('/')[^1].Split(".json")[0];
        // An unknown key is a success with the JSON text null, which tells a missing record from a
        // failed request.
        if (request.Method == "GET") return new(200, records.GetValueOrDefault(key)?.ToJsonString() ?? "null");
        // Other methods merge: fields in the body replace those of the same name whole, and the
        // rest stay. A body with gamesScores alone keeps timesFinishedGame. Working on a copy
        // hides a half-merged record from the tests.
        var record = Record(key).DeepClone().AsObject();
        foreach (var (name, value) in JsonNode.Parse(request.Body)!.AsObject()) record[name] = value?.DeepClone();
        records[key] = record;
        return new(200, request.Body);
    }

    /// <summary>Somebody opens the map, on a new device or again on an old one.</summary>
    private string Visit(string name, string? device = null, bool hasDatabase = true)
    {
        // The newest host is the one that the helpers act on. Earlier ones stay open until
        // Dispose, because a later visit may need their folders.
        visits.Add(host = new(1280, 800, dataFolder: device));
        SettingsStore.Declare(SuiteDatabase.Settings);
        Administrator.LogIn();
        SettingsStore.SetSetting("GamesDatabase", hasDatabase ? database.Url : "");
        if (Users.Find(name) is null) Users.Create(name);
        PlayerData.LogIn(name);
        host.Scenes.Register(GamesPanel.Window, root => root.Add(new GamesPanel()));
        MenuManager.Show(GamesPanel.Window);
        host.Run(0.5);
        return Folders.Data;
    }

    private void Press(string button)
    {
        host.Await(() => host.Shows(button));
        host.Press(button);
        host.Run(0.5);
    }

    /// <summary>Types into all fields for passwords, and goes on.</summary>
    /// <param name="entries">What to type, and then what the page answers. Without an answer the map must open.</param>
    private void Enter(params string[] entries)
    {
        host.Await(() => host.Shows("Password"));
        var fields = host.Scenes.GetAll<TextField>().Where(field => field.Kind == TextFieldKind.Password).ToArray();
        // Zip stops at the shorter list, so a surplus last entry isn't typed but awaited as the
        // answer. Two entries for one field expect a refusal; two entries for two fields expect
        // the map.
        foreach (var (field, entry) in fields.Zip(entries))
        {
            field.Text = "";
            host.Press(field.Node);
            if (entry != "") host.Type(entry);
        }
        host.PressKey(Key.Enter);
        host.Await(() => entries.Length > fields.Length ? host.Shows(entries[^1]) : IsOpen);
    }

    /// <summary>
    /// Runs no real game: it puts the score into the user that the open panel holds and saves, with
    /// age 8 and the left hand as marks to look for on another device.
    /// </summary>
    private static void Play(string game, int score)
    {
        WritingHand.IsLeft = true;
        var user = Engine.Current.Scenes.GetAll<GamesPanel>().Single().User;
        (user.Age, user.Gender) = (8, User.Other);
        user.SetScoreForGame(game, score);
        user.Save();
    }
}
