using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>One run of an assessment: the sounds of its trials, its log and its results.</summary>
public sealed class Measurement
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
    private readonly double startTime;
    private readonly string name;

    /// <param name="assessment">A copy that belongs to this run, with the values that the battery's variables have now.</param>
    /// <param name="soundsInTrial">The most sounds that a trial has.</param>
    /// <param name="automated">Whether the program gives the answers. The log says so.</param>
    public Measurement(AssessmentInfo assessment, GlobalRuntimeContext scriptContext, int soundsInTrial, bool automated)
    {
        (this.assessment, this.scriptContext) = (assessment, scriptContext);
        sounds = assessment.Begin(scriptContext, soundsInTrial);
        startTime = Epoch.Time;
        name = assessment.GetFileName();
        log = LogManager.CreateNewAssessmentLogFile(
            name, assessment.TaskConfiguration.LogName, assessment.Serialize(), scriptContext.Serialize(),
            automated ? new() { ["Automated"] = true } : null);
    }

    public bool ShowsFeedback => assessment.TestingFeatures.GetDisplayFeedback();

    public bool ShowsParameters => assessment.TestingFeatures.GetDisplayParameters();

    /// <summary>Whether all sounds of the trial are built, or have failed to.</summary>
    public bool SoundsReady => sounds.AllSoundsReady;

    /// <inheritdoc cref="StimulusCollectionRenderer.BuildSet"/>
    public void BuildSounds(params IEnumerable<bool> isTarget) => sounds.BuildSet(isTarget);

    /// <summary>Begins to build one sound of the trial anew, with the values that it has now.</summary>
    public void RebuildSound(bool isTarget = true, int index = 0) => sounds.RebuildStimulus(isTarget, index);

    /// <summary>What makes a stimulus, and knows what was said in it.</summary>
    public T GetStimulus<T>() where T : SoundBase => sounds.GetRenderer<T>();

    /// <summary>A sound of the trial. When any of them couldn't be built, the reason is thrown: half a trial measures nothing.</summary>
    public IQuarlStream GetSound(int index) => sounds.GetClips().ToArray()[index];

    /// <inheritdoc cref="StimulusCollectionRenderer.GetRecord"/>
    public JsonObject DescribeSound(int index) => sounds.GetRecord(index);

    /// <summary>Writes down a trial, with the values that its sounds had.</summary>
    public void LogTrial<T>(LogRecord<T> kind, T trial) => log.Write(kind, trial, Values, assessment);

    /// <summary>Writes down what happens beside the trials.</summary>
    public void Log<T>(LogRecord<T> kind, T happening) => log.Write(kind, happening);

    /// <summary>The values that the procedure has chosen now, a line for each.</summary>
    public string DescribeParameters() => string.Join('\n', assessment.Templates.DescribeParameters());

    /// <summary>Hands the thresholds to the battery's variables while the task goes on.</summary>
    /// <returns>What each controlled parameter arrived at.</returns>
    public JsonArray HandOverThresholds() => assessment.PopulateOutputs(scriptContext);

    /// <summary>Hands the results to the battery and its log.</summary>
    /// <param name="additionalData">What the task wants to add to them.</param>
    /// <returns>What each controlled parameter arrived at.</returns>
    public JsonArray Finish(JsonObject? additionalData = null)
    {
        var thresholds = HandOverThresholds();
        LogManager.LogAssessment(name, startTime, thresholds, scriptContext.Serialize(), additionalData);
        PlayerData.Save();
        return thresholds;
    }

    public void End() => assessment.Cleanup();

    /// <summary>What the operator should know about sounds that couldn't be built; else empty.</summary>
    public string ErrorReport => sounds.ErrorReport;
}
