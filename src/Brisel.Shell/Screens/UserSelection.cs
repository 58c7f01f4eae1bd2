using System.Runtime.CompilerServices;
using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>
/// Finds out who is taking part: by typing a name, which may be new, or by a press on a known one. On a locked device, nobody sees
/// who else is known there.
/// </summary>
public sealed class UserSelection : Component
{
    /// <summary>
    /// How the letters of Europe's languages are written without their marks. Logs are named after users, and the servers take only plain
    /// letters in the names of files.
    /// </summary>
    private static readonly Dictionary<char, string> PlainLetters = new[]
    {
        "a áàâäãåāăą", "ae æ", "c çćĉċč", "d ďđð", "e éèêëēĕėęěə", "g ĝğġģǧǥ", "h ĥħ", "i íìîïĩīĭįı", "I İ", "ij ĳ", "j ĵ", "k ķǩ", "l ĺļľŀł",
        "n ñńņňŋ", "o óòôöõøōŏő", "oe œ", "r ŕŗř", "s śŝşšș", "ss ß", "SS ẞ", "t ţťŧț", "th þ", "u úùûüũūŭůűų", "w ŵẁẃẅ", "y ýÿŷỳ", "z źżžʒǯ",
    }.SelectMany(line => line.Split(' ') is [var plain, var letters] ? letters.Select(letter => (letter, plain)) : []).ToDictionary();

    private static readonly PerHost<StrongBox<string>> Suggested = new(() => new(""));

    private IReadOnlyList<string> names = [];
    private IReadOnlyList<string> matches = [];
    private TextField field = null!;
    private Button go = null!;
    private Label hint = null!;
    private ListView list = null!;

    /// <summary>Whether the screen has other things to type than the name. The field then takes nothing until it is pressed.</summary>
    public bool WaitsForPress { get; init; }

    public NameWords Words { get; init; } = new();

    /// <summary>Called when the chosen user is logged in.</summary>
    public required Action Chosen { get; init; }

    /// <summary>Whether somebody is expected whom nobody has asked yet.</summary>
    public static bool HasSuggestion => Suggested.Value.Value != "";

    /// <summary>Whether there are names to press. On the first screen of a locked device, the next participant would read them, whoever is its administrator.</summary>
    public bool ListsNames => names.Count > 0 && (WaitsForPress ? Administrator.ShowsEverything : !PlayerData.GlobalData.IsLocked);

    /// <summary>Fills in a name the next time that somebody is asked for theirs.</summary>
    /// <returns>Whether somebody can have this name.</returns>
    public static bool Suggest(string name)
    {
        if (Users.Check(name) != UserNameProblem.None && !Users.Names.Contains(name, StringComparer.OrdinalIgnoreCase)) return false;
        Suggested.Value.Value = name;
        return true;
    }

    protected override void OnCreated()
    {
        var column = Node.Column("Users", Theme.Gap).Fill().Stretched();
        var row = column.Row("Name", Theme.SmallGap);
        field = row.Field(Words.Field);
        field.Node.Flexible();
        if (!WaitsForPress) field.Node.Add<TypingBeside>();
        field.Changed += ShowMatches;
        field.Confirmed += Confirm;
        go = row.Button(Words.Continue, Confirm, ButtonStyle.Primary);
        hint = column.Text(Words.Welcome, Theme.SmallSize);
        list = column.Add("Known").Flexible().List(0, (place, i) =>
        {
            var name = matches[i];
            var known = place.Button(name, () => LogIn(name));
            known.Node.Fill();
            known.Label!.Plain = true;
            known.Label.Alignment = Align.MiddleLeft;
        });
    }

    protected override void OnEnabled() => Begin();

    private void Begin()
    {
        names = Users.Names;
        field.Text = Suggested.Value.Value!;
        Suggested.Value.Value = "";
        ShowMatches(field.Text);
        if (!WaitsForPress) field.TakeFocus();
    }

    private void ShowMatches(string typed)
    {
        var name = Spell(typed);
        var part = Users.WithSingleBlanks(name);
        matches = ListsNames ? [.. names.Where(known => Users.WithSingleBlanks(known).Contains(part, StringComparison.OrdinalIgnoreCase))] : [];
        list.Count = matches.Count;
        list.View.Offset = 0;
        var problem = Find(name) is null ? Users.Check(name) : UserNameProblem.None;
        go.Interactable = problem == UserNameProblem.None;
        hint.Tint = problem is UserNameProblem.None or UserNameProblem.Empty ? Theme.Muted : Theme.Danger;
        hint.Text = problem switch
        {
            UserNameProblem.Empty => ListsNames ? $"{Words.Welcome} {Words.OrPress}" : Words.Welcome,
            UserNameProblem.InvalidCharacter when S3Helpers.IsValidS3Characters(name) => Words.Taken,
            UserNameProblem.InvalidCharacter => Words.Letters,
            UserNameProblem.TooLong => Words.TooLong,
            UserNameProblem.Taken => Words.Taken,
            _ when Find(name) is not null => Words.Known,
            _ when Users.HasLostProgress(name) => Words.Lost,
            _ when name != typed.Trim() => Words.Spelled(name),
            _ when matches.Count > 0 => Words.Matches,
            _ => Words.New,
        };
    }

    /// <summary>The name as files can have it. Points at its end, and several blanks in a row, are for those who have long had them.</summary>
    private string Spell(string typed)
    {
        var name = typed.Trim();
        // Whoever is known with such letters already stays who they are.
        if (Find(name) is null) name = string.Concat(Digits.ToPlain(name).Select(WithoutMarks));
        return Find(name) is null ? Users.WithSingleBlanks(name).TrimEnd('.', ' ') : name;
    }

    private static string WithoutMarks(char letter)
    {
        if (PlainLetters.TryGetValue(letter, out var plain)) return plain;
        return PlainLetters.TryGetValue(char.ToLowerInvariant(letter), out plain) ? char.ToUpperInvariant(plain[0]) + plain[1..] : $"{letter}";
    }

    /// <summary>Whoever is meant: somebody with just this name, or else with other capitals, or with other blanks as well.</summary>
    private string? Find(string name) =>
        names.FirstOrDefault(known => known == name)
        ?? names.FirstOrDefault(known => known.Equals(name, StringComparison.OrdinalIgnoreCase))
        ?? names.FirstOrDefault(known => Users.WithSingleBlanks(known).Equals(Users.WithSingleBlanks(name), StringComparison.OrdinalIgnoreCase));

    private void Confirm()
    {
        if (!go.Interactable) return;
        var name = Spell(field.Text);
        if (Find(name) is { } known)
        {
            LogIn(known);
            return;
        }

        Users.Create(name);
        if (Users.Names.Contains(name)) LogIn(name);
        else ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, Words.FullDisk, Words.FullDiskHelp);
    }

    private void LogIn(string name)
    {
        try
        {
            PlayerData.LogIn(name);
        }
        catch (ArgumentException)
        {
            names = Users.Names;
            field.Text = name;
            ShowMatches(name);
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, Words.Damaged,
                $"{Words.DamagedHelp(name)} {(Users.HasLostProgress(name) ? Words.BeginAnew : Words.UseAnother)}");
            return;
        }

        BatterySerialization.ShowBatteriesFor(name);
        Begin();
        Chosen();
    }
}
