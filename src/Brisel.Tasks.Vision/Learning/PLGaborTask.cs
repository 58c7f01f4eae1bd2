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

    protected override IEnumerable<string> FindReservations()
    {
        foreach (var reservation in base.FindReservations()) yield return reservation;
        var most = AddUp(PlannedLimits.FindMost(StimulusContrast)) + PlannedLimits.FindMost(StimulusNoiseContrast);
        if (most > 1.001)
        {
            yield return $"Where stripes and noise lie over each other, their contrasts add up to {most:0.##}. "
                + "What goes beyond 1 is cut off: plain black and white.";
        }
    }

    /// <summary>The highest contrast that all patches of a trial have together.</summary>
    /// <param name="target">That of the target.</param>
    protected virtual double AddUp(double target) => target;
}

/// <summary>The patch of stripes that a trial shows, as it was drawn for it: no more than the display can show.</summary>
/// <param name="SpatialFrequency">In cycles per degree.</param>
/// <param name="Phase">In cycles.</param>
/// <param name="Size">In degrees.</param>
public readonly record struct Stripes(double SpatialFrequency, double Contrast, double Noise, double Dither, double Phase, double Size)
{
    /// <summary>How wide the node of the patch is, in virtual pixels.</summary>
    public float Width => (float)(Gabor.WidthInSizes * Size / VisualCalibration.InForce.GetDegreesPerPixel());

    public static Stripes Draw(PLGaborTask task)
    {
        var limits = task.Limits;
        var frequency = limits.GetShown(task.SpatialFrequency);
        return new(
            frequency, limits.GetShown(task.StimulusContrast), limits.GetShown(task.StimulusNoiseContrast), limits.GetShown(task.StimulusDither),
            task.GaborPhase.GetPhase(), limits.GetShown(task.GaborSize, task.GaborSize.GetDegrees(frequency)));
    }

    /// <summary>How the patch looks in its node.</summary>
    public GaborFeatures Turned(double orientation) => new(Contrast, orientation, Phase, Gabor.WidthInSizes * Size * SpatialFrequency, Dither);
}
