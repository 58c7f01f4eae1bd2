/*
 * Times a frame of the drawing canvas in an offscreen window. The setup loads a scene with the
 * pen's canvas, settles 500 scribbles on it and keeps some lines that are still changing. One
 * benchmark recolours the fading lines and extends the drawn one; the other extends a single very
 * long line. Both repaint the canvas, step the engine and wait for the drawing to finish, and both
 * count on the same frame field.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Brisel.Tasks.Paper;
using Quarl.Host;
using Quarl.Host.Platform;
using static SDL.SDL3;

namespace Brisel.Benchmarks;

/// <summary>What a frame costs while somebody draws: well under 16 ms on software OpenGL, however full the sheet is.</summary>
public class PenBenchmarks
{
    private const int SettledLines = 500;
    private const int FadingLines = 5;
    private const double FrameSeconds = 1 / 60.0;

    private readonly List<Line> fading = [];
    private readonly Random random = new(1);
    private SdlPlatform platform = null!;
    private Engine engine = null!;
    private DrawingCanvas canvas = null!;
    private Line drawn = null!;
    private Line? unbroken;
    private int frame;

    [GlobalSetup]
    public void FillSheet()
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        platform = new("Benchmark", new(1920, 1080));
        if (platform.Graphics is null) throw new InvalidOperationException("There is no OpenGL here.");
        engine = new(platform);
        // The canvas is known only once the scene has been built, so whatever uses it, Scribble
        // and AnyPlace included, has to come after the loading.
        engine.Scenes.Register("Shown", root => canvas = Pen.AddTo(Desk.AddTo(root).Sheet).Canvas);
        _ = engine.Scenes.Load("Shown");
        engine.StepFrame(FrameSeconds);
        canvas.Prepare();
        canvas.Settle([.. Enumerable.Range(0, SettledLines).Select(_ => Scribble())]);
        fading.AddRange(Enumerable.Range(0, FadingLines).Select(_ => Scribble()));
        drawn = Scribble();
    }

    [GlobalCleanup]
    public void CloseWindow() => engine.Dispose();

    [Benchmark]
    public void Drawing_while_lines_fade()
    {
        // The grey climbs from 0 to 59/60 over 60 frames and starts again, so the fading lines
        // have a new colour in every frame.
        foreach (var line in fading) line.Color = Color.Gray(frame % 60 / 60f);
        // A line is settled once a second.
        if (frame++ % 60 == 0)
        {
            canvas.Settle([drawn]);
            // The settled line is done with, so the points that follow need a new one.
            drawn = Scribble();
        }
        drawn.Add(AnyPlace());
        canvas.Repaint();
        engine.StepFrame(FrameSeconds);
        platform.Graphics!.Flush(submit: true, synchronous: true); // or the software's own threads would still be drawing
    }

    [Benchmark]
    public void Drawing_on_after_three_minutes_without_lifting_the_pen()
    {
        // Three minutes of 60 seconds with 60 frames and 4 reports each make 43,200 points.
        const int reports = 4, points = 3 * 60 * 60 * reports;
        // Built in the first call and kept, so later calls pay only for the four new points and
        // the frame.
        if (unbroken is null)
        {
            unbroken = canvas.Draw(AnyPlace(), Color.Black, 7);
            for (var i = 0; i < points; i++) unbroken.Add(OnCircle(i));
        }
        for (var i = 0; i < reports; i++) unbroken.Add(OnCircle(frame++));
        canvas.Repaint();
        engine.StepFrame(FrameSeconds);
        platform.Graphics!.Flush(submit: true, synchronous: true);

        // Stays between 5% and 95% of the canvas in both directions: point 0 lies at half the
        // width and 95% of the height. The divisors 100 and 110 differ, so the path shifts from
        // round to round.
        Vector2 OnCircle(int point) =>
            new Vector2(canvas.Width, canvas.Height) * (new Vector2(MathF.Sin(point / 100f), MathF.Cos(point / 110f)) * 0.45f + new Vector2(0.5f));
    }

    /// <summary>As long as a way across the sheet, with a point every few pixels.</summary>
    private Line Scribble()
    {
        const int points = 100;
        var (from, to) = (AnyPlace(), AnyPlace());
        var line = canvas.Draw(from, Color.Black, 7);
        for (var i = 1; i <= points; i++)
        {
            // Equal steps along the straight way, each shifted by less than 4 in both directions;
            // at i = 100 the fraction is 1 and the line arrives at its goal.
            line.Add(Vector2.Lerp(from, to, (float)i / points) + new Vector2(random.NextSingle(), random.NextSingle()) * 4);
        }
        return line;
    }

    private Vector2 AnyPlace() => new(random.Next(canvas.Width), random.Next(canvas.Height));
}
