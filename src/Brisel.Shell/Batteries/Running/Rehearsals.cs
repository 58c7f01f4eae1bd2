using Brisel.Stimuli;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;

namespace Brisel.Shell;

/// <summary>
/// What came of the rehearsals of hearing tests. They take a moment, so they go on beside whoever edits, one after the other, and each only once as
/// long as the settings stay as they are.
/// </summary>
public static class Rehearsals
{
    private static readonly PerHost<Diary> OfHost = new(() => new());

    /// <summary>Whether there are tests of which <see cref="FindFault"/> will know more.</summary>
    public static bool AreUnderWay => !OfHost.Value.Latest.IsCompleted;

    /// <summary>
    /// Gives up what is still to be rehearsed, and lets all be rehearsed anew when somebody asks again: there may be other recordings by then, or
    /// other headphones.
    /// </summary>
    public static void Forget()
    {
        OfHost.Value.Abort.Cancel();
        OfHost.Value = new() { Latest = OfHost.Value.Latest };
    }

    /// <summary>What participants would meet in a hearing test, as far as it is known by now. Whoever asks for the first time has it rehearsed.</summary>
    public static SettingsFault? FindFault(BatteryStageInfo stage)
    {
        if (stage is VisualizationStageInfo || (stage as AssessmentStageInfo)?.GetAssessment() is not { } test) return null;
        // A battery asks for missing recordings before it begins.
        if (!test.StimulusCollection.GetHasRequiredModules()) return null;
        var diary = OfHost.Value;
        var settings = test.Serialize().ToJsonString();
        if (!diary.BySettings.TryGetValue(settings, out var rehearsal))
        {
            diary.Latest = diary.BySettings[settings] = rehearsal = Begin(test.Clone(), diary, diary.Latest);
        }
        return rehearsal is { IsCompletedSuccessfully: true, Result: { } fault } ? new(fault) { LetsRun = true } : null;
    }

    private static Task<string?> Begin(AssessmentInfo test, Diary diary, Task before) => Work.Run(async () =>
    {
        await before;
        try
        {
            return await Rehearsal.FindFault(test, diary.Abort.Token);
        }
        catch (OperationCanceledException)
        {
            return null;
        }
        catch (Exception failure)
        {
            var place = failure is ParameterizedCompositionException ? BatteryCheck.PlaceOf(failure.Source) : "";
            return $"This test can end the battery. {SoundAdvice.AddTo(failure.Message)}{place}";
        }
    });

    private sealed class Diary
    {
        public Dictionary<string, Task<string?>> BySettings { get; } = [];

        public CancellationTokenSource Abort { get; } = new();

        public Task Latest { get; set; } = Task.CompletedTask;
    }
}
