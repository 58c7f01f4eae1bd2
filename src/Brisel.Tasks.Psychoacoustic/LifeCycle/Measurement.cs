using System.Runtime.ExceptionServices;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>One run of a hearing task: the sounds of its trials, its log and its results.</summary>
/// <param name="automated">Whether the program gives the answers. Log and results say so.</param>
public abstract class Measurement(bool automated)
{
    private JsonArray? thresholds;
    private JsonObject outcome = [];

    protected Moment StartTime { get; } = Epoch.Time;

    protected abstract TemplateList Templates { get; }

    /// <summary>Whether participants learn after each trial what was right.</summary>
    public virtual bool ShowsFeedback => false;

    /// <summary>Whether the values of a trial stand on the screen.</summary>
    public virtual bool ShowsParameters => false;

    /// <summary>Whether all sounds of the trial are built, or have failed to.</summary>
    public virtual bool SoundsReady => true;

    /// <summary>Whether a trial has been played to its end.</summary>
    public bool HasTrials { get; private set; }

    /// <summary>What the operator should know about sounds that couldn't be built; else empty.</summary>
    public virtual string ErrorReport => "";

    /// <inheritdoc cref="StimulusCollectionRenderer.BuildSet"/>
    public abstract void BuildSounds(params IEnumerable<bool> isTarget);

    /// <summary>Begins to build one sound of the trial anew, with the values that it has now.</summary>
    public abstract void RebuildSound(bool isTarget = true, int index = 0);

    /// <summary>Makes a sound of the trial ready to be played.</summary>
    public abstract Task PrepareSound(QuarlClipPlayer player, int index);

    /// <summary>A sound of the trial. When any of them couldn't be built, the reason is thrown: half a trial measures nothing.</summary>
    public abstract IQuarlStream GetSound(int index);

    /// <summary>What makes a stimulus, and knows what was said in it.</summary>
    public abstract T GetStimulus<T>() where T : SoundBase;

    /// <inheritdoc cref="StimulusCollectionRenderer.GetRecord"/>
    public abstract JsonObject DescribeSound(int index);

    /// <summary>Whether somebody with normal hearing would hear the sound of the trial.</summary>
    public virtual bool IsAudible => true;

    /// <summary>Writes down a trial, with the values that its sounds had.</summary>
    public void LogTrial<T>(LogRecord<T> kind, T trial)
    {
        HasTrials = true;
        WriteTrial(kind, trial);
    }

    /// <summary>Writes down what happens beside the trials.</summary>
    public abstract void Log<T>(LogRecord<T> kind, T happening);

    /// <summary>The values that the procedure has chosen now, a line for each.</summary>
    public virtual string DescribeParameters() => "";

    /// <summary>Says that nobody hears the sounds. The results say so, too, and have no thresholds.</summary>
    public void GoUnheard() => Templates.Procedure.GoUnheard();

    /// <summary>Hands the thresholds to the battery's variables. Trials that follow change nothing about them.</summary>
    /// <returns>What each controlled parameter arrived at.</returns>
    public JsonArray HandOverThresholds()
    {
        if (thresholds is not null) return thresholds;
        PopulateOutputs();
        outcome = Templates.Procedure.GetOutcomeMetaData();
        return thresholds = Templates.GetThresholds();
    }

    /// <summary>Hands the results to the battery and its log.</summary>
    /// <param name="additionalData">What the task wants to add to them.</param>
    /// <param name="isBrokenOff">Whether somebody has left the task. Unless its search was done, it has found nothing.</param>
    /// <returns>What each controlled parameter arrived at.</returns>
    public JsonArray Finish(JsonObject? additionalData = null, bool isBrokenOff = false)
    {
        if (isBrokenOff) Templates.Procedure.BreakOff();
        var thresholds = HandOverThresholds();
        foreach (var (name, value) in (additionalData ?? []).Concat(DescribeAutomation() ?? [])) outcome[name] = value?.DeepClone();
        LogResults(thresholds, outcome);
        PlayerData.Save();
        return thresholds;
    }

    /// <summary>Ends the run: nothing leads the sounds any more.</summary>
    public void End() => Templates.Unlink();

    protected abstract void WriteTrial<T>(LogRecord<T> kind, T trial);

    protected abstract void PopulateOutputs();

    /// <param name="additionalData">How the procedure ended, and what the task has to add.</param>
    protected abstract void LogResults(JsonArray thresholds, JsonObject additionalData);

    /// <summary>What must be said of a run without a participant.</summary>
    protected JsonObject? DescribeAutomation() => automated ? new() { ["Automated"] = true } : null;
}

/// <summary>One run of an assessment.</summary>
public sealed class AssessmentMeasurement : Measurement
{
    private static readonly LogRecord<AssessmentInfo> Values =
        new("Hearing tasks", "A hearing task's log has the name of its assessment. Each of its trials ends with this field.")
        {
            { "Parameters", "The values that the procedure had chosen for the trial's sounds.", assessment => assessment.GetLoggedParameters() },
        };

    private readonly AssessmentInfo assessment;
    private readonly GlobalRuntimeContext scriptContext;
    private readonly StimulusCollectionRenderer sounds;
    private readonly GeneralBriselLog log;
    private readonly string name;

    /// <summary>Whether a trial is prepared that isn't written down yet, and what went wrong with that.</summary>
    private bool isPrepared;
    private ExceptionDispatchInfo? failure;

    /// <summary>The device's, when the latest sound was taken to be heard. While it is heard, no other volume would do.</summary>
    private float volume;

    /// <param name="assessment">A copy that belongs to this run, with the values that the battery's variables have now.</param>
    /// <param name="soundsInTrial">The most sounds that a trial has.</param>
    /// <param name="automated">Whether the program gives the answers.</param>
    public AssessmentMeasurement(AssessmentInfo assessment, GlobalRuntimeContext scriptContext, int soundsInTrial, bool automated) : base(automated)
    {
        (this.assessment, this.scriptContext) = (assessment, scriptContext);
        sounds = assessment.Begin(scriptContext, soundsInTrial);
        name = assessment.GetFileName();
        log = LogManager.CreateNewAssessmentLogFile(
            name, assessment.TaskConfiguration.LogName, assessment.Serialize(), scriptContext.Serialize(), DescribeAutomation());
    }

    protected override TemplateList Templates => assessment.Templates;

    public override bool ShowsFeedback => assessment.TestingFeatures.GetDisplayFeedback();

    public override bool ShowsParameters => assessment.TestingFeatures.GetDisplayParameters();

    public override bool SoundsReady => failure is not null || sounds.AllSoundsReady;

    public override string ErrorReport => sounds.ErrorReport;

    /// <remarks>
    /// After the last trial another one is prepared, before the procedure is asked whether it is done. A script may have no files left for
    /// that one, so a failure counts only when the sounds are to be heard.
    /// </remarks>
    public override void BuildSounds(params IEnumerable<bool> isTarget)
    {
        if (isPrepared)
        {
            if (failure is null) sounds.RebuildSet(isTarget);
            return;
        }

        isPrepared = true;
        try
        {
            sounds.BuildSet(isTarget);
        }
        catch (Exception caught)
        {
            failure = ExceptionDispatchInfo.Capture(caught);
        }
    }

    public override void RebuildSound(bool isTarget = true, int index = 0) => sounds.RebuildStimulus(isTarget, index);

    public override Task PrepareSound(QuarlClipPlayer player, int index)
    {
        var sound = GetSound(index);
        sound.Reset();
        return player.PrepareStreamAsync(sound);
    }

    public override IQuarlStream GetSound(int index)
    {
        failure?.Throw();
        volume = Engine.Current.Sound.HeardVolume;
        return sounds.GetClips().ToArray()[index];
    }

    public override T GetStimulus<T>() => sounds.GetRenderer<T>();

    public override JsonObject DescribeSound(int index)
    {
        var record = sounds.GetRecord(index);
        record["Volume"] = volume;
        return record;
    }

    public override void Log<T>(LogRecord<T> kind, T happening) => log.Write(kind, happening);

    public override string DescribeParameters() => string.Join('\n', assessment.Templates.DescribeParameters());

    protected override void WriteTrial<T>(LogRecord<T> kind, T trial)
    {
        isPrepared = false;
        log.Write(kind, trial, Values, assessment);
    }

    protected override void PopulateOutputs()
    {
        assessment.PopulateOutputs(scriptContext);
        if (!HasTrials) assessment.Templates.ForEach(template => template.IsMeasured = false);
    }

    protected override void LogResults(JsonArray thresholds, JsonObject additionalData) =>
        LogManager.LogAssessment(name, StartTime, thresholds, scriptContext, additionalData);
}
