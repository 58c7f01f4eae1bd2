/*
 * Runs the trials of a pod stage: it makes the tones, hands them to the player and writes the
 * logs. BuildSounds prepares the stage once per trial and fills the sounds array through
 * RebuildSound; PrepareSound, GetSound and DescribeSound read the slots and need that to have
 * happened. Audible tones go to the player as oscillator settings, silent ones as a stream of
 * silence. WriteTrial adds the stage's values to each trial.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Parameters;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>One run of a task whose tones come from the sound box itself.</summary>
internal sealed class PodMeasurement : Measurement
{
    private static readonly LogRecord<PodStageInfo> Values =
        new("Hearing tasks", "The logs `PodYesNoTask`, `PodOpenIntervalTask` and `PodCustomSelectionTask`, whose tones a sound box makes, have the same trials. Each ends with:")
        {
            { "CurrentTime", "ms since 1970", "When the trial was written down; after a missing answer, when the time for it was over.", _ => Epoch.Time },
            { "Parameters", "The values that the procedure had chosen for the trial.", stage => stage.Templates.GetLoggedParameters() },
        };

    private static readonly LogRecord<OscillatorPresentation> Sound = new("Hearing tasks", "In the logs of these three, `Sound` holds:")
    {
        { "Frequency", "Hz", "The tone's frequency.", tone => tone.Frequency },
        { "DurationMS", "ms", "How long it was.", tone => tone.DurationMS },
        {
            "LeftAttenuation", "dB", "How much softer the tone was for the left ear than the loudest that the sound box can make; `null` if that ear heard none.",
            tone => tone.LeftStimulus?.Attenuation
        },
        { "RightAttenuation", "dB", "The same for the right ear.", tone => tone.RightStimulus?.Attenuation },
    };

    private readonly PodStageInfo stage;
    private readonly GlobalRuntimeContext scriptContext;
    private readonly GeneralBriselLog log;
    /// <summary>
    /// One slot for each sound of a trial, null until RebuildSound first fills it; later trials
    /// overwrite it.
    /// </summary>
    private readonly OscillatorPresentation?[] sounds;

    /// <inheritdoc cref="AssessmentMeasurement(AssessmentInfo, GlobalRuntimeContext, int, bool)"/>
    public PodMeasurement(PodStageInfo stage, GlobalRuntimeContext scriptContext, int soundsInTrial, bool automated) : base(automated)
    {
        (this.stage, this.scriptContext) = (stage, scriptContext);
        sounds = new OscillatorPresentation?[soundsInTrial];
        // The log below is created after Begin, so it gets the stage and the context as Begin
        // leaves them.
        stage.Begin(scriptContext);
        log = LogManager.CreateGeneralLog(
            stage.GetSelectionSerializationName(), stage.Serialize(), scriptContext.Serialize(), DescribeAutomation());
    }

    protected override TemplateList Templates => stage.Templates;

    /// <summary>
    /// A level of 0 dB HL already counts as inaudible; the open-interval panel then gives no
    /// automatic answer.
    /// </summary>
    public override bool IsAudible => stage.OscillatorPresentation.PresentationLevel > 0;

    public override void BuildSounds(params IEnumerable<bool> isTarget)
    {
        // Runs once for all sounds of the trial. For the flags true and false, slot 0 then gets a
        // tone and slot 1 silence; more flags than slots throw.
        stage.PrepareTrial();
        foreach (var (index, target) in isTarget.Index()) RebuildSound(target, index);
    }

    /// <summary>What stands in the place of the tone in a catch trial is silence of its length.</summary>
    public override void RebuildSound(bool isTarget = true, int index = 0)
    {
        GenerationPhase.Interval.Begin(stage);
        var tone = Present();
        // The tone is made even for a catch trial, because its duration and padding give the
        // silence its length.
        sounds[index] = isTarget ? tone : tone with { LeftStimulus = null, RightStimulus = null };
    }

    public override Task PrepareSound(QuarlClipPlayer player, int index) => sounds[index] is { IsSilent: false } tone
        ? player.PrepareOscillatorAsync(tone)
        : player.PrepareStreamAsync(GetSound(index));

    public override IQuarlStream GetSound(int index)
    {
        // Padding and pulses add up: 100 + 2025 + 75 ms are 2.2 s. Even for an audible tone only
        // silence comes back, as the tone itself goes through PrepareOscillatorAsync.
        var silence = sounds[index]!;
        var seconds = (silence.LeadMS + silence.DurationMS + silence.TrailMS) / 1000;
        return new SilenceStream(2, (int)Math.Round(seconds * IQuarlStream.StandardRate));
    }

    public override T GetStimulus<T>() => throw new NotSupportedException("The sound box has no stimuli but its tones.");

    public override JsonObject DescribeSound(int index) => Sound.Of(sounds[index]!);

    public override void Log<T>(LogRecord<T> kind, T happening) => log.Write(kind, happening);

    protected override void WriteTrial<T>(LogRecord<T> kind, T trial) => log.Write(kind, trial, Values, stage);

    protected override void PopulateOutputs() => stage.PopulateOutputs(scriptContext);

    protected override void LogResults(JsonArray thresholds, JsonObject additionalData) =>
        LogManager.LogControlled(stage, StartTime, scriptContext, additionalData);

    /// <summary>The box may reach less at a frequency that was drawn just now. Then the level that the procedure leads gives way.</summary>
    private OscillatorPresentation Present()
    {
        // The exception filter itself has the level lowered, and the next round makes the tone
        // again. When the excess isn't above 0, or TrySoften returns false, the exception passes
        // on to the caller, which also ends the loop.
        while (true)
        {
            try
            {
                return stage.OscillatorPresentation.Present();
            }
            catch (StreamCompositionException failure) when (failure.Excess > 0 && ControlledLevel.TrySoften(stage, failure.Excess))
            {
            }
        }
    }
}
