using Quarl.Audio.Audiometry;
using Quarl.Host;

namespace Quarl.Audio;

/// <summary>What one ear gets of the oscillator. The attenuation is in dB.</summary>
public sealed record OscillatorStimulus(double Attenuation, bool Pulsing);

/// <summary>A tone of the Pod's own oscillator, steady or pulsed. Times are in milliseconds; those of a steady tone's pulses are -1.</summary>
public sealed record OscillatorPresentation(
    double Frequency, double DurationMS, int PulsePresentTimeMS, int PulseMuteTimeMS,
    OscillatorStimulus? LeftStimulus, OscillatorStimulus? RightStimulus)
{
    /// <summary>The silence before and after the tone, which belongs to it.</summary>
    public double LeadMS { get; init; }

    /// <inheritdoc cref="LeadMS"/>
    public double TrailMS { get; init; }

    public bool IsSilent => LeftStimulus is null && RightStimulus is null;

    /// <summary>The ears that hear something.</summary>
    public AudioChannel TargetChannel => (LeftStimulus, RightStimulus) switch
    {
        (not null, not null) => AudioChannel.Both,
        (not null, null) => AudioChannel.Left,
        (null, not null) => AudioChannel.Right,
        _ => throw new InvalidOperationException("OscillatorPresentation Left and Right stimulus were both null."),
    };

    /// <summary>Puts a presentation together: first its duration, then the levels.</summary>
    public sealed class Builder(double frequency)
    {
        private double durationMS;
        private int pulsePresentTimeMS = -1;
        private int pulseMuteTimeMS = -1;
        private bool pulsing;
        private OscillatorStimulus? leftStimulus;
        private OscillatorStimulus? rightStimulus;

        /// <summary>The nearest pulse time that the Pod can keep.</summary>
        public static int FixPulseTimeMS(int pulseTimeMS) => 10 * Math.Clamp((int)Math.Round(pulseTimeMS / 10.0), 20, 1000);

        public Builder DurationMS(double durationMS)
        {
            (this.durationMS, pulsing) = (durationMS, false);
            return this;
        }

        public Builder Pulse(int pulsePresentTimeMS, int pulseMuteTimeMS, int pulseCount)
        {
            this.pulsePresentTimeMS = FixPulseTimeMS(pulsePresentTimeMS);
            this.pulseMuteTimeMS = FixPulseTimeMS(pulseMuteTimeMS);
            durationMS = pulseCount * this.pulsePresentTimeMS + (pulseCount - 1) * this.pulseMuteTimeMS;
            pulsing = true;
            return this;
        }

        /// <summary>Sets the level in dB HL. One that the oscillator doesn't reach is refused: it would sound quieter than the log says.</summary>
        /// <param name="safetyLimit">Refuses more than 90 dB HL.</param>
        public Builder LevelHL(AudioChannel channel, double levelHL, bool safetyLimit = true)
        {
            ScalingFactors.RequireSafe(levelHL, "dB HL", safetyLimit);
            return Set(channel, ear =>
            {
                var attenuation = AudiometricCalibration.GetOscillatorAttenuation(levelHL, frequency, ear) switch
                {
                    >= 0 and var reached => reached,
                    < 0 and var missing => throw new StreamCompositionException(
                        $"Unable to play {levelHL} dB HL: the Pod reaches {levelHL + missing:0.0} dB HL ({ear}).", -missing),
                    _ => throw new StreamCompositionException(
                        $"Unable to play {levelHL} dB HL: the calibration has no such level for the Pod ({ear}). Calibrate it again."),
                };
                ScalingFactors.RequireSafe(FindKnownLevel(attenuation, ear), "dB SPL", safetyLimit);
                return attenuation;
            });
        }

        /// <summary>By how many dB a level in dB HL is too much for the limit or the oscillator; not above 0 where it can be played.</summary>
        public double FindExcess(AudioChannel channel, double levelHL, bool safetyLimit)
        {
            var excess = ScalingFactors.FindExcess(levelHL, safetyLimit);
            // Only the run will tell the frequency.
            if (frequency == 0) return excess;
            foreach (var ear in channel == AudioChannel.Both ? [AudioChannel.Left, AudioChannel.Right] : (AudioChannel[])[channel])
            {
                var attenuation = AudiometricCalibration.GetOscillatorAttenuation(levelHL, frequency, ear);
                excess = double.MaxNumber(excess, -attenuation);
                excess = double.MaxNumber(excess, ScalingFactors.FindExcess(FindKnownLevel(attenuation, ear), safetyLimit));
            }
            return excess;
        }

        public Builder Attenuation(AudioChannel channel, double attenuation) => Set(channel, _ => attenuation);

        public OscillatorPresentation Build() =>
            new(frequency, durationMS, pulsePresentTimeMS, pulseMuteTimeMS, leftStimulus, rightStimulus);

        /// <summary>
        /// Where a hearing level is only nominal, these headphones may still be known to be louder than usual ones. In dB SPL; not a number
        /// where the hearing level itself tells.
        /// </summary>
        private static double FindKnownLevel(double attenuation, AudioChannel ear)
        {
            if (!AudiometricCalibration.HasOnlyNominalLevels(AudiometricCalibration.Source.Custom)) return double.NaN;
            var rms = AudiometricCalibration.ConvertOscillatorAttenuationToRMS(attenuation);
            return ear == AudioChannel.Left ? Calibration.GetLouderLevel(rms, 0) : Calibration.GetLouderLevel(0, rms);
        }

        private Builder Set(AudioChannel channel, Func<AudioChannel, double> attenuationOf)
        {
            if (durationMS == 0) Log.Error("Must call DurationMS or Pulse before setting the left/right channel levels.");
            if (channel != AudioChannel.Right) leftStimulus = new(attenuationOf(AudioChannel.Left), pulsing);
            if (channel != AudioChannel.Left) rightStimulus = new(attenuationOf(AudioChannel.Right), pulsing);
            return this;
        }
    }
}
