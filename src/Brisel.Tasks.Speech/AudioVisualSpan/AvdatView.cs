/*
 * Builds the screen for one participant out of two cue icons, a help line, one large item, a line
 * for the answer and a keyboard, then lets small methods change each part. It keeps no answer and
 * judges nothing: what is typed reaches the outside through Keyboard, and ShowAnswer puts back
 * whatever text it is given. The constructor ends with Clear, so a new view starts blank with its
 * keyboard closed.
 */
using Brisel.Shell;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>What a participant sees: whether to listen or to look, the items, and the pad for the answer.</summary>
internal sealed class AvdatView
{
    private const float IconSize = 190;
    private const float EntryHeight = 200;

    private readonly Node ear;
    private readonly Node eye;
    private readonly Label help;
    private readonly Label item;
    private readonly Label entry;

    public AvdatView(Node room, string deleteText, string submitText)
    {
        var icons = room.Row("Icons", 3 * Theme.Gap, alignment: Align.Center).Anchor(new(0, 1), new(1, 1), new(0, -IconSize), default);
        ear = AddIcon<EarPicture>(icons, "Ear");
        eye = AddIcon<EyePicture>(icons, "Eye");
        help = room.Text("", Theme.ReadingSize, alignment: Align.Center);
        // The help shares the upper half of the answer's strip: it reaches from 190 to 290 below
        // the top, the answer from 190 to 390. ShowCue without a help text empties it and leaves
        // the strip to the answer.
        help.Node.Anchor(new(0, 1), new(1, 1), new(0, -IconSize - EntryHeight / 2), new(0, -IconSize));
        item = room.Add("Item").Fill().Add(new Label { Size = 440, Weight = Fonts.SemiBold, Alignment = Align.Center });
        entry = room.Add("Entry").Anchor(new(0, 1), new(1, 1), new(0, -IconSize - EntryHeight), new(0, -IconSize))
            .Add(new Label { Size = 130, SmallestSize = Theme.TextSize, Weight = Fonts.SemiBold, Alignment = Align.Center, Plain = true });
        Keyboard = room.Add("Keyboard").Fill(0, 0, 0, IconSize + EntryHeight + Theme.Gap)
            .Add(new LetterNumberKeyboard { IsSilent = true, HasNoTwins = true, DeleteText = deleteText, DoneText = submitText });
        // Has to come last, since Clear touches the icons, the labels and the keyboard made above.
        Clear();
    }

    public LetterNumberKeyboard Keyboard { get; }

    public void Clear()
    {
        // The help is left out here, so its default also wipes the help line.
        ShowCue(false, false);
        item.Text = entry.Text = "";
        Keyboard.Close();
    }

    /// <summary>Says to what the participant should attend. Both means either.</summary>
    public void ShowCue(bool hears, bool sees, string help = "")
    {
        (ear.Active, eye.Active) = (hears, sees);
        this.help.SetText(help);
    }

    public void ShowItem(string text) => item.Text = text;

    public void ShowAnswer(string text) => entry.Text = text;

    private static Node AddIcon<T>(Node icons, string name) where T : LinePicture, new()
    {
        var icon = icons.Add(name).Sized(IconSize, IconSize);
        icon.Add(new T { Tint = Theme.Accent });
        return icon;
    }
}
