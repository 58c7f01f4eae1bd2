using System.Numerics;
using System.Text.Json.Nodes;

namespace Brisel.Tasks.Paper;

/// <summary>A trail that is drawn as its log tells. What happened then happens again, whatever would come of the lines by themselves.</summary>
internal sealed class ReplayedTrail(
    DrawingCanvas canvas, Pen pen, TrailMakingTaskStageInfo stage, CircleGrid layout, TrailMakingTaskSummaryData summary)
    : DrawnTrail(canvas, pen, stage, layout, new(), player: null, summary, log: null)
{
    /// <summary>The circle in which the pen was.</summary>
    private string? circle;
    private bool wasHelped;

    /// <param name="next">The record after it.</param>
    public void Replay(JsonNode record, JsonNode? next)
    {
        switch ((string?)record["Event"])
        {
            case "Down":
                // A stroke begins in a circle, mostly, of which the log tells only then.
                if ((string?)next?["Event"] == "EnterCircle") circle = (string?)next["label"];
                Pen.PutDown(PlaceOf(record));
                break;
            case "Drag":
                Pen.Move(PlaceOf(record));
                break;
            case "Up":
                Pen.Move(PlaceOf(record));
                Pen.Lift();
                circle = null;
                break;
            case "EnterCircle":
                Pen.Move(PlaceOf(record));
                circle = (string?)record["label"];
                wasHelped = (string?)next?["Event"] == "ErrorHelp";
                if (Pen.IsDown) Draw(Pixel.At(PlaceOf(record)));
                break;
            case "ExitCircle":
                circle = null;
                Pen.Move(PlaceOf(record));
                break;
        }
    }

    protected override bool IsInside(int circle, Pixel place) => LabelOf(circle) == this.circle;

    protected override bool NeedsHelp() => wasHelped;

    private static Vector2 PlaceOf(JsonNode record) => new((int)record["x"]!, (int)record["y"]!);
}
