using Quarl.Data;
using Quarl.Host;
using Quarl.Localization;
using static Quarl.Localization.LocalizationSystem.Language;

namespace Brisel.EndToEnd;

/// <summary>The program is started by a link that a study has sent.</summary>
public class LinkTests
{
    [Theory]
    [InlineData("brisel://play?auth=pid&pid=Mia2&lang=es", "Mia2", Espanol)]
    [InlineData("https://study.example.com/?lang=en&pid=ada&auth=pid", "ada", English)]
    [InlineData("?auth=pid&pid=Mia2&lang=fr", "Mia2", English)]
    [InlineData("brisel://play?auth=PID&pid=Mia2&lang=es")]
    [InlineData("brisel://play?auth=pid&pid=Mia2")]
    [InlineData("brisel://play?auth=pid&pid=Mia2&lang=es&pid=Ben")]
    [InlineData("brisel://play?auth=pid&pid=Mia2&lang")]
    [InlineData("brisel://play?auth=pid&pid=../Mia&lang=es")]
    [InlineData("brisel://play?auth=pid&pid=Admin&lang=es")]
    [InlineData("brisel://play?auth=pid&pid=&lang=es")]
    [InlineData("play")]
    public void A_link_fills_in_a_name_and_a_language_and_a_broken_one_does_nothing(
        string link, string? name = null, LocalizationSystem.Language language = English)
    {
        using var host = new HeadlessHost(1280, 800);
        Users.Create("Ada");
        BriselApp.Begin(host.Engine, link);
        host.Run(1);

        Assert.Equal(name, host.Scenes.GetAll<TextField>().FirstOrDefault()?.Text is { Length: > 0 } text ? text : null);
        Assert.False(PlayerData.IsLoggedIn);
        Assert.Equal(["Ada"], Users.Names);
        if (name is null)
        {
            Assert.Equal(English, LocalizationSystem.CurrentLanguage);
            return;
        }
        host.Press("Continue");
        host.Run(0.5);
        Assert.Equal(name, PlayerData.UserName, ignoreCase: true);
        Assert.False(host.Shows("Who is taking part?"));
        Assert.Equal(language, LocalizationSystem.CurrentLanguage);

        // Whoever comes next has no such link.
        Users.Create("Ben");
        PlayerData.LogIn("Ben");
        Assert.Equal(English, LocalizationSystem.CurrentLanguage);
    }
}
