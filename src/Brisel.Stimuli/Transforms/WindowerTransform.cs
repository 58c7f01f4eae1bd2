/*
 * Fades a sound in and out. WindowerTransform asks its IWindowingFunction for a ramp shape and for
 * the seconds of each fade, turns the seconds into samples at the rate of the stream and leaves
 * the fading to Window. RampedWindow holds the duration for the shapes that its subclasses name,
 * while RamplessWindow gives a fade of no length.
 */
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

[PropertyChoiceTitle("Windower")]
[PropertyChoiceInfo("Lets the sound fade in and out, so that it begins and ends without a click.")]
[FoundBy("ramp, gate, onset, offset, rise time, envelope")]
public sealed class WindowerTransform : TransformBase
{
    [PropertyGroupInfo("The ramping function applied to the beginning and end of the stimulus.")]
    [AppendSelection(
        typeof(HammingWindow), typeof(HannWindow), typeof(BlackmanHarrisWindow), typeof(SineWindow), typeof(TriangularWindow),
        typeof(SquareWindow))]
    public IWindowingFunction WindowingFunction { get; set; } = null!;

    /// <summary>
    /// Rounding up keeps a skirt above 0 at one sample or more: 1 ms at 44,100 Hz is 44.1 samples
    /// and becomes 45. A skirt of 0 stays at 0 samples.
    /// </summary>
    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) => inputStream.Window(
        WindowingFunction.GetWindowingFunction(),
        (int)Math.Ceiling(WindowingFunction.GetWindowSkirtDuration() * inputStream.SamplingRate));
}

/// <summary>How a sound fades in and out.</summary>
[PropertyGroupTitle("Windowing Function")]
[PropertyGroupInfo("How the sound fades in and out.")]
public interface IWindowingFunction : IPropertyGroup
{
    Windowing.Function GetWindowingFunction();

    /// <summary>Seconds that each fade takes.</summary>
    double GetWindowSkirtDuration();
}

/// <summary>
/// Each subclass fixes the shape through the constructor, so only the duration is left to set; 10
/// ms comes out as 0.01 s.
/// </summary>
[DoubleFieldDisplay("Value", "Window Skirt Duration", 10, 0, 10000, "ms")]
public abstract class RampedWindow(Windowing.Function function) : SimpleValueStore<double>, IWindowingFunction
{
    public Windowing.Function GetWindowingFunction() => function;

    public double GetWindowSkirtDuration() => Value * 0.001;
}

/// <summary>
/// At x = 0 this is 0.54 - 0.46 = 0.08, so the ramp starts at 8% of the full amplitude and not at
/// silence; at Pi it reaches 1.
/// </summary>
[PropertyChoiceTitle("Hamming")]
[PropertyChoiceInfo("Ramps shaped like 0.54 - 0.46 * Cos(x) for x = [0, Pi].")]
public sealed class HammingWindow() : RampedWindow(Windowing.Function.Hamming);

[PropertyChoiceTitle("Hann")]
[PropertyChoiceInfo("Ramps shaped like 0.5 - 0.5 * Cos(x) for x = [0, Pi].")]
public sealed class HannWindow() : RampedWindow(Windowing.Function.Hann);

[PropertyChoiceTitle("Blackman-Harris")]
[PropertyChoiceInfo("A four-term Blackman-Harris window shaped like a - b * Cos(x) + c * Cos(2x) - d * Cos(3x) for x = [0, Pi].")]
public sealed class BlackmanHarrisWindow() : RampedWindow(Windowing.Function.BlackmanHarris);

/// <summary>
/// Rises fastest at its start: midway it is at Sin(Pi/4), about 0.71, where the Hann ramp is at
/// 0.5.
/// </summary>
[PropertyChoiceTitle("Sine")]
[PropertyChoiceInfo("Ramps shaped like Sin(x) for x = [0, Pi/2].")]
public sealed class SineWindow() : RampedWindow(Windowing.Function.Sine);

[PropertyChoiceTitle("Triangular")]
[PropertyChoiceInfo("Linear ramps to full amplitude over the skirt duration.")]
public sealed class TriangularWindow() : RampedWindow(Windowing.Function.Linear);

/// <summary>
/// Shared by SquareWindow and NoWindow, which thus act alike, differ only in how they are presented
/// and have no duration to set.
/// </summary>
public abstract class RamplessWindow : StimulusPropertyGroup, IWindowingFunction
{
    public Windowing.Function GetWindowingFunction() => Windowing.Function.Square;

    public double GetWindowSkirtDuration() => 0;
}

[PropertyChoiceTitle("Square")]
[PropertyChoiceInfo("Effectively, no window is applied.")]
public sealed class SquareWindow : RamplessWindow;

/// <summary>The same as <see cref="SquareWindow"/>, where it is a choice of its own to have no window.</summary>
[PropertyChoiceTitle("None")]
[PropertyChoiceInfo("No window at all.")]
public sealed class NoWindow : RamplessWindow;
