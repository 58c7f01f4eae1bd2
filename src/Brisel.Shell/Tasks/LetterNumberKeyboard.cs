using System.Numerics;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// A pad of large keys for letters or digits, with one to take back what was typed and one to say that it is all. While a pad is
/// open, a real keyboard types on it too. What is typed is up to the task.
/// </summary>
public sealed class LetterNumberKeyboard : Component
{
    public static readonly IReadOnlyList<string> Numbers = ["123", "456", "789"];

    /// <summary>
    /// As on a typewriter: a pad in alphabetical order would do the sorting for whoever has to sort. I, O, U and X are left out.
    /// </summary>
    public static readonly IReadOnlyList<string> Letters = ["QWERTYP", "ASDFGHJKL", "ZCVBNM"];

    /// <summary>How many keys wide the keys for "Delete" and "Done" are.</summary>
    private const float SideKeys = 2;

    private const float KeyAspect = 0.95f;

    /// <summary>In seconds. Nobody gives up a new pad sooner, but some have pressed before they saw it, or press the enter key twice.</summary>
    private const double TimeToGiveUp = 0.8;

    private readonly IQuarlStream keyTap = FeedbackSounds.KeyTap();
    private readonly IQuarlStream backTap = FeedbackSounds.KeyTap(takesBack: true);
    private QuarlClipPlayer player = null!;
    private readonly Dictionary<char, Button> keys = [];
    private Node? pad;
    private Button delete = null!;
    private Button done = null!;
    private double opened;
    private bool isUsed;

    public event Action<char>? Typed;

    public event Action? Deleted;

    public event Action? Done;

    /// <summary>For tasks in which there is something else to hear.</summary>
    public bool IsSilent { get; set; }

    /// <summary>For tasks in which no character comes twice: a double-click on a key means it once.</summary>
    public bool HasNoTwins { get; set; }

    public string DeleteText { get; set; } = "Delete";

    public string DoneText { get; set; } = "Done";

    /// <summary>Shows a pad in the place of the one that was open.</summary>
    /// <param name="rows">The characters of its keys, row by row. In the place of a blank there is none.</param>
    public void Open(IReadOnlyList<string> rows)
    {
        Close();
        (opened, isUsed) = (Time.Real, false);
        var columns = rows.Max(row => row.Length);
        pad = Node.Add("Pad").Fill();
        pad.Add(new FitAspect { Aspect = KeyAspect * (columns + SideKeys) / rows.Count });
        for (var y = 0; y < rows.Count; y++)
        {
            for (var x = 0; x < rows[y].Length; x++)
            {
                var character = rows[y][x];
                if (character == ' ') continue;
                var key = keys[character] = AddKey($"{character}", () => Type(character));
                key.TakesDoubleClickAsOne = HasNoTwins;
                Place(key, (columns - rows[y].Length) / 2f + x, y, 1, 1);
            }
        }
        delete = AddKey(DeleteText, Delete);
        Place(delete, columns, 0, SideKeys, 1);
        done = AddKey(DoneText, Finish, ButtonStyle.Primary);
        done.TakesDoubleClickAsOne = true;
        Place(done, columns, 1, SideKeys, rows.Count - 1);
        Engine.Input.Claim(this, TakeKey);

        void Place(Button key, float x, float y, float width, float height)
        {
            const float half = Theme.SmallGap / 2;
            var size = new Vector2(columns + SideKeys, rows.Count);
            key.Node.Anchor(new(x / size.X, 1 - (y + height) / size.Y), new((x + width) / size.X, 1 - y / size.Y), new(half), new(-half));
        }
    }

    /// <summary>Lets only some of the keys be pressed. The others rest.</summary>
    public void Allow(string characters, bool canDelete, bool canFinish)
    {
        foreach (var (character, key) in keys) key.Interactable = characters.Contains(character);
        delete.Interactable = canDelete;
        done.Interactable = canFinish;
    }

    public void Close()
    {
        if (pad is null) return;
        pad.Destroy();
        pad = null;
        keys.Clear();
        Node.Engine?.Input.Release(this);
    }

    protected override void OnCreated() => player = Node.Add<QuarlClipPlayer>();

    protected override void OnDisabled() => Close();

    private Button AddKey(string text, Action press, ButtonStyle style = ButtonStyle.Normal)
    {
        var key = pad!.Button(text, press, style);
        key.ActsOnPress = true;
        key.Label!.Size = Theme.HeadingSize;
        return key;
    }

    private void Type(char character)
    {
        isUsed = true;
        Tap(keyTap);
        Typed?.Invoke(character);
    }

    private void Delete()
    {
        isUsed = true;
        Tap(backTap);
        Deleted?.Invoke();
    }

    private void Finish()
    {
        if (!isUsed && Time.Real - opened < TimeToGiveUp) return;
        Tap(keyTap);
        Done?.Invoke();
    }

    private void Tap(IQuarlStream tap)
    {
        if (!IsSilent) player.PlayAnew(tap);
    }

    private bool TakeKey(KeyEvent key)
    {
        var meant = key.Key switch
        {
            Key.Enter or Key.KeypadEnter => done,
            Key.Backspace or Key.Delete => delete,
            _ => CharacterOf(key.Key) is { } character ? keys.GetValueOrDefault(character) : null,
        };
        if (meant is null) return false;
        // Who holds a key a little longer means one character, and "done" for one pad isn't for the next.
        if (!key.Repeated) meant.UseByKey();
        return true;
    }

    private static char? CharacterOf(Key key) => key switch
    {
        >= Key.A and <= Key.Z => (char)('A' + (key - Key.A)),
        >= Key.Digit0 and <= Key.Digit9 => (char)('0' + (key - Key.Digit0)),
        >= Key.Keypad0 and <= Key.Keypad9 => (char)('0' + (key - Key.Keypad0)),
        _ => null,
    };
}
