using System.Collections.Concurrent;
using Quarl.Host;
using Quarl.Host.Platform;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Brisel.Testing;

/// <summary>
/// Tests draw with the processor, the window with OpenGL. A screen that shows something new is therefore drawn both ways, and must look the
/// same.
/// </summary>
public static unsafe class BothWays
{
    /// <summary>Of the window's size: the processor takes far longer than OpenGL.</summary>
    private const float Scale = 0.5f;

    /// <summary>In pixels. The mean colours of blocks are compared.</summary>
    private const int BlockSize = 4;

    /// <summary>Of 255. Edges differ by up to 21, a coin that is seen from its edge by 37, a missing word by 50 and more.</summary>
    private const int Tolerance = 42;

    /// <summary>Where pictures that differ are kept.</summary>
    private static readonly string Album = Path.Combine(AppContext.BaseDirectory, "Pictures");

    private static readonly ConcurrentDictionary<int, bool> Seen = [];
    private static readonly OpenGlPainter? Painter = Open();
    private static readonly SDL_GLContextState* Context = LeaveContext();

    /// <summary>Whether this machine has an OpenGL that needs no display.</summary>
    public static bool Available => Painter is not null;

    /// <summary>Compares what a host shows from now on.</summary>
    public static void Watch(HeadlessHost host)
    {
        if (!Available) return;
        var version = 0;
        host.PictureShown += _ =>
        {
            var shown = host.Engine.Shown;
            if (version == shown.Version) return;
            version = shown.Version;
            var isNew = false;
            // What fades in is looked at when it is there.
            foreach (var (graphic, opacity) in shown.Visible) isNew |= opacity > 0.9f && Seen.TryAdd(Describe(graphic), true);
            if (isNew) Compare(host);
        };
    }

    /// <summary>Tells apart what may be drawn in another way, but not one trial from the next.</summary>
    private static int Describe(Graphic graphic)
    {
        var (red, green, blue, _) = graphic.Tint;
        var content = graphic switch
        {
            IText text => text.Text.Length > 0 ? 1 : 0,
            // A hidden stimulus stays where it is, with a contrast of 0.
            ProgrammedImage image => image.Numbers.Aggregate(0, (pattern, number) => 2 * pattern + (number.Any(part => part != 0) ? 1 : 0)),
            _ => 0,
        };
        return HashCode.Combine(graphic.GetType(), graphic.Node.Scene!.Name, graphic.Node.Name, red > 0.5f, green > 0.5f, blue > 0.5f, content);
    }

    private static void Compare(HeadlessHost host)
    {
        var (screen, engine) = (new Screen(), host.Engine);
        var size = engine.Screen.Size * (engine.Screen.Scale * Scale);
        var info = new SKImageInfo((int)size.X, (int)size.Y);
        screen.Fit(info.Size, 0, engine.Screen.Display);
        using var display = new DisplayList();
        display.Build(engine.Scenes.Roots(), screen);

        using var byProcessor = new SKBitmap(info);
        using (var surface = SKSurface.Create(info, byProcessor.GetPixels())) Draw(surface, null);
        using var byOpenGl = new SKBitmap(info);
        // The tests of a project run on several threads, OpenGL on one at a time.
        lock (Seen)
        {
            SDL_GL_MakeCurrent(Painter!.Window, Context);
            using (var surface = SKSurface.Create(Painter.Context, true, info.WithColorType(SKColorType.Rgba8888), 0, GRSurfaceOrigin.BottomLeft))
            {
                Draw(surface, Painter.Context);
                surface.ReadPixels(info, byOpenGl.GetPixels(), byOpenGl.RowBytes, 0, 0);
            }
            display.Dispose();
            SDL_GL_MakeCurrent(Painter.Window, null);
        }

        var (difference, place) = GetDifference(byProcessor, byOpenGl);
        if (difference <= Tolerance) return;
        var window = engine.Scenes.Active!.Name;
        Save(byProcessor, $"{window} by processor");
        Save(byOpenGl, $"{window} by OpenGL");
        throw new InvalidOperationException(
            $"OpenGL draws {window} otherwise than the processor, by {difference} of 255 at {place}: see {Album}. "
            + $"The screen shows: {string.Join(" | ", host.Texts())}");

        void Draw(SKSurface surface, GRContext? graphics)
        {
            surface.Canvas.Clear(engine.Background.ToBytes());
            display.Draw(surface.Canvas, info.Size, graphics);
        }
    }

    /// <summary>Where the mean colours of two pictures differ most, and by how much.</summary>
    private static (int Difference, SKPointI Place) GetDifference(SKBitmap one, SKBitmap other)
    {
        const int parts = 4;
        var first = one.GetPixelSpan();
        var second = other.GetPixelSpan();
        Span<int> sums = stackalloc int[parts];
        (int Difference, SKPointI Place) most = default;
        for (var top = 0; top + BlockSize <= one.Height; top += BlockSize)
        {
            for (var left = 0; left + BlockSize <= one.Width; left += BlockSize)
            {
                sums.Clear();
                for (var y = top; y < top + BlockSize; y++)
                {
                    var start = y * one.RowBytes + left * parts;
                    for (var i = 0; i < BlockSize * parts; i++) sums[i % parts] += first[start + i] - second[start + i];
                }
                foreach (var sum in sums)
                {
                    var difference = Math.Abs(sum) / (BlockSize * BlockSize);
                    if (difference > most.Difference) most = (difference, new(left, top));
                }
            }
        }
        return most;
    }

    private static void Save(SKBitmap picture, string name)
    {
        Directory.CreateDirectory(Album);
        using var file = File.Create(Path.Combine(Album, $"{name}.png"));
        picture.Encode(file, SKEncodedImageFormat.Png, 100);
    }

    private static OpenGlPainter? Open()
    {
        SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) return null;
        OpenGlPainter.PrepareWindow();
        var window = SDL_CreateWindow("", 8, 8, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        return window == null ? null : OpenGlPainter.TryCreate(window, out _);
    }

    private static SDL_GLContextState* LeaveContext()
    {
        var context = SDL_GL_GetCurrentContext();
        if (Painter is not null) SDL_GL_MakeCurrent(Painter.Window, null);
        return context;
    }
}
