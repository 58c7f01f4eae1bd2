/*
 * Checks what reaches the screen, mostly by building a small scene in a HeadlessHost, taking its
 * picture and comparing pixels with values worked out by hand. Node positions count upwards and
 * name the middle of a node, while pixel rows count downwards from the top. A host made without a
 * size is 2048 by 1536 pixels, which the pixel places below rely on. The caller owns each bitmap
 * that Picture returns and disposes it. A few tests need no host and work on Picture and its file
 * formats alone.
 */
using System.Numerics;
using SkiaSharp;

namespace Quarl.Host.Tests;

public class DrawingTests
{
    [Fact]
    public void The_screen_shows_each_change_once_also_when_its_layout_was_asked_for_before()
    {
        using var host = new HeadlessHost();
        Box? stimulus = null;
        host.Show(root => stimulus = root.Add("Stimulus").Add<Box>());
        host.StepFrame();
        var before = host.PicturesShown;

        stimulus!.Tint = Color.Black;
        // Whoever moves the mouse asks what lies under it.
        host.PointerMove(new(10, 10));
        // Several frames pass in this time, yet only the first has something new to show. The
        // pointer's question may settle the layout early, but must not use up the change that
        // calls for a new picture.
        host.Run(0.1);

        Assert.Equal(before + 1, host.PicturesShown);
    }

    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1920, 1080)]
    public void A_screen_fills_its_window(int width, int height)
    {
        using var host = new HeadlessHost(width, height);
        host.Show(root => root.Add("Shade").Fill().Add(new Box { Tint = Color.Black }));
        using var picture = host.Picture();
        // The two opposite corners suffice: a scene scaled or placed wrongly for a tall or a wide
        // window would leave one of them in the background's colour.
        Assert.All([(0, 0), (width - 1, height - 1)], corner => Assert.Equal(SKColors.Black, picture.GetPixel(corner.Item1, corner.Item2)));
    }

    [Fact]
    public void Linear_light_shows_less_than_a_step_and_mixes_as_light_does()
    {
        using var host = new HeadlessHost();
        host.Show(root =>
        {
            var panel = root.Add("Panel").Fill();
            panel.Add<LinearLight>();
            // A level between two steps of the screen on the left, white at half its light on the right.
            panel.Add("Fine").Anchor(new(0, 0), new(0.5f, 1), default, default).Add(new Box { Tint = Color.Gray(100.25f / 255) });
            panel.Add("Half").Anchor(new(0.5f, 0), new(1, 1), default, default).Add(new Box { Tint = Color.Black });
            panel.Add("Light").Anchor(new(0.5f, 0), new(1, 1), default, default).Add(new Box { Tint = Color.White.WithAlpha(0.5f) });
        });
        using var picture = host.Picture();
        // Averages the red of a block of 200 by 200 pixels whose top left corner is at (from,
        // 100). A pixel holds whole steps only, so 100.25 can appear only as a mixture, such as
        // three pixels of 100 to one of 101. The blocks at 100 and 1500 lie well inside the left
        // and right halves, which meet at 1024.
        double Mean(int from) => Enumerable.Range(0, 40000).Average(i => picture.GetPixel(from + i % 200, 100 + i / 200).Red);
        Assert.Equal(100.25, Mean(100), 0.05);
        // Half the light of white is encoded as 188, not as 128.
        Assert.Equal(187.5, Mean(1500), 0.6);
    }

    [Fact]
    public void Linear_light_shows_a_thousandth_of_contrast()
    {
        // The wave swings by 0.5 * 0.001 = 0.0005 of full light. Near this grey one step of an
        // 8-bit channel is about 0.006, so the wave is roughly a twelfth of a step and is lost if
        // the screen merely rounds.
        const float contrast = 0.001f, mean = 0.5f, waves = 0.3f;
        using var host = new HeadlessHost();
        var grating = new PixelProgram($"half4 main(float2 place) {{ return half4(half3({mean} * (1 + {contrast} * sin({waves} * place.x))), 1); }}");
        host.Show(root =>
        {
            root.Add<LinearLight>();
            root.Add(new ProgrammedImage { Program = grating });
        });
        using var picture = host.Picture();
        // Four bytes make a pixel. The grating is grey, so the first byte of each pixel stands for
        // its colour, whatever the order of the channels.
        var pixels = picture.GetPixelSpan();
        double amplitude = 0;
        for (var i = 0; i < pixels.Length; i += 4)
        {
            // Turns the encoded byte back into light with the upper branch of the sRGB curve. The
            // short linear branch near black is not needed, as these values lie around 188.
            var light = Math.Pow((pixels[i] / 255.0 + 0.055) / 1.055, 2.4);
            // Multiplying by the expected wave and averaging singles out its amplitude and lets
            // noise cancel. The factor 2 makes up for the mean of a squared sine, which is a half.
            // The remainder by RowBytes gives the column: with rows of 8192 bytes, i = 8200 is
            // column 2. The 0.5 is there because the program is asked at the middle of a pixel.
            amplitude += 2 * (light - mean) * Math.Sin(waves * (i % picture.RowBytes / 4 + 0.5)) / (pixels.Length / 4);
        }
        // Allows five percent of the contrast itself, so the measured value must lie between
        // 0.00095 and 0.00105.
        Assert.Equal(contrast, amplitude / mean, 0.05 * contrast);
    }

    [Fact]
    public void What_moves_in_linear_light_is_seen_where_it_is_and_nowhere_else()
    {
        using var host = new HeadlessHost();
        host.Engine.Background = Color.Black;
        host.Show(root =>
        {
            root.Add<LinearLight>();
            // A height of 1300 from below is pixel row 1536 - 1300 = 236, where the test looks.
            // The dot is 100 wide and the places are at least 300 apart, so it can light only one
            // of them.
            root.Add("Dot").At(Align.LowerLeft, new(200, 1300), new(100)).Add(new Box { Tint = Color.White });
        });
        var dot = host.Find("Dot");
        // The dot first stays, then jumps to the right, then lands between its two earlier places,
        // so a trace left at either one would be found.
        foreach (var x in new[] { 200, 900, 500 })
        {
            dot.Position = new(x, 1300);
            using var picture = host.Picture();
            Assert.Equal([x], new[] { 200, 500, 900 }.Where(place => picture.GetPixel(place, 236).Red > 200));
        }
    }

    [Fact]
    public void A_plain_ground_in_linear_light_looks_the_same_whether_or_not_it_is_painted_at_once()
    {
        // Its shadow falls outside the window, but keeps a box from being plain.
        using var quick = Draw(shadow: false);
        using var whole = Draw(shadow: true);
        // For each pixel, takes the greatest difference among its three colour channels.
        var differences = quick.Pixels.Zip(whole.Pixels, (a, b) =>
            Math.Max(Math.Abs(a.Red - b.Red), Math.Max(Math.Abs(a.Green - b.Green), Math.Abs(a.Blue - b.Blue)))).ToArray();
        // On the brink between two steps of the screen, rounding decides.
        Assert.InRange(differences.Max(), 0, 1);
        // The pictures have 1280 * 800 = 1,024,000 pixels, so at most 1024 of them may differ, and
        // by one step only.
        Assert.InRange(differences.Count(difference => difference > 0), 0, differences.Length / 1000);

        static SKBitmap Draw(bool shadow)
        {
            using var host = new HeadlessHost(1280, 800);
            // The stripes swing between -0.2 and 0.2 at alpha 0, so they change the ground's light
            // without covering it.
            var stripes = new PixelProgram("half4 main(float2 place) { return half4(half3(0.2 * sin(place.x / 5)), 0); }");
            host.Show(root =>
            {
                root.Add<LinearLight>();
                root.Add(new Box { Tint = Color.Rgb(0xBC9040), Shadow = shadow });
                // The patches try the awkward cases: one hangs over the left edge, two are turned
                // and overlap each other, and one stands upright near the right edge.
                foreach (var (place, turn) in new[] { (new Vector2(0, 700), 0), (new(500, 500), 30), (new(560, 560), 45), (new(1200, 300), 0) })
                {
                    var patch = root.Add("Patch").At(Align.LowerLeft, place, new(150)).Add(new ProgrammedImage { Program = stripes });
                    patch.Node.Rotation = turn;
                }
                root.Add("Veil").At(Align.Center, default, new(300)).Add(new Box { Tint = Color.White.WithAlpha(0.3f), Corner = 50, Shadow = true });
                // The text is far wider than its node of 20, so painting only within the bounds of
                // nodes would cut it off and make the two pictures differ.
                root.Text("Reaches beyond its node").Node.At(Align.UpperCenter, new(0, -200), new(20));
            });
            // The bitmap outlives the host, which is disposed on return; the test that called Draw
            // disposes the bitmap.
            return host.Picture();
        }
    }

    [Fact]
    public void A_tint_filters_pictures_in_linear_light_as_it_does_elsewhere()
    {
        using var host = new HeadlessHost();
        using var white = new Picture(1, 1);
        // White times a tint is the tint itself, so the pixels can be compared with 0xFF8000
        // directly.
        white.Draw(canvas => canvas.Clear(SKColors.White));
        host.Show(root =>
        {
            foreach (var (name, x) in new[] { ("Ordinary", 0), ("Linear", 500) })
            {
                var image = root.Image(white, name);
                image.Node.At(Align.LowerLeft, new(x + 250, 250), new(500));
                image.Tint = Color.Rgb(0xFF8000);
            }
            root.Find("Linear")!.Add<LinearLight>();
        });
        using var picture = host.Picture();
        // The images fill columns 0 to 500 and 500 to 1000 in the lowest 500 rows, so row 1400
        // cuts through both, 100 pixels from their left edges.
        var (ordinary, linear) = (picture.GetPixel(100, 1400), picture.GetPixel(600, 1400));
        Assert.Equal(new SKColor(0xFF, 0x80, 0), ordinary);
        // The noise may reach the next step.
        Assert.InRange(linear.Green, 0x7F, 0x81);
        Assert.InRange(linear.Blue, 0, 1);
    }

    [Fact]
    public void A_pixel_program_paints_with_its_numbers()
    {
        using var host = new HeadlessHost();
        var program = new PixelProgram(
            "uniform float level; half4 main(float2 place) { return half4(level, place.x > 50 ? 1 : 0, 0, 1); }");
        ProgrammedImage? image = null, other = null;
        // Both images share one program, which lets the test show that numbers belong to the image
        // and not to the program.
        host.Show(root => (image, other) = (Patch(root, program), Patch(root, program)));
        // The second image moves from columns 0 to 100 into columns 100 to 200, beside the first.
        other!.Node.Position += new Vector2(100, 0);
        image!.Set("level", 0.2f);
        using (var before = host.Picture())
        {
            // A level of 0.2 is 0.2 * 255 = 51, and column 25 lies left of 50, so green stays 0.
            Assert.Equal(new SKColor(51, 0, 0), before.GetPixel(25, 50));
            // The second image has no level yet and must paint nothing: its pixel equals the bare
            // background further down.
            Assert.Equal(before.GetPixel(125, 250), before.GetPixel(125, 50));
        }

        image.Set("level", 1);
        other.Set("level", 0);
        // Column 75 is beyond 50 and gets green. Column 125 is only 25 from the second image's own
        // left edge and gets none, so a program counts its place from its node and not from the
        // screen.
        using (var after = host.Picture()) Assert.Equal([new(255, 255, 0), new(0, 0, 0)], [after.GetPixel(75, 50), after.GetPixel(125, 50)]);

        Assert.Throws<ArgumentException>(() => image.Set("contrast", 1));
        Assert.Throws<ArgumentException>(() => new PixelProgram("nonsense"));
    }

    [Fact]
    public void Pictures_are_written_read_and_kept_as_png()
    {
        var picture = new Picture(2, 2);
        // Four bytes each for red, green, blue and alpha, row by row. The second pixel is half
        // transparent, so the comparison below also covers alpha, and the last has three different
        // small values that would betray swapped channels.
        picture.Write(pixels => new byte[] { 255, 0, 0, 255, 0, 255, 0, 128, 0, 0, 255, 255, 1, 2, 3, 255 }.CopyTo(pixels));
        var read = Picture.Decode(picture.ToPng());
        Assert.Equal(picture.Read().ToArray(), read.Read().ToArray());
        Assert.Equal(new Color(1 / 255f, 2 / 255f, 3 / 255f), read[1, 1]);
        Assert.Throws<InvalidDataException>(() => Picture.Decode([1, 2, 3]));
    }

    [Fact]
    public void A_damaged_picture_that_claims_to_be_huge_is_one_that_cant_be_read()
    {
        var file = new Picture(8, 8).ToJpeg();
        // Height and width follow the frame's mark, its length and the bits of a colour.
        var size = file.AsSpan().IndexOf<byte>([0xFF, 0xC0]) + 5;
        // Height and width take two bytes each, so both become 0xFDFD = 65021, over four thousand
        // million pixels, while the file holds data for 8 by 8. Decoding has to end in
        // InvalidDataException and not in a failure to find memory.
        file.AsSpan(size, 4).Fill(0xFD);
        Assert.Throws<InvalidDataException>(() => Picture.Decode(file));
    }

    [Fact]
    public void A_picture_keeps_what_was_drawn_and_written_by_turns()
    {
        using var picture = new Picture(3, 1);
        picture.Draw(canvas => canvas.Clear(SKColors.Red));
        // Byte 4 is the red of the second pixel. Taking it away turns opaque red into black, and
        // the drawing that follows must build on this and not on the state before it.
        picture.Write(pixels => pixels[4] = 0);
        picture.Draw(canvas => canvas.DrawPoint(2, 0, SKColors.Blue));
        Assert.Equal([Color.Rgb(0xFF0000), Color.Black, Color.Rgb(0x0000FF)], [picture[0, 0], picture[1, 0], picture[2, 0]]);
    }

    [Fact]
    public void A_pixel_program_reads_a_picture_that_goes_on_changing()
    {
        using var host = new HeadlessHost();
        var program = new PixelProgram("uniform shader paper; half4 main(float2 place) { return paper.eval(place); }");
        var paper = new Picture(100, 100);
        // The picture is handed over while still empty and painted only afterwards, so the image
        // has to read it when the frame is drawn. Both are 100 by 100, so their pixels match one
        // to one.
        host.Show(root => Patch(root, program).Set("paper", paper));
        paper.Draw(canvas => canvas.Clear(SKColors.Lime));
        using var seen = host.Picture();
        Assert.Equal(SKColors.Lime, seen.GetPixel(50, 50));
    }

    /// <summary>
    /// Places a programmed image of 100 by 100 in the upper left corner of the screen. Its middle
    /// is at (50, -50), so it covers columns and rows 0 to 100, and the place its program sees
    /// equals the pixel of the screen.
    /// </summary>
    private static ProgrammedImage Patch(Node root, PixelProgram program) =>
        root.Add("Patch").At(Align.UpperLeft, new(50, -50), new(100)).Add(new ProgrammedImage { Program = program });

    [Fact]
    public void Drawings_keep_their_shape_and_can_be_turned_round()
    {
        using var host = new HeadlessHost();
        var drawing = VectorPicture.Load(typeof(DrawingTests).Assembly, "Flag");
        host.Show(root =>
        {
            root.Image(drawing, "Plain").Node.At(Align.LowerLeft, new(100, 100), new(200));
            root.Image(drawing, "Turned").Node.At(Align.LowerLeft, new(300, 100), new(200)).Scale = new(-1, 1);
        });
        using var picture = host.Picture();
        // Counts rows from the bottom, as nodes placed at the lower left do. The lowest row is y =
        // 1; y = 0 would lie outside the picture.
        SKColor At(int x, int y) => picture.GetPixel(x, picture.Height - y);
        // The flag is red on the left and blue on the right. The mirrored one stands directly
        // beside it, in columns 200 to 400, so the order there is reversed.
        Assert.Equal([SKColors.Red, SKColors.Blue, SKColors.Blue, SKColors.Red], [At(50, 100), At(150, 100), At(250, 100), At(350, 100)]);
        // The node is square but the flag is not, so keeping its shape leaves the background
        // visible above it.
        Assert.Equal(host.Engine.Background.ToBytes(), At(50, 170));
        Assert.Throws<FileNotFoundException>(() => VectorPicture.Load(typeof(DrawingTests).Assembly, "Nothing"));
    }

    [Fact]
    public void A_drawing_of_many_shapes_fades_as_one_and_takes_on_its_tint()
    {
        using var host = new HeadlessHost();
        host.Engine.Background = Color.White;
        VectorImage image = null!;
        host.Show(root =>
        {
            image = root.Image(VectorPicture.Load(typeof(DrawingTests).Assembly, "Layers"));
            image.Node.At(Align.UpperLeft, new(200, -100), new(400, 200)).Add<Group>().Opacity = 0.5f;
        });
        // Half of blue or red over white gives 0x8080FF and 0xFF8080. If the shapes faded one by
        // one, those beneath would show through and shift these colours.
        AssertColors(0x8080FF, 0xFF8080);
        image.Tint = Color.Rgb(0x0000FF);
        // The tint multiplies each channel: blue stays blue, while red times blue is black, which
        // at half opacity over white is 0x808080.
        AssertColors(0x8080FF, 0x808080);
        // A narrow window may leave it no room for a while.
        image.Node.Size = new(0, 200);
        host.Picture().Dispose();
        image.Node.Size = new(400, 200);
        AssertColors(0x8080FF, 0x808080);

        void AssertColors(uint left, uint right)
        {
            using var picture = host.Picture();
            foreach (var (x, expected) in new[] { (100, left), (250, right) })
            {
                var (color, wanted) = (picture.GetPixel(x, 100), Color.Rgb(expected).ToBytes());
                Assert.Equal([wanted.Red, wanted.Green, wanted.Blue], new[] { color.Red, color.Green, color.Blue }, (a, b) => Math.Abs(a - b) < 3);
            }
        }
    }

    [Fact]
    public void Layers_groups_and_clips_hold_for_everything_below()
    {
        using var host = new HeadlessHost();
        host.Show(root =>
        {
            var front = root.Add("Front").Fill();
            // Front is added first, so without its order the veil of Faded, which fills the
            // screen, would lie over the red box.
            front.Add<Layer>().Order = 1;
            front.Add("Red").At(Align.UpperLeft, new(100, -100), new(200)).Add(new Box { Tint = Color.Rgb(0xFF0000) });
            var faded = root.Add("Faded").Fill();
            faded.Add<Group>().Opacity = 0.5f;
            faded.Add(new Box { Tint = Color.Black });
            // The window covers columns 450 to 550 and its content 300 to 700, so green must show
            // at 540 and be cut off at 560, where only the half black veil is left.
            var window = root.Add("Window").At(Align.UpperLeft, new(500, -100), new(100));
            window.Add<Clip>();
            window.Add("Wide").At(Align.Center, default, new(400)).Add(new Box { Tint = Color.Rgb(0x00FF00) });
        });
        host.Engine.Background = Color.White;
        using var picture = host.Picture();
        Assert.Equal(SKColors.Red, picture.GetPixel(100, 100));
        Assert.InRange(picture.GetPixel(300, 100).Red, 126, 129);
        Assert.Equal(SKColors.Lime, picture.GetPixel(540, 100));
        Assert.InRange(picture.GetPixel(560, 100).Green, 126, 129);
    }

    [Fact]
    public void Particles_come_fall_and_fade()
    {
        using var host = new HeadlessHost();
        Particles? particles = null;
        host.Show(root =>
            particles = root.Add("Snow").Add(new Particles { Rate = 100, Duration = 0.5f, Pull = new(0, -400), Drag = 0.2f }));
        // Particles are made for half a second. At 0.4 they are still coming; 2 seconds later the
        // last must have faded, or Busy would stay true.
        host.Run(0.4);
        Assert.True(particles!.Busy);
        host.Run(2);
        Assert.False(particles.Busy);
    }

    [Fact]
    public void Particles_fly_from_off_the_screen_to_a_point_and_leave_the_tasks_their_chance()
    {
        using var host = new HeadlessHost();
        host.Engine.Background = Color.White;
        // The source is 300 left of the screen and its particles start at rest, so only the
        // attraction can bring them in. Its point lies 800 further right, at column 500 of the
        // middle row, and its reach of 1000 includes the start. A life of 9 seconds outlasts the
        // run.
        host.Show(root => root.Add("Source").At(Align.MiddleLeft, new(-300, 0), new(10)).Add(new Particles
        {
            Rate = 1000,
            Speed = (0, 0),
            Life = (9, 9),
            Colors = (Color.Black, Color.Black),
            Attraction = (new(800, 0), Pull: 400, Reach: 1000),
        }));
        host.Run(2);
        using var picture = host.Picture();
        Assert.Equal(SKColors.Black, picture.GetPixel(490, 768));
        // The shared generator must still give its first number for seed 1. Had the particles
        // drawn from it, the random order of tasks would depend on decoration.
        Assert.Equal(new Random(1).Next(), Chance.Shared.Next());
    }

    [Fact]
    public void Nothing_of_a_shadow_shows_through_a_fading_card()
    {
        using var host = new HeadlessHost();
        host.Engine.Background = Color.White;
        host.Show(root => root.Add("Card").At(Align.Center, default, new(400)).AsCard().Add(new Group { Opacity = 0.5f }));
        using var picture = host.Picture();
        // The card covers rows 568 to 968. Row 960 is inside, just above the lower edge, where a
        // shadow would show through if card and shadow faded separately; row 975 below is outside
        // and must show the shadow.
        Assert.Equal([SKColors.White, SKColors.White], [picture.GetPixel(1024, 768), picture.GetPixel(1024, 960)]);
        Assert.NotEqual(SKColors.White, picture.GetPixel(1024, 975));
    }
}
