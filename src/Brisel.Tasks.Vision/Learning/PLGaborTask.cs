using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

/// <summary>What can be set about a patch of stripes, for the tasks that show one.</summary>
public abstract class PLGaborTask : PLTask
{
    [OverrideDefaultOrdering(TimesBefore + 2)]
    [PropertyGroupTitle("Post-Fixation Blank")]
    [PropertyGroupInfo("The empty time after the mark.")]
    [AppendSelection(typeof(FixedBlankDuration), typeof(DisabledBlankDuration), typeof(RovingBlankDuration), typeof(ControlledBlankDuration))]
    public IBlankDuration PostFixationBlankDuration { get; set; } = null!;

    [AppendSelection(typeof(FixedSpatialFrequency), typeof(RovingSpatialFrequency), typeof(ControlledSpatialFrequency))]
    public ISpatialFrequency SpatialFrequency { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusContrast), typeof(RovingStimulusContrast), typeof(ControlledStimulusContrast))]
    public IStimulusContrast StimulusContrast { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusNoiseContrast), typeof(RovingStimulusNoiseContrast), typeof(ControlledStimulusNoiseContrast))]
    public IStimulusNoiseContrast StimulusNoiseContrast { get; set; } = null!;

    [AppendSelection(typeof(FixedStimulusDither), typeof(RovingStimulusDither), typeof(ControlledStimulusDither))]
    public IStimulusDither StimulusDither { get; set; } = null!;

    [AppendSelection(typeof(RandomGaborPhase), typeof(FixedGaborPhase), typeof(RovingGaborPhase), typeof(ControlledGaborPhase))]
    public IGaborPhase GaborPhase { get; set; } = null!;

    [AppendSelection(typeof(AngleGaborSize), typeof(MaximumGaborSize), typeof(CycleGaborSize))]
    public virtual IGaborSize GaborSize { get; set; } = null!;

    [AppendSelection(typeof(StandardOrientations), typeof(CustomOrientations))]
    public IOrientations Orientations { get; set; } = null!;

    [OverrideDefaultOrdering(900)]
    [AppendSelection(typeof(RandomResponseScheme), typeof(ControlledResponseScheme))]
    public IResponseScheme ResponseScheme { get; set; } = null!;
}

/// <summary>The stripes that a trial shows, as they were drawn for it.</summary>
/// <param name="SpatialFrequency">In cycles per degree; no finer than the display can show.</param>
/// <param name="Phase">In cycles.</param>
public readonly record struct Stripes(double SpatialFrequency, double Contrast, double Noise, double Dither, double Phase)
{
    /// <summary>In virtual pixels; infinite without any stripes.</summary>
    public double PixelsPerCycle => 1 / (SpatialFrequency * VisualCalibration.InForce.GetDegreesPerPixel());

    public static Stripes Draw(PLGaborTask task) => new(
        Math.Min(task.SpatialFrequency.GetValue(), VisualCalibration.InForce.GetFinestGrating()), task.StimulusContrast.GetValue(),
        task.StimulusNoiseContrast.GetValue(), task.StimulusDither.GetValue(), task.GaborPhase.GetPhase());

    /// <summary>How the patch looks in a node of a size.</summary>
    public GaborFeatures In(double size, double orientation) => new(Contrast, orientation, Phase, size / PixelsPerCycle, Dither);
}
