using Quarl.Host;

namespace Brisel.Tasks.Vision;

/// <summary>Ways in which what is seen changes over time.</summary>
public static class StimulusAnimations
{
    /// <summary>Changes the contrast by the same factor in the same time, as the eye takes it.</summary>
    /// <param name="from">Where it begins; without one, at what is shown.</param>
    public static Tween ExerpStimulusContrast(this Gabor gabor, double to, double seconds, double? from = null)
    {
        var start = from ?? gabor.Contrast;
        return gabor.Animate(seconds, share => gabor.Contrast = Math.Pow(start, 1 - share) * Math.Pow(to, share)).With(Ease.Linear);
    }

    /// <summary>Moves the contrast to its own multiple and so much more, within limits.</summary>
    public static Tween LerpStimulusContrastDelta(this Gabor gabor, double delta, double ratio, double highest, double lowest, double seconds)
    {
        var start = Math.Clamp(gabor.Contrast, lowest, highest);
        var end = Math.Clamp(start * ratio + delta, lowest, highest);
        return gabor.Animate(seconds, share => gabor.Contrast = double.Lerp(start, end, share)).With(Ease.Linear);
    }

    /// <summary>Turns light stripes into dark ones and back, without end.</summary>
    /// <param name="interval">In seconds.</param>
    public static Routine PulseStimulusOffset(this Gabor gabor, double interval)
    {
        return gabor.Run(Steps());

        IEnumerator<Wait?> Steps()
        {
            while (true)
            {
                yield return Wait.Seconds(interval);
                if (gabor.Shown is { } shown) gabor.Show(shown with { Phase = shown.Phase + (shown.Phase >= 0 ? -0.5 : 0.5) });
            }
        }
    }

    /// <summary>Lets an image come and go, without end.</summary>
    /// <param name="period">In seconds.</param>
    /// <param name="phase">Where it begins, in radians: at 0 it can't be seen, at π it can.</param>
    public static Tween OscillateImageAlpha(this Graphic image, double period, double phase = 0)
    {
        var oscillation = image.Animate(
            period, share => image.Tint = image.Tint.WithAlpha((float)(0.5 - 0.5 * Math.Cos(2 * Math.PI * share + phase))));
        oscillation.Repeats = 0;
        return oscillation.With(Ease.Linear);
    }
}
