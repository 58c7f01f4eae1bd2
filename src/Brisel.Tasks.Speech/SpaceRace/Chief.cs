using Quarl.Host;

namespace Brisel.Tasks.Speech;

/// <summary>The chief of the crew, who tells the player what to do.</summary>
internal sealed class Chief
{
    private static readonly VectorPicture Picture = VectorPicture.Load(typeof(Chief).Assembly, "Chief");

    private const float FaceSize = 180, BubbleHeight = 290;

    private readonly Label text;
    private readonly Button next;
    private bool heard;

    /// <summary>Counts what was told, so that advice that nobody has read yet makes way for what comes after it.</summary>
    private int telling;

    public Chief(Node parent)
    {
        var row = parent.Row("Chief", Theme.Gap, alignment: Align.MiddleLeft).Sized(height: BubbleHeight);
        row.Image(Picture, "Face").Node.Sized(FaceSize, FaceSize);
        var bubble = row.Row("Bubble", Theme.Gap, Margins.All(24)).Stretched().Sized(height: BubbleHeight).Flexible();
        bubble.Add(new Box { Tint = Color.Rgb(0x22333F), Corner = 28 });
        text = bubble.Text("", Theme.ReadingSize);
        text.Tint = Color.White;
        text.SmallestSize = 30;
        text.Node.Flexible();
        next = bubble.TableButton("Next", () => heard = true, isMain: true);
        next.Node.Sized(230, 132);
        next.Node.Active = false;
    }

    public string Text => text.Text;

    /// <summary>Says something that needs no answer.</summary>
    public void Say(string sentence) => text.Text = sentence;

    /// <summary>Says one sentence after the other, each until the player has read it.</summary>
    public IEnumerator<Wait?> Tell(params IEnumerable<string> sentences)
    {
        var (before, own) = (Text, ++telling);
        next.Node.Active = true;
        try
        {
            foreach (var sentence in sentences)
            {
                Say(sentence);
                heard = false;
                yield return Wait.Until(() => heard || telling != own);
                if (telling != own) yield break;
            }
        }
        finally
        {
            if (telling == own)
            {
                next.Node.Active = false;
                Say(before);
            }
        }
    }
}
