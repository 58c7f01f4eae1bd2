using System.Text.Json.Nodes;
using Brisel.Stimuli.Transforms;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Stimuli;

/// <summary>
/// A hearing task as researchers define it: what is done, with which procedure, and which sounds it plays. A task runs with a
/// <see cref="Clone"/>, so that no run changes the stored assessment.
/// </summary>
/// <remarks>
/// A run takes these steps: <c>Clone</c>, <c>InitializeParameters</c>, <see cref="Begin"/>; then its trials; then
/// <see cref="PopulateOutputs"/> and <see cref="TemplateList.Unlink"/>.
/// </remarks>
[TaskGroupTerminator]
[PropertyGroupTitle("Assessment")]
[PropertyChoiceTitle("Custom")]
public sealed class AssessmentInfo : CommonPropertyGroup, IVerifiedGroup, IControlledTask
{
    public AssessmentInfo() => Templates = new(this, () => TaskConfiguration.GetAlgorithm());

    /// <param name="standard">Whether it belongs to the assessments that come with the app, which can't be changed.</param>
    public AssessmentInfo(JsonObject data, bool standard) : this()
    {
        Deserialize(data);
        Standard = standard;
    }

    [StringFieldDisplay("Assessment Name")]
    [FieldInfo("What lists and logs call this hearing test.")]
    public string Name { get; set; } = "";

    [MultiLineStringFieldDisplay("Assessment Description")]
    [FieldInfo("For whoever looks for it later. Participants don't see it.")]
    public string Description { get; set; } = "";

    /// <summary>The program lists the tasks.</summary>
    [AppendSelection]
    public ITaskConfiguration TaskConfiguration { get; set; } = null!;

    [AppendSelection(typeof(TestingFeatures))]
    public ITestingFeatures TestingFeatures { get; set; } = null!;

    [AppendSelection(typeof(StimulusCollection))]
    [PropertyGroupInfo("The sounds, which play at the same time.")]
    public StimulusCollection StimulusCollection { get; set; } = null!;

    [AppendSelection(typeof(NoStagePrecursor), typeof(BooleanConditionalStagePrecursor), typeof(ScriptConditionalStagePrecursor))]
    [OverrideDefaultOrdering(2000)]
    [KeySearchTerminator]
    public IStagePrecursor StagePrecursor { get; set; } = null!;

    /// <summary>How each controlled parameter of the stimuli follows the procedure.</summary>
    [PropertyGroupList("Templates", autoSerialize: false)]
    public TemplateList Templates { get; }

    public double GuessRate => TaskConfiguration.GuessRate;

    public bool Standard { get; set; }

    /// <summary>The file that the assessment was read from, or empty.</summary>
    public string FilePath { get; set; } = "";

    public override JsonObject Serialize()
    {
        var data = base.Serialize();
        data["Templates"] = Templates.Serialize();
        return data;
    }

    public override void Deserialize(JsonObject data)
    {
        base.Deserialize(data);
        this.BuildPartialPropertyGroup();
        Templates.Deserialize(data["Templates"]);
    }

    /// <remarks>Whoever begins a test adds its sounds first. Procedures have nothing to lead before that.</remarks>
    public SettingsFault? FindFault() => Templates.FindFault()
        ?? (StimulusCollection.Stimuli.Count == 0 ? new("There is nothing to hear yet. Add a sound on the page \"Stimulus\".") { LetsRun = true } : null);

    /// <summary>A copy that belongs to no stage and to no file.</summary>
    public AssessmentInfo Clone() => new(Serialize(), standard: false);

    /// <summary>
    /// The assessment, or a copy in which a level of 50 dB SPL is set wherever nothing sets one: sounds at whatever level they are made
    /// would hurt. The battery's variables count, since they can switch a regulator off.
    /// </summary>
    public AssessmentInfo WithLevelRegulation(GlobalRuntimeContext scriptContext)
    {
        var copy = Clone();
        copy.InitializeParameters(scriptContext);
        var (target, standard) = (copy.HasLevelRegulation(target: true), copy.HasLevelRegulation(target: false));
        if (target && standard) return this;

        var transforms = copy.StimulusCollection.TransformCollection;
        var regulator = (LevelRegulatorTransform)PropertyGroupExtensions.Build(
            typeof(LevelRegulatorTransform), "Level Regulation", transforms, transforms.Transforms);
        (regulator.ApplyToTargetInterval, regulator.ApplyToStandardInterval) = (!target, !standard);
        return copy;
    }

    /// <summary>Whether every sound that the task can play has a known level.</summary>
    public bool HasLevelRegulation() => HasLevelRegulation(target: true) && HasLevelRegulation(target: false);

    /// <summary>The name under which files keep what comes of the assessment.</summary>
    public string GetFileName() => Quarl.IO.FilePath.SanitizeForFilename(
        Name.Length > 0 ? Name : "Custom_" + string.Join('_', StimulusCollection.Stimuli.Select(stimulus => stimulus.ItemTitle)),
        ' ', "CustomAssessment");

    /// <summary>Begins a run, and returns what builds the sounds of its trials.</summary>
    /// <param name="soundsInTrial">The most sounds that a trial has.</param>
    public StimulusCollectionRenderer Begin(GlobalRuntimeContext scriptContext, int soundsInTrial)
    {
        // The renderer draws the values for the whole task, and the procedure may begin with one of them.
        var renderer = StimulusCollection.ConstructSound(soundsInTrial);
        this.InitializeScripts(scriptContext);
        switch (TaskConfiguration.GetAlgorithm())
        {
            case IBinaryOutcomeAlgorithm algorithm:
                algorithm.Initialize(GuessRate);
                break;
            case IResponseCollectionAlgorithm algorithm:
                algorithm.Initialize();
                break;
        }
        InitializeAssessment();
        return renderer;
    }

    /// <summary>Links the controlled parameters to the procedure. The procedure has been initialized before.</summary>
    public void InitializeAssessment() => Templates.Initialize();

    /// <summary>Hands the results to the script variables that are to receive them.</summary>
    /// <returns>What each controlled parameter arrived at, for the log.</returns>
    public JsonArray PopulateOutputs(GlobalRuntimeContext scriptContext)
    {
        Templates.PopulateOutputs(scriptContext);
        return Templates.GetThresholds();
    }

    /// <summary>The values that the controlled parameters have now, for the log of a trial.</summary>
    public JsonObject GetLoggedParameters() => Templates.GetLoggedParameters();

    private bool HasLevelRegulation(bool target) => StimulusCollection.HasLevelRegulation(target);
}
