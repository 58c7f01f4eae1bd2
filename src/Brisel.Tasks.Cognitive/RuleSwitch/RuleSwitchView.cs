/*
 * Builds and updates the display of the trials: the picture in the upper part, and below it a row
 * with the left answer, the rule's word and the right answer. The constructor creates everything
 * once, and the Show and Hide methods then only change the picture, the word and what is visible.
 * RuleSwitchPanel calls them as a trial proceeds, and AddExamples when a page of instructions
 * needs pictures. Pictures and colors come from the same helpers throughout, so examples, answers
 * and trials look alike.
 */
using Brisel.Shell;
using Quarl.Host;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// What a participant sees during the trials: something that has a shape and a color, below it the word that says which of them
/// counts, between the two answers.
/// </summary>
internal sealed class RuleSwitchView
{
    private const float StimSize = 480;
    private const float ExampleSize = 150;

    // In shades of gray, the drawings take on any color that is laid over them.
    private static readonly VectorPicture Cat = Drawings.Cat.ToShades();
    private static readonly VectorPicture Dog = Drawings.Dog.ToShades();

    private readonly RuleSwitchPanel.StimType stimType;
    private readonly VectorImage stim;
    private readonly Label rule;

    public RuleSwitchView(Node room, RuleSwitchPanel.StimType stimType)
    {
        // Comes first because PictureOf reads it when the answers are added below.
        this.stimType = stimType;
        var upper = room.Add("Upper").Fill(0, SideAnswers.Height, 0, 0);
        // The square is only there to create the image. It is hidden at once, and ShowStim sets
        // the real picture.
        stim = upper.Image(ColoredShapes.PictureOf(StimShape.Square), "Stim");
        stim.Node.Size = new(StimSize);
        HideStim();
        Face = new(upper);

        // Must exist before AddAnswer is called, which adds its button to it.
        Answers = room.Add<Answers<Answer>>();
        var row = room.AddAnswerRow();
        AddAnswer(row, "Left", Answer.Left, Key.Left);
        // Added between the two answers, because the order of adding gives the order in the row.
        // Its fixed width keeps the space the same, whether it shows a word or nothing.
        rule = row.Text("", Theme.TitleSize, bold: true, Align.Center);
        rule.Node.Sized(400, SideAnswers.Height);
        AddAnswer(row, "Right", Answer.Right, Key.Right);
    }

    public Answers<Answer> Answers { get; }

    public FeedbackFace Face { get; }

    /// <summary>
    /// The word is the name of the enum member, so renaming a member changes what participants
    /// read.
    /// </summary>
    public void ShowRule(ProblemType type) => rule.Text = $"{type}";

    public void HideRule() => rule.Text = "";

    public void ShowStim(Trial trial)
    {
        (stim.Picture, stim.Tint) = (PictureOf(trial.Shape), ColoredShapes.ColorOf(trial.Color));
        // Only after picture and tint are set, so that the previous trial's picture doesn't come
        // back.
        stim.Node.Active = true;
    }

    public void HideStim() => stim.Node.Active = false;

    /// <summary>Shows on a page of instructions which answer each rule asks for.</summary>
    public void AddExamples(Node page, IEnumerable<ProblemType> rules)
    {
        var examples = page.Row("Examples", Theme.Edge * 2, Margins.All(Theme.Gap), Align.Center);
        foreach (var type in rules.Distinct())
        {
            // Something for which the two rules ask for different answers.
            var trial = new Trial(type, StimShape.Square, StimColor.Blue);
            var example = examples.Column($"{type}", alignment: Align.UpperCenter);
            example.Text($"{type}", Theme.ReadingSize, bold: true, Align.Center);
            var row = example.Row("Row", Theme.Gap, alignment: Align.Center);
            AddPicture(row, trial.Shape, trial.Color);
            var arrow = row.Image(Drawings.Arrow, "Arrow");
            arrow.Tint = Theme.Muted;
            // The drawing points to the left, as its use in SideAnswers shows. Mirrored, it points
            // from the picture to the answer.
            arrow.Node.Sized(ExampleSize / 2, ExampleSize / 2).Scale = new(-1, 1);
            // Takes for granted that one of the two answers matches: whenever the left one
            // doesn't, the right one is shown.
            var answer = trial.IsMatchedBy(Answer.Left) ? Answer.Left : Answer.Right;
            AddPicture(row, answer.Shape, answer.Color);
        }
    }

    /// <summary>
    /// With Shapes, the shape is drawn as it is. With CatsAndDogs, Square gives the cat and Circle
    /// falls through to the dog.
    /// </summary>
    private VectorPicture PictureOf(StimShape shape) => (stimType, shape) switch
    {
        (RuleSwitchPanel.StimType.Shapes, _) => ColoredShapes.PictureOf(shape),
        (_, StimShape.Square) => Cat,
        _ => Dog,
    };

    private void AddPicture(Node row, StimShape shape, StimColor color)
    {
        var picture = row.Image(PictureOf(shape), $"{color} {shape}");
        picture.Tint = ColoredShapes.ColorOf(color);
        picture.Node.Sized(ExampleSize, ExampleSize);
    }

    private void AddAnswer(Node row, string name, Answer answer, Key key)
    {
        var button = Answers.Add(row, name, PictureOf(answer.Shape), answer, key);
        button.Node.Sized(height: SideAnswers.Height).Flexible();
        var color = ColoredShapes.ColorOf(answer.Color);
        // The first three colors are the answer's own; the fourth is the sunken color moved three
        // tenths of the way towards it.
        button.TextColors = new(color, color, color, Theme.Sunken.Towards(color, 0.3f));
    }
}
