/*
 * Checks the texts of the games: that each language has all that English has, that a player's
 * chosen language holds while they are logged in and the global one returns afterwards, and that
 * Hebrew is drawn from the right. The first test reads the embedded table itself, and each test
 * gets a host of its own.
 */
using System.Text.RegularExpressions;
using Quarl.Data;
using Quarl.Host;
using Quarl.Localization;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra.Tests;

public sealed partial class GameTextsTests : IDisposable
{
    private readonly HeadlessHost host = new(1280, 800);

    public static TheoryData<string> Languages => [.. GameLanguage.All.Select(language => language.Code)];

    public void Dispose() => host.Dispose();

    [Theory]
    [MemberData(nameof(Languages))]
    public void Each_language_has_all_texts_with_all_their_values(string code)
    {
        using var file = new StreamReader(typeof(GameLanguage).Assembly.GetManifestResourceStream("Texts.csv")!);
        CSVLoader table = new(file.ReadToEnd());
        var (english, texts) = (Read("en"), Read(code));
        Assert.All(english, text =>
        {
            // A missing key counts as empty here, so it fails before the lookup in the next line
            // could throw.
            Assert.NotEmpty(texts.GetValueOrDefault(text.Key, ""));
            // Compared as sets, since a translation may name the values in another order.
            Assert.Equal(ValuesIn(text.Value), ValuesIn(texts[text.Key]));
        });

        Dictionary<string, string> Read(string language)
        {
            Dictionary<string, string> texts = [];
            table.GetDictionaryValues(language, texts);
            return texts;
        }

        static HashSet<string> ValuesIn(string text) => [.. Value().Matches(text).Select(match => match.Value)];
    }

    [Fact]
    public void Whoever_plays_is_spoken_to_in_the_language_that_they_have_chosen()
    {
        GlobalConfig.Language = GameLanguage.Find("ru")!;
        Assert.Equal("Дальше", Say("Games_Next"));

        Users.Create("Mia");
        PlayerData.LogIn("Mia");
        // Chosen while Mia is logged in, so it must go when she logs out and come back with her.
        GameLanguage.Choose(GameLanguage.Find("ge")!);
        Assert.Equal("Weiter", Say("Games_Next"));
        PlayerData.LogOut();
        Assert.Equal("Дальше", Say("Games_Next"));
        PlayerData.LogIn("Mia");
        Assert.Equal("Weiter", Say("Games_Next"));
    }

    /// <summary>The key to press stands at the right end, where the sentence begins.</summary>
    [Fact]
    public void Hebrew_begins_on_the_right_whatever_comes_first()
    {
        host.Show(root =>
        {
            // The white ground leaves the letters as the dark pixels that InkIn counts.
            root.Add(new Box { Tint = Color.White });
            root.Text(RightToLeft.Mark("F לכתום ולשמש"), 60).Node.Fill(50);
        });
        using var picture = host.Picture();
        Assert.True(InkIn(picture.Width / 2, picture.Width) > 0);
        Assert.Equal(0, InkIn(0, picture.Width / 2));

        int InkIn(int left, int right) =>
            (from x in Enumerable.Range(left, right - left) from y in Enumerable.Range(0, picture.Height) select picture.GetPixel(x, y)).Count(pixel => pixel.Red < 128);
    }

    /// <summary>
    /// Matches a name together with its braces, such as {score}.
    /// </summary>
    [GeneratedRegex(@"\{\w+\}")]
    private static partial Regex Value();
}
