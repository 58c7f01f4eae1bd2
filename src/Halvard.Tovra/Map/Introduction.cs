/*
 * Runs one coroutine that opens the guide's bubble, asks in turn for age, gender and hand, and
 * then hands over to the panel. For each question, Ask shows a card, lets an Add method fill it
 * with controls, and waits. Those controls end in Answer, which stores the value, saves the user
 * and sets the flag that ends the wait. What is already known is skipped, so a page begun again
 * goes on at the first gap.
 */
using Brisel.Shell;
using Quarl.Host;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>Asks who plays for what the games need to know. Each answer is kept at once, so that nobody is asked twice.</summary>
internal sealed class Introduction : MapPage
{
    private static readonly (string Text, string Gender)[] Genders =
        [("Intro_Female", User.Female), ("Intro_Male", User.Male), ("Intro_Other", User.Other)];

    private SpeechBubble guide = null!;
    private bool isAnswered;

    protected override void OnStarted() => Run(AskAll());

    private IEnumerator<Wait?> AskAll()
    {
        Node.AddLandscape(MapPictures.MapBackground);
        guide = SpeechBubble.AddTo(Node);
        yield return guide.Open();
        yield return guide.Tell("Intro_Hello");
        // An age of 0 or less counts as not given. Somebody with age 30, no gender and a known
        // hand gets only the gender card.
        if (User.Age <= 0) yield return Ask("Intro_Age", AddAge);
        if (User.Gender == User.Undefined) yield return Ask("Intro_Gender", AddGenders);
        if (!WritingHand.IsKnown) yield return Ask("Intro_Hand", AddHands);
        yield return guide.Close();
        // The panel looks at User.IsComplete again, and shows a new Introduction if it is still
        // false.
        Panel.GoOn();
    }

    private Wait Ask(string question, Action<Node> addAnswers)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            guide.Begin(question);
            var room = Node.Column("Room", alignment: Align.Center).Fill(0, SpeechBubble.Top, 0, Theme.Edge);
            var card = room.Column(question, Theme.Gap, Margins.All(Theme.Edge), Align.Center).AsCard();
            var fade = card.Add(new Group { Opacity = 0 });
            // Without this, the answer to the question before would end the wait at once.
            isAnswered = false;
            addAnswers(card);
            fade.Fade(1, 0.5);
            yield return Wait.Until(() => isAnswered);
            room.Destroy();
        }
    }

    private void Answer(Action keep)
    {
        keep();
        User.Save();
        // Comes last, so that the card goes only after the answer is stored and saved.
        isAnswered = true;
    }

    private void AddAge(Node card)
    {
        var row = card.Row("Row").Stretched();
        var field = row.Field(Say("Intro_AgeHint"));
        field.TextSize = Theme.HeadingSize;
        field.Node.Sized(480);
        var go = row.Button(Say("Games_Continue"), style: ButtonStyle.Primary).Large();
        var mistake = card.Text(Say("Intro_ErrorAgeFormat"));
        mistake.Tint = Theme.Danger;
        mistake.Node.Active = false;
        field.Changed += _ => mistake.Node.Active = false;
        field.Confirmed += Check;
        go.Click += Check;
        field.Node.Add<TypingBeside>();
        field.TakeFocus();

        void Check()
        {
            // On null nothing is stored and the wait goes on, with the text selected to be typed
            // over.
            if (User.ReadAge(field.Text) is { } age)
            {
                Answer(() => User.Age = age);
                return;
            }
            mistake.Node.Active = true;
            field.TakeFocus();
            field.SelectAll();
        }
    }

    private void AddGenders(Node card)
    {
        foreach (var (text, gender) in Genders)
        {
            card.Button(Say(text), () => Answer(() => User.Gender = gender)).Large().Node.Sized(width: 800);
        }
    }

    /// <summary>
    /// The choice goes to WritingHand and not into User, so AskAll checks it there.
    /// </summary>
    private void AddHands(Node card)
    {
        var row = card.Row("Hands", 2 * Theme.Gap);
        AddHand(isLeft: true);
        AddHand(isLeft: false);

        void AddHand(bool isLeft) =>
            row.AddHand(Say(isLeft ? "Intro_Left" : "Intro_Right"), Drawings.Hand, isLeft, () => Answer(() => WritingHand.IsLeft = isLeft));
    }
}
