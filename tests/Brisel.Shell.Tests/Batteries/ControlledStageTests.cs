using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using Quarl.Scripting;
using Stimuli.Synthesized;

namespace Brisel.Shell.Tests;

/// <summary>A task that is no assessment, and whose settings follow a procedure all the same.</summary>
public sealed class ControlledStageTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void Settings_follow_the_procedure_of_a_copy_and_their_results_reach_the_battery()
    {
        // The file leaves out what is as usual: the procedure, too.
        var stored = Read(
            """
            {
              "Frequency": { "Type": "Controlled" },
              "Templates": [{ "Path": "Frequency", "Controller": "Algorithm", "Threshold": "found" }]
            }
            """);
        var stage = (Whistle)stored.Clone();
        stage.Algorithm.Initialize(0);
        stage.Initialize();
        var context = new GlobalRuntimeContext();
        for (var trial = 0; trial < 2; trial++)
        {
            stage.PrepareTrial();
            stage.Algorithm.SubmitTrialResult(true);
        }
        stage.Algorithm.LapseAbort(breakRequested: false);

        Assert.Equal("960", $"{stage.Templates.GetLoggedParameters()["Target"]![0]!["Value"]}");
        stage.PopulateOutputs(context);
        stage.Cleanup();
        Assert.Equal("1000", $"{context.Serialize()["found"]}");
        Assert.Equal(0, stored.Frequency.GetFrequency());
    }

    [Fact]
    public void A_setting_without_a_procedure_of_its_own_stays_at_its_first_step()
    {
        var stage = Read("""{ "Frequency": { "Type": "Controlled" } }""");
        stage.Initialize();
        Assert.Equal(1000, stage.Frequency.GetFrequency());
        stage.Templates.Single().Controller = "Nobody";
        Assert.Equal(
            "Template linked to non-existing controller: Nobody",
            Assert.Throws<ParameterizedCompositionException>(stage.Initialize).Message);
    }

    private static Whistle Read(string json)
    {
        var stage = new Whistle();
        var data = (JsonObject)JsonNode.Parse(json)!;
        data["Type"] = "Whistle";
        stage.Deserialize(data);
        stage.BuildPartialPropertyGroup();
        return stage;
    }

    [PropertyChoiceTitle("Whistle")]
    [StringFieldDisplay("StageLabel", "Stage Label", "Whistle")]
    private sealed class Whistle : ControlledStageInfo
    {
        [AppendSelection(typeof(FixedFrequency), typeof(ControlledFrequency))]
        public IFrequency Frequency { get; set; } = null!;

        [AppendSelection(typeof(ModifiedHughsonWestlakeAlgorithm))]
        public ModifiedHughsonWestlakeAlgorithm Algorithm { get; set; } = null!;

        public override string DisplayStageTypeText => "Whistle";

        public override bool Run(BaseBatteryStageRunner runner) => false;

        protected override IAlgorithm GetAlgorithm() => Algorithm;
    }
}
