using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>What tasks with a ring of places can be set to.</summary>
public interface IRingTask
{
    int PeripheralTargetLocations { get; }

    bool ShowStimulusCircles { get; }

    /// <summary>Where the first place is, in multiples of π counterclockwise from the right.</summary>
    double FirstSlotAngle { get; }

    IPeripheralEccentricity PeripheralEccentricity { get; }
}

/// <summary>Places around the middle, at even distances and counterclockwise, and another one in the middle.</summary>
internal sealed class SlotRing
{
    // Eight places side by side, whose outer edges touch the square that holds them.
    private const float RadiusShare = 0.36939806f;
    private const float CircleShare = 0.26120389f;

    public SlotRing(PLScreen screen, IRingTask task)
    {
        var box = (float)task.PeripheralEccentricity.GetRegionSize(screen.StimulusSize);
        CircleSize = box * CircleShare;
        Slots =
        [
            .. Enumerable.Range(0, task.PeripheralTargetLocations).Select(i => new PeripheryCircle(
                screen.Stimulus, new Vector2(box * RadiusShare, 0).Rotate((float)GetAngle(task, i)), CircleSize)),
        ];
        Centre = new(screen.Stimulus, default, CircleSize);
    }

    public IReadOnlyList<PeripheryCircle> Slots { get; }

    public PeripheryCircle Centre { get; }

    public float CircleSize { get; }

    public bool CirclesVisible
    {
        set
        {
            foreach (var slot in Slots) slot.CircleVisible = value;
        }
    }

    /// <summary>The direction of a place, in degrees.</summary>
    public static double GetAngle(IRingTask task, int slot) => task.FirstSlotAngle * 180 + slot * 360.0 / task.PeripheralTargetLocations;
}

/// <summary>A place for a stimulus, with its outline and a dot that can announce it.</summary>
internal sealed class PeripheryCircle
{
    private readonly Node circle;
    private readonly Node dot;

    public PeripheryCircle(Node parent, Vector2 position, float size)
    {
        Zone = parent.Add("Slot").At(Align.Center, position, new(size));
        circle = Zone.Add("Circle").Fill();
        circle.Add(new Box { Tint = Color.Clear, Edge = Color.Black.WithAlpha(0.5f), EdgeWidth = 4, Corner = size });
        dot = Zone.Add("Dot").At(Align.Center, default, new(36));
        dot.Add(new Box { Tint = Color.Black, Corner = 18 });
        (CircleVisible, DotVisible) = (false, false);
    }

    /// <summary>Where the stimulus of this place belongs.</summary>
    public Node Zone { get; }

    public bool CircleVisible { set => circle.Active = value; }

    public bool DotVisible
    {
        get => dot.Active;
        set => dot.Active = value;
    }
}
