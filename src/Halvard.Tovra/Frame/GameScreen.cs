/*
 * Stacks a header with the score, the streak and the button that ends practice, then a progress
 * bar, then the play field, which takes the height that is left. The constructor builds all of it
 * once; Begin readies it for a section, and BeginPart for a part of one. ShowPoints only reads the
 * tracker, so a trial has to be counted there before its points are shown.
 */
using System.Numerics;
using Quarl.Host;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>What all games show while they are played: the points, how much is done, and the field.</summary>
internal sealed class GameScreen
{
    // In seconds.
    private const double FloatTime = 0.9;
    private const double PopTime = 0.25;

    private const float KeySize = 72;
    private const float ScoreGrowth = 1.2f;
    private const float WonWidth = 300;

    private readonly Label score;
    private readonly Label streak;
    private readonly ProgressBar progress;
    private readonly Button endPractice;
    private readonly Node header;

    public GameScreen(Node room, bool showsKeys, bool showsScore, Action practiceEnded)
    {
        var column = room.Column("Game").Fill().Stretched();
        header = column.Add("Header").Sized(height: Theme.ControlHeight);
        score = header.Text("0", Theme.HeadingSize, bold: true);
        score.Tint = Color.White;
        score.Node.Fill();
        // Also decides for ShowPoints, which stops early while this node is inactive.
        score.Node.Active = showsScore;
        streak = header.Text("", Theme.HeadingSize, bold: true, alignment: Align.Center);
        streak.Tint = PlayField.Gold;
        streak.Node.Fill();
        var corner = header.Row("Corner", alignment: Align.MiddleRight).Fill();
        endPractice = corner.Button(Say("Games_EndPractice"), practiceEnded);
        progress = column.ProgressBar();
        (progress.Tint, progress.Ground) = (PlayField.Gold, Color.White.WithAlpha(0.3f));
        progress.Node.Sized(height: 20);
        Field = new(column.Add("Place").Flexible(), showsKeys ? KeySize : 0);
    }

    public PlayField Field { get; }

    public double Progress { set => progress.Share = (float)value; }

    /// <summary>
    /// Writes 0 without asking a tracker, so a section needs a new ScoreTracker: an old one would
    /// bring its total back with the first points.
    /// </summary>
    public void Begin(bool isPractice)
    {
        endPractice.Node.Active = isPractice;
        score.Text = "0";
        BeginPart();
    }

    public void BeginPart()
    {
        streak.Text = "";
        Progress = 0;
    }

    /// <summary>Shows points that were just won or lost. They rise and fade.</summary>
    public void ShowPoints(int points, ScoreTracker tracker)
    {
        // Set before the early return, so that a slip clears the streak even when it costs no
        // points or the score is hidden.
        streak.Text = tracker.Streak > 1 ? Say("Games_Streak", new { Count = tracker.Streak }) : "";
        if (points == 0 || !score.Node.Active) return;
        score.Text = GameTexts.Write(tracker.Total);
        score.Node.Pivot = Align.MiddleLeft;
        score.Node.Scale = new(ScoreGrowth);
        score.Grow(Vector2.One, PopTime);

        // The number brings its own minus, so only a gain needs a sign: 50 becomes "+50", -500
        // stays "-500".
        var won = header.Text((points > 0 ? "+" : "") + GameTexts.Write(points), Theme.HeadingSize, bold: true);
        won.Tint = points > 0 ? PlayField.Good : PlayField.Bad;
        // Beside the score, however long that is while it is larger.
        var place = ScoreGrowth * score.MeasuredSize.X + Theme.Gap + WonWidth / 2;
        won.Node.At(Align.MiddleLeft, new(place, -30), new(WonWidth, 80));
        var group = won.Node.Add<Group>();
        won.Move(new(place, 30), FloatTime);
        group.Fade(0, FloatTime).Then(won.Node.Destroy);
    }
}
