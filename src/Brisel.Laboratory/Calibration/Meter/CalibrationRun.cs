using Brisel.Shell;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Laboratory;

/// <summary>Why a calibration can't go on. The message is for the operator.</summary>
internal sealed class CalibrationException(string message) : Exception(message);

/// <summary>
/// Measures headphones with a meter, one earphone at a time: finds out how loud each sound has to be sent for each level, or checks what a
/// calibration has found out.
/// </summary>
/// <param name="frequencies">Of the tones and narrow noises, in Hz.</param>
/// <param name="tell">Takes what is being measured.</param>
internal sealed class CalibrationRun(
    QuarlClipPlayer player, SoundLevelMeter meter, IReadOnlyList<double> frequencies, Action<string> tell, CancellationToken cancel)
{
    /// <summary>Nothing is measured above this, in dB SPL: it spares the earphones.</summary>
    private const double HighestLevel = 100;

    /// <summary>dB HL.</summary>
    private const double FirstLevel = 100, LastLevel = 5, Stride = 5, CheckedLevel = 80;

    /// <summary>How far, in dB, a sound must lie above the room's noise to be told from it.</summary>
    private const double NoiseMargin = 5;

    /// <summary>How far, in dB, a sound may lie from what a loud one tells about the headphones.</summary>
    private const double MostDoubt = 6;

    /// <summary>How far below the loudest sound the headphones are tried out, in dB.</summary>
    private const double TrialAttenuation = 20;

    /// <summary>What the meter is tried out with, in Hz. There its weighting changes nothing.</summary>
    private const double PlainFrequency = 1000;

    private const int MostReadings = 3, MostRepetitions = 2;
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(120);
    private static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(200);

    /// <summary>What there is to measure at each ear, in its order. What the meter has no band for is left out.</summary>
    private readonly (MeasuredSound Kind, double Frequency)[] steps =
    [
        .. from kind in MeasuredSound.All
           from frequency in kind.IsBroadband ? [MeasuredSound.BroadbandFrequency] : frequencies.Where(frequency => MeterBand.Covers(meter.Bands, frequency))
           select (kind, frequency),
    ];

    /// <summary>How many seconds a sound takes at one ear, until it is known better.</summary>
    private const double UsualSeconds = 110;

    /// <summary>The only sound device that is measured, as the system calls it; empty until there is one.</summary>
    private string device = "";

    private int done;
    private double begun, secondsTaken;

    /// <summary>At any other volume, all levels would be wrong for ever. Without a sound device, they would count for every one.</summary>
    public static bool IsVolumeFull => Engine.Current.Sound.HeardVolume == 1;

    /// <summary>Whether the headphones that are measured are heard, and at full volume.</summary>
    private bool IsReady => IsVolumeFull && MeasuredDevice.Present == device;

    /// <summary>How much of the work on both earphones is done, from 0 to 1.</summary>
    public float Share { get; private set; }

    /// <summary>How many seconds the rest will take, going by what was done since the start.</summary>
    public double SecondsLeft => Math.Round(2 * steps.Length * (1 - Share)) * (done == 0 ? UsualSeconds : secondsTaken / done);

    /// <summary>The sounds that have no level at one ear at least.</summary>
    public IEnumerable<string> FindMissing(CalibrationProfile profile) =>
        from step in steps
        let left = step.Kind.GetMeasured(profile, step.Frequency, AudioChannel.Left).Count > 0
        let right = step.Kind.GetMeasured(profile, step.Frequency, AudioChannel.Right).Count > 0
        where !left || !right
        select step.Kind.Describe(step.Frequency) + (left ? " (right)" : right ? " (left)" : "");

    /// <summary>Whether an earphone was measured before.</summary>
    public bool IsDone(CalibrationProfile profile, AudioChannel ear) => FindUnmeasured(profile, ear).Length == 0;

    /// <summary>Measures what the calibration that is being made lacks.</summary>
    public async Task Calibrate(CalibrationProfile profile, AudioChannel ear)
    {
        device = profile.Device;
        var missing = FindUnmeasured(profile, ear);
        SetOff(steps.Length - missing.Length, ear);
        await Compare(await TryMeter(ear), ear);
        foreach (var (kind, frequency) in missing)
        {
            await Calibrate(profile, kind, frequency, ear);
            CountStep(ear);
        }
    }

    /// <summary>Plays each sound as the calibration in force has it, and notes which level the ear gets.</summary>
    public async Task Check(AudioChannel ear)
    {
        SetOff(0, ear);
        await TryMeter(ear);
        foreach (var (kind, frequency) in steps)
        {
            var level = Math.Min(CheckedLevel, Math.Floor(GetLevelHL(Source.Custom, frequency, HighestLevel)));
            tell($"Checking: {kind.Describe(frequency)}, {level} dB HL");
            var sound = await kind.Build(frequency, ear);
            var attenuation = kind.Estimate(Source.Custom, frequency, level, ear);
            if (attenuation >= sound.LeastAttenuation)
            {
                var heard = await Read(kind, frequency, sound, attenuation);
                var measured = GetLevelHL(Source.Custom, frequency, heard + await FindMissed(kind, frequency, sound, attenuation, heard));
                Log.Info($"{ear} {kind.Describe(frequency)}, {level}dB HL, expected attenuation {attenuation:0.0} dB -> {measured:0.0}dB HL");
                kind.StoreCheck(frequency, level, ear, attenuation, measured);
            }
            else
            {
                Log.Warning($"Skipping validation of {kind.Describe(frequency)}, {level}dB HL because it exceeds output");
            }
            CountStep(ear);
        }
    }

    /// <summary>A meter that hears the wrong ear, or takes one band for another, would make all sounds far too loud.</summary>
    /// <returns>What it shows for the tone that it was tried out with, in dB SPL.</returns>
    private async Task<double> TryMeter(AudioChannel ear)
    {
        tell("Trying out the sound level meter");
        var tone = await MeasuredSound.Tone.Build(PlainFrequency, ear);
        var silence = await Read(MeasuredSound.BroadbandNoise, PlainFrequency);
        var whole = await Read(MeasuredSound.BroadbandNoise, PlainFrequency, tone, TrialAttenuation);
        if (whole < silence + NoiseMargin)
        {
            throw new CalibrationException(
                $"The sound level meter doesn't hear the {ear.ToString().ToLowerInvariant()} earphone. Is it on the coupler, and the right channel of the meter chosen?");
        }

        var inBand = await Read(MeasuredSound.Tone, PlainFrequency, tone, TrialAttenuation);
        if (inBand > whole - NoiseMargin) return inBand;
        throw new CalibrationException(
            $"The sound level meter hears a tone of {PlainFrequency} Hz at {whole:0} dB SPL, but has only {inBand:0} in the band of that tone. "
            + "It mixes up its bands, and all levels would be wrong. Restart the meter, and begin again.");
    }

    /// <summary>Nothing else would tell that a meter reads too low, and makes all sounds too loud by as much.</summary>
    private async Task Compare(double shown, AudioChannel ear)
    {
        var (left, right) = Calibration.InForce;
        var expected = HasCalibrationProfile()
            ? GetLevelSPL(Source.Custom, PlainFrequency, CheckedLevel) + MeasuredSound.Tone.Estimate(Source.Custom, PlainFrequency, CheckedLevel, ear) - TrialAttenuation
            : (ear == AudioChannel.Left ? left : right) + RMSToDB(ConvertOscillatorAttenuationToRMS(TrialAttenuation) / Calibration.TargetRms);
        var louder = expected - shown;
        if (Math.Abs(louder) <= Calibration.MostDifference) return;
        var question = ModalDialog.Ask(
            "Does the sound level meter read right?",
            $"It shows {shown:0} dB SPL for a tone that has {expected:0} by the calibration in force. "
            + $"All sounds at the {ear.ToString().ToLowerInvariant()} ear would be {Math.Abs(louder):0} dB {(louder > 0 ? "louder" : "quieter")} than now.",
            "Cancel", "Yes", escape: ModalDialog.Response.A);
        if (await question.WaitAsync(cancel)) throw new OperationCanceledException();
    }

    /// <summary>
    /// How many dB of a sound its band of the meter misses: what lies near the edge of a band is heard by the next one as well.
    /// </summary>
    private async Task<double> FindMissed(MeasuredSound kind, double frequency, MeasuredSound.Playable sound, double attenuation, double heard)
    {
        if (kind.IsBroadband || MeterBand.FindNeighbor(meter.Bands, frequency) is not { } neighbor) return 0;
        var rest = await Read(MeasuredSound.Tone, neighbor.Frequency, sound, attenuation);
        return 10 * Math.Log10(1 + Math.Pow(10, (rest - heard) / 10));
    }

    /// <summary>
    /// What is still to be measured. A sound counts as measured when another one followed it; the very last may have been interrupted.
    /// </summary>
    private (MeasuredSound Kind, double Frequency)[] FindUnmeasured(CalibrationProfile profile, AudioChannel ear)
    {
        var measured = Array.ConvertAll(steps, step => step.Kind.GetMeasured(profile, step.Frequency, ear));
        var last = ear == AudioChannel.Left && HasLevels(profile, AudioChannel.Right) ? -1 : Array.FindLastIndex(measured, levels => levels.Count > 0);
        return [.. steps.Where((_, i) => measured[i].Count == 0 || i == last && !measured[i].ContainsKey(LastLevel))];
    }

    private async Task Calibrate(CalibrationProfile profile, MeasuredSound kind, double frequency, AudioChannel ear)
    {
        var name = kind.Describe(frequency);
        tell($"Preparing: {name}");
        var sound = await kind.Build(frequency, ear);
        tell($"Listening to the room: {name}");
        var noise = await Read(kind, frequency);
        tell($"Trying out: {name}");
        var loud = await Read(kind, frequency, sound, TrialAttenuation);
        if (loud < noise + NoiseMargin)
        {
            Log.Warning($"Skipping {ear} {name}: a loud sound has {loud:0.0} dB SPL, and silence {noise:0.0}.");
            return;
        }

        var missed = await FindMissed(kind, frequency, sound, TrialAttenuation, loud);
        noise += missed;
        var fullLevel = loud + missed + TrialAttenuation;
        var measured = kind.GetMeasured(profile, frequency, ear);
        for (var level = FirstLevel; level >= LastLevel; level -= Stride)
        {
            if (measured.ContainsKey(level)) continue;
            // The room may have been noisy for a moment only.
            if (noise > TargetOf(level) - NoiseMargin) noise = Math.Min(noise, await Read(kind, frequency) + missed);
            if (noise > TargetOf(level) - NoiseMargin) break;
            await Measure(level, kind.Estimate(Source.Results, frequency, level, ear));
        }

        // Headphones are straight: 5 dB more takes 5 dB more. What lies off that line was measured while the room was noisy.
        for (var repetition = 0; repetition <= MostRepetitions; repetition++)
        {
            measured = kind.GetMeasured(profile, frequency, ear);
            if (measured.Count == 0) return;
            double[] line = [.. measured.Select(point => point.Value + TargetOf(point.Key)).Order()];
            var middle = line[line.Length / 2];
            foreach (var (level, attenuation) in measured)
            {
                var error = attenuation + TargetOf(level) - middle;
                if (Math.Abs(error) <= GetCalibrationErrorThreshold()) continue;
                if (repetition < MostRepetitions) await Measure(level, middle - TargetOf(level));
                // A noise that lasts makes faint sounds too soft. The levels beside them tell better.
                else if (error > 0) kind.Store(frequency, level, ear, double.NaN);
            }
        }

        double TargetOf(double level) => GetLevelSPL(Source.Results, frequency, level);

        async Task Measure(double level, double attenuation)
        {
            var (target, tolerance, started) = (TargetOf(level), kind.GetTolerance(frequency), Time.Provider.GetTimestamp());
            // Nothing is louder than the limit, or clipped, whatever the meter says.
            var least = Math.Max(sound.LeastAttenuation, fullLevel - HighestLevel);
            if (fullLevel - target < least)
            {
                Log.Info($"Skipping {ear} {name}, {level}dB HL: Out Of Range ({noise:0.0}, {fullLevel - least:0.0})");
                return;
            }

            tell($"Measuring: {name}, {level} dB HL");
            while (Time.Provider.GetElapsedTime(started) < Patience)
            {
                // What the room adds must not lead far from what the loud sound has told.
                var expected = fullLevel - target;
                attenuation = double.IsNaN(attenuation) ? expected : Math.Clamp(attenuation, Math.Max(expected - MostDoubt, least), expected + MostDoubt);
                var reading = await Read(kind, frequency, sound, attenuation) + missed;
                if (reading >= target / tolerance && reading <= target * tolerance)
                {
                    Log.Info($"{ear} {name}, {level}dB HL -> attenuation = {attenuation:0.0}");
                    kind.Store(frequency, level, ear, attenuation);
                    return;
                }
                attenuation += reading - target;
            }
            Log.Warning($"Skipping calibration of {name}, {level}dB HL because it failed to converge");
        }
    }

    /// <summary>Reads the meter while a sound plays, or none. A reading that failed is repeated.</summary>
    private async Task<double> Read(MeasuredSound kind, double frequency, MeasuredSound.Playable? sound = null, double attenuation = 0)
    {
        for (var failures = 0; failures < MostReadings;)
        {
            await WaitForHeadphones();
            // Somebody may put the headphones on as soon as the work is cancelled.
            cancel.ThrowIfCancellationRequested();
            if (sound is not null) await sound.Play(player, attenuation);
            var reading = kind.Read(meter, frequency, cancel);
            var (wasReady, wasMoving) = await Watch(reading);
            var level = await reading;
            var wasHeard = sound is null || wasMoving && player.IsPlaying;
            player.Stop();
            await Task.Delay(Pause, Time.Provider, cancel);
            if (!wasReady || !IsReady) continue;
            if (wasHeard && !double.IsNaN(level)) return level;
            failures++;
        }
        throw new CalibrationException("Failed to receive measurement from SLM");
    }

    /// <summary>A reading is a mean over seconds. Headphones that were silent for one of them would seem to be far too soft.</summary>
    /// <returns>Whether they were there all the time, and whether their device never stood still.</returns>
    private async Task<(bool IsReady, bool IsMoving)> Watch(Task reading)
    {
        var (isReady, isMoving) = (true, true);
        while (!reading.IsCompleted)
        {
            await Task.WhenAny(reading, Task.Delay(Pause, Time.Provider));
            isReady &= IsReady;
            isMoving &= Engine.Current.Sound.Standstill == 0;
        }
        return (isReady, isMoving);
    }

    private async Task WaitForHeadphones()
    {
        while (true)
        {
            if (device == "") device = MeasuredDevice.Present;
            if (IsReady) return;
            var need = device == "" ? "Connect the headphones"
                : MeasuredDevice.Present == device ? "Set the volume of this device to exactly 100 %"
                : $"Connect \"{device}\" again, or choose it in the sound settings of this computer";
            tell($"{need}. Then the measuring goes on.");
            await Task.Delay(TimeSpan.FromSeconds(1), Time.Provider, cancel);
        }
    }

    private bool HasLevels(CalibrationProfile profile, AudioChannel ear) =>
        steps.Any(step => step.Kind.GetMeasured(profile, step.Frequency, ear).Count > 0);

    private void SetOff(int doneBefore, AudioChannel ear)
    {
        (done, begun) = (0, Time.Real);
        Share = (doneBefore + (ear == AudioChannel.Right ? steps.Length : 0)) / (2f * steps.Length);
    }

    private void CountStep(AudioChannel ear)
    {
        done++;
        Share += 0.5f / steps.Length;
        secondsTaken = Time.Real - begun;
    }
}
