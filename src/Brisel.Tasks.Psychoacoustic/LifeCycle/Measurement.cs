using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Data;
using Quarl.IO;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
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
    /// <param name="guessRate">How often somebody who hears nothing is right.</param>
    public Measurement(AssessmentInfo assessment, GlobalRuntimeContext scriptContext, int soundsInTrial, double guessRate)
    {
        (this.assessment, this.scriptContext) = (assessment, scriptContext);
        sounds = assessment.StimulusCollection.ConstructSound(soundsInTrial);
        assessment.InitializeScripts(scriptContext);
        InitializeAlgorithm(guessRate);
        assessment.InitializeAssessment();
        startTime = Epoch.Time;
        name = GetLogName(assessment);
        log = LogManager.CreateNewAssessmentLogFile(
            name, assessment.TaskConfiguration.LogName, assessment.Serialize(), scriptContext.Serialize());
    }

    /// <summary>Whether all sounds of the trial are built, or have failed to.</summary>
    public bool SoundsReady => sounds.AllSoundsReady;

    /// <inheritdoc cref="StimulusCollectionRenderer.BuildSet"/>
    public void BuildSounds(params IEnumerable<bool> isTarget) => sounds.BuildSet(isTarget);

    /// <summary>A sound of the trial. When any of them couldn't be built, the reason is thrown: half a trial measures nothing.</summary>
    public IQuarlStream GetSound(int index) => sounds.GetClips().ToArray()[index];

    /// <inheritdoc cref="StimulusCollectionRenderer.GetRecord"/>
    public JsonObject DescribeSound(int index) => sounds.GetRecord(index);

    /// <summary>Writes down a trial, with the values that its sounds had.</summary>
    public void LogTrial<T>(LogRecord<T> kind, T trial) => log.Write(kind, trial, Values, assessment);

    /// <summary>The values that the procedure has chosen now, a line for each.</summary>
    public string DescribeParameters() => assessment.GetControlledParameterDisplay();

    /// <summary>Hands the results to the battery and its log.</summary>
    /// <param name="additionalData">What the task wants to add to them.</param>
    public void Finish(JsonObject? additionalData = null)
    {
        var thresholds = assessment.PopulateOutputs(scriptContext);
        LogManager.LogAssessment(name, startTime, thresholds, scriptContext.Serialize(), additionalData);
        PlayerData.Save();
    }

    public void End() => assessment.Cleanup();

    /// <summary>What to tell the operator about a failure; null when the sounds aren't to blame for it.</summary>
    public string? DescribeStimulusError(Exception failure) =>
        sounds.ErrorReport is { Length: > 0 } report ? report
        : failure is StreamCompositionException or ParameterizedCompositionException ? failure.Message
        : null;

    private static string GetLogName(AssessmentInfo assessment)
    {
        var name = assessment.Name;
        if (name.Length == 0) name = "Custom_" + string.Join('_', assessment.StimulusCollection.Stimuli.Select(stimulus => stimulus.ItemTitle));
        return FilePath.SanitizeForFilename(name, ' ', "CustomAssessment");
    }

    private void InitializeAlgorithm(double guessRate)
    {
        switch (assessment.TaskConfiguration.GetAlgorithm())
        {
            case IBinaryOutcomeAlgorithm algorithm:
                algorithm.Initialize(guessRate);
                break;
            case IResponseCollectionAlgorithm algorithm:
                algorithm.Initialize();
                break;
        }
    }
}
