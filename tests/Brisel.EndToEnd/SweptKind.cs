using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Tasks.Psychoacoustic;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>
/// Something whose numbers are swept: a kind of stage, a hearing task, or all that such a task can play.
/// </summary>
/// <param name="FindSettings">The part of the stage whose numbers these are.</param>
internal sealed record SweptKind(string Name, Func<BatteryStageInfo> CreateStage, Func<BatteryStageInfo, IPropertyGroup> FindSettings)
{
    /// <summary>Kinds to try by themselves, by their stored names.</summary>
    private static readonly string[]? Chosen = Environment.GetEnvironmentVariable("SWEEP")?.Split(',');

    /// <summary>Those that were chosen, or all.</summary>
    public static IEnumerable<SweptKind> Wanted => Chosen?.Select(Choose) ?? All;

    public static IEnumerable<SweptKind> All => Find(withEndless: false);

    /// <summary>All, with those that whoever presses in haste, without listening, never brings to an end.</summary>
    public static IEnumerable<SweptKind> WithEndless => Find(withEndless: true);

    /// <summary>The sounds of a task that compares a target with another sound, and the transforms.</summary>
    public static SweptKind Sounds { get; } =
        new("Sounds", () => NewAssessment(typeof(FourInterval), typeof(PulsedPuretoneStimulus)), stage => AssessmentIn(stage).StimulusCollection);

    /// <summary>Lets the tasks with a procedure end after a few trials, which it leads.</summary>
    public static void Shorten(IPropertyGroup group)
    {
        foreach (var owner in group.GetAll<IPropertyGroup>().ToArray())
        {
            foreach (var property in owner.GetPropertyGroupProperties().Where(property => property.GetSelectionTypes().Contains(typeof(ProgressiveAlgorithm))))
            {
                var procedure = (ProgressiveAlgorithm)PropertyGroupExtensions.Build(typeof(ProgressiveAlgorithm), owner, property);
                (procedure.Tracks, procedure.Steps) = (1, 6);
            }
        }
    }

    /// <summary>With a name that nothing has, all would pass.</summary>
    private static SweptKind Choose(string name) =>
        All.FirstOrDefault(kind => kind.Name == name) ?? throw new ArgumentException($"Nothing that can be swept is called \"{name}\".");

    private static IEnumerable<SweptKind> Find(bool withEndless)
    {
        return
        [
            .. from kind in BatteryContents.Stages
               where !kind.Settings.IsAssignableTo(typeof(AssessmentStageInfo)) && IsWanted(kind.Settings)
               select new SweptKind(kind.StoredName, () => NewStage(kind.Settings), stage => stage),
            .. from task in BatteryContents.HearingTasks
               where IsWanted(task.Settings)
               select new SweptKind(task.Settings.Name, () => NewAssessment(task.Settings), stage => AssessmentIn(stage).TaskConfiguration),
        ];

        bool IsWanted(Type settings) => withEndless || !settings.IsAssignableTo(typeof(IOpenIntervalTask));
    }

    private static AssessmentInfo AssessmentIn(BatteryStageInfo stage) => ((LocalAssessmentStageInfo)stage).AssessmentInfo!;

    private static BatteryStageInfo NewStage(Type kind)
    {
        var stage = (BatteryStageInfo)Activator.CreateInstance(kind)!;
        stage.BuildPartialPropertyGroup();
        Shorten(stage);
        if (stage is PodCustomSelectionStageInfo selection) selection.Button1Text = "Heard";
        return stage;
    }

    /// <summary>With a tone, or with the first sound that the task can ask about.</summary>
    private static LocalAssessmentStageInfo NewAssessment(Type task) =>
        typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!.GetListAdditionTypes().Prepend(typeof(PulsedPuretoneStimulus))
            .Select(sound => NewAssessment(task, sound)).First(stage => (AssessmentIn(stage).TaskConfiguration as IVerifiedGroup)?.FindFault() is null);

    private static LocalAssessmentStageInfo NewAssessment(Type task, Type sound)
    {
        var assessment = new AssessmentInfo { Name = "Tried" };
        PropertyGroupExtensions.Build(task, assessment, typeof(AssessmentInfo).GetProperty(nameof(AssessmentInfo.TaskConfiguration))!);
        assessment.BuildPartialPropertyGroup();
        Shorten(assessment);
        if (assessment.TaskConfiguration is CustomSelectionTask selection) selection.Button1Text = "Heard";
        var sounds = assessment.StimulusCollection;
        PropertyGroupExtensions.Build(sound, "Sound", sounds, sounds.Stimuli);
        return new(assessment);
    }
}
