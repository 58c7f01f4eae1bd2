using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

internal enum DialButton { Right, Left }

/// <summary>
/// A dial that is turned by its knob, or by two buttons. It points at a step, and looks the same wherever that lies: each trial
/// begins with another orientation.
/// </summary>
internal sealed class TaskDial : Component
{
    /// <summary>Degrees per second, just pressed and after a while.</summary>
    private const double SlowestRotation = 10;
    private const double FastestRotation = 100;
    private const double SecondsToFastest = 2;

    /// <summary>Steps that are this near to the next are the next: angles are sums, and never quite exact.</summary>
    private const double Tolerance = 1e-6;

    private const float KnobSize = 190;

    private readonly bool[] held = new bool[2];
    private DialFace face = null!;
    private Node knob = null!;
    private bool maskBounds;
    private int stepRange = 1;
    private double anglePerStep = 1;
    private double zeroAngle;
    private double currentAngle;
    private bool dragging;

    /// <summary>1 to the right, -1 to the left, 0 when no button turns the dial.</summary>
    private int direction;

    /// <summary>Whether the dial has done nothing but follow one button since that was pressed.</summary>
    private bool isTap;
    private int tappedStep;
    private double tappedAngle;
    private double tappedTime;

    /// <summary>Sets the dial up for a trial.</summary>
    /// <param name="maskBounds">Lets the dial turn without an end, while its steps go up and back down.</param>
    public void Initialize(bool maskBounds, int stepRange, int initialStep, double rotationsPerStep)
    {
        zeroAngle = Chance.Shared.NextDouble() * 360;
        (this.maskBounds, this.stepRange, anglePerStep) = (maskBounds, stepRange, 360 * rotationsPerStep);
        Array.Clear(held);
        (dragging, direction) = (false, 0);
        RotateTo(initialStep * anglePerStep);
    }

    /// <summary>The step at which the dial points, from 0.</summary>
    public int GetCurrentStep()
    {
        var step = (int)Math.Floor(currentAngle / anglePerStep + Tolerance);
        if (!maskBounds || stepRange == 1) return Math.Clamp(step, 0, stepRange - 1);
        // Up to the last step, and back down to the first.
        var period = 2 * stepRange - 2;
        var phase = (step % period + period) % period;
        return Math.Min(phase, period - phase);
    }

    /// <summary>A button is pressed or let go. While it is held, the dial turns, faster and faster. A tap turns it by one step.</summary>
    public void HoldButton(DialButton button, bool pressed)
    {
        held[(int)button] = pressed;
        if (dragging)
        {
            isTap = false;
            return;
        }

        var next = (held[0] ? 1 : 0) - (held[1] ? 1 : 0);
        if (next != 0)
        {
            if (next == direction) return;
            (tappedStep, tappedAngle, tappedTime) = (GetCurrentStep(), currentAngle, Time.Now);
            isTap = pressed;
        }
        else if (held[0])
        {
            isTap = false;
        }
        else if (isTap && Math.Abs(currentAngle - tappedAngle) < anglePerStep && GetCurrentStep() == tappedStep)
        {
            RotateTo(currentAngle + direction * anglePerStep);
        }
        direction = next;
    }

    protected override void OnCreated()
    {
        face = Node.Add(new DialFace());
        knob = Node.Add("Knob");
        knob.Size = new(KnobSize);
        knob.Add(new Box { Corner = KnobSize / 2, Tint = Theme.Accent, Shadow = true });
        var touch = knob.Add(new Touchable { DragsAtOnce = true });
        touch.Pressed += _ => (dragging, direction) = (true, 0);
        touch.DragMoved += drag => Follow(drag.Position);
        touch.Released += _ => dragging = false;
    }

    protected override void OnFrame()
    {
        if (direction == 0) return;
        var progress = Math.Clamp((Time.Now - tappedTime) / SecondsToFastest, 0, 1);
        var speed = SlowestRotation + (FastestRotation - SlowestRotation) * progress * progress * (3 - 2 * progress);
        RotateTo(currentAngle + direction * speed * Time.Delta);
    }

    /// <summary>Turns the dial so that the knob lies in the direction of the pointer.</summary>
    private void Follow(Vector2 pointer)
    {
        if (!dragging) return;
        var place = Node.FromWorld(pointer);
        var angle = double.RadiansToDegrees(Math.Atan2(place.X, place.Y));
        RotateTo(currentAngle + Math.IEEERemainder(angle - (currentAngle - zeroAngle), 360));
    }

    private void RotateTo(double angle)
    {
        currentAngle = maskBounds ? angle : Math.Clamp(angle, 0, stepRange * anglePerStep);
        face.Angle = currentAngle - zeroAngle;
        var (x, y) = Math.SinCos(double.DegreesToRadians(face.Angle));
        knob.LocalPosition = new Vector2((float)x, (float)y) * Node.Width * 0.27f;
    }
}
