/*
 * Keeps a table that gives each drawable contour class its title, its share of patches, and
 * functions that draw its outline and its angle. The functions take their chances from
 * Chance.Shared at each call, so two calls for one class can give different shapes. Choose turns
 * the classes that stand for a whole group into one with an entry, and has to come before Of,
 * which knows only the table. The small helpers at the end supply the ranges that the entries
 * share.
 */
using Quarl.Host;
using static Brisel.Tasks.Vision.ContourClass;

namespace Brisel.Tasks.Vision;

/// <summary>What is known about a kind of contour, and what chance decides about it.</summary>
/// <param name="PatchShare">How many patches it takes, as a share of those of a circle.</param>
/// <param name="Orient">Draws the angle by which the shape is turned, in degrees.</param>
internal sealed record ContourKind(string Title, double PatchShare, Func<Outline> Draw, Func<float> Orient)
{
    /// <summary>
    /// Each class named here needs an entry in Kinds, since Choose returns it for use with Of. The
    /// ten are equally likely.
    /// </summary>
    private static readonly ContourClass[] EasyClosedShapes =
        [Blob_1, Blob_2, Blob_3, Blob_4, Blob_6, Blob_7, Blob_8, Blob_9, Blob_10, Ellipse_R_Fixed];

    private static readonly ContourClass[] OpenShapes = [Spiral_General, Squiggle_V_Roving, Squiggle_H_Roving];

    private static readonly ContourClass[] Letters = [Letter_P, Letter_Q, Letter_B, Letter_D];

    /// <summary>
    /// Where a circle takes 40 patches, a share of 0.75 means 30. The functions are stored, not
    /// called, while the table is built. The spiral turns 1.25 to 2 times, either way round. The S
    /// curve gets 2 to a power between -1 and 0, so from 0.5 to 1, with as many draws below 0.71 as
    /// above.
    /// </summary>
    private static readonly Dictionary<ContourClass, ContourKind> Kinds = new()
    {
        [Circle_General] = new("Circle", 1, Outline.Circle, () => 0),
        [SemiCircle_General] = new("SemiCircle", 0.5, Outline.SemiCircle, AnyWay),
        [Ellipse_General] = new("Ellipse", 0.75, () => Outline.Ellipse(Between(0.5, 1)), HalfTurn),
        [Ellipse_V_Fixed] = new("Ellipse_V", 0.75, () => Outline.Ellipse(2 / 3.0), () => 90),
        [Ellipse_H_Fixed] = new("Ellipse_H", 0.75, () => Outline.Ellipse(2 / 3.0), () => 0),
        [Ellipse_R_Fixed] = new("Ellipse_R", 0.75, () => Outline.Ellipse(2 / 3.0), HalfTurn),
        [Blob_General] = new("Blob", 1.25, () => TwoWaves(0.05, 0.2, AnyPhase), AnyWay),
        [Blob_1] = new("Blob_1", 0.75, () => Outline.Blob((1, 0.15, 0), (3, 0.05, 0)), AnyWay),
        [Blob_2] = new("Blob_2", 0.75, () => Outline.Blob((2, 0.3, 0)), AnyWay),
        [Blob_3] = new("Blob_3", 1.25, () => Outline.Blob((3, 0.2, 0)), AnyWay),
        [Blob_4] = new("Blob_4", 1.5, () => Outline.Blob((4, 0.2, 0)), AnyWay),
        [Blob_5] = new("Blob_5", 1.25, () => Outline.Blob((1, 0.05, 0), (5, 0.15, 0)), AnyWay),
        [Blob_6] = new("Blob_6", 0.75, () => TwoWaves(0.05, 0.1, () => 0), AnyWay),
        [Blob_7] = new("Blob_7", 0.75, () => Outline.Blob((2, Between(0.2, 0.4), 0)), AnyWay),
        [Blob_8] = new("Blob_8", 1.25, () => Outline.Blob((3, Between(0.1, 0.25), 0)), AnyWay),
        [Blob_9] = new("Blob_9", 1.5, () => Outline.Blob((4, Between(0.1, 0.25), 0)), AnyWay),
        [Blob_10] = new("Blob_10", 0.75, () => TwoWaves(0.05, 0.2, () => 0), AnyWay),
        [Line_General] = new("Line", 0.55, Outline.Line, HalfTurn),
        [Line_H] = new("Line_H", 0.55, Outline.Line, () => 0),
        [Line_V] = new("Line_V", 0.55, Outline.Line, () => 90),
        [Spiral_General] = new("Spiral", 1, () => Outline.Spiral(Between(0, 0.4), Sign() * Between(1.25, 2) * 2 * Math.PI), AnyWay),
        [SCurve_General] = new("SCurve", 0.75, () => Outline.SCurve(Math.Pow(2, -Between(0, 1))), HalfTurn),
        [Squiggle_General] = new("Squiggle", 1, () => Outline.Squiggle(Between(0, 0.5)), HalfTurn) { Reorient = () => (float)Between(0, 90) },
        [Squiggle_H_Locked_LC] = new("Squiggle_LC_H", 1, Flat, () => 0),
        [Squiggle_V_Locked_LC] = new("Squiggle_LC_V", 1, Flat, () => 90),
        [Squiggle_H_Locked] = new("Squiggle_H", 1, Wavy, () => 0),
        [Squiggle_V_Locked] = new("Squiggle_V", 1, Wavy, () => 90),
        [Squiggle_H_Roving] = new("Squiggle_Hish", 1, Wavy, Horizontally),
        [Squiggle_V_Roving] = new("Squiggle_Vish", 1, Wavy, Vertically),
        [Squiggle_R_Roving] = new("Squiggle_R", 1, Wavy, () => Sign() < 0 ? Vertically() : Horizontally()),
        [Letter_General] = new("Letter", 1, () => DrawLetter(OneOf(Letters)), () => 0),
        [Letter_P] = new("P", 1, () => DrawLetter(Letter_P), () => 0),
        [Letter_B] = new("B", 1, () => DrawLetter(Letter_B), () => 0),
        [Letter_Q] = new("Q", 1, () => DrawLetter(Letter_Q), () => 0),
        [Letter_D] = new("D", 1, () => DrawLetter(Letter_D), () => 0),
        [RandLetter] = new("Letter_Random", 1, () => DrawLetter(OneOf(Letters)), () => 0),
    };

    /// <summary>How the angle is drawn where only that is to be new.</summary>
    public Func<float> Reorient { get; private init; } = Orient;

    /// <summary>
    /// Throws KeyNotFoundException for a class without an entry, such as RandOpen before Choose has
    /// replaced it.
    /// </summary>
    public static ContourKind Of(ContourClass contour) => Kinds[contour];

    /// <summary>
    /// Unlike Of, accepts a class without an entry and falls back on the name of the enum value.
    /// </summary>
    public static string TitleOf(ContourClass contour) => Kinds.TryGetValue(contour, out var kind) ? kind.Title : $"{contour}";

    /// <summary>A shape, where the choice leaves several.</summary>
    public static ContourClass Choose(ContourClass contour) => contour switch
    {
        RandClosed_Easy => OneOf(EasyClosedShapes),
        RandClosed_Hard => Blob_10,
        RandOpen => OneOf(OpenShapes),
        _ => contour,
    };

    /// <summary>
    /// P and B are each other's distractor, as are Q and D: the first number stays and the second
    /// changes its sign. What isn't P, B or Q is drawn as D.
    /// </summary>
    private static Outline DrawLetter(ContourClass letter) => letter switch
    {
        Letter_P => Outline.Letter(1, 1, distractor: Letter_B),
        Letter_B => Outline.Letter(1, -1, distractor: Letter_P),
        Letter_Q => Outline.Letter(-1, 1, distractor: Letter_D),
        _ => Outline.Letter(-1, -1, distractor: Letter_Q),
    };

    /// <summary>
    /// The two waves get different numbers, both from 1 to 4: a draw of 2 and 2 becomes 2 and 3,
    /// and 3 and 3 becomes 3 and 4. The phase function is called once for each wave, so random
    /// phases are independent of each other.
    /// </summary>
    private static Outline TwoWaves(double least, double most, Func<double> phase)
    {
        var (one, other) = (Chance.Shared.Next(1, 5), Chance.Shared.Next(1, 4));
        if (other == one) other++;
        return Outline.Blob((one, Between(least, most), phase()), (other, Between(least, most), phase()));
    }

    /// <summary>
    /// The size lies between 0.1 and 0.25, below the range of Wavy; the sign is as often negative
    /// as positive.
    /// </summary>
    private static Outline Flat() => Outline.Squiggle(Sign() * Between(0.1, 0.25));

    private static Outline Wavy() => Outline.Squiggle(Sign() * Between(0.25, 0.5));

    private static float Horizontally() => (float)Between(-20, 20);

    /// <summary>
    /// Up to 20 degrees to either side of upright, as Horizontally is around 0.
    /// </summary>
    private static float Vertically() => (float)Between(70, 110);

    private static float AnyWay() => (float)Between(0, 360);

    /// <summary>
    /// Enough for an ellipse or a line, which look the same after 180 degrees.
    /// </summary>
    private static float HalfTurn() => (float)Between(0, 180);

    private static double AnyPhase() => Between(0, 2 * Math.PI);

    /// <summary>
    /// With 0.5 and 1, a draw of 0.25 gives 0.625. Equal limits give that one value.
    /// </summary>
    private static double Between(double least, double most) => least + (most - least) * Chance.Shared.NextDouble();

    /// <summary>
    /// Gives -1 or 1 and never 0, so multiplying by it changes only the direction.
    /// </summary>
    private static int Sign() => Chance.Shared.Next(2) == 0 ? -1 : 1;

    /// <summary>
    /// Needs at least one choice, since no index fits an empty array.
    /// </summary>
    private static T OneOf<T>(T[] choices) => choices[Chance.Shared.Next(choices.Length)];
}
