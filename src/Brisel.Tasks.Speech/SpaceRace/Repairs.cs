using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>
/// Pipes break now and then. The player drags the tool to them that helps, or presses its key: the wrench against leaks, the extinguisher
/// against fires.
/// </summary>
internal sealed class Repairs
{
    private const double TimeLimit = 10;
    private const float ToolSize = 140;

    private static readonly VectorPicture Leak = Load("Leak"), Fire = Load("Fire");

    private readonly RaceScreen screen;
    private readonly bool isTimed;
    private readonly Tool wrench;
    private readonly Tool extinguisher;
    private readonly KeyStrokes keys;
    private Node? fault;
    private (Node Mark, Tool Tool)? damage;
    private Tool needed;
    private Tool? used;
    private bool leavesDamage = true;

    /// <summary>What the chief says after the first miss. Until the player has read it or repaired the pipe, the time stands still.</summary>
    private Routine? advice;

    public Repairs(RaceScreen screen, bool isTimed)
    {
        (this.screen, this.isTimed) = (screen, isTimed);
        wrench = new(screen.Controls, "Wrench", Key.W, 0.75);
        extinguisher = new(screen.Controls, "Extinguisher", Key.E, 1.5);
        needed = wrench;
        keys = screen.Controls.Add(
            new KeyStrokes(new[] { wrench, extinguisher }.ToDictionary(tool => tool.Key, tool => (Action)(() => Use(tool)))));
    }

    /// <summary>Whether the latest fault that is over was repaired.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Breaks a pipe, and waits until it is repaired or the time is up.</summary>
    public IEnumerator<Wait?> Break(PipeCell cell)
    {
        needed = Chance.Shared.Next(2) == 0 ? wrench : extinguisher;
        used = null;
        var isRepaired = false;
        var broken = fault = screen.Board.Mark(cell, needed == wrench ? Leak : Fire, needed == wrench ? "Leak" : "Fire", drop => used = ToolOf(drop));
        var beat = broken.Get<VectorImage>()!.Animate(0.5, share => broken.Scale = new(1 + 0.12f * (float)share));
        (beat.Repeats, beat.BackAndForth) = (0, true);
        var seconds = isTimed ? AddTimer(broken) : null;
        var (before, order) = (screen.Chief.Text, needed == wrench ? RaceTexts.Leak : RaceTexts.Fire);
        screen.Chief.Say(order);
        var left = TimeLimit;
        while (!isRepaired && left > 0 && broken.Exists)
        {
            if (seconds is not null) seconds.Text = $"{Math.Ceiling(left)}";
            yield return Wait.NextFrame;
            if (isTimed && advice is not { Ended: false }) left -= Time.Delta;
            if (used is null) continue;
            isRepaired = used == needed;
            used = null;
            if (!isRepaired) Miss(cell);
        }
        if (isRepaired)
        {
            IsDone = true;
            advice?.Stop();
            yield return Wait.For(needed.Work(broken));
            damage?.Mark.Destroy();
            leavesDamage = true;
        }
        else if (broken.Exists)
        {
            Miss(cell);
            yield return Wait.Until(() => advice!.Ended);
        }
        broken.Destroy();
        if (screen.Chief.Text == order) screen.Chief.Say(before);
    }

    /// <summary>Lets nothing be broken any more.</summary>
    public void Stop() => fault?.Destroy();

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(Repairs).Assembly, name);

    private static Label AddTimer(Node fault)
    {
        var chip = fault.Add("Seconds").At(Align.LowerRight, default, new(78, 56));
        chip.Add(new Box { Tint = GameTable.Face, Corner = 28, CatchesPointer = false });
        return chip.Add(new Label { Size = Theme.TextSize, Bold = true, Alignment = Align.Center, Tint = GameTable.Gold });
    }

    /// <summary>Leaves a trace on the board, until the next repair or until somebody brings the right tool.</summary>
    private void Miss(PipeCell cell)
    {
        IsDone = false;
        if (leavesDamage)
        {
            var mark = screen.Board.Mark(cell, needed == wrench ? Leak : Fire, "Damage", drop => Clear(ToolOf(drop)));
            mark.Scale = new(0.5f);
            damage = (mark, needed);
            leavesDamage = false;
        }
        advice ??= keys.Run(screen.Chief.Tell(RaceTexts.Missed));
    }

    private void Use(Tool tool)
    {
        if (fault is { Exists: true }) used = tool;
        else Clear(tool);
    }

    /// <summary>Removes the trace of a fault, if this is the tool for it.</summary>
    private void Clear(Tool? tool)
    {
        if (damage is var (mark, needed) && tool == needed) mark.Destroy();
    }

    private Tool? ToolOf(PointerEvent drop) => new[] { wrench, extinguisher }.FirstOrDefault(tool => tool.Holds(drop.Dragged));

    private sealed class Tool
    {
        private readonly Node node;
        private readonly VectorImage image;
        private readonly Group group;
        private readonly double workTime;

        /// <param name="workTime">How many seconds a repair takes.</param>
        public Tool(Node parent, string name, Key key, double workTime)
        {
            (Key, this.workTime) = (key, workTime);
            var place = parent.Add("Place").Sized(ToolSize, ToolSize);
            place.Add(new Box { Tint = Color.Rgb(0x1F2F3D), Corner = 24 });
            place.Add("Key").At(Align.LowerRight, new(-32, 30), new(48))
                .Add(new Label { Text = $"{key}", Size = Theme.TextSize, Tint = GameTable.Soft, Alignment = Align.MiddleRight });
            node = place.Add(name).Fill(14);
            image = node.Add(new VectorImage { Picture = Load(name) });
            group = node.Add<Group>();
            node.Add(new Layer { Order = 1 });
            var touch = node.Add(new Touchable { DragsAtOnce = true });
            touch.DragBegan += _ => group.Opacity = 0.55f;
            touch.DragMoved += drag => node.Position += drag.Movement;
            touch.DragEnded += _ =>
            {
                group.Opacity = 1;
                image.Move(default, 0.25);
            };
        }

        /// <summary>Does the same as to drag the tool to what is broken.</summary>
        public Key Key { get; }

        public bool Holds(Node? dragged) => dragged is not null && dragged.IsWithin(node);

        /// <summary>
        /// Swings to and fro over what it repairs. Presses reach the pipe below, be it the right one or not: if only wrong answers were lost,
        /// people could try.
        /// </summary>
        public IEnumerator<Wait?> Work(Node fault)
        {
            group.Touchable = false;
            yield return image.Animate(workTime, share =>
            {
                node.WorldPosition = fault.WorldPosition;
                node.Rotation = 55 * MathF.Sin(2 * MathF.PI * (float)share);
            }).With(Ease.Linear);
            image.Move(default, 0.25).Then(() => group.Touchable = true);
        }
    }
}
