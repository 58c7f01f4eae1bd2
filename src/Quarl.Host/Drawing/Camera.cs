using System.Numerics;

namespace Quarl.Host;

/// <summary>
/// Looks at the nodes below its own as flat pictures in a room: x to the right, y up, depth away from the viewer. They
/// are sorted by their distance. Its node's rectangle is the window into that room.
/// </summary>
public sealed class Camera : Component
{
    private const float Nearest = 0.01f;
    private Vector3 position = new(0, 0, -10);
    private Vector3 turn;
    private float fieldOfView = 60;

    /// <summary>Where the viewer stands: x, y and depth.</summary>
    public Vector3 Position
    {
        get => position;
        set => Change(ref position, value);
    }

    /// <summary>Turns about the x, y and depth axes in degrees.</summary>
    public Vector3 Turn
    {
        get => turn;
        set => Change(ref turn, value);
    }

    /// <summary>Angle between the upper and the lower edge of the picture, in degrees.</summary>
    public float FieldOfView
    {
        get => fieldOfView;
        set => Change(ref fieldOfView, Math.Clamp(value, 1, 179));
    }

    /// <summary>Where a point of the room appears on the virtual screen; null when it lies behind the viewer.</summary>
    public Vector2? ToScreen(Vector3 point)
    {
        var seen = Vector4.Transform(new Vector4(point, 1), View() * Node.WorldMatrix);
        return seen.W < Nearest ? null : new Vector2(seen.X, seen.Y) / seen.W;
    }

    /// <summary>The point of the room at a depth that appears at a point of the virtual screen; null when there is none.</summary>
    public Vector3? FromScreen(Vector2 screen, float depth = 0)
    {
        var plane = Matrix4x4.CreateTranslation(0, 0, depth) * View() * Node.WorldMatrix;
        return Plane.Unproject(plane, screen) is { } point ? new Vector3(point, depth) : null;
    }

    /// <summary>From the room to the camera's node, before the division by the distance, which is left in W.</summary>
    internal Matrix4x4 View()
    {
        var radians = turn * (MathF.PI / 180);
        var view = Matrix4x4.CreateTranslation(-position)
            * Matrix4x4.CreateRotationZ(-radians.Z) * Matrix4x4.CreateRotationY(-radians.Y) * Matrix4x4.CreateRotationX(-radians.X);
        var size = Node.Size;
        var focus = size.Y / 2 / MathF.Tan(float.DegreesToRadians(fieldOfView) / 2);
        var centre = (new Vector2(0.5f) - Node.Pivot) * size;
        return view * new Matrix4x4(
            focus, 0, 0, 0,
            0, focus, 0, 0,
            centre.X, centre.Y, 0, 1,
            0, 0, 0, 0);
    }
}
