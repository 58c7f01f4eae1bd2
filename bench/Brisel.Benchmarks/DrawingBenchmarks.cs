/*
 * Times single frames of an engine that draws to an offscreen window. Each setup opens the window
 * with a scene of its own: patches with random stripes, the same in linear light, a field of equal
 * patches, a few on grey, or a form. The patch benchmarks then change the nodes kept in the shared
 * list, step the engine by one frame and wait for the drawing to finish. Several benchmarks have
 * the same body and differ only in the setup that names them as its target.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Brisel.Tasks.Vision;
using Quarl.Host;
using Quarl.Host.Platform;
using static SDL.SDL3;

namespace Brisel.Benchmarks;

/// <summary>
/// What a frame costs: a screen of 600 turning, fading patches should draw in under 10 ms on software OpenGL. In linear light it
/// should take no longer if they are alike, as in a field that hides a contour, and twice as long if each has stripes of its own. A
/// few of them on a plain ground, as most vision tasks show them, should take less than 4 ms there. A screen at rest should take less
/// than 1 ms and allocate nothing.
/// </summary>
[MemoryDiagnoser]
public class DrawingBenchmarks
{
    private const int Count = 600;
    private const double FrameSeconds = 1 / 60.0;

    /// <summary>
    /// The window is a Gaussian around the middle of a 64 by 64 patch, with a standard deviation of
    /// 10, since 2 * 10 * 10 = 200. At the middle of an edge, 32 away, it has fallen to exp(-5.12),
    /// about 0.006, so no border shows. It multiplies colour and alpha alike, which gives
    /// premultiplied colour.
    /// </summary>
    private const string Stripes = """
        uniform float frequency;
        uniform float phase;
        uniform float contrast;

        half4 main(float2 place) {
            float2 d = place - 32;
            float window = exp(-dot(d, d) / 200);
            return half4(half3(0.5 + 0.5 * contrast * sin(frequency * d.x + phase)), 1) * window;
        }
        """;

    private readonly List<(Node Node, ProgrammedImage Image)> patches = [];
    private SdlPlatform platform = null!;
    private Engine engine = null!;

    /// <summary>
    /// Having no target, this setup serves the benchmarks that no other setup names: the turning,
    /// fading patches and those with new numbers.
    /// </summary>
    [GlobalSetup]
    public void ShowPatches() => OpenWindow(root => AddPatches(root, Count));

    [GlobalSetup(Target = nameof(Patches_in_linear_light))]
    public void ShowPatchesInLinearLight() => OpenWindow(root =>
    {
        root.Add<LinearLight>();
        AddPatches(root, Count);
    });

    [GlobalSetup(Target = nameof(Patches_alike_in_linear_light))]
    public void ShowFieldInLinearLight() => OpenWindow(root =>
    {
        root.OnMeanLight();
        var random = new Random(1);
        for (var i = 0; i < Count; i++)
        {
            var gabor = new Gabor(root);
            gabor.Node.At(Align.LowerLeft, FindPlace(random), new(64));
            // The same numbers for every patch make the field alike; only place and, later,
            // rotation and tint differ.
            gabor.Show(new(0.75, 0, 0, 2.5));
            patches.Add((gabor.Node, gabor.Node.Get<ProgrammedImage>()!));
        }
    });

    [GlobalSetup(Target = nameof(A_few_patches_on_grey_in_linear_light))]
    public void ShowFewPatchesInLinearLight() => OpenWindow(root =>
    {
        root.Add<LinearLight>();
        root.Add(new Box { Tint = Color.Gray(0.73f) });
        AddPatches(root, 8);
    });

    [GlobalSetup(Target = nameof(Idle_screen))]
    public void ShowForm() => OpenWindow(root =>
    {
        var form = root.Centered(800);
        form.Text("Who is taking part?", Theme.HeadingSize, bold: true);
        for (var i = 1; i <= 5; i++)
        {
            form.Field($"Question {i}");
            form.Button($"Answer {i}");
        }
    });

    private void OpenWindow(Action<Node> build)
    {
        // SDL reads these hints when its video and audio start, so they have to be set before the
        // platform is made.
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        platform = new("Benchmark", new(2048, 1536));
        if (platform.Graphics is null) throw new InvalidOperationException("There is no OpenGL here.");
        engine = new(platform);
        engine.Scenes.Register("Shown", build);
        _ = engine.Scenes.Load("Shown");
        // The first frame is spent here, so that its one-time work stays out of the measurements.
        engine.StepFrame(FrameSeconds);
    }

    [GlobalCleanup]
    public void CloseWindow() => engine.Dispose();

    [Benchmark]
    public void Turning_fading_patches()
    {
        for (var i = 0; i < patches.Count; i++)
        {
            var (node, image) = patches[i];
            node.Rotation += 1;
            // Alpha swings between 0 and 1. It starts at 0.5 for a patch with rotation and index
            // 0, and a full swing takes a rise of 2π * 50, about 314, in their sum. Adding the
            // index keeps the patches out of step.
            image.Tint = Color.White.WithAlpha(0.5f + 0.5f * MathF.Sin((node.Rotation + i) / 50));
        }

        DrawFrame();
    }

    [Benchmark]
    public void Patches_in_linear_light() => Turning_fading_patches();

    [Benchmark]
    public void Patches_alike_in_linear_light() => Turning_fading_patches();

    [Benchmark]
    public void A_few_patches_on_grey_in_linear_light() => Turning_fading_patches();

    [Benchmark]
    public void Patches_with_new_numbers()
    {
        foreach (var (node, image) in patches)
        {
            node.Rotation += 1;
            // A new uniform for every patch in every frame, where the other benchmarks change only
            // rotation and tint. The shader adds the phase inside its sine, so the stripes move on
            // by one radian a frame.
            image.Set("phase", node.Rotation);
        }

        DrawFrame();
    }

    [Benchmark]
    public void Idle_screen() => engine.StepFrame(FrameSeconds);

    private void AddPatches(Node root, int count)
    {
        // One program serves all the patches of a scene; they differ by the numbers set on their
        // images.
        var program = new PixelProgram(Stripes);
        var random = new Random(1);
        for (var i = 0; i < count; i++)
        {
            var node = root.Add("Patch").At(Align.LowerLeft, FindPlace(random), new(64));
            var image = node.Add(new ProgrammedImage { Program = program });
            // Between 0.2 and 0.7 radians per pixel, which makes stripes about 31 to 9 pixels wide
            // from crest to crest.
            image.Set("frequency", 0.2f + random.NextSingle() / 2);
            image.Set("phase", random.NextSingle());
            image.Set("contrast", 0.8f);
            patches.Add((node, image));
        }
    }

    /// <summary>
    /// Keeps at least 32, half a patch, from the edges of the 2048 by 1536 window; the upper bounds
    /// of Next are exclusive.
    /// </summary>
    private static Vector2 FindPlace(Random random) => new(random.Next(32, 2016), random.Next(32, 1504));

    private void DrawFrame()
    {
        engine.StepFrame(FrameSeconds);
        platform.Graphics!.Flush(submit: true, synchronous: true); // or the software's own threads would still be drawing
    }
}
