using System.Numerics;
using Brisel.Stimuli.SpatialRelease;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Speech;

/// <summary>
/// The pipes on the screen, between two tanks. They lie under lids that carry the numbers; each row has the colour that its name says.
/// </summary>
public sealed class PipeBoard
{
    private const float LabelWidth = 212, TankWidth = 56, NumberHeight = 76;

    /// <summary>Seconds that water takes through a tile.</summary>
    private const double FlowTime = 0.09;

    /// <summary>Seconds that the sign at a wrong tile stays.</summary>
    private const double RejectionTime = 1.2;

    /// <summary>Green is clearly lighter than red: to the colour-blind, nothing else tells them apart.</summary>
    private static readonly (Color Lid, Color Lip, Color Number)[] Colors =
    [
        (Color.Rgb(0x3576DC), Color.Rgb(0x1F4F9E), Color.White), (Color.Rgb(0xD2433D), Color.Rgb(0x902823), Color.White),
        (Color.Rgb(0xF3F6F8), Color.Rgb(0xA9B5BF), Theme.Text), (Color.Rgb(0x7ED492), Color.Rgb(0x3D8A55), Theme.Text),
    ];

    private static readonly Color Failed = new(1, 0.45f, 0.42f);

    private readonly Node tiles;
    private readonly Node marks;
    private readonly Group light;
    private readonly Particles sparks;
    private readonly WaterTank source;
    private readonly WaterTank goal;
    private readonly float size;
    private Place[] places = [];
    private bool open;

    /// <param name="size">The width of a tile.</param>
    public PipeBoard(Node parent, float size)
    {
        this.size = size;
        var board = parent.Add("Board").Sized(WidthOf(size), PipeGrid.Height * size + NumberHeight);
        var labels = new LabelGroup();
        for (var row = 0; row < PipeGrid.Height; row++)
        {
            var label = board.Add($"Row {(SelectionColor)row}")
                .Anchor(new(0, 1), new(0, 1), new(0, -(row + 1) * size), new(LabelWidth - Theme.SmallGap, -row * size))
                .Add(new Label { Text = $"{(SelectionColor)row}".ToUpperInvariant(), Size = 55, Bold = true, Alignment = Align.MiddleLeft, SmallestSize = 30, Wrap = false });
            label.Tint = Colors[row].Lid.Towards(Color.White, 0.25f);
            label.Group = labels;
        }
        source = AddTank(board, LabelWidth);
        goal = AddTank(board, LabelWidth + TankWidth + PipeGrid.Width * size);
        for (var column = 0; column < PipeGrid.Width; column++)
        {
            var left = LabelWidth + TankWidth + column * size;
            board.Add("Number").Anchor(default, default, new(left, 0), new(left + size, NumberHeight))
                .Add(new Label { Text = $"{column + 1}", Size = 56, Bold = true, Alignment = Align.Center, Tint = Color.White });
        }
        tiles = board.Add("Tiles").Anchor(new(0, 1), new(0, 1), new(LabelWidth + TankWidth, -PipeGrid.Height * size), new(LabelWidth + TankWidth + PipeGrid.Width * size, 0));
        light = tiles.Add<Group>();
        marks = board.Add("Marks").Anchor(tiles.AnchorMin, tiles.AnchorMax, tiles.OffsetMin, tiles.OffsetMax);
        sparks = board.Add("Sparks").At(Align.Center, default, new(10)).Add(new Particles
        {
            Duration = 0, Speed = (150, 620), Life = (0.4f, 0.9f), Drag = 0.7f, Pull = new(0, -500), Size = (16, 2),
            Colors = (Color.Rgb(0xFFE9A8), Color.Rgb(0xFFB02E).WithAlpha(0)),
        });
    }

    /// <summary>The tile that was pressed since the board was opened.</summary>
    public PipeCell? Answer { get; private set; }

    /// <summary>When it was pressed, in milliseconds since 1970.</summary>
    public double ResponseTime { get; private set; }

    /// <summary>The width of the whole board, by that of a tile.</summary>
    public static float WidthOf(float size) => LabelWidth + 2 * TankWidth + PipeGrid.Width * size;

    /// <summary>Begins to take a press, or ceases to.</summary>
    public void SetOpen(bool open)
    {
        this.open = open;
        if (open) Answer = null;
        foreach (var place in places) place.Button.Interactable = open;
        light.Fade(open ? 1 : 0.7f, 0.15);
    }

    /// <summary>Shows a new board under its lids.</summary>
    public void Show(PipeGrid grid)
    {
        tiles.DestroyChildren();
        marks.DestroyChildren();
        places = [.. grid.Cells.Select(AddTile)];
        SetOpen(false);
        (source.Level, goal.Level) = (0.9f, 0);
    }

    /// <summary>Shows how a tile lies that was pressed.</summary>
    /// <param name="before">How it lay before.</param>
    public void Turn(PipeCell cell, PipeState before)
    {
        var (tile, lid) = (places[cell.Index].Tile, places[cell.Index].Lid);
        tile.Type = cell.Shown;
        tile.Node.Order = int.MaxValue;
        if (before == PipeState.Unrevealed)
        {
            LiftLid(lid);
            return;
        }
        var turns = ((int)before - (int)cell.State + 4) % 4;
        if (cell.Solution.IsStraight()) turns = 1;
        tile.Spin = 90 * turns;
        tile.Animate(0.2 + 0.1 * turns, share => tile.Spin = 90 * turns * (1 - (float)share)).With(Ease.BackOut);
        tile.Animate(0.3, share => tile.Node.Scale = new(1 + 0.1f * MathF.Sin(MathF.PI * (float)share))).With(Ease.Linear);
    }

    /// <summary>Celebrates a tile.</summary>
    public void Sparkle(PipeCell cell, int dots = 24)
    {
        sparks.Node.WorldPosition = places[cell.Index].Tile.Node.WorldPosition;
        sparks.Burst(dots);
    }

    /// <summary>Shows at a tile for a moment that it was the wrong one.</summary>
    public void Reject(PipeCell cell)
    {
        var sign = marks.Add("Wrong").At(Align.UpperLeft, CentreOf(cell), new(0.62f * size));
        sign.Add(new Box { Tint = Theme.Danger, Corner = 0.31f * size, Edge = Color.White, EdgeWidth = 6, CatchesPointer = false });
        sign.Add("Cross").Fill().Add(new Label { Text = "✗", Size = 0.45f * size, Bold = true, Alignment = Align.Center, Tint = Color.White });
        var group = sign.Add<Group>();
        group.Animate(RejectionTime, share =>
        {
            sign.Scale = new(Math.Min(1, 0.6f + 4 * (float)share));
            group.Opacity = Math.Min(1, 4 * (1 - (float)share));
        }).With(Ease.Linear).Then(sign.Destroy);
    }

    /// <summary>Puts a picture over a tile, which can be pressed as before.</summary>
    /// <param name="dropped">Called when something is dropped there, as long as the picture is.</param>
    public Node Mark(PipeCell cell, VectorPicture picture, string name, Action<PointerEvent> dropped)
    {
        var mark = marks.Add(name).At(Align.UpperLeft, CentreOf(cell), new(0.62f * size));
        mark.Add(new VectorImage { Picture = picture, CatchesPointer = false });
        places[cell.Index].Button.Dropped += drop =>
        {
            if (mark.Exists) dropped(drop);
        };
        return mark;
    }

    /// <summary>Lets water run through tiles, from tank to tank.</summary>
    public IEnumerator<Wait?> LetFlow(IReadOnlyList<PipeCell> flow)
    {
        light.Fade(1, 0.15);
        var entrance = Side.Left;
        foreach (var cell in flow)
        {
            var tile = places[cell.Index].Tile;
            tile.Entrance = entrance;
            yield return tile.Animate(FlowTime, share => tile.Filled = (float)share).With(Ease.Linear);
            entrance = cell.Shown.ExitFrom(entrance)!.Value.Opposite();
        }
        Sparkle(flow[^1], dots: 90);
        yield return goal.Animate(0.9, share => (source.Level, goal.Level) = (0.9f - 0.75f * (float)share, 0.75f * (float)share));
    }

    /// <summary>Nothing will run here any more.</summary>
    public void ShowFailure()
    {
        foreach (var place in places) place.Button.Colors = place.Button.Colors with { Disabled = Failed };
    }

    private static void LiftLid(Node lid)
    {
        var group = lid.Need<Group>();
        group.Touchable = false;
        group.Animate(0.35, share =>
        {
            group.Opacity = 1 - (float)share;
            lid.Scale = new(1 + 0.35f * (float)share);
            lid.Rotation = 14 * (float)share;
        }).With(Ease.QuadOut).Then(lid.Destroy);
    }

    private static WaterTank AddTank(Node board, float left) =>
        board.Add("Tank").Anchor(default, new(0, 1), new(left + 4, NumberHeight), new(left + TankWidth - 4, 0)).Add(new WaterTank());

    private Vector2 CentreOf(PipeCell cell) => new Vector2(cell.Column + 0.5f, -cell.Row - 0.5f) * size;

    private Place AddTile(PipeCell cell)
    {
        var (color, lip, number) = Colors[cell.Row];
        var node = tiles.Add($"{cell.Name.Color} {cell.Name.Number.ToInt()}")
            .At(Align.UpperLeft, CentreOf(cell), new(size));
        var tile = node.Add(new PipeTile());
        var lid = node.Add("Lid").Fill(7);
        lid.Add(new Box { Tint = lip, Corner = 20 });
        var face = lid.Add("Face").Fill(0, 9, 0, 0);
        face.Add(new Box { Tint = color, Corner = 20, Edge = color.Towards(Color.White, 0.35f), EdgeWidth = 2 });
        face.Add(new Label { Text = $"{cell.Name.Number.ToInt()}", Size = 0.45f * size, Bold = true, Alignment = Align.Center, Tint = number });
        var button = node.Add(new Button { ActsOnPress = true, Face = tile, Colors = new(Color.White, Color.White, Color.White, Color.White) });
        button.Click += () =>
        {
            if (!open) return;
            (Answer, ResponseTime) = (cell, Epoch.Time);
            SetOpen(false);
        };
        return new(tile, lid, button);
    }

    private sealed record Place(PipeTile Tile, Node Lid, Button Button);
}
