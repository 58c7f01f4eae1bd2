/*
 * Shows one quiz question with its answers, then a comment in their place. The constructor builds
 * everything, and the caller waits on Answers before it calls Comment, which removes the answer
 * buttons. Close comes last, takes the screen away and frees the picture. An object serves a
 * single question, so the next one needs a new screen.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>A question on the colour of its topic, with four answers; after the answer, what there is to learn.</summary>
internal sealed class KBScreen
{
    private const float AnswerHeight = 190;
    private const float PictureWidth = 760;

    private static readonly Color Other = Color.Rgb(0x737073);

    /// <summary>
    /// The topic's ID is the index, from 0 to 18, so the order matters and new colours belong at
    /// the end. Some topics share a colour.
    /// </summary>
    private static readonly Color[] TopicColors =
    [
        Color.Rgb(0x4E94E7), Color.Rgb(0xB9261E), Color.Rgb(0xA48308), Color.Rgb(0xBF2933), Color.Rgb(0x91A125), Color.Rgb(0xB9261E),
        Color.Rgb(0xA13531), Color.Rgb(0xE56D26), Color.Rgb(0x31BCB6), Color.Rgb(0x872B1F), Color.Rgb(0x5F42C5), Color.Rgb(0x388940),
        Color.Rgb(0x31BCB6), Color.Rgb(0x27B022), Color.Rgb(0x81B93E), Color.Rgb(0xC52FB2), Color.Rgb(0xC52FB2), Color.Rgb(0x872B1F),
        Color.Rgb(0xE0CC1E),
    ];

    private readonly Node screen;
    /// <summary>
    /// Null when the question has none. The screen owns it and disposes of it in Close.
    /// </summary>
    private readonly Picture? picture;
    private readonly Node column;
    /// <summary>
    /// Kept so that Comment can remove all the buttons at once.
    /// </summary>
    private readonly Node answerRows;

    public KBScreen(Node room, QuizQuestion question)
    {
        screen = room.Add("Question").Fill();
        screen.Add(new Box { Tint = ColorOf(question.TopicID), Corner = Theme.Corner });
        column = screen.Column("Column", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();

        var card = column.Row("Card", Theme.Gap * 2, Margins.All(Theme.Edge), Align.Center).AsCard().Flexible();
        var texts = card.Add("Texts").Flexible().Scroll(Theme.Gap, givesWay: true);
        texts.Text(question.Topic, Theme.TextSize).Tint = Theme.Muted;
        texts.Reading(question.Text, isHeading: true);
        picture = question.Picture is { } number ? KnowledgeBuilderLibrary.LoadSprite(number) : null;
        if (picture is not null) card.Image(picture, "Picture").Node.Sized(PictureWidth, PictureWidth / 2);

        Answers = screen.Add<Answers<int>>();
        answerRows = column.Column("Answers", Theme.Gap).Stretched();
        // Two answers to a row: A and B above, C and D below. Index comes before Chunk so that the
        // numbers run on from row to row.
        foreach (var pair in question.Answers.Index().Chunk(2))
        {
            var row = answerRows.Row("Row", Theme.Gap);
            foreach (var (index, answer) in pair)
            {
                // The index gives the letter and the key, and it is also the value of the answer,
                // to be compared with question.Correct. The four letters allow for four answers at
                // most; a fifth would throw.
                var button = Answers.Add(row, $"{"ABCD"[index]}   {answer}", index, Key.A + index);
                button.Label!.Size = Theme.ReadingSize;
                button.Node.Sized(height: AnswerHeight).Flexible();
            }
        }
    }

    public Answers<int> Answers { get; }

    /// <summary>Puts the comment in the place of the answers until the participant goes on.</summary>
    public Wait Comment(QuizQuestion question, bool isCorrect)
    {
        // Shared by the two lambdas below: the button sets it, and the wait ends once it is true.
        var goesOn = false;
        answerRows.Destroy();
        // As high as what it replaces, two rows of 190 and the gap between them, so the question
        // above doesn't change its size.
        var comment = column.Row("Comment", Theme.Gap * 2, Margins.All(Theme.Edge), Align.Center).AsCard().Sized(height: AnswerHeight * 2 + Theme.Gap);
        var texts = comment.Add("Texts").Flexible().Scroll(Theme.Gap, givesWay: true);
        texts.Reading(isCorrect ? "Correct!" : $"Incorrect, the answer was {question.Answers[question.Correct]}", isHeading: true)
            .Tint = isCorrect ? Theme.Success : Theme.Danger;
        // Without facts to tell, the comment is just the verdict.
        if (question.Facts != "") texts.Reading(question.Facts);
        var button = comment.Button("Continue", () => goesOn = true, ButtonStyle.Primary).Large();
        (button.TakesDoubleClickAsOne, button.Passes) = (true, texts.GetAbove<ScrollView>());
        return QuickPresses.Without(comment, Wait.Until(() => goesOn));
    }

    /// <summary>
    /// The nodes that show the picture go first, so that nothing on the screen still uses it when
    /// it is disposed of.
    /// </summary>
    public void Close()
    {
        screen.Destroy();
        picture?.Dispose();
    }

    /// <summary>
    /// An ID below 0 or beyond the table gets the grey instead of throwing.
    /// </summary>
    private static Color ColorOf(int topic) => topic >= 0 && topic < TopicColors.Length ? TopicColors[topic] : Other;
}
