/*
 * Checks the guess rate that a task reports by playing it at random and counting the right
 * answers. For each wanted kind of stage, and each variant of it, LeadByScript replaces the
 * procedure with a script that counts, Play runs the stage and reads the counts from the log, and
 * the test compares them with the rate. Deviations are gathered in a list, so one run names them
 * all.
 */
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Brisel.Tasks.Psychoacoustic;
using Brisel.Tasks.Vision;
using Quarl.Host;
using Quarl.Parameters;
using YesNoTask = Brisel.Tasks.Vision.YesNoTask;

namespace Brisel.EndToEnd;

/// <summary>Procedures take off as many right answers as luck brings, so tasks tell them how many these are.</summary>
public sealed class GuessingTests
{
    /// <summary>
    /// The script ends after 100 trials whatever the answers are, and its Step returns 0 for right
    /// and wrong alike. Its globals reach the log, where Play reads them by name.
    /// </summary>
    private const string CountHits = """
        global int trials = 0;
        global int hits = 0;
        int Initialize() { return 0; }
        int Step(bool isRight) { trials = trials + 1; if (isRight) { hits = hits + 1; } return 0; }
        bool End() { return trials >= 100; }
        double CalculateThreshold() { return 0.0; }
        """;

    /// <summary>What changes how many answers there are, by the kind of stage.</summary>
    private static readonly ILookup<string, Action<BatteryStageInfo>> Variants = new (string Kind, Action<BatteryStageInfo> Change)[]
    {
        ("REABX", stage => stage.GetAll<REABX>().ToList().ForEach(blocks => (blocks.TrialsPerBlock, blocks.CorrectTrialThreshold) = (2, 1))),
        ("DigitSequenceTask", stage => stage.GetAll<FixedDigitCount>().Single().Value = 1),
        ("LocalPLAssessment", Choose<YesNoTask>),
        ("LocalPLAssessment", Choose<PeripheryTask>),
        ("LocalPLAssessment", Choose<TLTask>),
        ("LocalPLAssessment", Choose<LandoltCTask>),
    }.ToLookup(variant => variant.Kind, variant => variant.Change);

    /// <summary>Where people only say whether there was something, nobody has to guess, and the chance is 0.</summary>
    [Fact]
    public void Tasks_know_how_often_somebody_is_right_who_presses_at_random()
    {
        using var host = SweptDevice.Open();
        List<string> wrong = [];
        foreach (var kind in SweptKind.Wanted)
        {
            // The change that does nothing comes first, so each kind is also tried as it is. A
            // kind without variants gives an empty lookup, and LocalPLAssessment is tried five
            // times.
            foreach (var change in Variants[kind.Name].Prepend(_ => { }))
            {
                var stage = kind.CreateStage();
                change(stage);
                // LeadByScript has to come first, because it also puts the script in. Stages that
                // can't take one, and tasks whose rate is missing or 0, are passed over.
                if (!LeadByScript(stage) || stage.GetAll<IControlledTask>().SingleOrDefault()?.GuessRate is not (> 0 and var chance)) continue;
                var (trials, hits) = Play(host, stage);
                // Allows five standard deviations and one answer more. With a chance of 0.5 and
                // 100 trials that is 1 + 5 * 5 = 26, so 24 to 76 right answers pass.
                var isLikely = Math.Abs(hits - chance * trials) <= 1 + 5 * Math.Sqrt(chance * (1 - chance) * trials);
                if (!isLikely) wrong.Add($"{stage.DisplayName}, {kind.Name}: {hits} of {trials} were right, and not {chance:P1}.");
            }
        }
        Assert.Empty(wrong);
    }

    private static (int Trials, int Hits) Play(HeadlessHost host, BatteryStageInfo stage)
    {
        SweptDevice.Provide(host, stage);
        var (act, _) = SweptDevice.Begin(host, stage);
        for (; BatteryManager.IsRunning; host.StepFrame()) act();
        host.Run(0.5);
        // Max compares the paths as text, so this finds the latest log as long as later logs sort
        // last.
        var log = Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted"), "*_BatteryLog_*", SearchOption.AllDirectories).Max()!;
        var variables = JsonNode.Parse(File.ReadAllText(log))!["data"]!.AsArray()[^1]!["ScriptContext"]!;
        return (int.Parse($"{variables["trials"]}"), int.Parse($"{variables["hits"]}"));
    }

    private static void Choose<T>(BatteryStageInfo stage) where T : IPLTaskConfiguration
    {
        var assessment = ((LocalPLAssessmentStageInfo)stage).PLAssessmentInfo;
        PropertyGroupExtensions.Build(typeof(T), assessment, typeof(PLAssessmentInfo).GetProperty(nameof(PLAssessmentInfo.PLTaskConfiguration))!);
        assessment.BuildPartialPropertyGroup();
    }

    /// <returns>Whether the stage has a procedure that learns what was right.</returns>
    private static bool LeadByScript(BatteryStageInfo stage)
    {
        var (owner, property) = stage.GetAll<IPropertyGroup>().SelectMany(group => group.GetPropertyGroupProperties(), (group, property) => (group, property))
            .FirstOrDefault(place => place.property.GetSelectionTypes().Contains(typeof(ScriptedAlgorithm)));
        // Where no property offers ScriptedAlgorithm, FirstOrDefault gives a pair of nulls, and
        // the stage is left unchanged.
        if (property is null) return false;
        ((ScriptedAlgorithm)PropertyGroupExtensions.Build(typeof(ScriptedAlgorithm), owner, property)).Script = CountHits;
        return true;
    }
}
