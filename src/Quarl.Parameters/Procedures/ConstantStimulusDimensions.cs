/*
 * Tells ConstantStimulusAlgorithm how many steps each of its dimensions has. Each choice lists its
 * own step counts in Steps, and the shared base class derives the number of dimensions and the
 * answer to GetSteps from that list. The algorithm uses DimensionLimit as its number of sources,
 * but asks GetSteps for all four dimensions when it builds its grid, so unused ones need an answer
 * too.
 */
using Quarl.Host;

namespace Quarl.Parameters;

/// <summary>How many steps each dimension of constant stimuli has.</summary>
[PropertyGroupTitle("Dimensions")]
[PropertyGroupInfo("How many values are combined, and how many steps each has.")]
public interface IConstantStimulusDimensions : IPropertyGroup
{
    /// <summary>The number of dimensions.</summary>
    int DimensionLimit { get; }

    /// <summary>A dimension beyond the limit has one step.</summary>
    int GetSteps(int dimension);
}

public abstract class ConstantStimulusDimensions : StimulusPropertyGroup, IConstantStimulusDimensions
{
    public int DimensionLimit => Steps.Length;

    /// <summary>
    /// The order sets the dimension number, and thereby the source that it leads. The list may hold
    /// at most four entries, since GetSteps answers for no more.
    /// </summary>
    protected abstract int[] Steps { get; }

    public int GetSteps(int dimension)
    {
        // An unused dimension gets 1, which leaves the products of the grid unchanged: with 10 and
        // 5 steps, the four answers are 10, 5, 1 and 1, so 50 combinations. A 0 would leave the
        // grid empty.
        if (dimension is >= 0 and < 4) return dimension < Steps.Length ? Steps[dimension] : 1;
        Log.Error($"Unexpected dimension: {dimension}");
        // Reached only for a negative number or one above 3, which is logged and not thrown.
        return 0;
    }
}

[PropertyChoiceTitle("1 Dimension", "1Dim")]
[PropertyChoiceInfo("One value varies.")]
public sealed class ConstantStim1Dim : ConstantStimulusDimensions
{
    [FieldMirrorDisplay("Steps", "Dimension 1 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim1Steps { get; set; }

    /// <summary>
    /// Built anew on each read, so it follows later changes of the property.
    /// </summary>
    protected override int[] Steps => [Dim1Steps];
}

[PropertyChoiceTitle("2 Dimensions", "2Dim")]
[PropertyChoiceInfo("Two values vary, in all combinations.")]
public sealed class ConstantStim2Dim : ConstantStimulusDimensions
{
    [FieldMirrorDisplay("Steps", "Dimension 1 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim1Steps { get; set; }

    [FieldMirrorDisplay("Steps", "Dimension 2 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim2Steps { get; set; }

    protected override int[] Steps => [Dim1Steps, Dim2Steps];
}

[PropertyChoiceTitle("3 Dimensions", "3Dim")]
[PropertyChoiceInfo("Three values vary, in all combinations.")]
public sealed class ConstantStim3Dim : ConstantStimulusDimensions
{
    [FieldMirrorDisplay("Steps", "Dimension 1 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim1Steps { get; set; }

    [FieldMirrorDisplay("Steps", "Dimension 2 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim2Steps { get; set; }

    [FieldMirrorDisplay("Steps", "Dimension 3 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim3Steps { get; set; }

    protected override int[] Steps => [Dim1Steps, Dim2Steps, Dim3Steps];
}

[PropertyChoiceTitle("4 Dimensions", "4Dim")]
[PropertyChoiceInfo("Four values vary, in all combinations.")]
public sealed class ConstantStim4Dim : ConstantStimulusDimensions
{
    [FieldMirrorDisplay("Steps", "Dimension 1 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim1Steps { get; set; }

    [FieldMirrorDisplay("Steps", "Dimension 2 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim2Steps { get; set; }

    [FieldMirrorDisplay("Steps", "Dimension 3 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim3Steps { get; set; }

    [FieldMirrorDisplay("Steps", "Dimension 4 Steps")]
    [FieldInfo("How many values this dimension has. Usually 10.")]
    public int Dim4Steps { get; set; }

    /// <summary>
    /// All four places are used here, so no dimension falls back to 1.
    /// </summary>
    protected override int[] Steps => [Dim1Steps, Dim2Steps, Dim3Steps, Dim4Steps];
}
