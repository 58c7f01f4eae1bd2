using System.Numerics;

namespace Quarl.Host.Tests;

/// <summary>Every widget in all its states, and moving things, on one screen.</summary>
internal static class Gallery
{
    public static void Build(Node root)
    {
        root.Add(new Box { Tint = Theme.Background });
        var page = root.Column("Page", Theme.Gap, Margins.All(64)).Fill();
        page.Get<Stack>()!.Stretch = true;
        page.Text("Gallery", Theme.TitleSize, bold: true);
        var columns = page.Row("Columns", 48, alignment: Align.UpperLeft).Flexible();
        columns.Get<Stack>()!.Stretch = true;
        Buttons(Card(columns, "Buttons"));
        Fields(Card(columns, "Fields"));
        Texts(Card(columns, "Texts"));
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
        card.Button("Delete", style: ButtonStyle.Danger);
        card.Button("Not now", style: ButtonStyle.Quiet);
        card.Button("Can't be pressed").Interactable = false;
        card.Toggle("Show progress", on: true);
        card.Toggle("Play feedback sounds");
        card.Toggle("Locked").Interactable = false;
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

    private static void Texts(Node card)
    {
        card.Text("Press <b>Yes</b> when you hear <i>anything at all</i>, even if it is <color=#1F6F8B>very faint</color>. There is no hurry.");
        card.Text("Small print tells details that most people never need.", Theme.SmallSize).Tint = Theme.Muted;
        card.Slider(0, 100, 35);
        card.ProgressBar(0.6f);
        var moving = card.Add("Moving").Sized(height: 240);
        moving.Add(new Box { Tint = Theme.Sunken, Corner = Theme.Corner });
        moving.Add<Clip>();
        for (var i = 0; i < 5; i++)
        {
            var dot = moving.Add($"Dot {i}").At(Align.Center, new(-200 + 100 * i, 0), new(72));
            dot.Add(new Box { Corner = 36, Tint = Theme.Accent.Towards(Theme.Danger, i / 4f) });
            dot.Add(new Bouncer { Delay = 0.15 * i });
        }
    }

    private sealed class Bouncer : Component
    {
        public double Delay { get; init; }

        protected override void OnStarted()
        {
            var tween = this.Move(Node.Position + new Vector2(0, 60), 0.8).With(Ease.SineInOut);
            (tween.Repeats, tween.BackAndForth, tween.Delay) = (0, true, Delay);
        }
    }
}
