/*
 * Builds the whole screen of the gem game in its constructor and then lets its owner change it
 * through setters and two methods. Show puts a gem on a node of its own, and Collect counts it and
 * sends it to the chest. Answers come from an invisible button that lies over the gem's place.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A cave in which gems appear, with a chest that collects them.</summary>
internal sealed class NBackGameView
{
    private const float GemSize = 520;
    private const float ChestSize = 300;
    private static readonly Color Cave = Color.Rgb(0x2B2447);
    private static readonly Vector2 GemPlace = new(0, 130);

    private readonly Node cave;
    private readonly Node chest;
    private readonly Node chances;
    private readonly Label collected;
    private readonly Label level;
    private readonly Label banner;
    private int count;

    public NBackGameView(Node room, string pauseText, Action pause)
    {
        cave = room.Add("Cave").Fill();
        cave.Add(new Box { Tint = Cave, Corner = Theme.Corner });
        Answers = cave.Add<Answers<bool>>();
        var button = Answers.Add(cave, "Gem", true, ButtonStyle.Quiet, Key.Space);
        button.Text = "";
        // All four colors are clear and the text is empty, so the button can't be seen. At 1.3
        // times the gem's size, 676 units, it also takes a press just beside the gem. NBackGem
        // doesn't catch the pointer, so a press on the picture reaches the button.
        button.Colors = new(Color.Clear, Color.Clear, Color.Clear, Color.Clear);
        button.Node.At(Align.Center, GemPlace, new(GemSize * 1.3f));
        chest = cave.Image(NBackStimuli.LoadPicture("Chest"), "Chest").Node.At(Align.LowerCenter, new(0, ChestSize / 2 + Theme.Gap), new(ChestSize));
        collected = AddLabel("Collected", Theme.TitleSize).At(Align.LowerCenter, new(ChestSize, ChestSize / 2), new(240, 120)).Get<Label>()!;
        level = AddLabel("Level", Theme.HeadingSize).Anchor(Align.UpperLeft, Vector2.One, new(0, -160), new(-Theme.Edge, 0)).Get<Label>()!;
        level.Alignment = Align.MiddleRight;
        banner = AddLabel("Banner", Theme.TitleSize).At(Align.Center, GemPlace, new(1200, 400)).Get<Label>()!;
        chances = cave.Row("Chances", Theme.SmallGap, alignment: Align.Center).At(Align.UpperCenter, new(0, -Theme.Edge - Theme.ControlHeight / 2), new(600, 72));
        cave.Button(pauseText, pause).Node.At(Align.UpperLeft, new(Theme.Edge + 150, -Theme.Edge - Theme.ControlHeight / 2), new(300, Theme.ControlHeight));
    }

    public Answers<bool> Answers { get; }

    public int Level { set => level.Text = $"N-Level = {value}"; }

    /// <summary>How often a level may be played, the one that runs included.</summary>
    public int Chances
    {
        set
        {
            // Hearts are built anew on each change, so 0 leaves the row empty.
            chances.DestroyChildren();
            for (var i = 0; i < value; i++) chances.Image(NBackStimuli.LoadPicture("Heart"), "Heart").Node.Sized(72, 72);
        }
    }

    public string Banner { set => banner.Text = value; }

    /// <summary>
    /// Each gem needs its own node, since NBackGem destroys the node it sits on when it has left.
    /// </summary>
    public NBackGem Show(VectorPicture gem) => cave.Add("Shown").At(Align.Center, GemPlace, new(GemSize)).Add(new NBackGem(gem));

    public void Collect(NBackGem gem)
    {
        gem.CollectSuccessfully(chest);
        // Counts before it writes, so the first gem shows 1.
        collected.Text = $"× {++count}";
    }

    private Node AddLabel(string name, float size)
    {
        var node = cave.Add(name);
        node.Add(new Label { Size = size, Weight = Fonts.SemiBold, Tint = Color.White, Alignment = Align.Center });
        return node;
    }
}
