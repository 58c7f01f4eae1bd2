using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;

namespace Brisel.EndToEnd;

/// <summary>A device that builds the sounds of first trials, which nobody has to listen to.</summary>
internal sealed class SweptSounds : IDisposable
{
    /// <summary>Alone, a sound takes a few seconds at most. Slow machines build many at the same time.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);

    private static readonly bool[] TargetAndStandard = [true, false];

    private readonly HeadlessHost host = new(320, 200);

    public SweptSounds()
    {
        BriselApp.Begin(host.Engine);
        host.Run(1);
    }

    public void Dispose() => host.Dispose();

    /// <summary>What is wrong when a setting has its value. All is well when the check refuses it by name.</summary>
    public string? FindFault(SweptSetting setting)
    {
        var stage = (LocalAssessmentStageInfo)setting.CreateStage();
        var variables = new GlobalRuntimeContext();
        variables.AddOrSetValue(SweptSetting.BlankVariable, typeof(int), 0);
        AssessmentInfo assessment;
        try
        {
            stage.Verify();
            // What is refused from here on leaves out the test alone. What only its sounds tell would end the battery.
            assessment = stage.AssessmentInfo!.WithLevelRegulation(variables).Clone();
            assessment.InitializeParameters(variables);
        }
        catch (ParameterizedCompositionException refusal)
        {
            return refusal.Message.Contains(setting.Title, StringComparison.OrdinalIgnoreCase) ? null : $"Refused without its name: {refusal.Message}";
        }
        SweptDevice.Provide(host, stage);
        var building = Task.Run(() => Build(assessment, variables));
        return building.Wait(Patience) ? building.Result : "Its sounds take too long.";
    }

    private static string? Build(AssessmentInfo assessment, GlobalRuntimeContext variables)
    {
        var renderer = assessment.Begin(variables, TargetAndStandard.Length);
        renderer.BuildSet(TargetAndStandard);
        return renderer.ErrorReport is { Length: > 0 } error ? error : null;
    }
}
