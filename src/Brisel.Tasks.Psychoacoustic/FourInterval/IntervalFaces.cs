/*
 * Turns the state of a sound's button into colours, pictures and a mark. `Create` picks a look by
 * style, lets its constructor restyle the button's node, and then adds the mark. From then on each
 * change goes through `Show`, which writes the mark and hands the state to the look's `Paint`. A
 * face remembers no earlier state, so states can follow each other in any order. The button's node
 * must already carry a `Box`, because the looks fetch it without a check.
 */
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>How a button looks that stands for one sound of a trial.</summary>
internal enum IntervalButtonState
{
    /// <summary>It can be chosen.</summary>
    Clickable,
    Pressed,

    /// <summary>Others can be chosen.</summary>
    Disabled,

    /// <summary>Its sound is heard.</summary>
    Cued,

    /// <summary>Another sound is heard, or none.</summary>
    NonCued,
    FlashingCorrect,
    FlashingIncorrect,
}

/// <summary>One look of the buttons that stand for the sounds of a trial.</summary>
internal abstract class IntervalFace
{
    /// <summary>
    /// Null until `Create` has run the look's constructor, so a constructor must not call `Show`.
    /// </summary>
    private Label mark = null!;

    /// <summary>What lies behind the buttons.</summary>
    public static Color BackgroundOf(IntervalStyle style) => style == IntervalStyle.Sterile ? Color.Black : Color.Gray(0.1568f);

    /// <param name="hasPicture">Whether something else is in the middle of the button.</param>
    public static IntervalFace Create(IntervalStyle style, Node button, bool hasPicture = false)
    {
        // `Sterile`, and a number that names no style, fall through to the classic look.
        IntervalFace face = style switch
        {
            IntervalStyle.Cartoon => new FrogFace(button),
            IntervalStyle.Stylish => new StylishFace(button),
            _ => new ClassicFace(button),
        };
        // With a picture in the middle, the mark keeps to the upper right from 0.6 on and is half
        // as large. `MarkColor` is read only here, so it can't vary with the state.
        face.mark = button.Add("Mark").Anchor(hasPicture ? new(0.6f) : default, Align.UpperRight, default, default).Add(new Label
        {
            Size = hasPicture ? 90 : 180, Bold = true, Alignment = Align.Center, Tint = face.MarkColor, CatchesPointer = false,
        });
        return face;
    }

    public void Show(IntervalButtonState state)
    {
        // The states without feedback write an empty text, which removes the mark of the trial
        // before.
        mark.Text = state switch
        {
            IntervalButtonState.FlashingCorrect => CorrectMark,
            IntervalButtonState.FlashingIncorrect => "✕",
            _ => "",
        };
        Paint(state);
    }

    /// <summary>
    /// A look that shows success in another way returns an empty text here; the cross for a wrong
    /// answer stays.
    /// </summary>
    protected virtual string CorrectMark => "✓";

    protected abstract Color MarkColor { get; }

    /// <summary>
    /// Must set whatever the look ever changes, for each state, since nothing is reset between two
    /// calls.
    /// </summary>
    protected abstract void Paint(IntervalButtonState state);

    /// <summary>Plain, and as bright as the screen can be.</summary>
    private sealed class ClassicFace(Node button) : IntervalFace
    {
        private readonly Box box = button.Get<Box>()!;

        protected override Color MarkColor => Color.Black;

        /// <summary>
        /// `Disabled` and `NonCued` share the last case, white at about half opacity.
        /// </summary>
        protected override void Paint(IntervalButtonState state) => box.Tint = state switch
        {
            IntervalButtonState.Clickable => Color.White,
            IntervalButtonState.Pressed => Color.Gray(190 / 255f),
            IntervalButtonState.Cued => new(0, 0, 1),
            IntervalButtonState.FlashingCorrect => new(0, 1, 0),
            IntervalButtonState.FlashingIncorrect => new(1, 0, 0),
            _ => Color.White.WithAlpha(128 / 255f),
        };
    }

    /// <summary>A frog on its leaf. It sings the sound, and wears a crown when it was the right one.</summary>
    private sealed class FrogFace : IntervalFace
    {
        /// <summary>
        /// Static, so the pictures are loaded once and shared by the frogs on all buttons.
        /// </summary>
        private static readonly VectorPicture Leaf = Load("LilyPad");
        private static readonly VectorPicture Frog = Load("Frog");
        private static readonly VectorPicture SingingFrog = Load("SingingFrog");
        private static readonly VectorPicture CrownFrog = Load("CrownFrog");

        private readonly VectorImage leaf;
        private readonly VectorImage frog;

        public FrogFace(Node button)
        {
            // The box stays on the node but becomes invisible, as leaf and frog take its place.
            button.Get<Box>()!.Tint = Color.Clear;
            leaf = button.Image(Leaf, "Leaf");
            // The leaf fills the lower 55 % of the button and the frog begins at 20 %, so they
            // overlap and the frog seems to sit on it.
            leaf.Node.Anchor(default, new(1, 0.55f), default, default);
            frog = button.Image(Frog, "Frog");
            frog.Node.Anchor(new(0.1f, 0.2f), new(0.9f, 1), default, default);
            (leaf.CatchesPointer, frog.CatchesPointer) = (false, false);
        }

        protected override Color MarkColor => Theme.Danger;

        /// <summary>
        /// The crown already says it, so there is no tick.
        /// </summary>
        protected override string CorrectMark => "";

        protected override void Paint(IntervalButtonState state)
        {
            leaf.Tint = state == IntervalButtonState.Pressed ? Color.Gray(190 / 255f) : Color.White;
            // A button that can't be chosen is an empty leaf. In the other states the frog must
            // come back, hence the assignment on each call.
            frog.Node.Active = state != IntervalButtonState.Disabled;
            frog.Picture = state switch
            {
                IntervalButtonState.Cued => SingingFrog,
                IntervalButtonState.FlashingCorrect => CrownFrog,
                _ => Frog,
            };
        }

        private static VectorPicture Load(string name) => VectorPicture.Load(typeof(FrogFace).Assembly, name);
    }

    /// <summary>Dark glass that lights up.</summary>
    private sealed class StylishFace : IntervalFace
    {
        private static readonly Color Passive = Color.Rgb(0x3A444E);
        private static readonly Color Highlight = Color.Rgb(0x4FB3D4);

        private readonly Box box;

        public StylishFace(Node button)
        {
            box = button.Get<Box>()!;
            box.EdgeWidth = 8;
        }

        protected override Color MarkColor => Color.White;

        protected override void Paint(IntervalButtonState state)
        {
            // `Clickable` and `Cued` look the same here; `Disabled` and `NonCued` are both dark.
            box.Tint = state switch
            {
                IntervalButtonState.Clickable or IntervalButtonState.Cued => Highlight,
                IntervalButtonState.Pressed => Highlight.Towards(Color.Black, 0.35f),
                IntervalButtonState.FlashingCorrect => Theme.Success,
                IntervalButtonState.FlashingIncorrect => Theme.Danger,
                _ => Passive,
            };
            // Derived from the tint just set, so it has to come after it.
            box.Edge = box.Tint.Towards(Color.White, 0.25f);
        }
    }
}
