/*
 * Checks that what one Preferences object writes is there for another that opens the same file,
 * and that unreadable content is kept beside it rather than lost. Tests open a second object on
 * purpose, since the first could answer from memory.
 */
namespace Quarl.Host.Tests;

public sealed class PreferencesTests : IDisposable
{
    private readonly HeadlessHost host = new();

    private static string File => Path.Combine(Folders.Data, "settings.json");

    public void Dispose() => host.Dispose();

    [Fact]
    public void Values_last_and_a_wrong_kind_gives_the_fallback()
    {
        var written = new Preferences(File);
        written.Set("volume", 0.5);
        written.Set("name", "Ana");
        written.Set("gone", 1);
        written.Remove("gone");
        written.Set("count", 3);
        written.Set("names", new[] { "Ana", "Eva" });
        // Written as a whole number and read as a double: numbers convert, while text asked for as
        // a number gives the fallback, 7 below.
        Assert.Equal(3.0, written.Get("count", 0.0));
        // JSON has no NaN, so the value is refused when it is set.
        Assert.ThrowsAny<ArgumentException>(() => written.Set("level", double.NaN));
        var read = new Preferences(File);
        Assert.Equal((0.5, "Ana", 7, false), (read.Get("volume", 0.0), read.Get("name", ""), read.Get("name", 7), read.Has("gone")));
        Assert.Equal(["Ana", "Eva"], read.Get<string[]>("names", []));
    }

    [Fact]
    public void A_damaged_file_is_set_aside()
    {
        System.IO.File.WriteAllText(File, "{\"name\": \"An");
        new Preferences(File).Set("name", "Eva");
        Assert.Equal("{\"name\": \"An", System.IO.File.ReadAllText(File + ".damaged1"));
        Assert.Equal("Eva", new Preferences(File).Get("name", ""));
    }
}
