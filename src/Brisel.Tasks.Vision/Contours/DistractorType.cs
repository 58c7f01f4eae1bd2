/*
 * Lists what can fill the field between its patches, with the labels for choosing it. A value may
 * be a single kind or a mixture; Choose turns a mixture into one of its kinds and returns a single
 * kind as it is. ContourLayout calls it anew for every second place of the field, so one trial can
 * hold several kinds.
 */
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>What can lie between the patches of the field. Batteries store the names.</summary>
public enum DistractorType
{
    /// <summary>
    /// Makes the whole field Gabor patches: ContourLayout tests for it before it would call Choose.
    /// </summary>
    None,
    Shape_All, Shape_A, Shape_B,
    Gaussian,
    ScratchyNoise, ScratchyNoise_Matched,
    Noise, TunedNoise,
    Gaussian_AND_Shape, Noise_AND_Shape, TunedNoise_AND_Gaussian, TunedNoise_AND_ScratchyNoise_Matched,
    /// <summary>
    /// Gabor is also what ContourLayout gives to the patches of the field, whatever the distractors
    /// are.
    /// </summary>
    Gabor, BroadGabor,
    /// <summary>
    /// Stands for the four kinds listed in Choose, each drawn one time in four.
    /// </summary>
    Random,
}

internal static class DistractorTypes
{
    /// <summary>
    /// A new value of the enum needs a line here to be offered. Each call makes a new list.
    /// </summary>
    public static List<ValueNamePair> Choices() =>
    [
        new(DistractorType.None, "None"),
        new(DistractorType.Shape_All, "Shapes"),
        new(DistractorType.Shape_A, "Shapes with few corners"),
        new(DistractorType.Shape_B, "Shapes with many corners"),
        new(DistractorType.Gaussian, "Blobs"),
        new(DistractorType.ScratchyNoise, "Streaks"),
        new(DistractorType.ScratchyNoise_Matched, "Streaks (matched)"),
        new(DistractorType.Noise, "Clouds"),
        new(DistractorType.TunedNoise, "Coarse clouds"),
        new(DistractorType.Gaussian_AND_Shape, "Blobs and shapes"),
        new(DistractorType.Noise_AND_Shape, "Clouds and shapes"),
        new(DistractorType.TunedNoise_AND_Gaussian, "Coarse clouds and blobs"),
        new(DistractorType.TunedNoise_AND_ScratchyNoise_Matched, "Coarse clouds and streaks"),
        new(DistractorType.Gabor, "Patches"),
        new(DistractorType.BroadGabor, "Broad patches"),
        new(DistractorType.Random, "All of these"),
    ];

    /// <summary>Draws one of those that a mixture holds, each as often as the others.</summary>
    public static DistractorType Choose(this DistractorType type) => type switch
    {
        DistractorType.Gaussian_AND_Shape => OneOf(DistractorType.Gaussian, DistractorType.Shape_All),
        DistractorType.Noise_AND_Shape => OneOf(DistractorType.Noise, DistractorType.Shape_All),
        DistractorType.TunedNoise_AND_Gaussian => OneOf(DistractorType.TunedNoise, DistractorType.Gaussian),
        DistractorType.TunedNoise_AND_ScratchyNoise_Matched => OneOf(DistractorType.TunedNoise, DistractorType.ScratchyNoise_Matched),
        DistractorType.Random =>
            OneOf(DistractorType.Shape_All, DistractorType.Gaussian, DistractorType.ScratchyNoise_Matched, DistractorType.TunedNoise),
        _ => type,
    };

    /// <summary>
    /// Each kind is equally likely; one named twice would come twice as often.
    /// </summary>
    private static DistractorType OneOf(params ReadOnlySpan<DistractorType> types) => types[Chance.Shared.Next(types.Length)];
}
