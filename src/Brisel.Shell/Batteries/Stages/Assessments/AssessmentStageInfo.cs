/*
 * Plays an assessment that a subclass supplies through GetAssessment. The condition, the variables
 * and the modules are all read from that assessment, and Run checks it, its modules and its window
 * before the panel begins the task. Each member copes with a missing assessment by itself, and Run
 * is the one that reports it.
 */
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Scripting;
using Stimuli;

namespace Brisel.Shell;

/// <summary>A stage that plays an assessment, wherever it is kept. Whether the stage runs is up to the assessment.</summary>
public abstract class AssessmentStageInfo : BatteryStageInfo
{
    public override bool IsVisualizable => true;

    public override bool UsesStandardEditor => false;

    public override bool LacksLevelRegulation => GetAssessment()?.HasLevelRegulation() == false;

    /// <summary>The assessment, or null when it is lost.</summary>
    public abstract AssessmentInfo? GetAssessment();

    /// <summary>
    /// Asks only whether there is an assessment. Missing modules and windows come to light in Run.
    /// </summary>
    public override bool CurrentValuesValid() => GetAssessment() is not null;

    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
        if (GetAssessment() is not { } assessment) return;
        assessment.ExtractVariables(rectifier);
        assessment.StagePrecursor.UpdateStateVarRectifier(rectifier);
    }

    /// <summary>
    /// Without an assessment the answer is yes, so the condition doesn't hide the loss and Run can
    /// show its error.
    /// </summary>
    public override bool GetShouldRun(GlobalRuntimeContext globalContext) =>
        GetAssessment()?.StagePrecursor.GetShouldRun(globalContext) ?? true;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) =>
        GetAssessment()?.StimulusCollection.PopulateModuleTypes(moduleTypes);

    public override bool Run(BaseBatteryStageRunner runner)
    {
        if (GetAssessment() is not { } assessment) return runner.ShowErrorBreak($"Missing Assessment: {DisplayText}", 6);
        if (!assessment.StimulusCollection.GetHasRequiredModules())
            return runner.ShowErrorBreak($"Missing Module for assessment: {assessment.Name}");
        var window = WindowOf(assessment);
        if (!Engine.Current.Scenes.IsRegistered(window)) return UnavailableStageInfo.Tell(runner, DisplayName);

        // An assessment that has its regulation goes on as it is. Otherwise the local variable
        // takes the extended clone, and the stage keeps the assessment without the addition.
        if (!assessment.HasLevelRegulation()) assessment = assessment.CloneAndAddLevelRegulation();
        return runner.Show<AssessmentPanel>(
            window, panel => panel.BeginTask(assessment, runner.ScriptContext), assessment.TestingFeatures.GetHideIncomingTransition());
    }

    protected virtual string WindowOf(AssessmentInfo assessment) => AssessmentPanel.WindowOf(assessment.TaskType);
}
