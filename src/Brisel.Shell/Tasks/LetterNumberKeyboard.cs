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

    /// <summary>In seconds. The second half of a double-click on "Done" isn't for the pad that follows.</summary>
    private const double DoubleClick = 0.4;

    private readonly IQuarlStream keyTap = FeedbackSounds.KeyTap();
    private readonly IQuarlStream backTap = FeedbackSounds.KeyTap(takesBack: true);
    private QuarlClipPlayer player = null!;
    private Node? pad;
    private string characters = "";
    private double opened;

    public event Action<char>? Typed;

    public event Action? Deleted;

    public event Action? Done;

    /// <summary>Shows a pad in the place of the one that was open.</summary>
    /// <param name="rows">The characters of its keys, row by row.</param>
    public void Open(IReadOnlyList<string> rows)
    {
        Close();
        opened = Time.Real;
        characters = string.Concat(rows);
        var columns = rows.Max(row => row.Length);
        pad = Node.Add("Pad").Fill();
        pad.Add(new FitAspect { Aspect = KeyAspect * (columns + SideKeys) / rows.Count });
        for (var y = 0; y < rows.Count; y++)
        {
            for (var x = 0; x < rows[y].Length; x++)
            {
                var character = rows[y][x];
                Place(AddKey($"{character}", () => Type(character)), (columns - rows[y].Length) / 2f + x, y, 1, 1);
            }
        }
        Place(AddKey("Delete", Delete), columns, 0, SideKeys, 1);
        Place(AddKey("Done", Finish, ButtonStyle.Primary), columns, 1, SideKeys, rows.Count - 1);
        Engine.Input.Claim(TakeKey);

        void Place(Node key, float x, float y, float width, float height)
        {
            const float half = Theme.SmallGap / 2;
            var size = new Vector2(columns + SideKeys, rows.Count);
            key.Anchor(new(x / size.X, 1 - (y + height) / size.Y), new((x + width) / size.X, 1 - y / size.Y), new(half), new(-half));
        }
    }

    public void Close()
    {
        if (pad is null) return;
        pad.Destroy();
        pad = null;
        Node.Engine?.Input.Release(TakeKey);
    }

    protected override void OnCreated() => player = Node.Add<QuarlClipPlayer>();

    protected override void OnDisabled() => Close();

    private Node AddKey(string text, Action press, ButtonStyle style = ButtonStyle.Normal)
    {
        var key = pad!.Button(text, press, style);
        key.ActsOnPress = true;
        key.Label!.Size = Theme.HeadingSize;
        return key.Node;
    }

    private void Type(char character)
    {
        player.PlayAnew(keyTap);
        Typed?.Invoke(character);
    }

    private void Delete()
    {
        player.PlayAnew(backTap);
        Deleted?.Invoke();
    }

    private void Finish()
    {
        if (Time.Real - opened < DoubleClick) return;
        player.PlayAnew(keyTap);
        Done?.Invoke();
    }

    private bool TakeKey(KeyEvent key)
    {
        Action? press = key.Key switch
        {
            Key.Enter or Key.KeypadEnter => Finish,
            Key.Backspace or Key.Delete => Delete,
            _ => CharacterOf(key.Key) is { } character && characters.Contains(character) ? () => Type(character) : null,
        };
        if (press is null) return false;
        // Who holds a key a little longer means one character, and "done" for one pad isn't for the next.
        if (!key.Repeated) press();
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
