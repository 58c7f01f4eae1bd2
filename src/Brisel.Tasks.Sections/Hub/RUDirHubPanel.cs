/*
 * Builds a screen of islands from the stages that implement IIslandTask, and plays the one that is
 * pressed. OnCreated has to run before BeginTask, which looks for the progress bar in the finished
 * screen and keeps the variables that a press hands on. The islands shrink as their number grows,
 * so that the whole grid fits into a fixed area. "Done" asks first, and only "Stop" moves the
 * battery on.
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
public sealed class RUDirHubPanel : StagePanel<RUDirHubTaskStageInfo>
{
    private const int MostInRow = 7;

    /// <summary>What is left for the islands on the narrowest screen.</summary>
    private static readonly Vector2 Sea = new(1920, 840);

    private static readonly Vector2 LargestIsland = new(560, 480);

    private Node screen = null!;
    private GlobalRuntimeContext variables = null!;

    public override void BeginTask(RUDirHubTaskStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        variables = scriptContext;
        // Single throws unless the frame holds exactly one progress bar; hidden ones are found and
        // counted too.
        screen.GetAll<ProgressBarUI>(inactive: true).Single().ApplyConfiguration(scriptContext);
    }

    protected override void OnCreated()
    {
        screen = Node.AddStageFrame(BatteryManager.AbortBattery, out _);
        var heading = screen.Row("Heading", Theme.Gap, alignment: Align.Center).Sized(height: 200);
        heading.Image(Pictures.Ufo, "Figure").Node.Sized(230, 180);
        heading.Text("Where would you like to go?", Theme.HeadingSize, bold: true).Wrap = false;

        var tasks = StageKinds.Create<IIslandTask>(Engine.Scenes).ToArray();
        var rows = screen.Column("Islands", 0, alignment: Align.Center).Flexible();
        // Rows of about the same length leave the most room for each island.
        var number = Math.Max(1, (tasks.Length + MostInRow - 1) / MostInRow);
        // Both divisions round up: 8 tasks give 2 rows of 4, where filling rows to the limit would
        // give 7 and 1. Without tasks, the lower bound of 1 keeps the divisions below from
        // dividing by zero, and Chunk from throwing.
        var inRow = Math.Max(1, (tasks.Length + number - 1) / number);
        // The smaller value counts for each axis: 2 rows of 4 give 480 by 420, while a single row
        // of 3 stops at 560 by 480.
        var size = Vector2.Min(LargestIsland, Sea / new Vector2(inRow, number));
        foreach (var (place, part) in tasks.Chunk(inRow).Index())
        {
            var row = rows.Row("Row", 0, alignment: Align.Center);
            foreach (var (column, task) in part.Index()) AddIsland(row.Add("Place").Sized(size.X, size.Y), task, ahead: place + column * 1.3, number > 1);
        }

        screen.Row("Bottom", alignment: Align.Center).Button("Done", AskWhetherDone).Large();
    }

    private void AskWhetherDone()
    {
        IsAsking = true;
        ModalDialog.ShowCustomSimpleModal(
            "Stop here?", QuitWords.Kept, "Go on", "Stop", buttonCLabel: null, escape: ModalDialog.Response.A, callback: answer =>
            {
                IsAsking = false;
                // Escape counts as Response.A, "Go on", so leaving the dialog that way stays in
                // the hub.
                if (answer == ModalDialog.Response.B) BatteryManager.AdvanceBatteryStage();
            });
    }

    private void AddIsland(Node place, BatteryStageInfo stage, double ahead, bool isSmall)
    {
        var task = (IIslandTask)stage;
        var button = place.Button(task.TaskTitle, Go, ButtonStyle.Quiet);
        // Leaves as much room on each side as Wafter moves the button, so that a floating island
        // stays within its place.
        button.Node.Fill(Wafter.Reach.X, Wafter.Reach.Y, Wafter.Reach.X, Wafter.Reach.Y);
        button.Node.Add(new Wafter { Ahead = ahead });
        button.Label!.Node.Anchor(default, new(1, 0.24f), default, default);
        button.Label.Size = isSmall ? Theme.SmallSize : Theme.TextSize;
        button.Node.Image(Pictures.Island, "Platform").Node.Anchor(new(0.05f, 0.24f), new(0.95f, 0.7f), default, default);
        // Starts at 0.56, below the platform's top edge at 0.7, so that the emblem overlaps the
        // platform.
        var emblem = button.Node.Add("Above").Anchor(new(0, 0.56f), new(1, 0.98f), default, default).Add("Emblem");
        emblem.Add(new FitAspect { Aspect = 1 });
        task.AddEmblem(emblem);

        void Go()
        {
            task.SetForHub();
            // The variables are read at the press, not when the island is made, as BeginTask has
            // not set them by then.
            BatteryManager.PlayInBetween(stage, variables);
        }
    }
}
