/*
 * Turns a finished trial of a contour task into one entry of the log. The static LogRecord tables
 * pair each field's name and description with a function that reads its value. LogTrial writes a
 * ContourTrial by way of Trial, whose last field calls DescribePatches to describe each patch by
 * way of Patch. The shape beside the hidden one takes another path: DescribeDistractor makes its
 * object beforehand, and the trial carries it along.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Scripting;

namespace Brisel.Tasks.Vision;

/// <summary>
/// The names are written to the log as text, so renaming one changes the data.
/// </summary>
public enum ContourInteraction { TimedOut, Target, Distractor, Field }

/// <summary>One trial, as it is written down.</summary>
internal sealed record ContourTrial
{
    public required int Number { get; init; }

    public required ContourClass Shape { get; init; }

    /// <summary>
    /// Supplies the area of the shape and the lists of patches, which are read only when the trial
    /// is written.
    /// </summary>
    public required ContourLayout Layout { get; init; }

    /// <summary>
    /// Its Count is logged as the number of patches asked for. Layout.Target can hold fewer,
    /// because ContourLayout leaves out a patch that would lie outside the grid.
    /// </summary>
    public required Camouflage Camouflage { get; init; }

    public float Orientation { get; init; }

    /// <summary>In patches.</summary>
    public required double Perimeter { get; init; }

    public required ContourInteraction Interaction { get; init; }

    /// <summary>
    /// Null when the time ran out. It is required all the same, so that whoever makes a trial has
    /// to say so; the log then has 0 for both coordinates.
    /// </summary>
    public required FieldTap? Tap { get; init; }

    public required Medal Medal { get; init; }

    public required double PresentationTime { get; init; }

    /// <summary>
    /// On the same clock as PresentationTime, so the difference is the time taken. ContourPanel
    /// computes its own EndTime that way: an onset at 10 s and a tap at 12.5 s put it 2500 ms after
    /// PresentationTime.
    /// </summary>
    public required double EndTime { get; init; }

    /// <summary>What the patches had when the trial ended.</summary>
    public required double Contrast { get; init; }

    /// <summary>The shape beside the hidden one, if there was any.</summary>
    public JsonObject Distractor { get; init; } = [];

    /// <summary>What the patches around the shape are called.</summary>
    public string FieldName { get; init; } = "Field";
}

/// <summary>What both contour tasks write down after each trial.</summary>
internal sealed class ContourLog(JsonObject parameters, GlobalRuntimeContext scriptContext)
{
    /// <summary>
    /// Shared by the record tables and the log itself, so that they go by the same name.
    /// </summary>
    private const string Name = "ContourLog";

    /// <summary>
    /// The contrast comes with the entry because it belongs to the whole trial: each patch of a
    /// trial gets the same value.
    /// </summary>
    private static readonly LogRecord<(string Set, FieldPatch Patch, double Contrast)> Patch =
        new(Name, "Each patch in `gabors`. Places are in virtual pixels from the lower left of the field.")
        {
            { "id", "Number of the patch within the run.", entry => entry.Patch.Id },
            {
                "set",
                "\"Contour\" for those of the shape, \"Distractor\" for those of the shape beside it, \"Field\" for the others; "
                + "in the tutorial, \"Distractor\" for the others.",
                entry => entry.Set
            },
            { "x", "Its middle.", entry => entry.Patch.Centre.X },
            { "y", "Its middle.", entry => entry.Patch.Centre.Y },
            { "spatialFrequency", "cycles", "Stripes across the patch.", entry => entry.Patch.SpatialFrequency },
            { "contrast", "From 0 to 1, when the trial ended.", entry => entry.Contrast },
            { "orientation", "π", "0 for upright stripes, more turns them counterclockwise.", entry => entry.Patch.Orientation },
            { "offset", "cycles", "0 or 0.5: which side of the middle is light.", entry => entry.Patch.Offset },
            { "type", "\"Gabor\", or what took the place of a patch.", entry => $"{entry.Patch.Type}" },
        };

    /// <summary>
    /// The names are the keys that readers of the log rely on. Those that describe a shape come
    /// again in Beside and should change together with it.
    /// </summary>
    private static readonly LogRecord<ContourTrial> Trial =
        new(Name, "After each trial of the contour task and its tutorial. Places are in virtual pixels from the lower left of the field.")
        {
            { "trial", "Number of the trial, from 0.", trial => trial.Number },
            { "shape", "The hidden shape.", trial => $"{trial.Shape}" },
            { "inducers", "How many patches it had.", trial => trial.Camouflage.Count },
            { "orientationJitter", "π", "How far they were turned at random, half of that to each side.", trial => trial.Camouflage.OrientationJitter },
            { "spatialJitter", "cells", "How far they lay beside the shape: the standard deviation.", trial => trial.Camouflage.SpatialJitter },
            { "orientation", "degrees", "By how much the shape was turned; always 0 in the tutorial.", trial => trial.Orientation },
            { "x", "Left edge of the area in which a tap found the shape.", trial => trial.Layout.TargetBounds.Corner.X },
            { "y", "Its lower edge.", trial => trial.Layout.TargetBounds.Corner.Y },
            { "w", "Its width.", trial => trial.Layout.TargetBounds.Size.X },
            { "h", "Its height.", trial => trial.Layout.TargetBounds.Size.Y },
            { "perimeter", "About the length of the shape: in patches, in the tutorial in cells.", trial => trial.Perimeter },
            {
                "interaction", "What was tapped: \"Target\", \"Distractor\" for the shape beside it, \"Field\", or \"TimedOut\".",
                trial => $"{trial.Interaction}"
            },
            { "pressX", "Where the tap was; 0 without one.", trial => trial.Tap?.Place.X ?? 0, trial => trial.Tap is not null },
            { "pressY", "Where the tap was; 0 without one.", trial => trial.Tap?.Place.Y ?? 0, trial => trial.Tap is not null },
            { "medal", "\"Gold\", \"Silver\", \"Bronze\" or \"Miss\".", trial => $"{trial.Medal}" },
            { "presentationTime", "ms since 1970", "When the display showed the patches, which then faded in.", trial => trial.PresentationTime },
            { "endTime", "ms since 1970", "When the tap was, or the time was over.", trial => trial.EndTime },
            { "distractor", "The shape beside it, with fields as above; empty without one.", trial => trial.Distractor },
            { "gabors", "All patches.", DescribePatches },
        };

    /// <summary>
    /// Has neither name nor descriptions, as its result is nested in the "distractor" field of
    /// Trial, which refers to the fields described there. The keys and their meaning therefore have
    /// to match those of Trial.
    /// </summary>
    private static readonly LogRecord<(Contour Contour, Bounds Bounds, int Count, double Perimeter)> Beside = new()
    {
        { "shape", "", entry => $"{entry.Contour.Class}" },
        { "inducers", "", entry => entry.Count },
        { "orientation", "", entry => entry.Contour.Orientation },
        { "x", "", entry => entry.Bounds.Corner.X },
        { "y", "", entry => entry.Bounds.Corner.Y },
        { "w", "", entry => entry.Bounds.Size.X },
        { "h", "", entry => entry.Bounds.Size.Y },
        { "perimeter", "", entry => entry.Perimeter },
    };

    /// <summary>
    /// Made together with the ContourLog, so the script context is serialized once, as it is at
    /// that moment, and not again for each trial.
    /// </summary>
    private readonly GeneralBriselLog log = LogManager.CreateGeneralLog(Name, parameters, scriptContext.Serialize());

    /// <summary>
    /// The count must be that of this shape, not of the hidden one, since the perimeter follows
    /// from it. GetPerimeter takes the extents for that count: 3 by 4 patches give a radius of 5,
    /// and so a perimeter of about 31.4.
    /// </summary>
    public static JsonObject DescribeDistractor(Contour contour, Bounds bounds, int count) =>
        Beside.Of((contour, bounds, count, GetPerimeter(contour, count)));

    /// <summary>That of a circle around the corners of the shape, in patches.</summary>
    public static double GetPerimeter(Contour contour, int count) => 2 * MathF.PI * contour.GetExtents(count).Length();

    public void LogTrial(ContourTrial trial) => log.Write(Trial, trial);

    /// <summary>
    /// Puts the three lists into one array: shape, shape beside it, then field. An empty list adds
    /// nothing. FieldName labels only the last, which is how the tutorial can call its field
    /// "Distractor".
    /// </summary>
    private static JsonArray DescribePatches(ContourTrial trial) =>
    [
        .. from set in new[] { ("Contour", trial.Layout.Target), ("Distractor", trial.Layout.Distractor), (trial.FieldName, trial.Layout.Field) }
           from patch in set.Item2
           select Patch.Of((set.Item1, patch, trial.Contrast)),
    ];
}
