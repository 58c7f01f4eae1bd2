using System.Numerics;
using System.Text.Json.Nodes;
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

/// <summary>
/// Circles on a sheet, and a pen that joins them. It knows which circle is next, shows what was right and wrong, and says where to go
/// on. This much is the same for a demonstration and for the test.
/// </summary>
internal class Trail
{
    // In centimetres. The circles' radius is that on letter paper.
    private const double PenRadius = 0.1;
    private const double CircleRadius = 0.67;

    /// <summary>In pixels. The circles that the pen may well be in are larger by this much.</summary>
    private const int CircleTolerance = 5;

    /// <summary>As shares of the sheet's shorter side.</summary>
    private const float SmallestCircle = 0.025f, LargestCircle = 0.05f;

    // In seconds.
    private const double SlowFade = 5;
    private const double FastFade = 0.5;

    private static readonly Vector2 LetterPaper = new(8.5f, 11);

    private static readonly LogRecord<Trail> Description = new("TrailMakingTaskEvents", "`CircleInfo` holds:")
    {
        { "Label", "Which trail it is.", trail => trail.grid.Label },
        { "ResolutionWidth", "pixels", "Width of the sheet.", trail => trail.canvas.Width },
        { "ResolutionHeight", "pixels", "Height of the sheet.", trail => trail.canvas.Height },
        { "ScreenDPI", "pixels/inch", "How large the pixels were.", trail => trail.canvas.DotsPerInch },
        { "CircleCount", "How many circles there are.", trail => trail.Count },
        { "CirclePixelRadius", "pixels", "Their radius.", trail => trail.radius },
        { "PenPixelRadius", "pixels", "Half of a line's breadth.", trail => trail.pen.Radius },
        {
            "CirclePixelTolerance", "pixels",
            "By how much, and by half a line's breadth, the next circle and the one before it are larger than they look.", _ => CircleTolerance
        },
        {
            "Circles", "`label`, `x` and `y` of each, in their order.", trail => new JsonArray([.. trail.grid.Circles.Select((circle, i) =>
            {
                var centre = Pixel.Nearest(trail.centres[i]);
                return new JsonObject { ["label"] = circle.Label, ["x"] = centre.X, ["y"] = centre.Y };
            })])
        },
    };

    private static readonly Vector2[] Sides = [Vector2.UnitY, -Vector2.UnitY, Vector2.UnitX, -Vector2.UnitX];

    private static readonly Vector2[] Corners =
        [.. new Vector2[] { new(1, 1), new(-1, 1), new(1, -1), new(-1, -1) }.Select(Vector2.Normalize)];

    private static readonly Color DrawingColor = Color.Black;
    private static readonly Color CorrectColor = Color.Gray(0.36f);
    private static readonly Color IncorrectColor = new(1, 0, 0);
    private static readonly Color IncorrectFadedColor = new(1, 0.5f, 0.5f);
    private static readonly Color CorrectCircleColor = new(0, 1, 0);

    private readonly DrawingCanvas canvas;
    private readonly Pen pen;
    private readonly TrailMakingPanel.ConfigurationOptions texts;
    private readonly QuarlClipPlayer? player;
    private readonly CircleGrid grid;
    private readonly Vector2[] centres;
    private readonly CircleView[] views;
    private readonly TapArrow arrow = new();

    /// <summary>On which side of a circle something is written.</summary>
    private readonly Dictionary<int, Vector2> markedSides = [];
    private readonly Fades fades = new();
    private readonly int radius;

    /// <summary>Since a line was finished last.</summary>
    private readonly List<Pixel> path = [];
    private IReadOnlyList<Line> redLines = [];
    private int lastIncorrect = -1;

    /// <summary>The circle in which the pen is, and whether that was right or wrong.</summary>
    private int inside = -1;
    private bool isJudged;

    /// <param name="player">Plays a tone for each circle, if there is one.</param>
    public Trail(
        DrawingCanvas canvas, Pen pen, TrailMakingGridStageInfo stage, CircleGrid layout, TrailMakingPanel.ConfigurationOptions texts,
        QuarlClipPlayer? player)
    {
        (this.canvas, this.pen, this.texts, this.player) = (canvas, pen, texts, player);
        canvas.Clear();
        canvas.Node.DestroyChildren();
        pen.TakeAway();
        pen.TakeLines();
        pen.Radius = canvas.ToPixels(PenRadius);
        pen.Color = texts.UseDrawingColor ? DrawingColor : CorrectColor;

        var size = new Vector2(canvas.Width, canvas.Height);
        var page = size / canvas.DotsPerInch / LetterPaper;
        var shorterSide = Math.Min(size.X, size.Y);
        radius = (int)Math.Clamp(
            canvas.ToPixels(CircleRadius * Math.Min(page.X, page.Y)), SmallestCircle * shorterSide, LargestCircle * shorterSide);
        grid = layout.IsPlaced ? layout : layout.Fit(canvas.Width > canvas.Height, stage.MirrorHorizontal, stage.MirrorVertical);
        if (!grid.IsPlaced && !grid.IsSample) grid = grid.Stretch(new Vector2(radius) / size);
        centres = [.. grid.Circles.Select(circle => circle.Position * size)];
        views = [.. grid.Circles.Select(circle => new CircleView(canvas.Node, circle.Position, new Vector2(radius) / size, ToShownText(circle)))];
        if (stage.ShowStartEnd)
        {
            AddMarker(0, texts.BeginText);
            AddMarker(Count - 1, texts.EndText);
        }
        if (stage.ShowStartArrow) PointAt(0, texts.BeginText);
    }

    public int Count => views.Length;

    /// <summary>The last circle that was reached in its turn; -1 before the first.</summary>
    public int LastCorrect { get; private set; } = -1;

    public bool IsComplete => LastCorrect == Count - 1;

    /// <summary>Says beside the sheet what the arrow means that points back.</summary>
    public string Help { get; private set; } = "";

    public Vector2 CentreOf(int circle) => centres[circle];

    public JsonObject Describe() => Description.Of(this);

    /// <summary>Shows what this frame changes.</summary>
    public void Step() => fades.Step();

    /// <summary>The pen has been lifted. Wherever it comes down next, it enters a circle anew.</summary>
    public virtual void Lift(Pixel place)
    {
        inside = -1;
        if (IsComplete) EndCorrectLine();
    }

    /// <summary>The pen draws on this pixel.</summary>
    public void Pass(Pixel place)
    {
        path.Add(place);
        var circle = FindCircle(place);
        if (circle < 0)
        {
            Leave(place);
            return;
        }
        if (circle != inside)
        {
            (inside, isJudged) = (circle, false);
            OnEntered(circle, place);
        }
        if (!isJudged) isJudged = Judge(circle, place);
    }

    /// <summary>The pen comes back to the last right circle, where it is to go on.</summary>
    public virtual void EndHelp()
    {
        lastIncorrect = -1;
        arrow.Hide();
        Help = "";
        if (redLines.Count == 0) return;
        canvas.Revive(redLines);
        FadeLines(redLines, IncorrectFadedColor, CorrectColor, FastFade);
        redLines = [];
    }

    protected DrawingCanvas Canvas => canvas;

    protected Pen Pen => pen;

    protected IReadOnlyList<Pixel> Path => path;

    protected string LabelOf(int circle) => grid.Circles[circle].Label;

    protected bool IsLetter(int circle) => grid.Circles[circle].IsLetter;

    protected int FindCircle(Pixel place)
    {
        for (var i = 0; i < Count; i++)
            if (IsInside(i, place)) return i;
        return -1;
    }

    /// <summary>Whether the pen is in a circle. The next one and the last right one forgive a little.</summary>
    protected virtual bool IsInside(int circle, Pixel place)
    {
        var tolerance = circle == LastCorrect || circle == LastCorrect + 1 ? CircleTolerance + pen.Radius : 0;
        return Vector2.Distance(centres[circle], place.ToVector()) <= radius + tolerance;
    }

    /// <summary>Whether a wrong circle at this place counts as one.</summary>
    protected virtual bool IsForgiven(Pixel place) => false;

    protected virtual void OnEntered(int circle, Pixel place)
    {
    }

    protected virtual void OnLeft(int circle, Pixel place)
    {
    }

    /// <summary>The pen is outside of all circles.</summary>
    protected virtual void OnOutside(Pixel place)
    {
    }

    protected virtual void OnReached(int circle)
    {
    }

    /// <summary>A wrong circle was touched.</summary>
    protected virtual void OnError()
    {
        if (LastCorrect < 0) return;
        ShowError();
        PointToLastCorrect();
    }

    /// <summary>Marks the line as wrong, and takes the pen away. The line turns gray when the participant has gone back.</summary>
    protected void ShowError()
    {
        pen.TakeAway();
        redLines = EndLine(IncorrectColor, IncorrectFadedColor, FastFade);
    }

    protected void PointToLastCorrect()
    {
        PointAt(LastCorrect, texts.RestartArrowText);
        Help = texts.GetHelpLine(nameof(texts.RestartArrowText));
    }

    /// <summary>The corridor from the last right circle to the next, and a little beyond both.</summary>
    protected bool IsOnTheWay(Pixel place)
    {
        const float halfBreadth = 0.061f;
        if (LastCorrect < 0 || IsComplete) return false;
        var (from, to) = (centres[LastCorrect], centres[LastCorrect + 1]);
        var direction = Vector2.Normalize(to - from);
        var beyond = radius + CircleTolerance + pen.Radius;
        var along = Vector2.Dot(place.ToVector() - from, direction);
        var aside = Vector2.Distance(place.ToVector(), from + along * direction);
        return along >= -beyond && along <= Vector2.Distance(from, to) + beyond && aside <= halfBreadth * canvas.Width;
    }

    /// <summary>Finishes the line, and returns what was drawn of it since the last one.</summary>
    private IReadOnlyList<Line> EndLine(Color from, Color to, double seconds)
    {
        if (seconds == FastFade) fades.Hurry(FastFade);
        var lines = pen.TakeLines();
        if (path.Count > 0) FadeLines(lines, from, to, seconds);
        else canvas.Settle(lines);
        path.Clear();
        return lines;
    }

    private void EndCorrectLine() => EndLine(pen.Color, CorrectColor, FastFade);

    private void Leave(Pixel place)
    {
        if (inside >= 0) OnLeft(inside, place);
        if (inside >= 0 && inside == LastCorrect) EndCorrectLine();
        inside = -1;
        OnOutside(place);
    }

    /// <summary>False where the pen may be in a wrong circle without a mistake, as long as it stays there.</summary>
    private bool Judge(int circle, Pixel place)
    {
        if (circle == LastCorrect + 1)
        {
            Reach(circle);
        }
        else if (circle != LastCorrect && circle != lastIncorrect)
        {
            if (IsForgiven(place)) return false;
            OnError();
            EndLine(IncorrectColor, IncorrectFadedColor, SlowFade);
            Flash(circle, IncorrectColor, SlowFade);
            Play(() => FeedbackSounds.FeedbackChord(false, circle, NoteProgression.Scale, 1, 3));
            lastIncorrect = circle;
        }
        return true;
    }

    private void Reach(int circle)
    {
        if (circle == 0) arrow.Hide();
        else FadeCircle(LastCorrect, FastFade);
        (LastCorrect, lastIncorrect) = (circle, -1);
        EndCorrectLine();
        fades.Drop(views[circle]);
        views[circle].Color = CorrectCircleColor;
        if (IsComplete) FadeCircle(circle, FastFade);
        Play(IsComplete
            ? FeedbackSounds.LevelCompleteFanfare
            : () => FeedbackSounds.HarmonicComplex(circle, NoteProgression.Scale, 1, 3, 0.2));
        OnReached(circle);
    }

    private void Flash(int circle, Color color, double seconds)
    {
        views[circle].Color = color;
        FadeCircle(circle, seconds);
    }

    private void FadeCircle(int circle, double seconds)
    {
        var view = views[circle];
        fades.Add(view, view.Color, Color.Black, seconds, color => view.Color = color);
    }

    private void FadeLines(IReadOnlyList<Line> lines, Color from, Color to, double seconds) => fades.Add(lines, from, to, seconds, color =>
    {
        foreach (var line in lines) line.Color = color;
        canvas.Repaint();
    }, () => canvas.Settle(lines));

    /// <summary>No line waits for its sound: that is made on another thread.</summary>
    private async void Play(Func<IQuarlStream> compose)
    {
        if (player is null) return;
        var sound = await Work.Run(compose);
        if (player.Exists) player.PlayStream(sound);
    }

    private void PointAt(int circle, string word)
    {
        const float scale = 0.6f;
        var side = Sides.Concat(Corners).Where(side => Vector2.Dot(side, markedSides.GetValueOrDefault(circle)) <= 0).MaxBy(side =>
            arrow.GetRooms(word, scale, side).Min(room => FindFreeRoom(circle, radius * side + room.Middle, room.Size / 2)));
        arrow.PointAt(canvas.Node, (centres[circle] + side * radius) / new Vector2(canvas.Width, canvas.Height), word, scale, side);
    }

    /// <summary>Writes beside a circle, on the side that is farthest from the others.</summary>
    private void AddMarker(int circle, string text)
    {
        const float gap = 6;
        if (string.IsNullOrWhiteSpace(text)) return;
        var face = views[circle].Node.Add("Marker");
        face.Add(new Box { Tint = CircleView.Face, Corner = gap, CatchesPointer = false });
        var label = face.Text(text, Theme.SmallSize, bold: true, Align.Center);
        label.Wrap = false;
        label.Node.Fill();
        var half = new Vector2(label.Wish(Axis.X)!.Value.Preferred, Theme.SmallSize * 1.2f) / 2;
        var side = Sides.MaxBy(side => FindFreeRoom(circle, Aside(side), half));
        face.At(Align.Center, Aside(side), 2 * half);
        markedSides[circle] = side;

        Vector2 Aside(Vector2 side) => side * (half + new Vector2(radius + gap));
    }

    /// <summary>How far the other circles are from something beside one of them; less than nothing where it would leave the sheet.</summary>
    /// <param name="place">Of its middle, seen from the circle.</param>
    /// <param name="half">Of its size.</param>
    private float FindFreeRoom(int circle, Vector2 place, Vector2 half)
    {
        var middle = centres[circle] + place;
        if (!IsOnSheet(beyond: radius)) return -1;
        var nearest = centres.Where((_, i) => i != circle).Min(other => Vector2.Distance(other, Vector2.Clamp(other, middle - half, middle + half)));
        // Rather a little beyond the edge than on a circle.
        return Math.Min(nearest, IsOnSheet(beyond: 0) ? 2 * radius : radius);

        bool IsOnSheet(float beyond)
        {
            var least = half - new Vector2(beyond, 0);
            return middle == Vector2.Clamp(middle, least, new Vector2(canvas.Width, canvas.Height) - least);
        }
    }

    private string ToShownText(Circle circle)
    {
        var letter = circle.Label[0] - 'A';
        return circle.IsLetter && letter < texts.Alphabet.Length ? $"{texts.Alphabet[letter]}" : circle.Label;
    }
}
