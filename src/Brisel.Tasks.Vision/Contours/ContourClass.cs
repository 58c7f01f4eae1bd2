using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>The shapes that can be hidden. Batteries store their names.</summary>
public enum ContourClass
{
    Circle_General,
    SemiCircle_General,
    Ellipse_General, Ellipse_V_Fixed, Ellipse_H_Fixed, Ellipse_R_Fixed,
    Blob_General, Blob_1, Blob_2, Blob_3, Blob_4, Blob_5, Blob_6, Blob_7, Blob_8, Blob_9, Blob_10,
    Line_General, Line_H, Line_V,
    Spiral_General,
    SCurve_General,
    Squiggle_General, Squiggle_H_Locked_LC, Squiggle_V_Locked_LC, Squiggle_H_Locked, Squiggle_V_Locked,
    Squiggle_H_Roving, Squiggle_V_Roving, Squiggle_R_Roving,
    Letter_General, Letter_P, Letter_B, Letter_Q, Letter_D, RandLetter,

    // Each run draws one of several shapes.
    RandClosed_Easy, RandClosed_Hard, RandOpen,
}

/// <summary>What makes the shape harder to see from trial to trial.</summary>
public enum ContourAdaptiveParameter { None, OrientationJitter, SpatialJitter, Count }

/// <summary>What is new about the shape in each trial.</summary>
public enum ContourRegeneration { None, Orientation, Contour }

/// <summary>What people read in the lists of choices.</summary>
internal static class ContourChoices
{
    public static List<ValueNamePair> Contours() =>
        [.. Enum.GetValues<ContourClass>().Select(contour => new ValueNamePair(contour, ContourKind.TitleOf(contour)))];

    public static List<ValueNamePair> AdaptiveParameters() =>
    [
        new(ContourAdaptiveParameter.None, "None"), new(ContourAdaptiveParameter.OrientationJitter, "Orientation"),
        new(ContourAdaptiveParameter.SpatialJitter, "Spatial"), new(ContourAdaptiveParameter.Count, "Count"),
    ];

    public static List<ValueNamePair> Regenerations() =>
        [.. Enum.GetValues<ContourRegeneration>().Select(regeneration => new ValueNamePair(regeneration, $"{regeneration}"))];
}
