/*
 * Makes the pages that explain levels 1 to 3 and draws what stands below their texts. TakeFor
 * hands out the pages of a level once, and NBackPanel shows them; each slide carries an action
 * that draws only when it gets its page. The rows of example pictures share one layout of five
 * equal columns: Place turns a column and a distance from the top into a position, and pictures,
 * labels and arrow all go through it. AddScreen draws its small copy of the screen with rows and
 * columns instead.
 */
using System.Numerics;
using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A page that explains the task.</summary>
/// <param name="AddRest">Adds what follows below the text.</param>
internal sealed record NBackSlide(string Title, string Text, Action<Node> AddRest);

/// <summary>The pages before the first blocks of the levels 1 to 3. Whoever has got so far needs no more.</summary>
internal sealed class NBackSlides(NBackPanel.ConfigurationOptions texts, NearTransferSet set, IReadOnlyList<NBackStimulus> stimuli)
{
    /// <summary>
    /// The labels in AddPictures are five as well, and the match of a level-n example lies in
    /// column n, so n has to stay below this.
    /// </summary>
    private const int PicturesInRow = 5;
    private const float PictureSize = 232;
    /// <summary>
    /// From the middle of one picture to the next: 232 for the picture and 80 between. Five of them
    /// make the panel 1560 wide.
    /// </summary>
    private const float Step = 312;
    private const float ArrowHeight = 110;
    private const float LineWidth = 10;
    private const float ScreenHeight = 540;
    private static readonly Color Highlight = Color.Rgb(0x07F97A);
    private static readonly Color Plain = Color.Rgb(0x909090);

    /// <summary>
    /// The levels already explained. It lives as long as this object, so a practice block and the
    /// real block after it at the same level explain it only once.
    /// </summary>
    private readonly HashSet<int> shown = [];

    /// <summary>The pages for a level, the first time it is asked for.</summary>
    public IEnumerable<NBackSlide> TakeFor(int level)
    {
        // As an iterator, this runs only when the pages are walked through, so a level counts as
        // shown from the first step of that walk and not from the call.
        if (!shown.Add(level)) yield break;
        // Level 1 gets three pages: welcome, screen and example. Levels 2 and 3 get only the
        // example, so whoever starts higher never sees the welcome.
        if (level == 1)
        {
            yield return Welcome();
            yield return new("", texts.NBackTutorialInfographicInstructionsText, AddScreen);
        }
        if (Example(level) is { } example) yield return example;
    }

    /// <summary>Shows how a level works; null for those that need no words any more.</summary>
    public NBackSlide? Example(int level) => level switch
    {
        1 => Example(1, texts.NBackLevelOneSlideThreeNameText, texts.NBackLevelOneSlideThreeTitleText, texts.NBackLevelOneSlideThreeInfoText1),
        2 => Example(2, texts.NBackLevelTwoNameText, texts.NBackLevelTwoTitleText, texts.NBackLevelTwoInfoText1),
        3 => Example(3, texts.NBackLevelThreeNameText, texts.NBackLevelThreeTitleText, texts.NBackLevelThreeInfoText1, texts.NBackLevelThreeInfoText2),
        _ => null,
    };

    private NBackSlide Welcome()
    {
        // Tones and letters differ only in the first text and share the one below the pictures.
        var (first, second) = set switch
        {
            NearTransferSet.AudioTones => (texts.NBackAudioLevelOneInfoText1, texts.NBackAudioLevelOneInfoText2),
            NearTransferSet.AudioLetters => (texts.NBackAudioLetterLevelOneInfoText1, texts.NBackAudioLevelOneInfoText2),
            _ => (texts.NBackVisualLevelOneInfoText1, texts.NBackVisualLevelOneInfoText2),
        };
        // Five different pictures and no match, so neither arrow nor call to tap is drawn.
        return new(texts.NBackLevelOneTitleText, first.Trim(), page => AddPictures(page, texts.NBackLevelOneNameText, [0, 1, 2, 3, 4], null, second));
    }

    /// <summary>The first picture comes again n places later.</summary>
    private NBackSlide Example(int n, string name, string title, string distance, string more = "")
    {
        // Counts up to place n, repeats picture 0 there, and goes on one behind. That gives 0 0 1
        // 2 3 for n = 1, 0 1 0 2 3 for n = 2 and 0 1 2 0 3 for n = 3, with one repetition each.
        var pictures = Enumerable.Range(0, PicturesInRow).Select(i => i < n ? i : i == n ? 0 : i - 1).ToArray();
        var text = (set.IsAudio() ? texts.NBackAudioTutorialText : texts.NBackVisualTutorialText).Replace("{0}", $"{n}").Replace("{1}", distance);
        return new(title, text, page => AddPictures(page, name, pictures, n, more));
    }

    private void AddPictures(Node page, string name, int[] pictures, int? match, string textBelow)
    {
        string[] labels = set.IsAudio()
            ?
            [
                texts.NBackTutorialImagePanelAudioText1, texts.NBackTutorialImagePanelAudioText2, texts.NBackTutorialImagePanelAudioText3,
                texts.NBackTutorialImagePanelAudioText4, texts.NBackTutorialImagePanelAudioText5,
            ]
            :
            [
                texts.NBackTutorialImagePanelPictureText1, texts.NBackTutorialImagePanelPictureText2, texts.NBackTutorialImagePanelPictureText3,
                texts.NBackTutorialImagePanelPictureText4, texts.NBackTutorialImagePanelPictureText5,
            ];
        // Room above the pictures is kept only when an arrow goes there.
        var top = match is null ? 0 : ArrowHeight;
        // Below the pictures there is one line of labels, and a second one for the call to tap if
        // there is a match.
        var panel = page.Miniature(name, new(PicturesInRow * Step, top + PictureSize + Theme.SmallGap + (match is null ? 1 : 2) * Theme.TextSize * 1.4f));
        for (var i = 0; i < PicturesInRow; i++)
        {
            var slot = Place(panel, $"Slot {i}", i, top, new(PictureSize));
            slot.Add(new Box { Tint = i == match ? Highlight : Plain, Corner = Theme.Corner });
            // Set in by 12 on each side, so the box behind it shows as a rim, in the highlight
            // colour for the match.
            slot.Add("Face").Fill(12).Add(new Box { Tint = Theme.Surface, Corner = Theme.Corner / 2 });
            // With fewer than five stimuli the numbers start over: of three stimuli, picture 3 is
            // the first again.
            AddPicture(slot, stimuli[pictures[i] % stimuli.Count]);
            AddLine(i, labels[i], 0, Step, Theme.Muted);
        }
        if (match is { } place)
        {
            AddArrow(panel, place);
            // Three columns wide, as the call is longer than a label, and it still fits: around
            // column 1 it reaches from -780 to 156, and -780 is the panel's left edge.
            AddLine(place, set.IsAudio() ? texts.NBackTutorialImagePanelAudioClickHereText : texts.NBackTutorialImagePanelClickHereText, 1, 3 * Step, Theme.Success);
        }
        if (textBelow != "") page.Reading(textBelow.Trim());

        void AddLine(int place, string text, int line, float width, Color color) =>
            Place(panel, "Line", place, top + PictureSize + Theme.SmallGap + line * Theme.TextSize * 1.4f, new(width, Theme.TextSize * 1.3f))
                .Add(new Label { Text = text, SmallestSize = Theme.SmallSize, Tint = color, Weight = Fonts.SemiBold, Alignment = Align.Center });
    }

    private void AddPicture(Node slot, NBackStimulus stimulus)
    {
        slot.Image(stimulus.Picture).Node.Fill(Theme.Gap);
        if (set == NearTransferSet.AudioLetters)
        {
            slot.Add("Letter").Fill().Add(new Label { Text = stimulus.Name, Size = 140, Weight = Fonts.SemiBold, Tint = Color.White, Alignment = Align.Center });
        }
        else if (set == NearTransferSet.AudioTones)
        {
            // Higher tones lie higher, as in a score.
            var height = (stimuli.ToList().IndexOf(stimulus) - 2) * 14;
            // The third tone sits in the middle and each step moves the note by 14, from -28 for
            // the first to 28 for the fifth. This relies on the stimuli being sorted from low to
            // high.
            slot.Image(NBackStimuli.LoadPicture("Note"), "Note").Node.At(Align.Center, new(0, height), new(96));
        }
    }

    /// <summary>From the first picture over the others to the one that is the same.</summary>
    private static void AddArrow(Node panel, int place)
    {
        // The arrow begins a small gap below the panel's top, so with this height it ends at 110,
        // exactly where the pictures begin.
        var height = ArrowHeight - Theme.SmallGap;
        AddLine(Place(panel, "Up", 0, Theme.SmallGap, new(LineWidth, height)));
        // Long enough to cover the outer halves of both upright parts: for place 2 it is 2 × 312 +
        // 10 = 634.
        var over = Place(panel, "Over", 0, Theme.SmallGap, new(place * Step + LineWidth, LineWidth));
        // Place centres it on the first picture, so it moves right by half the distance, 312 for
        // place 2, to span from there to the match.
        over.Position += new Vector2(place * Step / 2, 0);
        AddLine(over);
        // A square as high as the first line, so the turned arrow fills the whole way down to the
        // match.
        var head = Place(panel, "Head", place, Theme.SmallGap, new(height)).Add(new VectorImage { Picture = Drawings.Arrow, Tint = Theme.Text });
        head.Node.Rotation = 90;

        static void AddLine(Node line) => line.Add(new Box { Tint = Theme.Text });
    }

    /// <summary>Puts something in line with one of the pictures, so far below the panel's top.</summary>
    private static Node Place(Node panel, string name, int place, float below, Vector2 size) => panel.Add(name)
        .At(Align.UpperCenter, new((place - (PicturesInRow - 1) / 2f) * Step, -below - size.Y / 2), size);

    /// <summary>A small copy of the screen that comes next, with remarks.</summary>
    private void AddScreen(Node page)
    {
        var panel = page.Miniature("Infographic", new(Theme.PageWidth - 2 * Theme.Edge, ScreenHeight)).Row("Row", Theme.Gap, alignment: Align.Center).Fill();
        AddRemark(panel.Column("Left", alignment: Align.MiddleRight).Sized(420, ScreenHeight), texts.NBackTutorialInfographicNLevelTooltipLeftText);
        // Takes the width that the remark on the left, fixed at 420, leaves over.
        var screen = panel.Column("Screen", Theme.Gap, Margins.All(Theme.Gap), Align.UpperCenter).Flexible().Sized(height: ScreenHeight).Stretched();
        screen.Add(new Box { Tint = Theme.Background, Edge = Theme.Border, Corner = Theme.Corner });
        var top = screen.Row("Top", Theme.Gap, alignment: Align.MiddleRight).Sized(height: 140);
        AddRemark(top.Column("Remark", alignment: Align.MiddleRight).Flexible(), texts.NBackTutorialInfographicNLevelTooltipTopText);
        top.Text(texts.NBackTutorialInfographicCurrentNBackText, Theme.SmallSize, bold: true, Align.Center);
        var status = screen.Add("Status").Sized(height: 300);
        status.Add(new Box { Tint = Theme.Accent, Corner = Theme.Corner });
        status.Add("Text").Fill(Theme.Gap).Add(new Label
        {
            Text = texts.NBackTutorialInfographicStatusText.Trim(), Size = Theme.ReadingSize, SmallestSize = 20, Weight = Fonts.SemiBold, Tint = Theme.OnAccent, Alignment = Align.Center,
        });

        static void AddRemark(Node column, string text)
        {
            var row = column.Row("Row", Theme.SmallGap, alignment: Align.MiddleRight);
            row.Text(text, Theme.SmallSize, alignment: Align.MiddleRight).Tint = Theme.Success;
            var arrow = row.Image(Drawings.Arrow);
            arrow.Tint = Theme.Success;
            // The negative scale mirrors the arrow from left to right without changing the 56 × 56
            // it takes in the row.
            arrow.Node.Sized(56, 56).Scale = new(-1, 1);
        }
    }
}
