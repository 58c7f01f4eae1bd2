/*
 * Starts the program with a link and checks what it fills in on the sign-in page. One test goes
 * through whole and broken links, the other leaves a locked device alone to see how long the name
 * stays. In both, users or the lock are set up after the host is created and before
 * BriselApp.Begin reads the link.
 */
using Quarl.Data;
using Quarl.Host;
using Quarl.Localization;
using static Quarl.Localization.LocalizationSystem.Language;

namespace Brisel.EndToEnd;

/// <summary>The program is started by a link that a study has sent.</summary>
public class LinkTests
{
    /// <summary>
    /// Looked up anew at each use, as pages come and go; null if no text field is shown.
    /// </summary>
    private static TextField? Field => Engine.Current.Scenes.GetAll<TextField>().FirstOrDefault();

    /// <summary>
    /// Rows without a name expect nothing to happen: a wrong case, a missing, empty or repeated
    /// value, a path or a reserved name spoils the whole link. An unknown language such as fr
    /// doesn't; the name is filled in and English stays.
    /// </summary>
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

        Assert.Equal(name, Field?.Text is { Length: > 0 } text ? text : null);
        Assert.False(PlayerData.IsLoggedIn);
        // The link only fills in the field. Neither a login nor a new user may come of it.
        Assert.Equal(["Ada"], Users.Names);
        if (name is null)
        {
            Assert.Equal(English, LocalizationSystem.CurrentLanguage);
            return;
        }
        // Many type it once more.
        host.Type(name);
        host.Press("Continue");
        host.Run(0.5);
        Assert.Equal(name, PlayerData.UserName, ignoreCase: true);
        Assert.False(host.Shows("Who is taking part?"));
        Assert.Equal(language, LocalizationSystem.CurrentLanguage);

        // Whoever comes next has no such link.
        Users.Create("Ben");
        // The language belonged to the person of the link, so Ben gets English again.
        PlayerData.LogIn("Ben");
        Assert.Equal(English, LocalizationSystem.CurrentLanguage);
    }

    /// <summary>A study may start the program long before anybody sits down.</summary>
    [Fact]
    public void On_a_locked_device_a_name_waits_for_whoever_comes_and_goes_when_they_have_left()
    {
        using var host = new HeadlessHost(1280, 800);
        Administrator.LogIn();
        Administrator.SetPassword("secret");
        Administrator.Lock();
        BriselApp.Begin(host.Engine, "brisel://play?auth=pid&pid=Mia2&lang=es");
        // Neither 400 idle seconds nor 400 asleep remove the name, since nobody has touched the
        // device yet.
        host.Run(400);
        host.Sleep(400);
        host.Run(1);
        Assert.Equal("Mia2", Field?.Text);

        // The press starts the count. After 290 seconds the name is still there, after 310 it must
        // be gone.
        host.Press(Field!.Node);
        host.Run(290);
        Assert.Equal("Mia2", Field?.Text);
        host.Run(20);
        Assert.NotEqual("Mia2", Field?.Text);
    }
}
