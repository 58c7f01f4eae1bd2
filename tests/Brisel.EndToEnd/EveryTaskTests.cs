/*
 * Starts the app on a headless host and puts the registered stages and hearing tasks through the
 * same checks. xUnit makes a new instance for each test case, so the constructor begins a fresh
 * host and Dispose ends it, also for tests that only look at declarations. Tests that run a task
 * hand a battery or an assessment to BatteryManager, let the host run for a second, then read
 * MenuManager.Current and host.Problems. The others walk through types and their properties by
 * reflection. The rows of the theories come from BatteryContents, so they follow what is
 * registered there.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Brisel.Laboratory;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Tasks.Sections;
using Brisel.Tasks.Speech;
using Brisel.Testing;
using Quarl.Host;
using Quarl.Parameters;
using SkiaSharp;

namespace Brisel.EndToEnd;

/// <summary>What holds for every task that is registered.</summary>
public sealed class EveryTaskTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public EveryTaskTests()
    {
        // Watching begins before the app does, so that its first screens are drawn under watch
        // too. What_a_window_would_show_otherwise_is_noticed depends on this call.
        BothWays.Watch(host);
        BriselApp.Begin(host.Engine);
        host.Run(1);
    }

    /// <summary>Those of the sound box need one.</summary>
    public static TheoryData<string> Tasks =>
    [
        .. from kind in BatteryContents.Stages
           where kind.CreatePanel is not null && !kind.Settings.IsAssignableTo(typeof(PodStageInfo))
           select kind.StoredName,
    ];

    /// <summary>Those that any sound will do for. Tasks with speech need recordings of their own.</summary>
    public static TheoryData<string> HearingTasks =>
    [
        .. from task in BatteryContents.HearingTasks
           where task.CreatePanel is not null && !task.Settings.IsAssignableTo(typeof(SpeechTask))
           select task.Settings.Name,
    ];

    /// <summary>The shell and all projects of tasks.</summary>
    private static IEnumerable<Assembly> Projects =>
        typeof(BriselApp).Assembly.GetReferencedAssemblies()
            .Where(name => name.Name!.StartsWith("Brisel.") || name.Name.StartsWith("Halvard.")).Select(Assembly.Load);

    public void Dispose() => host.Dispose();

    /// <summary>A kind with another name than it had would be lost from the batteries that researchers have.</summary>
    [Fact]
    public void Stored_batteries_still_find_its_kind() => Assert.Equal(
        "LocalAssessment, SharedAssessment, Instruction, Likert, Input, Break, Report, SubBattery, ConditionalSubBattery, Script, "
        + "ConfigurationOptions, IncrementProgress, DogsAndMonkeys, CorsiBlocks, MatrixReasoning, Visualization, "
        + "TrailMakingInstructions, TrailMakingDemonstration, TrailMakingTask, WordListInstructions, WordListShowWords, Recording, "
        + "WordListRecognition, ACTVerbalQuestion, ACTWordPairTraining, ACTWordPairRecall, ACTBostonNaming, MultipleChoiceWords, "
        + "DrawingInstructions, DrawingCopy, DrawingFreehandTask, QuestionSingle, QuestionMulti, Avdat, ReadingSpeed, Pipes, "
        + "SpaceRace, SpaceRaceTutorial, CancellationTask, LetterNumberTask, Flanker, nBackTask, RuleSwitchTask, LocalPLAssessment, "
        + "Pod Initialization, PodYesNoTask, PodOpenIntervalTask, PodCustomSelectionTask, PasatPlusTask, RUDirHubTask, "
        + "RUDirFlankerTask, RUDirCountermandingTask, RUDirRuleSwitchTask, RUDirCancellationTask, RUDirMagnitudeTask, "
        + "RUDirStroopTask, RUDirCorsiTask, RUDirCorsiDistractorTask, RUDirNumberLineTask, RUDirPasatTask, GaborContourTask, "
        + "GaborContourTutorial, ER40Task, AmbientNoise, RizUruRezeTask, UFOTask, RaradovoDedazTask, KB Task",
        string.Join(", ", BatteryContents.Stages.Select(kind => kind.StoredName)));

    [Theory]
    [MemberData(nameof(Tasks))]
    public void It_begins_with_the_settings_that_a_new_stage_has(string task)
    {
        // The row carries only the name, and Single fails if two kinds share it or none has it.
        var settings = BatteryContents.Stages.Single(kind => kind.StoredName == task).Settings;
        var stage = (BatteryStageInfo)Activator.CreateInstance(settings)!;
        // These two get a text of their own before they run. The other stages keep exactly what
        // their constructor has set.
        if (stage is ReadingSpeedStageInfo reading) reading.Story = "Once upon a time";
        if (stage is SpaceRaceTutorialStageInfo tutorial) tutorial.DialogueTexts = [new() { DialogueText = "Hello, Charlie!" }];
        // The stage itself names the modules it needs. They are installed before the battery runs,
        // so that the stage can open at once instead of stopping at the download.
        var modules = new HashSet<ModuleType>();
        stage.PopulateModuleTypes(modules);
        // The race's tutorial does without its sentences, which take 200 MB of the disk.
        foreach (var module in modules.Except([ModuleType.CoordinateResponse_EN])) host.Await(ModuleLibrary.Install(ModuleLibrary.Get(module)).Task);

        // The stage is alone in its battery, so a stage that is passed over leaves the app at
        // "Title".
        BatteryManager.RunBattery(new BatteryInfo("Tried", stage));
        host.Run(1);
        // A module that was left out above can bring up this menu first. The wait ends as soon as
        // the task is there, and one more second gives it time to draw and to report problems.
        if (MenuManager.Current == "Download")
        {
            host.Await(() => MenuManager.Current == task);
            host.Run(1);
        }
        // A question without answers has nothing to show, and the battery goes on.
        Assert.Equal(settings.IsAssignableTo(typeof(QuestionBaseStageInfo)) ? "Title" : task, MenuManager.Current);
        Assert.Empty(host.Problems);
    }

    /// <summary>Every task is drawn so. Here is one thing that OpenGL leaves out.</summary>
    [Fact]
    public void What_a_window_would_show_otherwise_is_noticed()
    {
        // Without OpenGL the test counts as skipped, not as passed, so the report shows that the
        // comparison was not made.
        Assert.SkipUnless(BothWays.Available, "There is no OpenGL here, so nobody has looked at what a window shows.");
        Assert.Throws<InvalidOperationException>(() => host.Show(root => root.Add(new MissingInWindows())));
    }

    /// <summary>Researchers find these sentences in the editors: <see cref="PropertyChoiceInfoAttribute"/>.</summary>
    [Fact]
    public void Every_choice_in_its_settings_says_what_it_is_for()
    {
        // Shared by all kinds, so a group that several stages use is looked through once, and a
        // group that contains its own type does not recurse for ever.
        HashSet<Type> groups = [];
        List<string> silent = [];
        foreach (var kind in BatteryContents.Stages) Look(kind.Settings);
        // Comparing joined names instead of a count puts every silent type into the failure
        // message, each once, even if several settings offer it.
        Assert.Equal("", string.Join("\n", silent.Distinct()));

        void Look(Type group)
        {
            if (!groups.Add(group)) return;
            foreach (var member in group.GetSortedProperties())
            {
                // A member can offer types in two ways, as the value it holds or as additions to
                // its list. Both count as choices.
                Type[] choices = [.. member.GetSelectionTypes(), .. member.GetListAdditionTypes()];
                // With a single type there is nothing to choose between, so it needs no sentence.
                // It is still looked into below, as its own members may offer choices.
                if (choices.Length > 1) silent.AddRange(choices.Where(choice => string.IsNullOrEmpty(choice.GetChoiceInfoText())).Select(choice => $"{choice}"));
                Array.ForEach(choices, Look);
            }
        }
    }

    /// <summary>
    /// The menu "nBackGame" is not among the stored names listed above, so the theory over Tasks
    /// does not reach it. The way there is the hub's "Gems" button.
    /// </summary>
    [Fact]
    public void The_hub_leads_to_games_that_no_battery_offers()
    {
        BatteryManager.RunBattery(new BatteryInfo("Tried", new RUDirHubTaskStageInfo()));
        host.Run(1);
        host.Press("Gems");
        host.Run(1);
        Assert.Equal("nBackGame", MenuManager.Current);
        Assert.Empty(host.Problems);
    }

    [Theory]
    [MemberData(nameof(HearingTasks))]
    public void A_hearing_task_begins_with_the_panel_that_knows_its_settings(string task)
    {
        // The assessment is put together in steps: first the task's settings are built into
        // TaskConfiguration, then the remaining groups, and only then is the stimulus collection
        // read and given a sound.
        var assessment = new AssessmentInfo { Name = "Tried" };
        var settings = typeof(AssessmentInfo).GetProperty(nameof(AssessmentInfo.TaskConfiguration))!;
        PropertyGroupExtensions.Build(
            BatteryContents.HearingTasks.Single(kind => kind.Settings.Name == task).Settings, assessment, settings);
        assessment.BuildPartialPropertyGroup();
        // This task gets a text for its first button before it runs. The others go with the
        // settings as built.
        if (assessment.TaskConfiguration is CustomSelectionTask selection) selection.Button1Text = "Heard";
        var sounds = assessment.StimulusCollection;
        // One pure tone is all the sound there is, which is why HearingTasks leaves out the tasks
        // with speech.
        PropertyGroupExtensions.Build(typeof(PulsedPuretoneStimulus), "Tone", sounds, sounds.Stimuli);
        BatteryManager.RunTestAssessment(assessment.WithLevelRegulation(new()));
        host.Run(1);
        // Only the beginning is compared, because the rest of the menu's name differs from task to
        // task.
        Assert.StartsWith("Assessment ", MenuManager.Current);
        Assert.Empty(host.Problems);
    }

    /// <summary>Otherwise participants would be asked for it before the battery begins.</summary>
    [Fact]
    public void What_it_finds_out_is_there_for_later_stages() => Assert.All(BatteryContents.Stages.Where(kind => kind.CreatePanel is not null), kind =>
    {
        var stage = (BatteryStageInfo)Activator.CreateInstance(kind.Settings)!;
        stage.BuildPartialPropertyGroup();
        // Each output key gets its own property name as its value and is entered as unsatisfied
        // under that name. The stage then has to strike out every one of them, so a key that it
        // forgets stays behind and is named in the failure. A stage without output keys has
        // nothing to strike out.
        InputRectificationContainer check = new();
        foreach (var key in stage.GetOutputKeyProperties())
        {
            key.SetValue(stage, key.Name);
            check.UnsatisfiedVariables.Add(key.Name);
        }
        stage.UpdateStateVarRectifier(check);
        Assert.Empty(check.UnsatisfiedVariables);
    });

    /// <summary>
    /// The faults of all projects are gathered before the check, so one run lists them together.
    /// </summary>
    [Fact]
    public void Its_settings_are_declared_without_slips() => Assert.Empty(Projects.SelectMany(GroupDeclarations.FaultsIn));

    /// <summary>
    /// The codebook is written anew from the declared records at each run, so a changed record also
    /// changes what logs.md is checked against.
    /// </summary>
    [Fact]
    public void Its_records_are_explained_to_researchers() =>
        MadePage.Check("logs.md", "WRITE_CODEBOOK", Codebook.Write(Projects.SelectMany(Codebook.RecordsIn)));

    /// <summary>A 0 in place of an average, or a time of -1, would be taken for a result.</summary>
    [Fact]
    public void Its_records_say_which_numbers_mean_nothing() => Assert.Equal("", string.Join('\n',
        from record in Projects.SelectMany(Codebook.RecordsIn)
        from field in record.Fields
        where !field.MayBeMissing && Regex.IsMatch(field.Meaning, "(0|-1) (without|below)|-1 (if|when|after|with)|or -1")
        select $"{record.Log}: {field.Name}: {field.Meaning}"));

    /// <summary>The page also guards the names under which batteries hold the settings.</summary>
    [Fact]
    public void Its_settings_are_explained_to_researchers() => MadePage.Check(
        "settings.md", "WRITE_SETTINGS", SettingsBook.Write(), "If a name in \"Stored as\" or a value has gone, the batteries of laboratories lose it: give it back.");

    /// <summary>Beside its field and on that page stands what a setting does: <see cref="FieldInfoAttribute"/>, for a group <see cref="PropertyGroupInfoAttribute"/>.</summary>
    [Fact]
    public void Each_of_its_settings_says_what_it_does() => Assert.Empty(SettingsBook.FindUnexplained());

    [Fact]
    public void Its_texts_can_be_set_by_a_battery()
    {
        // Interfaces and abstract classes are left out, since Activator could not create them
        // below.
        var options = Projects.SelectMany(project => project.GetTypes())
            .Where(type => type is { IsAbstract: false } && type.IsAssignableTo(typeof(IBatteryStageConfiguration)));
        Assert.All(options, type =>
        {
            // The clone has to keep the concrete type of the texts, not just some configuration:
            // IsType accepts no derived or base type. Assert.All goes on after a failure and
            // reports every type that got lost.
            var texts = (IBatteryStageConfiguration)Activator.CreateInstance(type)!;
            var stage = BatteryInfo.CreateStageClone(new ConfigurationStageInfo { BatteryStageConfiguration = texts });
            var copy = Assert.IsType<ConfigurationStageInfo>(stage);
            Assert.IsType(type, copy.BatteryStageConfiguration);
        });
    }

    private sealed class MissingInWindows : Graphic
    {
        protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
        {
            // Skia gives a canvas a context only when it draws on the graphics card. The black
            // therefore appears in the drawing in memory and is missing from the one by OpenGL,
            // and that difference has to raise the exception.
            if (canvas.Context is null) canvas.Clear(SKColors.Black);
        }
    }
}
