namespace Quarl.Audio.Synthesis;

/// <summary>A note that can be let go.</summary>
public interface IADSR
{
    /// <summary>Lets the note fade; an immediate release ends it within 10 ms, and can't be taken back.</summary>
    void TriggerRelease(bool immediate = false);
}

/// <summary>
/// How loud a note is from one sample to the next: it rises to 1, falls to where it is held, and fades when it is let go, each
/// by the same factor for every sample.
/// </summary>
internal sealed class AdsrCurve : IADSR
{
    /// <summary>Where a note begins, and where it is over.</summary>
    private const double Cutoff = 1e-6;

    private const double ImmediateDecayTime = 0.01;

    private enum Stage { AttackUp, AttackDown, Sustain, Released, ImmediateRelease }

    private readonly double sustainAmplitude;

    /// <summary>For each stage, the samples before its end and the factor from one to the next.</summary>
    private readonly int[] ends;
    private readonly double[] rates;
    private Stage stage;
    private int position;
    private double level = Cutoff;

    /// <param name="samplingRate">Samples a second; all times are in seconds.</param>
    /// <param name="timeToPeak">How long it rises.</param>
    /// <param name="timeToSustain">How long it then falls to <paramref name="sustainAmplitude"/>.</param>
    /// <param name="timeToRelease">How long it is held; without end when it waits to be let go.</param>
    /// <param name="sustainAmplitude">The level from which it is held.</param>
    /// <param name="sustainDecayTime">The time constant by which it fades while it is held.</param>
    /// <param name="releaseDecayTime">The time constant by which it fades when it is let go.</param>
    public AdsrCurve(
        double samplingRate, double timeToPeak, double timeToSustain, double timeToRelease, double sustainAmplitude, double sustainDecayTime,
        double releaseDecayTime)
    {
        this.sustainAmplitude = sustainAmplitude;
        var up = (int)(samplingRate * timeToPeak);
        var down = (int)(samplingRate * timeToSustain);
        var held = Math.Min(int.MaxValue, (long)up + down + (int)(samplingRate * timeToRelease));
        ends = [up, up + down, (int)held, int.MaxValue, int.MaxValue];
        rates =
        [
            Math.Pow(1 / Cutoff, 1.0 / up),
            Math.Pow(sustainAmplitude, 1.0 / down),
            Math.Exp(-1.0 / (int)(samplingRate * sustainDecayTime)),
            Math.Exp(-1.0 / (int)(samplingRate * releaseDecayTime)),
            Math.Pow(Cutoff, 1 / (samplingRate * ImmediateDecayTime)),
        ];
    }

    /// <summary>Samples until the note is over if nobody lets it go by hand.</summary>
    public int Length
    {
        get
        {
            var held = ends[(int)Stage.AttackDown] + Fading(sustainAmplitude, Stage.Sustain);
            var release = ends[(int)Stage.Sustain];
            if (held <= release) return (int)held;
            var remaining = sustainAmplitude * Math.Pow(rates[(int)Stage.Sustain], release - ends[(int)Stage.AttackDown]);
            return (int)(release + Fading(remaining, Stage.Released));
        }
    }

    /// <summary>Whether the note can no longer be heard.</summary>
    public bool IsOver => level < Cutoff;

    /// <summary>The level of the next sample.</summary>
    public double Next()
    {
        while (position >= ends[(int)stage]) EnterNextStage();
        position++;
        return level *= rates[(int)stage];
    }

    public void TriggerRelease(bool immediate = false)
    {
        if (immediate) stage = Stage.ImmediateRelease;
        else if (stage != Stage.ImmediateRelease) stage = Stage.Released;
    }

    /// <summary>Goes to a sample as if the note had not been let go by hand.</summary>
    public void Seek(int position)
    {
        (this.position, stage, level) = (0, Stage.AttackUp, Cutoff);
        while (position >= ends[(int)stage])
        {
            level *= Math.Pow(rates[(int)stage], ends[(int)stage] - this.position);
            this.position = ends[(int)stage];
            EnterNextStage();
        }

        level *= Math.Pow(rates[(int)stage], position - this.position);
        this.position = position;
    }

    /// <summary>Samples that it takes to fade from a level.</summary>
    private double Fading(double from, Stage stage) =>
        from <= Cutoff ? 0 : Math.Ceiling(Math.Log(Cutoff / from) / Math.Log(rates[(int)stage]));

    private void EnterNextStage()
    {
        stage++;
        if (stage == Stage.AttackDown) level = 1;
        if (stage == Stage.Sustain) level = sustainAmplitude;
    }
}
