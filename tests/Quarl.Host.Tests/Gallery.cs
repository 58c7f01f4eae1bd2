/*
 * Builds two pages of sample widgets, pictures and animations under a given root. Widgets and
 * Pictures each make a page with Page, which returns its row of columns, and fill it with cards
 * from Card. Touch goes with the Widgets page and must follow it, since it finds nodes there by
 * their names or texts. Changing a label here can therefore break Touch.
 */
using System.Numerics;
using SkiaSharp;

namespace Quarl.Host.Tests;

/// <summary>Every widget in all its states, and moving things.</summary>
internal static class Gallery
{
    /// <summary>
    /// A striped patch that fades out towards its edges. Its ground of 0.214 in linear light is the
    /// grey 0.5 as encoded for the screen, so it merges with the grey box behind it. The middle,
    /// 120, is half the patch's size of 240 and must change with it; at the middle of an edge the
    /// stripes are down to exp(-4.8), under one percent.
    /// </summary>
    private const string Gabor = """
        uniform float contrast;
        uniform float phase;

        half4 main(float2 place) {
            float2 d = place - 120;
            return half4(half3(0.214 * (1 + contrast * sin(0.2 * d.x + phase) * exp(-dot(d, d) / 3000))), 1);
        }
        """;

    /// <summary>Buttons, fields, choices and texts.</summary>
    public static void Widgets(Node root)
    {
        var columns = Page(root, "Widgets");
        Buttons(Card(columns, "Buttons"));
        Fields(Card(columns, "Fields"));
        Choices(Card(columns, "Choices"));
    }

    /// <summary>Lists, pictures and what moves.</summary>
    public static void Pictures(Node root)
    {
        var columns = Page(root, "Pictures");
        Lists(Card(columns, "Lists"));
        Images(Card(columns, "Images"));
        Motion(Card(columns, "Motion"));
    }

    /// <summary>Puts the hands on the widgets' page, so that a picture shows what only a hand brings about.</summary>
    public static void Touch(HeadlessHost host)
    {
        // Lays the page out first, as the middles below are read from the nodes' places in the
        // world.
        host.StepFrame();
        host.PointerMove(Middle(host.Find("Hovered")));
        // This pointer and the next are never lifted, so the button stays pressed and the slider
        // held in the picture. They need different numbers to be down at once.
        host.PointerDown(Middle(host.Find("Pressed")), pointer: 0);
        host.PointerDown(Middle(host.Find("Slider")) - new Vector2(60, 0), pointer: 1);
        host.StepFrame();
        // The field is found by the text it holds. It takes the focus before the keys are pressed,
        // as they are meant for it.
        host.Find("Ana María").Get<TextField>()!.TakeFocus();
        host.PressKey(Key.Right, Key.LeftControl, Key.LeftShift);
    }

    private static Vector2 Middle(Node node)
    {
        var corners = node.WorldCorners();
        // Corners 0 and 2 lie opposite each other, so half their sum is the middle, even of a
        // turned node.
        return (corners[0] + corners[2]) / 2;
    }

    private static Node Page(Node root, string title)
    {
        root.Add(new Box { Tint = Theme.Background });
        var page = root.Column("Page", Theme.Gap, Margins.All(64)).Fill();
        page.Get<Stack>()!.Stretch = true;
        page.Text(title, Theme.TitleSize, bold: true);
        // The row takes the height that the title leaves, and Stretch makes the cards as tall as
        // the row.
        var columns = page.Row("Columns", 48, alignment: Align.UpperLeft).Flexible();
        columns.Get<Stack>()!.Stretch = true;
        return columns;
    }

    private static Node Card(Node columns, string title)
    {
        var card = columns.Column(title, Theme.Gap, Margins.All(48)).AsCard().Flexible();
        card.Get<Stack>()!.Stretch = true;
        card.Text(title, Theme.HeadingSize, bold: true);
        return card;
    }

    private static void Buttons(Node card)
    {
        card.Button("Start", style: ButtonStyle.Primary);
        card.Button("Choose a battery");
        card.Button("Hovered");
        card.Button("Pressed");
        card.Button("Delete", style: ButtonStyle.Danger);
        card.Button("Not now", style: ButtonStyle.Quiet);
        card.Button("Can't be pressed").Interactable = false;
    }

    private static void Fields(Node card)
    {
        card.Field("Participant's code");
        card.Field(text: "Ana María");
        card.Field(text: "secret", kind: TextFieldKind.Password);
        card.Field(text: "Locked").Interactable = false;
        card.Field("Notes", "Came with a cold.\nLeft ear first.", lines: 3);
        card.DropDown(["Left ear", "Right ear", "Both ears"], 1);
    }

    private static void Choices(Node card)
    {
        card.Text("Press <b>Yes</b> when you hear <i>anything at all</i>, even if it is <color=#1F6F8B>very faint</color>.");
        card.Text("Small print tells details that most people never need.", Theme.SmallSize).Tint = Theme.Muted;
        card.Toggle("Show progress", on: true);
        card.Toggle("Play sounds");
        card.Toggle("Locked").Interactable = false;
        card.Slider(0, 100, 35);
        card.Slider(0, 100, 35).Interactable = false;
        card.ProgressBar(0.6f);
    }

    private static void Lists(Node card)
    {
        // Rows count from 0, so the highlighted one, i = 2, reads Person 3.
        card.Add("People").Flexible().List(1000, (row, i) =>
            row.Button($"Person {i + 1}", style: i == 2 ? ButtonStyle.Primary : ButtonStyle.Quiet).Node.Fill());
    }

    private static void Images(Node card)
    {
        var ring = new Picture(60, 60);
        ring.Draw(canvas =>
        {
            using var paint = new SKPaint { IsAntialias = true, Color = Theme.Accent.ToBytes() };
            canvas.DrawRoundRect(0, 0, 60, 60, 20, 20, paint);
            paint.Color = SKColors.White;
            canvas.DrawRoundRect(8, 8, 44, 44, 14, 14, paint);
        });
        // The ring's corners have a radius of 20, so slices of 22 keep them whole and leave 60 -
        // 44 = 16 pixels in the middle to be stretched. Keeping the aspect has to be off for this.
        var wide = card.Image(ring, "Nine slices");
        wide.Node.Sized(height: 120);
        (wide.KeepAspect, wide.Slices) = (false, Margins.All(22));
        var row = card.Row("Tinted and filled").Sized(height: 96);
        // The three images show a third, two thirds and the whole of the ring, with the tint
        // moving towards the danger colour by the same share.
        for (var i = 1; i <= 3; i++)
        {
            var image = row.Image(ring);
            image.Node.Sized(96, 96);
            (image.Tint, image.Shown) = (Color.White.Towards(Theme.Danger, i / 3f), i / 3f);
        }
        row.Image(VectorPicture.Load(typeof(Gallery).Assembly, "Flag")).Node.Sized(96, 96);

        var light = card.Add("Linear light").Sized(height: 240);
        light.Add<LinearLight>();
        light.Add("Grey").Fill().Add(new Box { Tint = Color.Gray(0.5f) });
        var patch = light.Add("Patch").At(Align.Center, default, new(240)).Add(new ProgrammedImage { Program = new(Gabor) });
        patch.Set("contrast", 0.6f);
    }

    private static void Motion(Node card)
    {
        var moving = card.Add("Moving").Sized(height: 240);
        moving.Add(new Box { Tint = Theme.Sunken, Corner = Theme.Corner });
        moving.Add<Clip>();
        for (var i = 0; i < 5; i++)
        {
            // The dots stand 100 apart from -200 to 200. They are 72 wide, and a corner of 36
            // makes them round.
            var dot = moving.Add($"Dot {i}").At(Align.Center, new(-200 + 100 * i, -40), new(72));
            dot.Add(new Box { Corner = 36, Tint = Theme.Accent.Towards(Theme.Danger, i / 4f) });
            // Each dot starts 0.15 seconds after its neighbour, so together they move as a wave.
            dot.Add(new Bouncer { Delay = 0.15 * i });
        }
        var waiting = card.Row("Waiting", alignment: Align.MiddleLeft).Sized(height: 120);
        waiting.Add("Spinner").Sized(96, 96).Add<Spinner>();
        waiting.Text("Loading sounds").Tint = Theme.Muted;
        var fountain = card.Add("Fountain").Flexible();
        fountain.Add<Clip>();
        // Without drag the fastest particles would rise 850 * 850 / 1200, about 600, in 1.4
        // seconds. A life of 1.5 to 2 seconds thus ends them soon after they begin to fall, and
        // the clip cuts off what leaves the card's area.
        fountain.Add("Jet").At(Align.LowerCenter, default, new(28)).Add(new Particles
        {
            Loops = true,
            Spread = 40,
            Speed = (600, 850),
            Life = (1.5f, 2),
            Pull = new(0, -600),
            Size = (28, 6),
            Colors = (Theme.Accent, Theme.AccentSoft),
        });
    }

    private sealed class Bouncer : Component
    {
        public double Delay { get; init; }

        protected override void OnStarted()
        {
            // The goal is worked out once, from where the node stands when the component starts,
            // so the node has to be placed before that. A dot at -40 swings up to 40, evenly about
            // the middle of its box.
            var tween = this.Move(Node.Position + new Vector2(0, 80), 0.8).With(Ease.SineInOut);
            (tween.Repeats, tween.BackAndForth, tween.Delay) = (0, true, Delay);
        }
    }
}
