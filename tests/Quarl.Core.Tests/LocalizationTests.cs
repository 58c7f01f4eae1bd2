/*
 * Checks how translation tables are parsed, looked up and shown. Small tables written in the tests
 * cover the parsing and the placeholders, while the built-in file is used for completeness and for
 * the language dropdown. Language and texts are static in LocalizationSystem, so tests load the
 * table they need before looking anything up.
 */
using Quarl.Host;
using Quarl.Localization;
using static Quarl.Localization.LocalizationSystem;

namespace Quarl.Core.Tests;

public sealed class LocalizationTests : IDisposable
{
    private readonly HeadlessHost host = TestHost.Start();

    public void Dispose() => host.Dispose();

    private static Dictionary<string, string> Read(string table, string language)
    {
        var texts = new Dictionary<string, string>();
        new CSVLoader(table).GetDictionaryValues(language, texts);
        return texts;
    }

    [Theory]
    [InlineData("\n"), InlineData("\r\n")]
    public void Quoted_cells_keep_their_commas_and_lose_their_quotes(string lineEnd)
    {
        // Holds the awkward cases: commas and escaped quotes inside quoted cells, blanks before a
        // quote, a key that comes twice, a row with too few cells and an empty line.
        var table = """
            key,en,sp
            Hello,"Hi, there","Hola, amigo"
            Say,  "Say \"hi\"",Di hola
            Hello,Again,Otra vez
            Short,row

            """.ReplaceLineEndings(lineEnd);

        // The first of the two Hello rows wins.
        Assert.Equal(("Hi, there", "Hola, amigo"), (Read(table, "en")["Hello"], Read(table, "sp")["Hello"]));
        // The outer quotes go, but the backslashes before the inner ones stay in the text.
        Assert.Equal(("Say \\\"hi\\\"", "Di hola"), (Read(table, "en")["Say"], Read(table, "sp")["Say"]));
        // The row ends before the sp column, so the key is left out instead of getting an empty
        // text.
        Assert.False(Read(table, "sp").ContainsKey("Short"));
        Assert.Empty(Read(table, "fr"));
    }

    [Fact]
    public void Every_built_in_text_comes_in_both_languages()
    {
        // Must come before the files are loaded: one lookup reports a missing text as null, the
        // other as false with an empty string.
        Assert.Null(GetLocalizedValue("Submit"));
        Assert.False(TryGetLocalizedValue("Submit", out var missing));
        Assert.Equal("", missing);

        InitializeAllFiles();
        Assert.Equal(Language.English, CurrentLanguage);
        Assert.Equal("Submit", GetLocalizedValue("Submit"));
        CurrentLanguage = Language.Espanol;
        Assert.True(TryGetLocalizedValue("Submit", out var text));
        Assert.Equal("Enviar", text);
        Assert.Contains("\nSi tu estudio", GetLocalizedValue("Quarl_HelpText"));
        CurrentLanguage = Language.MAX;
        Assert.Null(GetLocalizedValue("Submit"));

        var table = CSVLoader.LoadCSV(CSVLoader.Files.Single());
        var (english, spanish) = (new Dictionary<string, string>(), new Dictionary<string, string>());
        table.GetDictionaryValues("en", english);
        table.GetDictionaryValues("sp", spanish);
        // Compares the keys in order, so a text missing in one language shows up here.
        Assert.Equal(english.Keys, spanish.Keys);
        Assert.DoesNotContain("", english.Values.Concat(spanish.Values));
    }

    private sealed class Progress
    {
        /// <summary>
        /// A field, while Count is a property: placeholders must find both.
        /// </summary>
        public int Index = 3;

        public string Count => "10";
    }

    [Fact]
    public void Placeholders_take_values_from_an_object()
    {
        Init(new CSVLoader("key,en\nBlock,Block {Index} of {Count}{Nothing}\nOpen,{Index}b {Index"));

        Assert.Equal("Block 3 of 10", GetLocalizedValue("Block", new Progress()));
        Assert.Equal("Block  of ", GetLocalizedValue("Block"));
        // The second placeholder is never closed, yet it is replaced like the first, or left empty
        // when there is no object.
        Assert.Equal(("3b 3", "b "), (GetLocalizedValue("Open", new Progress()), GetLocalizedValue("Open")));
    }

    [Fact]
    public void The_user_can_change_the_language()
    {
        InitializeAllFiles(Language.Espanol);
        host.Show(root => root.Add(new LanguageDropdown(root.Text(""), root.Text(""))));
        Assert.Equal(["Espanol", "Idioma :"], host.Texts());

        var dropdown = host.Scenes.GetAll<LanguageDropdown>().Single();
        dropdown.NextLanguage();
        // The name of the language changes at once, while the label is still in Spanish; after the
        // selection and a frame below, both are English.
        Assert.Equal(["English", "Idioma :"], host.Texts());
        dropdown.NextLanguage();
        dropdown.LocaleSelected(0);
        host.StepFrame();
        Assert.Equal(["English", "Language :"], host.Texts());
    }
}
