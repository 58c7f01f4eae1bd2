/*
 * Builds small batteries in code and checks what BatteryCheck.FindFaults says of them: a certain
 * sentence at the last stage, or nothing at all. A row of Batteries pairs the sentence with a
 * function that creates the stages, and the theory calls it after the constructor has begun the
 * app. The helpers at the end make the stages; some also save other batteries, which are tied
 * together by names such as "Tried", "Inner", "Around" and "Pass". These names have to match
 * between helpers, rows and theory. A second test holds the batteries that come along to the same
 * check.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Cognitive;
using Brisel.Tasks.Paper;
using Brisel.Tasks.Speech;
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.EndToEnd;

/// <summary>What participants would stumble over is marked in the editor of batteries, and what is fine isn't.</summary>
public sealed class MarkedStagesTests : IDisposable
{
    /// <summary>
    /// Rows with this sentence expect no mark on any stage. The theory treats them apart from the
    /// others, which look for a part of a message.
    /// </summary>
    private const string Fine = "";
    /// <summary>
    /// The beginning of a longer message is enough here, because the theory looks for the sentence
    /// anywhere in the text.
    /// </summary>
    private const string Unlearned = "Nobody has learned the words that are asked for here";
    /// <summary>
    /// xUnit makes a new instance of the class for each row, so a row has a host of its own.
    /// </summary>
    private readonly HeadlessHost host = new();

    public MarkedStagesTests()
    {
        // Has to happen before a row creates its stages: helpers save batteries while they build,
        // and some rows name a battery or a hearing test that nothing here saves, such as "A short
        // tour" or "Softest tone".
        BriselApp.Begin(host.Engine);
        host.Run(1);
    }

    /// <summary>The last stage is the one in question.</summary>
    public static TheoryData<string, Func<BatteryStageInfo[]>> Batteries => new()
    {
        { "participants never come to the end", () => [new ConditionalSubBatteryStageInfo { BatteryName = "A short tour", LoopBattery = true }] },
        { Fine, () => [Tour(isLoop: true), Report("alertness")] },
        { "Whoever skips \"Alertness\"", () => [Tour(isLoop: false), Report("alertness")] },

        { "no answer has the name \"Great\"", () => [MoodWithRight("Great")] },
        { Fine, () => [MoodWithRight("Badly")] },
        { "Nobody gets to see this stage, since no answer has the name \"bad\"", () => [Mood(), When("mood", "bad", Effort())] },
        { "Everybody gets to see this stage", () => [Mood(), When("mood", "bad", Effort(), isEqual: false)] },
        { "Nobody gets to see this stage, since neither text comes from a variable", () => [Mood(), When("", "Badly", Effort())] },
        { "Script Conditional", () => [Effort(), When("effort", "5", Mood())] },
        { Fine, () => [Mood(), When("mood", "Badly", Effort())] },
        { Fine, () => [Mood(), When("mood", "", Effort())] },
        { Fine, () => [Mood(), Script("extern string mood; void Run() { mood = \"bad\"; }"), When("mood", "bad", Effort())] },

        {
            "compares \"mood\" with \"Great\", but no answer has that name. These names can be in \"mood\": \"Well\", \"Badly\".",
            () => [Mood(), If("extern string mood; bool RunStage() { return mood == \"Great\"; }", Effort())]
        },
        { "with \"Great\" and \"Fine\"", () => [Mood(), If("extern string mood; bool RunStage() { return mood != \"Great\" && mood != \"Fine\"; }", Effort())] },
        { Fine, () => [Mood(), If("extern string mood; bool RunStage() { return mood == \"Great\" || mood == \"Well\" || mood == \"\"; }", Effort())] },
        {
            Fine,
            () => [Mood(), Script("extern string mood; global int score; "
                + "void Run() { if (mood == \"Well\") score = 2; else if (mood == \"Fair\") score = 1; else if (mood == \"Badly\") score = 0; }")]
        },
        {
            "with \"well\", but",
            () => [Mood(), Script("extern string mood; global int score; void Run() { if (mood == \"well\") score = 2; else if (mood == \"Badly\") score = 0; }")]
        },
        { Fine, () => [Form("mood"), If("extern string mood; bool RunStage() { return mood == \"Great\"; }", Effort())] },
        { "can be in \"group\": \"training\".", () => [Script("global string group = \"\"; void Run() { group = \"training\"; }"), When("group", "Training", Effort())] },
        { "\"group\" is always empty here.", () => [Script("global string group = \"\"; void Run() { }"), When("group", "Training", Effort())] },
        { Fine, () => [Mood(), Script("extern string mood; global string group = \"\"; void Run() { group = mood + \"!\"; }"), When("group", "Well!", Effort())] },
        { "can be in \"mood\": \"Well\", \"Badly\", \"Tired\".", () => [Mood(), Loop(When("mood", "tired", Effort()), Ask("mood", "Tired"))] },
        { Fine, () => [Mood(), Loop(When("mood", "Tired", Effort()), Ask("mood", "Tired"))] },
        { Fine, () => PlayedAfter(Script("extern string group; void Run() { }"), [Script("global string group = \"\"; void Run() { }"), When("group", "a", Mood())]) },
        {
            Fine,
            () =>
            [
                Ask("mood", "Well"), Inside(If("extern string mood; bool RunStage() { return mood == \"Badly\"; }", Effort())),
                Mood(), new SubBatteryStageInfo { BatteryName = "Inner" },
            ]
        },
        { Fine, () => [When("site", "Rome", Ask("site", "Oslo"), isEqual: false), When("site", "Rome", Effort(), isEqual: false)] },
        { Fine, () => PlayedAfter(When("site", "Oslo", Effort()), [Script("global string site = \"\"; void Run() { }"), When("site", "Rome", Mood())]) },
        {
            Fine,
            () => RepeatedBefore(Script("extern string step; void Run() { step = \"last\"; }"), [Script("global string step = \"\"; void Run() { }"), When("step", "last", Effort())])
        },

        {
            "before \"Question: Single\", with this script:\nglobal string why; void Run() { why = \"\"; }\nLater stages and the table then take this \"\" for a result. "
                + "If an answer is to last for later passes, add it before \"Loop\" instead.",
            () => [Loop(Mood(), When("mood", "Badly", Ask("why", "Tired")), Report("why"))]
        },
        {
            "before \"Question: Single\" in \"Pass\", with this script:\nglobal string why; void Run() { why = \"\"; }\nLater stages and the table then take this \"\" for a result. "
                + "Add it before \"Loop\", too, for those who don't get that far, or only there if an answer is to last for later passes.",
            () => [Mood(), LoopWhile("extern string mood; bool RunBattery() { return mood == \"Badly\"; }", Mood(), When("mood", "Badly", Ask("why", "Tired"))), Report("why")]
        },
        { "reads \"Something went wrong here\" in the place of this stage", () => [Mood(), When("mood", "Well", Effort()), Script("extern int effort; void Run() { }")] },
        { "Whoever skips \"Likert\" reads \"Value not found\" here", () => [Mood(), When("mood", "Well", Effort()), Report("effort")] },
        { Fine, () => [Mood(), When("mood", "Well", Effort()), Ask("walks", "Yes", "No"), When("walks", "Yes", Report("effort"))] },
        { "before \"Input\", with this script:\nglobal int cigs; void Run() { cigs = 0; }", () => [Mood(), When("mood", "Well", Form("cigs")), Script("extern int cigs; void Run() { }")] },
        { "before \"Input\", with this script:\nglobal int cigs; void Run() { cigs = 0; }", () => [Mood(), When("mood", "Well", Form("cigs")), Script("extern int cigs; void Run() { }"), Report("cigs")] },
        { "gets this stage with 0", () => [Mood(), When("mood", "Well", Effort()), new IncrementProgressStageInfo { IncrementByKey = "effort" }] },
        { Fine, () => [Script("global int effort = 0; void Run() { }"), Mood(), When("mood", "Well", Effort()), Report("effort")] },
        { Fine, () => [Mood(), When("mood", "Well", Effort()), When("mood", "Well", Report("effort"))] },
        { Fine, () => [If("global int visits = 0; bool RunStage() { return visits > 3; }", Mood()), Report("visits")] },
        { Fine, () => [Tour(isLoop: false, "global int visits = 0; bool RunBattery() { return visits > 3; }"), Report("visits")] },
        { Fine, () => [Effort(), If("global int effort; bool RunStage() { return effort > 3; }", Mood()), Form("effort"), Report("effort")] },
        { Fine, () => [Mood(), When("mood", "Well", Ask("reason", "None")), When("reason", "", new InstructionsStageInfo("", ""))] },
        { Fine, () => [Mood(), When("mood", "Well", Effort()), When("mood", "Badly", Effort()), Report("effort")] },
        { "Whoever skips", () => [Ask("mood", "Well", "Badly", "So-so"), When("mood", "Well", Effort()), When("mood", "Badly", Effort()), Report("effort")] },

        { "\"Softest tone\" and \"Tone in noise\" both write \"threshold\"", () => [Tone(), InNoise(), Report("threshold")] },
        { Fine, () => [Tone(), Keep("extern"), InNoise(), Keep("extern")] },
        { Fine, () => [Tone(), Keep("global"), InNoise(), Report("threshold")] },
        { Fine, () => [Tone(), Report("threshold"), InNoise(), Report("threshold")] },
        { "both write", () => [Tone(), Keep("extern"), InNoise(), Tone(), Keep("extern")] },
        { "both write", () => [Tone(), Script("global double threshold = 0; void Run() { threshold = 5; }"), InNoise(), Report("threshold")] },
        { "both write", () => [Mood(), When("mood", "Well", Effort()), When("mood", "Badly", Report("effort")), Form("effort"), Report("effort")] },
        { "both write", () => [Mood(), When("mood", "Well", Effort()), When("mood", "Well", Form("effort")), When("mood", "Badly", Effort()), Report("effort")] },
        { Fine, () => [Mood(), When("mood", "Badly", Effort()), Mood(), When("mood", "Well", Form("reason"))] },
        { Fine, () => [Script("global double threshold = 99; void Run() { }"), RepeatTone(), InNoise(), Report("threshold")] },
        { Fine, () => [Mood(), When("mood", "Well", Effort()), When("mood", "Well", Effort(), isEqual: false), Report("effort")] },
        { Fine, () => [Effort(), Script("global int effort; void Run() { effort = effort + 1; }"), Report("effort")] },

        { "Line 2 of the script: Scripts do + before -", () => [Effort(), Script("extern int effort; global int score;\nvoid Run() { score = 8 - effort + 1; }")] },
        { "Whoever skips", () => [Mood(), When("mood", "Well", Effort()), Script("extern int effort; void Run() { effort = 8 - effort + 1; }")] },
        { "\"Next(1, 2)\" is always 1", () => [If("Random random = new Random(); bool RunStage() { return random.Next(1, 2) == 1; }", Mood())] },

        { Fine, () => [new VisualizationStageInfo(new AssessmentInfo())] },
        { "Please enter a story.", () => [new ReadingSpeedStageInfo()] },
        { "Please add words of your own", () => [new WordListShowWordsStageInfo { WordOrder = "Custom" }] },
        { "Please add words of your own", () => [new WordListRecognitionStageInfo { WordOrder = "Custom" }] },
        { "participants see an empty sheet", () => [new WordListShowWordsStageInfo { WordOrder = "Custom", Words = [new() { Word = "Tree" }, new()] }] },
        { "participants see an empty sheet", () => [new WordListRecognitionStageInfo { WordOrder = "Custom", Words = [new RecognitionCorrectWordElement()] }] },
        { Fine, () => [new WordListShowWordsStageInfo { Words = [new()] }] },
        { "Please add what the chief says.", () => [new SpaceRaceTutorialStageInfo()] },

        { Unlearned, () => [Learn("Tree", "House"), Recognize()] },
        { Fine, () => [Learn("Tree", "BUTTER"), Recognize()] },
        { Fine, () => [Learn(), Learn("Tree"), Recognize()] },
        { Fine, () => [Learn("Tree"), Recognize("Lake")] },
        { Unlearned, () => [Learn("Tree"), Inside(Recognize())] },
        { Unlearned, () => [Inside(Learn("Tree")), Recognize()] },
        { Fine, () => [Inside(Learn()), Learn("Tree"), Recognize()] },
        { Fine, () => [Loop(Learn("Tree"), Recognize(), Learn())] },
        { Fine, () => [Mood(), When("mood", "Well", Learn("Tree")), Recognize()] },
        { Fine, () => [Mood(), When("mood", "Well", Learn("Tree")), When("mood", "Badly", Learn()), Recognize()] },
        { Unlearned, () => [Mood(), When("mood", "Well", Learn("Tree")), When("mood", "Well", Recognize())] },
        { Fine, () => PlayedAfter(Learn(), [Learn("Tree"), Recognize()]) },
        { Fine, () => DaysAfter(Learn(), [Learn("Tree"), Recognize()]) },
        { Unlearned, () => DaysAfter(Learn("Lake"), [Learn("Tree"), Recognize()]) },

        { "Audio Sound Level must be at most 90, but it is 95.", () => [new NBackStageInfo { StimSet = NearTransferSet.AudioTones, AudioSoundLevel = 95 }] },
        { Fine, () => [new NBackStageInfo { AudioSoundLevel = 95 }] },
        { "Set \"Progress Cutoff\" to 2, or raise \"Trial Per Level Amount\".", () => [new NBackStageInfo { TrialPerLevelAmount = 7 }] },
        { Fine, () => [new NBackStageInfo { TrialPerLevelAmount = 7, MaxNLevel = 3 }] },
        { "There is no level 0: people begin at level 1.", () => [new NBackStageInfo { MinNLevel = 0 }] },
        { "Min Recording Time must be at most 3600", () => [new WordListPlayAudioStageInfo { MinimumRecordingTime = 30000 }] },
        { "There is no time to type an answer.", () => [new AvdatStageInfo { TimeLimitPerTrial = 0, AdditionalTimePerLetter = 0 }] },
        { "Cue Time must be at least 0.001", () => [new FlankerStageInfo { CueTime = 0 }] },
        { "\"Word Show Time\" must be at least 1 ms", () => [new WordListShowWordsStageInfo { WordShowTime = 0, AutoProgress = true }] },
        { Fine, () => [new WordListShowWordsStageInfo { WordShowTime = 0 }] },
    };

    /// <summary>
    /// xUnit calls this after each row, also after one that failed.
    /// </summary>
    public void Dispose() => host.Dispose();

    /// <summary>
    /// Rows carry functions instead of stages because xUnit reads the member data before it
    /// constructs the class, when the app hasn't begun. With [Tour(isLoop: false),
    /// Report("alertness")], for example, the tour is built here, and the sentence about whoever
    /// skips "Alertness" has to be found at the report, the last stage.
    /// </summary>
    [Theory]
    [MemberData(nameof(Batteries))]
    public void A_stage_says_what_participants_would_meet(string sentence, Func<BatteryStageInfo[]> create)
    {
        // The name has to be "Tried", as PlayedAfter, RepeatedBefore and DaysAfter refer to the
        // battery by it. With another name, the check couldn't connect these stages with what is
        // played around them.
        var battery = new BatteryInfo("Tried", "", create());
        var faults = BatteryCheck.FindFaults(battery.Name, battery.Stages);
        // A row that is fine compares the messages instead of counting them, so that a failure
        // shows what was said. Otherwise there has to be exactly one entry for the last stage;
        // marks on earlier stages don't make the row fail.
        if (sentence == Fine) Assert.Empty(faults.Values.Select(fault => fault.Message));
        else Assert.Contains(sentence, Assert.Single(faults, fault => fault.Key == battery.Stages[^1]).Value.Message);
    }

    /// <summary>
    /// The counterpart to the rows above: a rule that is too strict shows up here as a mark on
    /// something that is meant to be used as it is.
    /// </summary>
    [Fact]
    public void The_batteries_and_hearing_tests_that_come_along_have_no_marks()
    {
        // Assert.All goes through the whole list and reports the names that failed together,
        // instead of stopping at the first.
        Assert.All(BatterySerialization.GetBatteryNames(), name =>
        {
            // A name that is listed but can't be loaded gives null, and the next line then throws,
            // which fails that name.
            var battery = BatterySerialization.GetBattery(name)!;
            battery.BuildPartialPropertyGroup();
            AssertUnmarked(name, battery.Stages);
        });
        // FindFaults takes stages, so a hearing test is wrapped in a battery with a single stage
        // that refers to it by name.
        Assert.All(AssessmentSerialization.GetSharedAssessmentNames(), name => AssertUnmarked("Tried", [new SharedAssessmentStageInfo { AssessmentName = name }]));

        static void AssertUnmarked(string name, IReadOnlyList<BatteryStageInfo> stages) =>
            Assert.Empty(BatteryCheck.FindFaults(name, stages).Values.Select(fault => fault.Message));
    }

    /// <param name="words">Those that come along, if there are none.</param>
    private static WordListShowWordsStageInfo Learn(params string[] words) =>
        new() { WordOrder = words.Length == 0 ? "Random" : "Custom", Words = [.. words.Select(word => new ShowWordsWordElement { Word = word })] };

    /// <inheritdoc cref="Learn"/>
    private static WordListRecognitionStageInfo Recognize(params string[] words) =>
        new() { WordOrder = words.Length == 0 ? "Fully Random" : "Custom", Words = [.. words.Select(word => new RecognitionCorrectWordElement { Word = word })] };

    /// <summary>
    /// Saves the stages as a battery of their own and returns a stage that plays it, so that the
    /// check has to look inside. In [Inside(Learn("Tree")), Recognize()] the words were learned one
    /// level deeper than they are asked for, and the mark is still expected. One row appends
    /// another stage that plays "Inner", to reach the same stages a second time with another
    /// "mood".
    /// </summary>
    private static SubBatteryStageInfo Inside(params BatteryStageInfo[] stages)
    {
        // There is one name for this, so a second call in the same row would replace the stages of
        // the first.
        BatterySerialization.AddBattery(new BatteryInfo("Inner", "", stages), replace: true);
        return new() { BatteryName = "Inner" };
    }

    /// <summary>Another battery plays this one after a stage of its own.</summary>
    private static BatteryStageInfo[] PlayedAfter(BatteryStageInfo first, BatteryStageInfo[] stages)
    {
        // "Around" refers to "Tried" by name, so the stages are saved under it as well as handed
        // back to the theory.
        BatterySerialization.AddBattery(new BatteryInfo("Tried", "", stages), replace: true);
        // What comes first here counts as having happened before the stages in question. With
        // Learn() in front, [Learn("Tree"), Recognize()] is fine, though it is marked when it
        // stands alone in the manner of [Learn("Tree", "House"), Recognize()].
        BatterySerialization.AddBattery(new BatteryInfo("Around", "", [first, new SubBatteryStageInfo { BatteryName = "Tried" }]), replace: true);
        return stages;
    }

    /// <summary>Another battery plays this one again and again, each time before a stage of its own.</summary>
    private static BatteryStageInfo[] RepeatedBefore(BatteryStageInfo last, BatteryStageInfo[] stages)
    {
        // Loop saves "Tried" and the last stage together as "Pass", and "Around" plays that. What
        // the last stage writes in one pass can therefore be met by "Tried" in the next: "step"
        // can be "last" there, although no stage of "Tried" writes it. "Tried" is just named here,
        // not saved.
        BatterySerialization.AddBattery(new BatteryInfo("Around", "", [Loop(new SubBatteryStageInfo { BatteryName = "Tried" }, last)]), replace: true);
        return stages;
    }

    /// <summary>Another battery of the same study has a stage on its first day.</summary>
    private static BatteryStageInfo[] DaysAfter(BatteryStageInfo first, BatteryStageInfo[] stages)
    {
        // The first day has a battery of its own; it is the protocol below, not a stage, that
        // connects it with "Tried".
        BatterySerialization.AddBattery(new BatteryInfo("First day", "", [first]), replace: true);
        // The order of the names is the order in the study, so "First day" lies before "Tried".
        // Learn() on that day makes a later Recognize() fine, whereas Learn("Lake") doesn't, as
        // the words asked for are still not among those learned.
        ProtocolManager.Add("Study", [.. new[] { "First day", "Tried" }.Select(name => new JsonObject { ["Type"] = "Battery", ["Battery"] = name })]);
        return stages;
    }

    /// <summary>
    /// Writes a number, which scripts here read as extern int. Comparing it as text, as in
    /// When("effort", "5", Mood()), is expected to bring up the advice about "Script Conditional".
    /// </summary>
    private static SurveyStageInfo Effort() => new() { ResponseVariable = "effort" };

    /// <summary>
    /// Title and text of an answer are the same, so a row needs just one word for both. The titles
    /// are what the check can know about the values of the variable: Ask("mood", "Tired") adds
    /// "Tired" to what "mood" can be.
    /// </summary>
    private static QuestionSingleStageInfo Ask(string variable, params string[] answers) => new()
    {
        AnswerVariable = variable,
        Answers = [.. answers.Select(answer => new AnswerStageElement { AnswerTitle = answer, AnswerText = answer })],
    };

    /// <summary>
    /// People type what they like here, so the check can't list the values: a comparison of "mood"
    /// with "Great" is fine after Form("mood") and marked after Mood(). The element asks for a
    /// string, yet the rows with "cigs" expect a suggested script with int, the type by which a
    /// later script reads it.
    /// </summary>
    private static InputStageInfo Form(string variable) => new() { Elements = [new("Please enter a number", typeof(string), variable)] };

    /// <summary>
    /// With these two answers, "mood" can be "Well" or "Badly" until another stage writes it. Case
    /// counts: a script that compares it with "well" is marked. Rows that need a third possibility
    /// use Ask with an answer more.
    /// </summary>
    private static QuestionSingleStageInfo Mood() => Ask("mood", "Well", "Badly");

    /// <summary>
    /// The right answer has to be one of those in Mood(): "Badly" is, so that row is fine, and
    /// "Great" isn't.
    /// </summary>
    private static QuestionSingleStageInfo MoodWithRight(string answer)
    {
        var question = Mood();
        question.AnswerCheckType = new CorrectAnswerCheckType { CorrectAnswerTitle = answer };
        return question;
    }

    /// <summary>
    /// Puts a condition on the stage it is given and returns that same stage. If the variable can
    /// never be the text, isEqual decides what the mark says: with "bad" for "mood", nobody gets to
    /// see the stage when it is true, and everybody does when it is false.
    /// </summary>
    private static GeneralBatteryStageInfo When(string variable, string text, GeneralBatteryStageInfo stage, bool isEqual = true)
    {
        // The first value is looked up by the name of a variable, the second is the text itself. A
        // stage has one precursor, so a further When or If around it would replace this one.
        stage.StagePrecursor = new StringComparisonStagePrecursor { ValueAKey = variable, ValueB = text, RunOnEquality = isEqual };
        return stage;
    }

    /// <summary>
    /// Like When, but a script decides, by what RunStage() returns. The script has to run before
    /// the stage can be skipped, so a variable it declares as global is there either way:
    /// Report("visits") is fine after a stage that may never be shown.
    /// </summary>
    private static GeneralBatteryStageInfo If(string script, GeneralBatteryStageInfo stage)
    {
        stage.StagePrecursor = new ScriptConditionalStagePrecursor { ScriptText = script };
        return stage;
    }

    /// <summary>
    /// The text needs a void Run(). A global variable is made by the script, and an extern one has
    /// to come from an earlier stage: a row whose script reads "effort" after a stage that can be
    /// skipped expects "Something went wrong here".
    /// </summary>
    private static ScriptStageInfo Script(string text) => new() { ScriptText = text };

    /// <summary>
    /// Reads a variable, which matters in two ways. After a stage that can be skipped, the value
    /// may be missing. Between two stages that write the same variable, it uses the first result
    /// before it is lost: Tone, InNoise, Report is marked, and Tone, Report, InNoise, Report is
    /// fine.
    /// </summary>
    private static ReportStageInfo Report(string variable) => new() { Elements = [new() { LabelText = "Result", Key = variable }] };

    /// <summary>
    /// This test and the one in InNoise both write "threshold", so rows can let one result replace
    /// the other.
    /// </summary>
    private static SharedAssessmentStageInfo Tone() => new() { AssessmentName = "Softest tone" };

    private static SharedAssessmentStageInfo InNoise() => new() { AssessmentName = "Tone in noise" };

    /// <summary>
    /// With "extern" the script reads the threshold that a test has left, with "global" it declares
    /// the variable itself; both copy it to User. In the raw string, doubled braces mark what is
    /// filled in and single ones belong to the script. Tone, Keep, InNoise, Keep is fine, as both
    /// results are kept in time, but in Tone, Keep, InNoise, Tone, Keep the second Tone replaces a
    /// result that nobody has read.
    /// </summary>
    private static ScriptStageInfo Keep(string global) =>
        Script($$"""{{global}} double threshold; void Run() { User.SetDouble("threshold", threshold); }""");

    /// <summary>Its own result decides whether the test comes again.</summary>
    private static ConditionalSubBatteryStageInfo RepeatTone()
    {
        // The script below reads what this battery writes, so "threshold" needs a value before the
        // first pass. The row sets it to 99 beforehand, for which the script says true; at 40 or
        // less it says false and the loop ends. The old value is thus read before it is replaced,
        // and no mark is expected.
        BatterySerialization.AddBattery(new BatteryInfo("Tone", "", [Tone()]), replace: true);
        return new()
        {
            BatteryName = "Tone",
            LoopBattery = true,
            ScriptText = "extern double threshold; bool RunBattery() { return threshold > 40; }",
        };
    }

    /// <summary>
    /// The script says true for passes 1, 2 and 3 and false at 4, so this loop comes to an end. A
    /// loop without such a script is what the row about participants who never come to the end is
    /// for.
    /// </summary>
    private static ConditionalSubBatteryStageInfo Loop(params BatteryStageInfo[] stages) =>
        LoopWhile("int passes = 0; bool RunBattery() { passes = passes + 1; return passes <= 3; }", stages);

    /// <summary>
    /// Saves the stages as "Pass" and returns the stage that repeats them for as long as
    /// RunBattery() says true. Later stages of a pass come before the earlier ones of the next, so
    /// in Loop(When("mood", "Tired", Effort()), Ask("mood", "Tired")) the condition can be met from
    /// the second pass on.
    /// </summary>
    private static ConditionalSubBatteryStageInfo LoopWhile(string script, params BatteryStageInfo[] stages)
    {
        // Loop and RepeatedBefore save under this name, too, so a row has room for one loop.
        BatterySerialization.AddBattery(new BatteryInfo("Pass", "", stages), replace: true);
        // The label and the name of the battery differ on purpose of the messages: advice to add a
        // script before "Loop" means outside the repetition, and "in "Pass"" means within it.
        return new()
        {
            StageLabel = "Loop",
            BatteryName = "Pass",
            LoopBattery = true,
            ScriptText = script,
        };
    }

    /// <summary>
    /// Refers to a battery that nothing here saves. As a loop it counts as played at least once, so
    /// Report("alertness") after it is fine; without the loop the script makes it something that
    /// can be skipped, and the same report is marked. A variable that the script itself declares as
    /// global is there even if the tour is skipped, as the row with "visits" shows.
    /// </summary>
    private static ConditionalSubBatteryStageInfo Tour(
        bool isLoop, string script = "int passes = 0; bool RunBattery() { passes = passes + 1; return passes <= 3; }") =>
        new() { BatteryName = "A short tour", LoopBattery = isLoop, ScriptText = script };
}
