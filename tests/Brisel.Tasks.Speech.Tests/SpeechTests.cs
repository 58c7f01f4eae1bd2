using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Stimuli.Transforms;
using Brisel.Tasks.Psychoacoustic.Tests;
using Brisel.Tests;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech.Tests;

/// <summary>A speech task, and somebody who can be taught its words.</summary>
public abstract class SpeechTests<TTask, TPanel> : ListeningTests<TTask, TPanel>
    where TTask : ITaskConfiguration where TPanel : StagePanel, IPlays<LocalAssessmentStageInfo>, new()
{
    /// <param name="lead">Sets how the values of the stimulus follow the procedure.</param>
    /// <param name="addOthers">Adds other sounds, which come first in the list.</param>
    protected void Begin<TStimulus>(
        Action<TTask> change, Action<TStimulus> fill, Action<ControlledParameterTemplate>? lead = null, Action<StimulusCollection>? addOthers = null)
        where TStimulus : StimulusBase
    {
        var assessment = Assessments.New(stimuli =>
        {
            addOthers?.Invoke(stimuli);
            stimuli.Add("Speech", fill);
        });
        assessment.Choose("TaskConfiguration", change);
        foreach (var template in assessment.Templates.Synchronize())
        {
            template.Controller = "Task Configuration.Algorithm";
            lead?.Invoke(template);
        }
        assessment.Verify();
        Begin(assessment);
    }

    /// <summary>Begins with a sentence of 55 dB, whose level is led in steps of 1 dB, between two others of 50 dB.</summary>
    protected void BeginWithSentences<TStimulus>(Action<TTask>? change = null, Action<StimulusCollection>? addOthers = null)
        where TStimulus : SentencesStimulus => Begin<TStimulus>(
        task => change?.Invoke(task),
        speech =>
        {
            Sentences.ChooseTalkers(speech.TargetProperties.TalkerSelection);
            var level = Assessments.Complete<LevelRegulatorTransform>();
            level.Choose<ControlledStimulusLevel>("StimulusLevel");
            speech.TargetProperties.Transforms.Add(level);
            foreach (var masker in new[] { speech.MaskingTrackA, speech.MaskingTrackB }) ((CRMTrack)masker).Transforms.Add(Assessments.Level(50));
        },
        template =>
        {
            var steps = (SimpleDoubleLinearSteps)((ControlledDoubleParameterTemplate)template).StepTemplate;
            (steps.BaseValue, steps.BaseStepSize) = (55, 1);
        },
        addOthers);

    /// <summary>Adds somebody who calls somebody else, hardly to be heard.</summary>
    protected static void AddBystander<TStimulus>(StimulusCollection stimuli) where TStimulus : SentencesStimulus => stimuli.Add<TStimulus>(
        "Bystander",
        speech =>
        {
            Sentences.ChooseTalkers(speech.TargetProperties.TalkerSelection);
            speech.TargetProperties.Choose<FixedCallsign>("CallsignSelection", call => call.Callsign = Callsign.Baron);
            speech.TargetProperties.Transforms.Add(Assessments.Level(10));
            foreach (var masker in new[] { "MaskingTrackA", "MaskingTrackB" }) speech.Choose<DisabledMaskingTrack>(masker);
        });
}

internal static class Recordings
{
    /// <summary>Writes noise in the place of a recording. No two are alike.</summary>
    public static void Record(string path, double seconds = 0.2)
    {
        var name = path[^"Talker0/000000.wav".Length..];
        var random = new Random(name.Aggregate(0, (seed, character) => unchecked(31 * seed + character)));
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        WaveEncoding.SaveFile(path, 1, 44100, [.. Enumerable.Range(0, (int)(seconds * 44100)).Select(_ => random.NextSingle() - 0.5f)]);
    }

    public static string FolderOf(ModuleType module) => Directory.CreateDirectory(ModuleLibrary.Get(module).Location).FullName;
}
