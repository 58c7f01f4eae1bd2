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

    DisplayLimits Limits { get; }
}

/// <summary>Places around the middle, at even distances and counterclockwise, and another one in the middle.</summary>
internal sealed class SlotRing
{
    /// <summary>
    /// How wide a place is, as a share of the ring's radius, so that eight lie side by side; and a stimulus, as a share of its place.
    /// </summary>
    private static readonly float Share = MathF.Sqrt(0.5f);

    private readonly IRingTask task;

    public SlotRing(PLScreen screen, IRingTask task)
    {
        this.task = task;
        Slots = [.. Enumerable.Range(0, task.PeripheralTargetLocations).Select(_ => new PeripheryCircle(screen.Stimulus))];
        Centre = new(screen.Stimulus);
        Arrange();
    }

    public IReadOnlyList<PeripheryCircle> Slots { get; }

    public PeripheryCircle Centre { get; }

    /// <summary>How far from the middle the places lie, in degrees.</summary>
    public double Eccentricity { get; private set; }

    /// <inheritdoc cref="GetFigureSize"/>
    public float FigureSize => GetFigureSize(GetRadius(Eccentricity));

    public bool CirclesVisible
    {
        set
        {
            foreach (var slot in Slots) slot.CircleVisible = value;
        }
    }

    /// <summary>The radius of a ring whose places touch the edges of a square.</summary>
    public static double GetLargestRadius(double square) => square / (2 + Share);

    /// <summary>How wide a patch can be in its place.</summary>
    public static double GetPatchSize(double radius) => radius * Share * Share;

    /// <summary>How large a figure of bars is in its place, with some room around it; in virtual pixels.</summary>
    public static float GetFigureSize(float radius) => Math.Max(0, radius * Share - 10) * Share;

    /// <summary>Puts the places where they belong in the window as it is now.</summary>
    public void Arrange()
    {
        Eccentricity = task.Limits.GetShown(task.PeripheralEccentricity);
        var radius = GetRadius(Eccentricity);
        for (var i = 0; i < Slots.Count; i++) Place(Slots[i], new Vector2(radius, 0).Rotate((float)GetAngle(task, i)));
        Place(Centre, default);

        void Place(PeripheryCircle slot, Vector2 position) => slot.Zone.At(Align.Center, position, new(radius * Share));
    }

    /// <summary>The direction of a place, in degrees.</summary>
    public static double GetAngle(IRingTask task, int slot) => task.FirstSlotAngle * 180 + slot * 360.0 / task.PeripheralTargetLocations;

    private static float GetRadius(double eccentricity) => (float)(eccentricity / VisualCalibration.InForce.GetDegreesPerPixel());
}

/// <summary>A place for a stimulus, with its outline and a dot that can announce it.</summary>
internal sealed class PeripheryCircle
{
    private readonly Node circle;
    private readonly Node dot;

    public PeripheryCircle(Node parent)
    {
        Zone = parent.Add("Slot");
        circle = Zone.Add("Circle").Fill();
        circle.Add(new Box { Tint = Color.Clear, Edge = Color.Black.WithAlpha(0.5f), EdgeWidth = 4, Corner = float.MaxValue });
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
