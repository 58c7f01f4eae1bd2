/*
 * Lays out one trial's display on the board of a PlayField: a cue, a picture and two answer
 * buttons that share one Answers component. ShowCue and ShowPicture each fill their element before
 * turning it on, and Clear hides both but leaves the buttons. Explain works on the signs of the
 * buttons alone, which the constructor collects as it builds them.
 */
using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra.RizUruReze;

/// <summary>The rule as a word, the picture below it, and the two buttons.</summary>
internal sealed class RuleView
{
    private const float PictureSize = 340;

    public static readonly Color Orange = Color.Rgb(0xFE9405);
    public static readonly Color Purple = Color.Rgb(0xC25AFE);

    private readonly Label cue;
    private readonly VectorImage picture;
    /// <summary>
    /// Holds two signs for each button, its colour patch and its glyph, each paired with the rule
    /// under which it counts.
    /// </summary>
    private readonly List<(Rule Rule, VectorImage Sign)> signs = [];

    public RuleView(PlayField field)
    {
        cue = field.Board.Text("", Theme.TitleSize * 1.3f, bold: true, alignment: Align.Center);
        cue.Node.Name = "Cue";
        cue.Tint = Color.White;
        cue.Node.At(Align.UpperCenter, new(0, -120), new(1200, 160));
        picture = field.Board.Image(Pictures.Sun, "Stimulus");
        picture.Node.At(Align.Center, new(0, -60), new(PictureSize));
        // Has to exist before AddButton runs, because the local function hands it to each button.
        Answers = field.Board.Add<Answers<Side>>();
        AddButton(Side.Left, Pictures.Sun, Orange);
        AddButton(Side.Right, Pictures.Moon, Purple);
        Clear();

        void AddButton(Side side, VectorPicture glyph, Color color)
        {
            var button = field.AddAnswer(Answers, $"{side}", side, KeysFor(side));
            signs.Add((Rule.Color, PlayField.AddPicture(button, Pictures.Patch, color, -110)));
            signs.Add((Rule.Shape, PlayField.AddPicture(button, glyph, Theme.Muted, 110)));
        }
    }

    public Answers<Side> Answers { get; }

    public static Key[] KeysFor(Side side) => side == Side.Left ? [Key.F, Key.Left] : [Key.J, Key.Right];

    public void ShowCue(Rule rule)
    {
        // The text key ends in the enum member's name, such as ZadiDaroro2_Hint_Shape, so renaming
        // a member of Rule changes which text is looked up.
        cue.Text = GameTexts.Say($"ZadiDaroro2_Hint_{rule}");
        cue.Node.Active = true;
    }

    public void ShowPicture(RuleTrial trial)
    {
        picture.Picture = trial.Glyph == Glyph.Moon ? Pictures.Moon : Pictures.Sun;
        picture.Tint = trial.Color == GlyphColor.Orange ? Orange : Purple;
        picture.Node.Active = true;
    }

    public void Clear() => cue.Node.Active = picture.Node.Active = false;

    /// <summary>Leaves on the buttons only what counts under a rule.</summary>
    public void Explain(Rule rule)
    {
        // For Rule.Color both patches get alpha 1, and the sun and the moon 0.12.
        foreach (var (ofRule, sign) in signs) sign.Tint = sign.Tint.WithAlpha(ofRule == rule ? 1 : 0.12f);
    }
}
