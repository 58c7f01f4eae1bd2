using Quarl.Audio;
using Quarl.Audio.Envelopes;
using Quarl.Parameters;

namespace Brisel.Stimuli;

/// <summary>A sound, mostly noise, that becomes softer for a moment.</summary>
[PropertyChoiceTitle("Gap In Noise Detection", "GapInNoise")]
[PropertyChoiceInfo("Noise that becomes softer for a moment.")]
public sealed class GapDetectionStimulus : StimulusBase
{
    [AppendSelection(typeof(FixedStimulusDuration), typeof(RovingStimulusDuration), typeof(ControlledStimulusDuration))]
    public IStimulusDuration StimulusDuration { get; set; } = null!;

    [AppendSelection(
        typeof(FixedLinearGapDepth), typeof(FixedExponentialGapDepth), typeof(RovingLinearGapDepth), typeof(RovingExponentialGapDepth),
        typeof(ControlledLinearGapDepth), typeof(ControlledExponentialGapDepth))]
    public IGapDepth GapDepth { get; set; } = null!;

    [AppendSelection(typeof(FixedGapDuration), typeof(RovingGapDuration), typeof(ControlledGapDuration))]
    public IGapDuration GapDuration { get; set; } = null!;

    [AppendSelection(typeof(FixedGapPosition), typeof(RovingGapPosition))]
    public IGapPosition GapPosition { get; set; } = null!;

    [AppendSelection(
        typeof(NoiseCarrierComposition), typeof(WhiteNoiseCarrierComposition), typeof(FixedSingleToneCarrierComposition),
        typeof(RovingSingleToneCarrierComposition), typeof(FixedHarmonicComplexCarrierComposition),
        typeof(RovingHarmonicComplexCarrierComposition))]
    public ICarrierComposition CarrierComposition { get; set; } = null!;

    public override SoundBase ConstructSound() => new GapDetectionRenderer(this);
}

internal sealed class GapDetectionRenderer(GapDetectionStimulus stimulus) : SoundBase(stimulus)
{
    protected override IQuarlStream BuildBuffer(bool target, int index)
    {
        var frames = (int)(stimulus.StimulusDuration.GetStimulusDuration(target) * SamplingRate + 1);
        var carrier = stimulus.CarrierComposition.GetCarrierStream(target);
        var gap = (int)(stimulus.GapDuration.GetDuration(target) * SamplingRate);
        if (gap < 1) return carrier.ApplyEnvelope(new ConstantEnvelope(1, frames));

        var before = frames / 2 + (int)(stimulus.GapPosition.GetOffset(target) * SamplingRate) - gap / 2;
        if (before < 0 || before + gap > frames)
        {
            throw stimulus.GapPosition.Refuse(
                $"The gap lies outside the sound: it would be from {before * 1000L / SamplingRate} to {(before + gap) * 1000L / SamplingRate} ms, "
                + $"and the sound has {frames * 1000L / SamplingRate} ms.");
        }

        // A wide rove reaches beyond silence, and beyond no gap at all.
        var factor = Math.Clamp(stimulus.GapDepth.GetDepth(target), 0, 1);
        return carrier.ApplyEnvelope(new EnvelopeConcatenator(
            new ConstantEnvelope(1, before), new ConstantEnvelope(factor, gap), new ConstantEnvelope(1, frames - gap - before)));
    }
}

[PropertyGroupTitle("Gap Depth", "GapDepth")]
[PropertyGroupInfo("The depth of the gap. A larger value depth corresponds to lower amplitude signals in the gap region.")]
public interface IGapDepth : IPropertyGroup
{
    /// <summary>What the amplitude is multiplied by.</summary>
    double GetDepth(bool target);

    internal const string LinearInfo =
        "A value between 0 and 1 specifying the amplitude change during the gap region. A depth of 1 is maximum (total elimination of the "
        + "signal within the gap region).";

    internal const string ExponentialInfo =
        "A value between 0 and 140 specifying the level drop during the gap region. A depth of 20dB means the amplitude in the gap region is "
        + "reduced by a factor of 10.";

    internal static double FromDecibels(double drop) => Math.Pow(10, -drop / 20);
}

[PropertyChoiceTitle("Fixed (Linear)")]
[PropertyChoiceInfo(IGapDepth.LinearInfo)]
[DoubleFieldDisplay("Value", "Gap Depth", 1, 0, 1)]
[DoubleFieldDisplay("StandardValue", "Standard Gap Depth", 1, 0, 1)]
public sealed class FixedLinearGapDepth : SimpleDoubleValueStore, IGapDepth
{
    public double GetDepth(bool target) => 1 - GetValue(target);
}

[PropertyChoiceTitle("Fixed (Exponential)")]
[PropertyChoiceInfo(IGapDepth.ExponentialInfo)]
[DoubleFieldDisplay("Value", "Gap Depth", 30, 0, 140, "dB")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Depth", 30, 0, 140, "dB")]
public sealed class FixedExponentialGapDepth : SimpleDoubleValueStore, IGapDepth
{
    public double GetDepth(bool target) => IGapDepth.FromDecibels(GetValue(target));
}

[PropertyChoiceTitle("Roving (Linear)")]
[PropertyChoiceInfo(IGapDepth.LinearInfo)]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Gap Depth Lower Bound", 0.125, 0, 1)]
[DoubleFieldDisplay("UpperBound", "Gap Depth Upper Bound", 0.875, 0, 1)]
[DoubleFieldDisplay("CentralValue", "Gap Depth Central Value", 0.5, 0, 1)]
[DoubleFieldDisplay("RovingRadius", "Gap Depth Roving Radius", 0.125, 0, 1)]
[DoubleFieldDisplay("RovingRadialFactor", "Gap Depth Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingLinearGapDepth : RandomizingDoubleProperty, IGapDepth
{
    public double GetDepth(bool target) => 1 - DoubleValue;
}

[PropertyChoiceTitle("Roving (Exponential)")]
[PropertyChoiceInfo(IGapDepth.ExponentialInfo)]
[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Gap Depth Lower Bound", 10, 0, 140, "dB")]
[DoubleFieldDisplay("UpperBound", "Gap Depth Upper Bound", 30, 0, 140, "dB")]
[DoubleFieldDisplay("CentralValue", "Gap Depth Central Value", 20, 0, 140, "dB")]
[DoubleFieldDisplay("RovingRadius", "Gap Depth Roving Radius", 10, 0, 140, "dB")]
[DoubleFieldDisplay("RovingRadialFactor", "Gap Depth Roving Radial Factor", 2, 1, 100000, "dB")]
public sealed class RovingExponentialGapDepth : RandomizingDoubleProperty, IGapDepth
{
    public double GetDepth(bool target) => IGapDepth.FromDecibels(DoubleValue);
}

[PropertyChoiceTitle("Controlled (Linear)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo(IGapDepth.LinearInfo)]
[DoubleFieldDisplay("BaseValue", "Base Gap Depth", 0.5, 0, 1)]
[DoubleFieldDisplay("StandardValue", "Standard Gap Depth", 1, 0, 1)]
[DoubleFieldDisplay("Min", "Minimum Gap Depth", 0, 0, 1)]
[DoubleFieldDisplay("Max", "Maximum Gap Depth", 1, 0, 1)]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Gap Depth", 1, 0, 1)]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 0.125, 0, 1)]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 10, 1, 100000)]
public sealed class ControlledLinearGapDepth : ControlledDoubleProperty, IGapDepth
{
    public double GetDepth(bool target) => 1 - GetValue(target);
}

[PropertyChoiceTitle("Controlled (Exponential)", "", ChoiceRenderingModifier.Controlled)]
[PropertyChoiceInfo(IGapDepth.ExponentialInfo)]
[DoubleFieldDisplay("BaseValue", "Base Gap Depth", 30, 0, 140, "dB")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Depth", 30, 0, 140, "dB")]
[DoubleFieldDisplay("Min", "Minimum Gap Depth", 0, 0, 140, "dB")]
[DoubleFieldDisplay("Max", "Maximum Gap Depth", 140, 0, 140, "dB")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Gap Depth", 0, 0, 140, "dB")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 140, "dB")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public sealed class ControlledExponentialGapDepth : ControlledDoubleProperty, IGapDepth
{
    public double GetDepth(bool target) => IGapDepth.FromDecibels(GetValue(target));
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("Gap Duration", "GapDuration")]
[PropertyGroupInfo("How long the sound is softer.")]
public interface IGapDuration : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetDuration(bool target);
}

[DoubleFieldDisplay("Value", "Gap Duration", 4, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Duration", 4, 0, 10000, "ms")]
public sealed class FixedGapDuration : SimpleDoubleValueStore, IGapDuration
{
    public double GetDuration(bool target) => GetValue(target) * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Gap Duration Lower Bound", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Gap Duration Upper Bound", 6, 0, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Gap Duration Central Value", 4, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Gap Duration Roving Radius", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("RovingRadialFactor", "Gap Duration Roving Radial Factor", 2, 1, 100000)]
public sealed class RovingGapDuration : RandomizingDoubleProperty, IGapDuration
{
    public double GetDuration(bool target) => DoubleValue * 0.001;
}

[DoubleFieldDisplay("BaseValue", "Base Gap Duration", 4, 0, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Duration", 4, 0, 10000, "ms")]
[DoubleFieldDisplay("Min", "Minimum Gap Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("Max", "Maximum Gap Duration", 20, 0, 10000, "ms")]
[DoubleFieldDisplay("ConvergenceValue", "Convergence Gap Duration", 0, 0, 10000, "ms")]
[DoubleFieldDisplay("BaseStepSize", "Base Step Size", 2, 0, 10000, "ms")]
[DoubleFieldDisplay("StepsToMajorFactor", "Steps To Major Factor", 10, 1, 100000)]
[DoubleFieldDisplay("BaseMajorFactor", "Base Major Factor", 2, 1, 100000)]
public sealed class ControlledGapDuration : ControlledDoubleProperty, IGapDuration
{
    public double GetDuration(bool target) => GetValue(target) * 0.001;
}

/// <summary>People enter milliseconds.</summary>
[PropertyGroupTitle("Gap Position", "GapPosition")]
[PropertyGroupInfo(
    "The temporal offset of the middle of the gap relative to the middle of the stimulus. Positive values delay the onset of the gap, moving "
    + "it later in the stimulus.")]
public interface IGapPosition : IPropertyGroup
{
    /// <summary>Seconds.</summary>
    double GetOffset(bool target);
}

[DoubleFieldDisplay("Value", "Gap Offset", 0, -10000, 10000, "ms")]
[DoubleFieldDisplay("StandardValue", "Standard Gap Offset", 0, -10000, 10000, "ms")]
public sealed class FixedGapPosition : SimpleDoubleValueStore, IGapPosition
{
    public double GetOffset(bool target) => GetValue(target) * 0.001;
}

[EnumDropdownDisplay("GenerationFrequency", "Generation Frequency", GenerationPhase.Trial, nameof(SetupMethods.GenFreq123))]
[DoubleFieldDisplay("LowerBound", "Gap Offset Lower Bound", -100, -10000, 10000, "ms")]
[DoubleFieldDisplay("UpperBound", "Gap Offset Upper Bound", 100, -10000, 10000, "ms")]
[DoubleFieldDisplay("CentralValue", "Gap Offset Central Value", 0, -10000, 10000, "ms")]
[DoubleFieldDisplay("RovingRadius", "Gap Offset Roving Radius", 100, 0, 10000, "ms")]
public sealed class RovingGapPosition : RandomizingLinearDoubleProperty, IGapPosition
{
    public double GetOffset(bool target) => DoubleValue * 0.001;
}
