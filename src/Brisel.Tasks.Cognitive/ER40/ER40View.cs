using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.ER40SetMaker;

namespace Brisel.Tasks.Cognitive;

/// <summary>What a participant sees during the trials: a face, a button for each emotion, and in practice a comment.</summary>
internal sealed class ER40View
{
    private const float ButtonHeight = 200;
    private const float ExampleHeight = 420;

    private readonly Image face;

    public ER40View(Node room)
    {
        var upper = room.Add("Faces").Fill(0, ButtonHeight + Theme.Gap * 2, 0, 0);
        face = AddFace(upper);
        face.Node.Fill();
        Comment = new(upper);
        Answers = room.Add<Answers<Emotion>>();
        var buttons = room.Row("Answers", Theme.Gap).Anchor(default, new(1, 0), default, new(0, ButtonHeight));
        foreach (var emotion in Enum.GetValues<Emotion>())
        {
            var button = Answers.Add(buttons, $"{emotion}", emotion, Key.Digit1 + (int)emotion, Key.Keypad1 + (int)emotion);
            button.Label!.Size = Theme.HeadingSize;
            button.Node.Sized(height: ButtonHeight).Flexible();
        }
    }

    public Answers<Emotion> Answers { get; }

    public FeedbackFace Comment { get; }

    /// <summary>Shows on a page of instructions what a trial looks like.</summary>
    public static void AddExample(Node page)
    {
        var example = AddFace(page);
        example.Node.GivingWay(ExampleHeight);
        example.Picture = LoadFace(Emotion.Happy, 1);
        var buttons = page.Row("Buttons", Theme.SmallGap);
        foreach (var emotion in Enum.GetValues<Emotion>())
        {
            var button = buttons.Button($"{emotion}");
            button.Node.Flexible();
            button.Interactable = false;
        }
    }

    /// <summary>Shows anybody with this emotion.</summary>
    public void Show(Emotion emotion) => face.Picture = LoadFace(emotion, Chance.Shared.Next(ER40Library.Count($"{emotion}")) + 1);

    public void Hide()
    {
        var old = face.Picture;
        face.Picture = null;
        old?.Dispose();
    }

    private static Image AddFace(Node parent) => parent.Add("Face").Add(new Image { KeepAspect = true });

    /// <summary>A face with this emotion. In the place of a damaged one comes the next that can be shown.</summary>
    private static Picture LoadFace(Emotion emotion, int number)
    {
        var count = ER40Library.Count($"{emotion}");
        var faces = Enumerable.Range(number - 1, count).Select(next => ER40Library.LoadSprite($"{emotion}", next % count + 1));
        return faces.FirstOrDefault(face => face is not null)
            ?? throw new FileNotFoundException($"There is no face that looks {emotion.ToString().ToLowerInvariant()}.");
    }
}
