/*
 * Builds the whole screen once, in the constructor, and from then on changes only texts,
 * highlights and whether the answer area is active. One label serves for characters and for the
 * listening notice; the answer area holds the two fields and, in the rest of the height, the
 * keyboard and the face. The view keeps no answer of its own: ShowTyped and ShowCorrection copy it
 * from the trial, so ShowTyped has to be called again when an entry has changed. Clear leads back
 * to an empty screen.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a participant sees during the trials: the sequence, then the two fields that they fill in on the pads.</summary>
internal sealed class LetterNumberView
{
    private const float CharacterSize = 440;
    /// <summary>
    /// LISTEN puts six letters into the label that otherwise holds a single character, hence the
    /// smaller size.
    /// </summary>
    private const float SpokenSize = 160;
    private const float EntrySize = 120;
    /// <summary>
    /// Share of the height: the fields span 0.64 to 1, and what lies below spans 0 to 0.64, less
    /// two gaps.
    /// </summary>
    private const float FieldsHeight = 0.36f;

    private readonly Label character;
    private readonly Node answer;
    private readonly Field numbers;
    private readonly Field letters;

    public LetterNumberView(Node room)
    {
        character = room.Add("Character").Fill().Add(new Label { Weight = Fonts.SemiBold, Alignment = Align.Center });
        answer = room.Add("Answer").Fill();
        var fields = answer.Row("Fields", Theme.Gap * 2).Stretched().Anchor(new(0, 1 - FieldsHeight), new(1, 1), default, default);
        numbers = new(fields, "Numbers", "1 2 3");
        letters = new(fields, "Letters", "A B C");
        var below = answer.Add("Below").Anchor(default, new(1, 1 - FieldsHeight), default, new(0, -Theme.Gap * 2));
        Keyboard = below.Add("Keyboard").Fill().Add(new LetterNumberKeyboard { HasNoTwins = true });
        Face = new(below);
        // Must stay last, as it uses the fields and the keyboard made above.
        Clear();
    }

    public LetterNumberKeyboard Keyboard { get; }

    public FeedbackFace Face { get; }

    public void ShowCharacter(char shown) => Show($"{shown}", CharacterSize);

    /// <summary>What there is to see while a character is spoken.</summary>
    public void ShowListening() => Show("LISTEN", SpokenSize);

    public void HideCharacter() => character.Text = "";

    public void Clear()
    {
        HideCharacter();
        answer.Active = false;
        Keyboard.Close();
        foreach (var field in new[] { numbers, letters }) field.Clear();
    }

    public void OpenNumbers() => Open(numbers, LetterNumberKeyboard.Numbers);

    public void OpenLetters() => Open(letters, LetterNumberKeyboard.Letters);

    /// <summary>
    /// Copies both entries whichever pad is open; one not yet typed in shows as empty.
    /// </summary>
    public void ShowTyped(LetterNumberTrial trial)
    {
        numbers.Typed.Text = trial.Numbers.Text;
        letters.Typed.Text = trial.Letters.Text;
    }

    /// <summary>
    /// Unlike Clear, this leaves the answer area active, so what was typed stays readable.
    /// </summary>
    public void ClosePad()
    {
        Keyboard.Close();
        numbers.Highlighted = letters.Highlighted = false;
    }

    /// <summary>Shows the answer once more, with what would have been right.</summary>
    public void ShowCorrection(LetterNumberTrial trial)
    {
        answer.Active = true;
        ShowTyped(trial);
        // If only one pad is wrong, both corrections appear: for B2A1, typing 12 and BA shows 12
        // and AB.
        if (trial.IsCorrect) return;
        numbers.Correction.Text = trial.Numbers.Expected;
        letters.Correction.Text = trial.Letters.Expected;
    }

    /// <summary>
    /// Size and text are set together; otherwise a character after LISTEN would keep the small
    /// size.
    /// </summary>
    private void Show(string text, float size)
    {
        character.Size = size;
        character.Text = text;
    }

    /// <summary>
    /// Both highlights are set anew, so going from one pad to the other needs no ClosePad between.
    /// </summary>
    private void Open(Field field, IReadOnlyList<string> pad)
    {
        answer.Active = true;
        numbers.Highlighted = field == numbers;
        letters.Highlighted = field == letters;
        Keyboard.Open(pad);
    }

    /// <summary>Shows what was typed on one of the pads.</summary>
    private sealed class Field
    {
        private readonly Box box;

        public Field(Node parent, string name, string mark)
        {
            var node = parent.Add(name).Flexible();
            box = node.Add(new Box { Tint = Theme.Surface, Corner = Theme.Corner });
            node.Add("Mark").Fill(Theme.Gap).Add(new Label { Text = mark, Size = Theme.SmallSize, Tint = Theme.Muted });
            var content = node.Column("Content", 0, Margins.All(Theme.Gap), Align.Center).Fill().Stretched();
            Typed = AddLine(content, "Typed", EntrySize);
            Correction = AddLine(content, "Correction", Theme.TitleSize);
            Correction.Tint = Theme.Success;
            Highlighted = false;
        }

        public Label Typed { get; }

        public Label Correction { get; }

        public bool Highlighted
        {
            set => (box.Edge, box.EdgeWidth) = value ? (Theme.Accent, 3 * Theme.LineWidth) : (Theme.Border, Theme.LineWidth);
        }

        public void Clear()
        {
            Typed.Text = Correction.Text = "";
            Highlighted = false;
        }

        private static Label AddLine(Node content, string name, float size) => content.Add(name).Sized(height: size * 1.25f)
            .Add(new Label { Size = size, SmallestSize = Theme.TextSize, Weight = Fonts.SemiBold, Alignment = Align.Center, Plain = true });
    }
}
