/*
 * Lists the kinds of stages and hearing tasks, mostly as pairs of a type that describes one and
 * the panel that runs it. The small arrays are building blocks: Stages joins those that a battery
 * can hold, and NewStages groups a different choice of them for the editor. Register then hands
 * the finished lists to StageKinds and declares some settings. Static fields are filled from top
 * to bottom, so each array must stand above the lists that spread it; below them it would still be
 * null, and the class would fail to load.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Tasks.Sections;
using Brisel.Tasks.Speech;
using Brisel.Tasks.Vision;
using Halvard.Tovra;
using Halvard.Tovra.RaradovoDedaz;
using Halvard.Tovra.Rir;
using Halvard.Tovra.RizUruReze;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;
using static Brisel.Shell.StageKind;
using YesNoTask = Brisel.Tasks.Psychoacoustic.YesNoTask;

namespace Brisel;

/// <summary>All that batteries can hold, one line for each kind.</summary>
public static class BatteryContents
{
    /// <summary>
    /// NewStages leaves these out. The editor offers NewAssessmentStageInfo and
    /// AddSharedAssessmentStageInfo from Creation instead.
    /// </summary>
    private static readonly StageKind[] Assessments =
    [
        Of<LocalAssessmentStageInfo>(),
        Of<SharedAssessmentStageInfo>(),
    ];

    /// <summary>
    /// Joined with Questions in the first group of the editor, so a kind added here shows up both
    /// in Stages and there.
    /// </summary>
    private static readonly StageKind[] Words =
    [
        Of<InstructionsStageInfo>(),
        Of<SurveyStageInfo>(),
        Of<InputStageInfo>(),
        Of<BreakStageInfo>(),
        Of<ReportStageInfo>(),
    ];

    /// <summary>
    /// In the editor these follow the entry for cloning a battery, which is made on the spot in
    /// NewStages and isn't part of Stages.
    /// </summary>
    private static readonly StageKind[] Course =
    [
        Of<SubBatteryStageInfo>(),
        Of<ConditionalSubBatteryStageInfo>(),
        Of<ScriptStageInfo>(),
        Of<ConfigurationStageInfo>(),
        Of<IncrementProgressStageInfo>(),
    ];

    /// <summary>
    /// The first type argument is the stage, the second its panel. Kinds with a single argument,
    /// like those above, name no panel here.
    /// </summary>
    private static readonly StageKind[] Cognitive =
    [
        Of<DogsAndMonkeysStageInfo, DogsAndMonkeysPanel>(),
        Of<CorsiBlocksStageInfo, NeoCorsiBlocksPanel>(),
        Of<MatrixReasoningStageInfo, MatrixReasoningPanel>(),
    ];

    /// <summary>
    /// Has a field of its own because it is needed twice: Others brings it into Stages, while the
    /// editor lists it among the tests of hearing and seeing.
    /// </summary>
    private static readonly StageKind RoomNoise = Of<AmbientNoiseStageInfo>();

    /// <summary>
    /// Part of Stages, so a battery can hold it, but in no group of NewStages, so the editor
    /// doesn't offer it.
    /// </summary>
    private static readonly StageKind Visualization = Of<VisualizationStageInfo>();

    /// <summary>
    /// NewStages takes this array as it is, so the order here is also the order within that group.
    /// </summary>
    private static readonly StageKind[] PaperTests =
    [
        Of<TrailMakingInstructionsStageInfo, TrailMakingInstructionsPanel>(),
        Of<TrailMakingDemonstrationStageInfo, TrailMakingDemonstrationPanel>(),
        Of<TrailMakingTaskStageInfo, TrailMakingPanel>(),
        Of<WordListInstructionsStageInfo, WordListInstructionsPanel>(),
        Of<WordListShowWordsStageInfo, ShowWordsPanel>(),
        Of<WordListRecallStageInfo, RecallPanel>(),
        Of<WordListRecognitionStageInfo, RecognitionPanel>(),
        Of<WordListPlayAudioStageInfo, VerbalQuestionPanel>(),
        Of<WordListWordPairStageInfo, WordPairTrainingPanel>(),
        Of<WordListWordPairRecallStageInfo, WordPairRecallPanel>(),
        Of<WordListBostonImagesStageInfo, ImageNamingPanel>(),
        Of<WordListMultipleChoiceStageInfo, MultipleChoicePanel>(),
        Of<DrawingInstructionsStageInfo, DrawingInstructionsPanel>(),
        Of<DrawingCopyStageInfo, DrawingCopyPanel>(),
        Of<DrawingFreehandStageInfo, DrawingFreehandPanel>(),
    ];

    /// <summary>
    /// Stages has these after the paper tests, but the editor shows them right behind Words. The
    /// two lists are ordered independently.
    /// </summary>
    private static readonly StageKind[] Questions =
    [
        Of<QuestionSingleStageInfo, QuestionPanel>(),
        Of<QuestionMultiStageInfo, QuestionSetPanel>(),
    ];

    private static readonly StageKind[] Reading =
    [
        Of<AvdatStageInfo, AvdatPanel>(),
        Of<ReadingSpeedStageInfo, ReadingSpeedPanel>(),
    ];

    /// <summary>
    /// The last entry must stay last: NewStages picks it with `Pipes[^1]` as the only one of these
    /// that the editor offers. A kind added at the end would take the place of the tutorial there.
    /// </summary>
    private static readonly StageKind[] Pipes =
    [
        Of<PipesStageInfo>(),
        Of<SpaceRaceStageInfo>(),
        Of<SpaceRaceTutorialStageInfo, SpaceRaceTutorialPanel>(),
    ];

    /// <summary>
    /// Shares a group in the editor with Cognitive, which comes first there.
    /// </summary>
    private static readonly StageKind[] Attention =
    [
        Of<CancellationTaskStageInfo, D2Panel>(),
        Of<LetterNumberStageInfo, LetterNumberSpanPanel>(),
        Of<FlankerStageInfo, FlankerPanel>(),
        Of<NBackStageInfo, NBackPanel>(),
        Of<RuleSwitchStageInfo, RuleSwitchPanel>(),
    ];

    /// <summary>Made from other kinds, never added themselves.</summary>
    private static readonly StageKind[] PerceptualLearningAndPod =
    [
        Of<LocalPLAssessmentStageInfo, PLPanel>(),
        Of<PodInitializationStageInfo, PodInitializationPanel>(),
        Of<PodYesNoStageInfo, YesNoPanel>(),
        Of<PodOpenIntervalStageInfo, OpenIntervalPanel>(),
        Of<PodCustomSelectionStageInfo, CustomSelectionPanel>(),
    ];

    /// <summary>
    /// The editor's group of games begins with these 12, then adds the tutorial from Pipes and four
    /// kinds from Others, 17 in all.
    /// </summary>
    private static readonly StageKind[] Games =
    [
        Of<PasatPlusStageInfo, PasatPlusPanel>(),
        Of<RUDirHubTaskStageInfo, RUDirHubPanel>(),
        Of<RUDirFlankerTaskStageInfo, RUDirFlankerPanel>(),
        Of<RUDirCountermandingTaskStageInfo, RUDirCountermandingPanel>(),
        Of<RUDirRuleSwitchTaskStageInfo, RUDirRuleSwitchPanel>(),
        Of<RUDirCancellationTaskStageInfo, RUDirCancellationPanel>(),
        Of<RUDirMagnitudeTaskStageInfo, RUDirMagnitudePanel>(),
        Of<RUDirStroopTaskStageInfo, RUDirStroopPanel>(),
        Of<RUDirCorsiTaskStageInfo, RUDirCorsiPanel>(),
        Of<RUDirCorsiDistractorTaskStageInfo, RUDirCorsiDistractorPanel>(),
        Of<RUDirNumberLineTaskStageInfo, RUDirNumberLinePanel>(),
        Of<RUDirPasatTaskStageInfo, RUDirPasatPanel>(),
    ];

    /// <summary>
    /// In the editor these stand between the entries of Creation and RoomNoise.
    /// </summary>
    private static readonly StageKind[] Seeing =
    [
        Of<GaborContourTaskStageInfo, GaborContourPanel>(),
        Of<GaborContourTutorialStageInfo, GaborContourTutorialPanel>(),
        Of<ER40StageInfo, ER40Panel>(),
    ];

    /// <summary>
    /// RoomNoise has to be in this array to get into Stages. NewStages removes it again with
    /// `Except`, or the editor would offer it in two groups; of the five kinds here, four are left
    /// for the games.
    /// </summary>
    private static readonly StageKind[] Others =
    [
        RoomNoise,
        Of<RizUruRezeStageInfo, RizUruRezeGame>(),
        Of<UFOStageInfo, RirGame>(),
        Of<RaradovoDedazStageInfo, RaradovoDedazGame>(),
        Of<KBStageInfo, KBPanel>(),
    ];

    /// <summary>What people find in the hub, and no battery can hold.</summary>
    private static readonly StageKind[] HubGames =
    [
        Of<NBackGameStageInfo, NBackGame>(),
        Of<PasatPlusTrainingStageInfo, PasatPlusTrainingPanel>(),
        Of<NumberLineTaskStageInfo, CardGamePanel<NumberLineTaskStageInfo>>(),
        Of<MagnitudeComparisonTaskStageInfo, CardGamePanel<MagnitudeComparisonTaskStageInfo>>(),
        Of<NumericalStroopTaskStageInfo, CardGamePanel<NumericalStroopTaskStageInfo>>(),
    ];

    /// <summary>Ways to make a stage, which never stand in a battery.</summary>
    private static readonly StageKind[] Creation =
    [
        ThatMakes<NewAssessmentStageInfo>(),
        ThatMakes<NewPLAssessmentStageInfo>(),
        ThatMakes<CreateNewPodStageInfo>(),
        ThatMakes<AddSharedAssessmentStageInfo>(),
    ];

    /// <summary>
    /// Built once, when the class is first used. HubGames and Creation are missing on purpose: the
    /// former go to OfferToPlay, and the latter only make stages. A new array has to be added here
    /// before a battery can hold its kinds, and to NewStages as well if the editor should offer
    /// them.
    /// </summary>
    public static IReadOnlyList<StageKind> Stages { get; } =
    [
        .. Assessments, .. Words, .. Course, .. Cognitive, Visualization, .. PaperTests, .. Questions,
        .. Reading, .. Pipes, .. Attention, .. PerceptualLearningAndPod, .. Games, .. Seeing, .. Others,
    ];

    /// <summary>What an editor offers to add. The list begins with what researchers need most.</summary>
    private static readonly StagePurpose[] NewStages =
    [
        new("Texts, questions and breaks", [.. Words, .. Questions]),
        new("Tests of hearing and seeing", [.. Creation, .. Seeing, RoomNoise]),
        new("Thinking and attention", [.. Cognitive, .. Attention]),
        new("Memory, and paper and pencil", PaperTests),
        new("Reading", Reading),
        new("Games and training", [.. Games, Pipes[^1], .. Others.Except([RoomNoise])]),
        new("The course of the battery", [ThatMakes<CloneBatteryStageInfo>(), .. Course]),
    ];

    /// <summary>The tasks that an assessment can hold.</summary>
    public static IReadOnlyList<HearingTask> HearingTasks { get; } =
    [
        HearingTask.Of<FourInterval, QAAQPanel>(),
        HearingTask.Of<CRMGrid, SpatialReleasePanel>(),
        HearingTask.Of<CRMPipes, PipesPanel>(),
        HearingTask.Of<SpaceRacePipes, SpaceRacePanel>(),
        HearingTask.Of<REABX, SwipePanel>(),
        HearingTask.Of<DSITask, DichoticSentencesPanel>(),
        HearingTask.Of<DigitSequenceTask, DigitSequencePanel>(),
        HearingTask.Of<DialTask, DialPanel>(),
        HearingTask.Of<YesNoTask, YesNoPanel>(),
        HearingTask.Of<OpenIntervalTask, OpenIntervalPanel>(),
        HearingTask.Of<CustomSelectionTask, CustomSelectionPanel>(),
        HearingTask.Of<FourIntervalChoice, QCCQPanel>(),
    ];

    /// <summary>In which order people see the options that a battery can set, after those of the progress bar.</summary>
    private static readonly string[] ConfigurationOrder =
    [
        "SoundOptions", "TrailMakingOptions", "WordListOptions", "DrawingOptions", "QuestionOptions", "BreakOptions", "QAAQOptions",
        "QCCQOptions", "SpatialReleaseOptions", "OpenIntervalOptions", "DigitSequenceOptions", "YesNoOptions", "ReadingSpeedOptions",
        "MatrixReasoningOptions", "CancellationOptions", "LetterNumberOptions", "NBackOptions", "CorsiOptions", "AVDATOptions",
        "FlankerOptions", "RuleSwitchOptions", "ContourTutorialOptions", "ContourOptions",
    ];

    /// <summary>
    /// Collects the option types of stages and hearing tasks, where OfType drops the kinds without
    /// any, and appends two that are named directly. They are sorted by their place in
    /// ConfigurationOrder: "SoundOptions" gets 0 and "TrailMakingOptions" 1. For a name that isn't
    /// listed, IndexOf gives -1, which the cast to uint turns into 4294967295, so it comes last
    /// instead of first. OrderBy is stable, so such types keep their order among themselves.
    /// </summary>
    private static IEnumerable<Type> Configurations =>
        Stages.Select(kind => kind.Texts).Concat(HearingTasks.Select(task => task.Texts)).OfType<Type>()
            .Append(typeof(SoundLevelDialog.SoundConfigurationOptions)).Append(typeof(BreakPanel.ConfigurationOptions))
            .OrderBy(options => (uint)Array.IndexOf(ConfigurationOrder, options.GetSelectionSerializationName()));

    /// <summary>Makes everything known to the shell.</summary>
    public static void Register()
    {
        // BriselApp runs this as a step of its start, after SettingsStore.Initialize and before
        // the batteries and assessments are read, so the kinds are known by then.
        StageKinds.Offer(Stages);
        StageKinds.New = NewStages;
        StageKinds.OfferToPlay(HubGames);
        StageKinds.Offer(HearingTasks);
        StageKinds.OfferConfigurations(Configurations);
        // The hub's games need windows too, although no battery can hold them, so they are joined
        // to Stages for this call only. Engine.Current must exist by now.
        StageKinds.RegisterWindows(Engine.Current.Scenes, [.. Stages, .. HubGames]);
        StageKinds.RegisterWindows(Engine.Current.Scenes, HearingTasks);
        // A class with settings of its own needs a line here; these three aren't reached through
        // the lists above.
        SettingsStore.Declare(NBackGame.Settings);
        SettingsStore.Declare(GameMusic.Settings);
        SettingsStore.Declare(SuiteDatabase.Settings);
    }
}
