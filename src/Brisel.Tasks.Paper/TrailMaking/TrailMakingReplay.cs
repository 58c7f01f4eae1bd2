/*
 * Plays a trail back from its event log. `Register` makes the window known and returns the action
 * by which a file is opened in it; `Open` then runs `Play` and shows a message if that fails.
 * `Play` rebuilds stage, circles and sheet from the first record and hands each later one to a
 * `ReplayedTrail` when its time has come. A running offset translates logged times into present
 * ones and leaves pauses out.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Utility.FileBrowser;

namespace Brisel.Tasks.Paper;

/// <summary>Shows how somebody drew a trail, from its log and as fast as they did. It writes no log itself.</summary>
public sealed class TrailMakingReplay : ModePanel
{
    private const string Window = "TrailMakingReplay";

    private Desk desk = null!;
    private Label title = null!;
    private Label counts = null!;

    /// <summary>Makes the window known, and lets the page of all files open it.</summary>
    public static FileAction Register(SceneManager scenes)
    {
        scenes.Register(Window, root => root.Add(new TrailMakingReplay()));
        return new("Replay", IsLog, path =>
        {
            MenuManager.PushCurrentWindowState();
            MenuManager.Show<TrailMakingReplay>(Window, replay => replay.Open(path));
        });

        // Only the file's own name is searched, so a folder with such a name doesn't count.
        static bool IsLog(string path) => path.EndsWith(".json") && Path.GetFileName(path).Contains("_TrailMakingTaskEvents_");
    }

    protected override void OnCreated()
    {
        var screen = Node.Column("Screen", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        screen.Row("Top").Button("← Back", MenuManager.PopWindowState);
        desk = Desk.AddTo(screen.Add("Room").Flexible());
        title = desk.Column.Text("", Theme.TitleSize, bold: true);
        counts = desk.Column.Text("", Theme.ReadingSize);
    }

    private void Open(string path)
    {
        Run(Steps());

        IEnumerator<Wait?> Steps()
        {
            // `Play` runs as a routine of its own, so that its exception ends up in `Failure` and
            // can be shown. It doesn't end by itself after the last record, so normally this wait
            // just goes on.
            var playing = Run(Play(path));
            yield return Wait.Until(() => playing.Ended);
            if (playing.Failure is not { } failure) yield break;
            Fault.Show("This log can't be replayed", $"{Path.GetFileName(path)}: {failure.Message}", "", MenuManager.PopWindowState);
        }
    }

    private IEnumerator<Wait?> Play(string path)
    {
        // Nothing is checked beforehand: a missing field or a wrong type throws, and `Open` shows
        // the message.
        var records = StrictJson.Parse(File.ReadAllText(path))!["data"]!.AsArray();
        var start = records[0]!;
        var stage = new TrailMakingTaskStageInfo();
        stage.Deserialize(start["Parameters"]!.AsObject());
        stage.BuildPartialPropertyGroup();
        var layout = CircleGrid.Find(stage.GridType) ?? throw new InvalidDataException($"There is no trail called \"{stage.GridType}\".");
        title.Text = layout.Label;

        var sheet = start["CircleInfo"]!;
        var (width, height) = ((int)sheet["ResolutionWidth"]!, (int)sheet["ResolutionHeight"]!);
        // The log has places in pixels, `PlaceAt` gets them as fractions of the sheet: x = 300 on
        // a width of 1200 becomes 0.25. So the circles lie where the participant saw them.
        layout = layout.PlaceAt(
            sheet["Circles"]!.AsArray().Select(circle => new Vector2((float)circle!["x"]! / width, (float)circle["y"]! / height)));
        desk.Landscape = width > height;
        var pen = Pen.AddTo(desk.Sheet);
        pen.Node.Add(new FitAspect { Aspect = (float)width / height });
        // Takes the logged size and not that of this screen, so that logged pixels can be used as
        // they are.
        pen.Canvas.Prepare(width, height, (float)sheet["ScreenDPI"]!);
        var summary = new TrailMakingTaskSummaryData(pen.Canvas.DotsPerInch);
        var trail = Begin();
        // The lambdas share the local variable `trail`, so after a restart they reach the new one.
        pen.Begins = place => trail.Begin(place);
        pen.Passed += place => trail.Draw(place);
        pen.Lifted += place => trail.Lift(place);
        pen.Sampled += (act, place, pressure) => trail.Sample(act, place, pressure);

        // Nothing happened while somebody was asked whether to stop.
        var offset = TimeOf(start) - PenStats.Now;
        // Record 0 was used above. If it was logged at 10000 and the clock stood at 2000, the
        // offset is 8000, and a record logged at 10500 is due when the clock reaches 2500.
        for (var i = 1; i < records.Count; i++)
        {
            var (record, next) = (records[i]!, i + 1 < records.Count ? records[i + 1] : null);
            // Records that are already due skip this loop, so several can be replayed within one
            // frame and a slow frame is caught up.
            while (TimeOf(record) - offset > PenStats.Now)
            {
                ShowProgress();
                yield return null;
            }
            // A pause at 20000 followed by a record at 50000 adds 30000 to the offset, so that
            // record is due at once. A pause at the very end has nothing to skip to.
            if ((string?)record["Event"] == "Pause" && next is not null) offset += TimeOf(next) - TimeOf(record);
            // Does what `Restart` does in `TrailMakingPanel`. The new trail must be there before
            // the record is replayed below.
            if ((string?)record["Event"] == "Restart")
            {
                summary.Reset();
                trail = Begin();
            }
            trail.Replay(record, next);
        }
        // The records are used up, but the trail is still stepped for as long as the window stays
        // open.
        while (true)
        {
            trail.Step();
            yield return null;
        }

        ReplayedTrail Begin() => new(pen.Canvas, pen, stage, layout, summary);

        void ShowProgress()
        {
            trail.Step();
            // Called for its effect on the trail; a replay has no use for the answer.
            trail.StopIfDue();
            // The total counts once it is above 0; until then the time since the first circle
            // runs. Both are in milliseconds and shown in seconds.
            var time = summary.TotalDrawTime > 0 ? summary.TotalDrawTime : summary.TimeSinceFirstCorrectCircle;
            counts.Text =
                $"""
                {trail.LastCorrect + 1} of {trail.Count} circles
                Errors: {summary.ErrorCount}
                Helps: {summary.HelpCount}
                New starts: {summary.ResetCount}
                Time: {time / 1000:0.0} s
                """;
        }
    }

    private static double TimeOf(JsonNode record) => (double)record["t"]!;
}
