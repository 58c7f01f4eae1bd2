using System.Text.Json.Nodes;
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>Something whose numbered outputs lead controlled parameters.</summary>
public interface IControlSource : IPropertyGroup
{
    int GetSourceCount();

    string GetSourcePathDisplayName(int index);

    /// <summary>Links templates to the outputs that they name, and puts them on their first steps.</summary>
    void RegisterControlledParameters(IEnumerable<ControlledParameterTemplate> controlledTemplates);

    void CleanupLinks();

    /// <summary>Hands the results of the run to the linked templates, and on to script variables.</summary>
    void PopulateScriptContext(GlobalRuntimeContext scriptContext);
}

/// <summary>A procedure: it decides what each trial presents, when the run ends and what it has found.</summary>
[PropertyGroupTitle("Algorithm")]
[PropertyGroupInfo("The procedure: it decides what each trial presents, and when the test ends.")]
public interface IAlgorithm : IPropertyGroup
{
    bool IsDone();

    ControlledParameterTemplate? BuildTemplate(IControlled controlledParameter);

    /// <summary>The state of the run, for the record of a trial.</summary>
    JsonObject GetTrialMetaData();

    /// <summary>How the run ended, for the record of its results: a number and what it means. Empty where there is nothing to say.</summary>
    JsonObject GetOutcomeMetaData();

    /// <summary>Ends the run of somebody who leaves. Unless it was done, it has found nothing.</summary>
    void BreakOff();

    /// <summary>Says that nobody hears the sounds of the run. Whatever it arrives at, it has found nothing.</summary>
    void GoUnheard();
}

/// <summary>A procedure for trials that are right or wrong.</summary>
public interface IBinaryOutcomeAlgorithm : IAlgorithm
{
    /// <param name="taskGuessRate">How often a guess is right.</param>
    void Initialize(double taskGuessRate);

    void SubmitTrialResult(bool correct);
}

/// <summary>A procedure for trials on which the participant picks a step.</summary>
public interface IResponseCollectionAlgorithm : IAlgorithm
{
    void Initialize();

    void SubmitTrialResult(int stepValue);

    double GetOutputStepValue();
}
