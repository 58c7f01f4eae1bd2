/*
 * Drives the guide's screens through a headless host, as a visitor would, by pressing buttons and
 * typing, and checks what is shown and what is stored. The constructor registers the panel's scene
 * and logs a user in before each test; xUnit makes a new instance, and so a new host, for every
 * test and disposes of it afterwards. The tests go through the questions with Press and TypeAge,
 * which wait for or clear what was there before, and then read the outcome from the stored user,
 * the writing hand or the scene.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra.Tests;

/// <summary>What the guide asks, says and shows around the map.</summary>
public sealed class VisitTests : IDisposable
{
    private readonly TaskHost task = new(1024, 768);

    public VisitTests()
    {
        Host.Scenes.Register(GamesPanel.Window, root => root.Add(new GamesPanel()));
        Users.Create("Mia");
        PlayerData.LogIn("Mia");
    }

    private HeadlessHost Host => task.Host;

    public void Dispose() => task.Dispose();

    [Fact]
    public void Whoever_answers_with_mistakes_is_asked_again_and_nobody_twice()
    {
        GamesPanel.Activity.Begin();
        Press("Next");
        Host.RunUntil(() => Host.Shows("How old are you?"));
        // 2147483648 is one more than an int can hold. The stored age must still be -1 after each
        // mistake, so nothing of a rejected answer is kept.
        foreach (var mistake in new[] { "7.5", "", "0", "150", "-5", "2147483648", "seven" })
        {
            TypeAge(mistake);
            Assert.True(Host.Shows("in whole years"), mistake);
            Assert.Equal(-1, User.Load().Age);
        }
        // A leading space and a Devanagari zero are accepted: the text is read as 7.
        TypeAge(" ०7");
        Host.RunUntil(() => Host.Shows("A girl or a woman"));
        Press("Quit");

        Host.RunUntil(() => Host.Shows("Change"));
        GamesPanel.Activity.Begin();
        // The age isn't among these answers. It was stored before Quit, so the second visit goes
        // from Next to the first question still open.
        Press("Next", "A girl or a woman", "Left");
        Host.RunUntil(() => Host.Scenes.GetAll<GamesMap>().Any());
        var user = User.Load();
        Assert.Equal((7, User.Female, true), (user.Age, user.Gender, WritingHand.IsLeft));
        Assert.Empty(Host.Problems);
    }

    [Fact]
    public void The_age_is_typed_wherever_somebody_has_pressed_before()
    {
        GamesPanel.Activity.Begin();
        Press("Next", "Continue");
        Assert.True(Host.Shows("in whole years"));
        Assert.True(Host.Scenes.GetAll<TextField>().Single().Focused);
        // This presses near an edge of the screen instead of choosing the field. The 7 must reach
        // the field all the same.
        Host.PressAt(new(Host.Engine.Screen.Width / 2, Host.Engine.Screen.Height - 10));
        Host.Type("7");
        Press("Continue", "A girl or a woman");
        Assert.Equal(7, User.Load().Age);
    }

    [Fact]
    public void The_study_sees_which_hand_is_not_known_yet()
    {
        Host.Scenes.Register("Person", root => UserInfoPanel.AddTo(root.Column("List").Fill()));
        Host.Scenes.LoadOnTop("Person");
        Host.Run(0.1);
        var hand = Host.Scenes.GetAll<DropDown>().Last();
        Assert.Equal("Not known", hand.Label.Text);
        Host.Press(hand.Node);
        Host.Press("Left hand");
        Assert.Equal(("Left hand", true), (hand.Label.Text, WritingHand.IsLeft));
    }

    /// <summary>The scores are those of the last playthrough. Without one, the game isn't on the map.</summary>
    [Theory]
    [InlineData(1, "reef", 1, "Welcome back!", -10000, 0, 0, 3)]
    [InlineData(2, "glacier", 2, "There you are again!", 300001, 30001, null, 4)]
    [InlineData(4, "dunes", 4, "There you are again!", 300001, 50001, 40001, 5)]
    [InlineData(5, "reef", 4, "There you are again!", 150001, 30001, 25000, 4)]
    public void After_the_portal_people_see_where_they_are_and_what_they_have_reached(
        int playthroughs, string place, int placesFound, string welcome, int rocket, int shape, int? hands, int stars)
    {
        const int record = 400000;
        if (hands is null) GlobalConfig.SetGameActive(GlobalSettings.Games.Single(game => game.Name == "TNT"), false);
        var user = new User { Age = 8, Gender = User.Other };
        WritingHand.IsLeft = false;
        // Playthroughs are stored from the first to the last. Only the last one, at left == 1,
        // gets the scores of the row. With 2 playthroughs, ZAZA has 400000 and then 300001; with a
        // single one, the record is never stored.
        for (var left = playthroughs; left > 0; left--)
        {
            user.SetScoreForGame("ZAZA", left == 1 ? rocket : record);
            user.SetScoreForGame("ZadiDaroro2", left == 1 ? shape : record);
            if (hands is { } score) user.SetScoreForGame("TNT", left == 1 ? score : record);
            user.MarkCurrentPlaythroughAsEnded();
        }
        user.Save();

        GamesPanel.Activity.Begin();
        Host.RunUntil(() => Host.Shows(welcome));
        Host.Scenes.GetAll<GamesPanel>().Single().ShowConclusion();
        Host.RunUntil(() => Host.Shows(place));
        Press("Next");
        Host.RunUntil(() => Host.Shows("Your stars"));
        Host.Run(4);
        Assert.Equal(stars, Host.Scenes.GetAll<StarsRow>().Single().Node.GetAll<VectorImage>().Count(star => star.Tint != Theme.Border));
        Press("Next");
        // In half of the languages, a comma or a point would begin a fraction.
        Assert.Equal(
            rocket < 0 ? ["", ""] : [$"{rocket / 1000}\u202F001", "400\u202F000"], Host.Find("ZAZA").GetAll<Label>().TakeLast(2).Select(label => label.Text));
        Press("Next");
        // A portrait with its landscape counts as a place found. Five playthroughs give only 4
        // places, as the fifth leads to the reef again, like the first.
        Assert.Equal(placesFound, GlobalSettings.Endings.Count(ending =>
            Host.Find($"Portrait{ending}").GetAll<VectorImage>().Single().Picture == MapPictures.Landscape(ending)));
        Press("Done");
        Host.RunUntil(() => Host.Shows("Change"));
        Assert.Equal("Mia", PlayerData.UserName);
        Assert.Empty(Host.Problems);
    }

    private void TypeAge(string text)
    {
        // Selecting and deleting everything keeps the previous answer from being joined to the new
        // one.
        Host.PressKey(Key.A, Key.LeftControl);
        Host.PressKey(Key.Delete);
        Host.Type(text);
        Host.PressKey(Key.Enter);
    }

    /// <summary>Presses one button after the other, each when it is there.</summary>
    private void Press(params string[] buttons)
    {
        foreach (var button in buttons)
        {
            Host.RunUntil(() => Host.Shows(button));
            Host.Run(0.5);
            Host.Press(button);
        }
    }
}
