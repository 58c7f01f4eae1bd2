using System.Numerics;

namespace Brisel.Tasks.Paper;

/// <param name="Label">A number or a letter.</param>
/// <param name="Position">As a share of the sheet, from its lower left.</param>
internal readonly record struct Circle(string Label, Vector2 Position)
{
    public bool IsLetter => char.IsLetter(Label[0]);
}

/// <summary>Where the circles of a trail lie, in the order in which they are to be joined.</summary>
/// <param name="IsSample">A short one to practice with.</param>
internal sealed record CircleGrid(string Label, bool IsSample, bool IsLandscape, IReadOnlyList<Circle> Circles)
{
    /// <summary>Whether the circles lie where they were on a sheet, so that nothing is to be fitted any more.</summary>
    public bool IsPlaced { get; private init; }

    /// <summary>Whether numbers and letters take turns.</summary>
    public bool HasLetters => Circles.Any(circle => circle.IsLetter);

    private static readonly Vector2[] SampleV2 =
    [
            new(0.542f, 0.398f), new(0.632f, 0.772f), new(0.854f, 0.548f), new(0.719f, 0.434f), new(0.783f, 0.134f),
            new(0.206f, 0.211f), new(0.104f, 0.586f), new(0.387f, 0.604f),
    ];

    private static readonly CircleGrid[] All =
    [
        FromTop("Part A - SAMPLE", isSample: true, isLandscape: true, Number,
        [
            new(0.505f, 0.573f), new(0.719f, 0.167f), new(0.885f, 0.567f), new(0.701f, 0.463f), new(0.737f, 0.801f),
            new(0.165f, 0.805f), new(0.147f, 0.335f), new(0.439f, 0.289f),
        ]),
        FromTop("Part A", isSample: false, isLandscape: false, Number,
        [
            new(0.715f, 0.567f), new(0.49f, 0.674f), new(0.775f, 0.73f), new(0.766f, 0.368f), new(0.434f, 0.39f),
            new(0.61f, 0.475f), new(0.42f, 0.566f), new(0.27f, 0.706f), new(0.313f, 0.817f), new(0.391f, 0.695f),
            new(0.647f, 0.842f), new(0.158f, 0.871f), new(0.262f, 0.472f), new(0.148f, 0.598f), new(0.13f, 0.111f),
            new(0.273f, 0.259f), new(0.556f, 0.095f), new(0.509f, 0.294f), new(0.808f, 0.182f), new(0.648f, 0.172f),
            new(0.89f, 0.096f), new(0.895f, 0.362f), new(0.909f, 0.873f), new(0.843f, 0.546f), new(0.802f, 0.845f),
        ]),
        FromTop("Part B - SAMPLE", isSample: true, isLandscape: true, Alternate,
        [
            new(0.455f, 0.629f), new(0.705f, 0.171f), new(0.887f, 0.575f), new(0.675f, 0.487f), new(0.735f, 0.837f),
            new(0.179f, 0.795f), new(0.103f, 0.223f), new(0.411f, 0.231f),
        ]),
        FromTop("Part B", isSample: false, isLandscape: false, Alternate,
        [
            new(0.528f, 0.438f), new(0.704f, 0.687f), new(0.315f, 0.748f), new(0.46f, 0.213f), new(0.463f, 0.333f),
            new(0.664f, 0.537f), new(0.563f, 0.194f), new(0.797f, 0.159f), new(0.793f, 0.472f), new(0.821f, 0.81f),
            new(0.459f, 0.776f), new(0.231f, 0.834f), new(0.347f, 0.423f), new(0.235f, 0.612f), new(0.189f, 0.165f),
            new(0.256f, 0.492f), new(0.335f, 0.166f), new(0.661f, 0.156f), new(0.904f, 0.099f), new(0.872f, 0.69f),
            new(0.892f, 0.873f), new(0.147f, 0.872f), new(0.134f, 0.573f), new(0.195f, 0.773f), new(0.132f, 0.112f),
        ]),
        FromBottom("Part A - SAMPLE v2", isSample: true, Number, SampleV2),
        FromBottom("Part A v2", isSample: false, Number,
        [
            new(0.715f, 0.616f), new(0.832f, 0.471f), new(0.83f, 0.716f), new(0.375f, 0.732f), new(0.487f, 0.453f),
            new(0.585f, 0.587f), new(0.647f, 0.405f), new(0.82f, 0.187f), new(0.89f, 0.232f), new(0.821f, 0.345f),
            new(0.932f, 0.461f), new(0.932f, 0.076f), new(0.521f, 0.141f), new(0.617f, 0.054f), new(0.12f, 0.061f),
            new(0.269f, 0.166f), new(0.057f, 0.327f), new(0.283f, 0.395f), new(0.212f, 0.637f), new(0.198f, 0.452f),
            new(0.04f, 0.52f), new(0.145f, 0.907f), new(0.911f, 0.945f), new(0.509f, 0.826f), new(0.933f, 0.795f),
        ]),
        FromBottom("Part B - SAMPLE v2", isSample: true, Alternate, SampleV2),
        FromBottom("Part B v2", isSample: false, Alternate,
        [
            new(0.438f, 0.507f), new(0.743f, 0.703f), new(0.715f, 0.364f), new(0.186f, 0.462f), new(0.305f, 0.568f),
            new(0.516f, 0.704f), new(0.139f, 0.701f), new(0.149f, 0.845f), new(0.583f, 0.844f), new(0.821f, 0.782f),
            new(0.798f, 0.538f), new(0.885f, 0.302f), new(0.446f, 0.234f), new(0.567f, 0.157f), new(0.059f, 0.122f),
            new(0.272f, 0.268f), new(0.127f, 0.277f), new(0.047f, 0.619f), new(0.056f, 0.927f), new(0.68f, 0.876f),
            new(0.91f, 0.923f), new(0.936f, 0.073f), new(0.487f, 0.057f), new(0.748f, 0.171f),
        ]),
    ];

    public static IEnumerable<string> Labels => All.Select(grid => grid.Label);

    public static CircleGrid? Find(string label) => Array.Find(All, grid => grid.Label == label);

    /// <summary>Mirrors the trail, and turns it so that it fits the sheet. A sample takes up the middle half of it.</summary>
    public CircleGrid Fit(bool canvasIsLandscape, bool mirrorHorizontal, bool mirrorVertical)
    {
        var mirrored = Move(at => new(mirrorHorizontal ? 1 - at.X : at.X, mirrorVertical ? 1 - at.Y : at.Y));
        if (IsSample) return mirrored.Move(at => canvasIsLandscape ? new(0.5f * at.X + 0.25f, at.Y) : new(at.X, 0.5f * at.Y + 0.25f));
        return IsLandscape == canvasIsLandscape
            ? mirrored
            : mirrored.Move(at => new(at.Y, 1 - at.X)) with { IsLandscape = canvasIsLandscape };
    }

    /// <summary>Puts the circles where they were on a sheet, as its log tells. They may lie elsewhere today.</summary>
    public CircleGrid PlaceAt(IEnumerable<Vector2> positions) =>
        this with { Circles = [.. Circles.Zip(positions, (circle, position) => circle with { Position = position })], IsPlaced = true };

    /// <summary>Spreads the circles until the outermost touch the edges.</summary>
    /// <param name="radius">Of the circles, as a share of the sheet's width and height.</param>
    public CircleGrid Stretch(Vector2 radius)
    {
        var lowest = Circles.Select(circle => circle.Position).Aggregate(Vector2.Min) - radius;
        var highest = Circles.Select(circle => circle.Position).Aggregate(Vector2.Max) + radius;
        return Move(at => (at - lowest) / (highest - lowest));
    }

    private static CircleGrid FromTop(string label, bool isSample, bool isLandscape, Func<int, string> name, Vector2[] places) =>
        new CircleGrid(label, isSample, isLandscape, Name(name, places)).Move(at => at with { Y = 1 - at.Y });

    private static CircleGrid FromBottom(string label, bool isSample, Func<int, string> name, Vector2[] places) =>
        new(label, isSample, IsLandscape: true, Name(name, places));

    private static Circle[] Name(Func<int, string> name, Vector2[] places) => [.. places.Select((place, i) => new Circle(name(i), place))];

    private static string Number(int index) => $"{index + 1}";

    /// <summary>1, A, 2, B, and so on.</summary>
    private static string Alternate(int index) => index % 2 == 0 ? $"{index / 2 + 1}" : $"{(char)('A' + index / 2)}";

    private CircleGrid Move(Func<Vector2, Vector2> move) =>
        this with { Circles = [.. Circles.Select(circle => circle with { Position = move(circle.Position) })] };
}
