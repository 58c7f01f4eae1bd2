/*
 * Builds the stimulus button and the break button once and then only switches between them, so
 * that at most one is active. ShowBreak brings up the break, ShowNeutral the empty frame, and
 * Present puts a picture into that frame. Present activates nothing: after a break or Hide,
 * ShowNeutral has to come first.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a participant sees between the pages: the pictures, each of them a button, and the breaks before the blocks.</summary>
internal sealed class NBackView
{
    private const float PictureSize = 900;
    private const float FrameWidth = 24;
    private static readonly Vector2 BreakSize = new(1100, 420);

    private readonly Node button;
    private readonly Box frame;
    private readonly VectorImage image;
    private readonly Label level;
    private readonly Button breakButton;

    public NBackView(Node room, Action endBreak)
    {
        Answers = room.Add<Answers<bool>>();
        // The only answer is true. Who sees no match gives none, so silence is an answer too.
        var face = Answers.Add(room, "Picture", true, Key.Space);
        face.Text = "";
        face.Colors = new(Theme.Surface, Theme.Surface, Theme.Surface, Theme.Surface);
        button = face.Node.At(Align.Center, default, new(PictureSize));
        // Picture and frame lie on top of the button and let the pointer through, or taps would
        // never reach it.
        image = button.Add("Stimulus").Fill(Theme.Edge).Add(new VectorImage { CatchesPointer = false });
        frame = button.Add("Frame").Fill().Add(new Box { Tint = Color.Clear, Corner = Theme.Corner, EdgeWidth = FrameWidth, CatchesPointer = false });
        level = room.Add("Level").Anchor(new(0, 1), new(1, 1), new(0, -Theme.ControlHeight), default)
            .Add(new Label { Weight = Fonts.SemiBold, Tint = Theme.Muted, Alignment = Align.MiddleRight });
        breakButton = room.Button("Break", endBreak, ButtonStyle.Primary);
        breakButton.Node.At(Align.Center, default, BreakSize);
        breakButton.Label!.Size = Theme.HeadingSize;
        Hide();
    }

    /// <summary>True says that the picture is the same as n places before.</summary>
    public Answers<bool> Answers { get; }

    public int Level { set => level.Text = $"N-Level = {value}"; }

    public void ShowBreak(string text)
    {
        breakButton.Text = text;
        breakButton.Node.Active = true;
        button.Active = false;
    }

    /// <summary>
    /// Removes the shading of the stimulus before. ShowNeutral leaves it, so feedback stays visible
    /// on the empty frame.
    /// </summary>
    public void Present(NBackStimulus stimulus)
    {
        ClearShading();
        image.Picture = stimulus.Picture;
    }

    /// <summary>An empty frame.</summary>
    public void ShowNeutral()
    {
        breakButton.Node.Active = false;
        button.Active = true;
        image.Picture = null;
    }

    public void Shade(bool isCorrect) => frame.Edge = isCorrect ? Theme.Success : Theme.Danger;

    public void ClearShading() => frame.Edge = Theme.Text;

    /// <summary>
    /// The level label isn't part of this and stays.
    /// </summary>
    public void Hide() => button.Active = breakButton.Node.Active = false;
}
