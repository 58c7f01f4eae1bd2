/*
 * Shows the tasks that implement IIslandTask as islands of a fixed size, and plays the one that is
 * pressed. OnCreated builds the screen first; BeginTask then sets up its progress bar and keeps
 * the variables for later presses. More tasks lead to longer rows, not to smaller islands. "Done"
 * moves the battery on at once, without a question.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Scripting;

namespace Brisel.Tasks.Sections;

/// <summary>
/// The hub: floating islands, one for each task that brings one. Whoever ends or leaves a task comes back here, and chooses another,
/// until they are done.
/// </summary>
public sealed class RUDirHubTaskModePanel : StagePanel<RUDirHubTaskStageInfo>
{
    private const int MostInRow = 4;
    private const int MostInTallRows = 8;

    private Node screen = null!;
    private GlobalRuntimeContext variables = null!;

    public override void BeginTask(RUDirHubTaskStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        variables = scriptContext;
        screen.GetAll<ProgressBarUI>(inactive: true).Single().ApplyConfiguration(scriptContext);
    }

    protected override void OnCreated()
    {
        screen = Node.AddStageFrame(out _);
        var heading = screen.Row("Heading", Theme.Gap, alignment: Align.Center).Sized(height: 200);
        heading.Image(Pictures.Ufo, "Figure").Node.Sized(230, 180);
        heading.Text("Where would you like to go?", Theme.HeadingSize, bold: true).Wrap = false;

        var tasks = StageKinds.Create<IIslandTask>(Engine.Scenes).ToArray();
        var rows = screen.Column("Islands", Theme.Gap, alignment: Align.Center).Flexible();
        // Up to 8 tasks stand in rows of 4, so in two rows at most. Beyond that a third is taken,
        // rounded up, which keeps it to three rows: 9 give 3, 3 and 3, and 10 give 4, 4 and 2.
        var inRow = tasks.Length > MostInTallRows ? (tasks.Length + 2) / 3 : MostInRow;
        foreach (var (number, part) in tasks.Chunk(inRow).Index())
        {
            var row = rows.Row("Row", Theme.Gap, alignment: Align.Center);
            foreach (var (place, task) in part.Index()) AddIsland(row, task, ahead: number + place * 1.3);
        }

        screen.Row("Bottom", alignment: Align.Center).Button("Done", BatteryManager.AdvanceBatteryStage).Large();
    }

    private void AddIsland(Node row, BatteryStageInfo stage, double ahead)
    {
        var task = (IIslandTask)stage;
        var place = row.Add(task.TaskTitle).Sized(440, 400);
        var button = place.Button(task.TaskTitle, Go, ButtonStyle.Quiet);
        // These margins are wider than Wafter.Reach, 15 and 30, so 5 and 10 remain free when the
        // island has floated furthest.
        button.Node.Fill(20, 40, 20, 40);
        button.Node.Add(new Wafter { Ahead = ahead });
        button.Label!.Node.Anchor(default, new(1, 0), default, new(0, 80));
        button.Node.Image(Pictures.Island, "Platform").Node.Anchor(default, Vector2.One, new(20, 70), new(-20, -90));
        var emblem = button.Node.Add("Emblem").At(Align.UpperCenter, new(0, -80), new(150));
        task.AddEmblem(emblem);
        // Has to follow AddEmblem, which creates the pictures. They lie over the button, and would
        // otherwise catch presses meant for it.
        foreach (var picture in emblem.GetAll<Graphic>()) picture.CatchesPointer = false;

        void Go()
        {
            // Comes before the play, so that the stage starts with the hub's values.
            task.SetForHub();
            BatteryManager.PlayInBetween(stage, variables);
        }
    }
}
