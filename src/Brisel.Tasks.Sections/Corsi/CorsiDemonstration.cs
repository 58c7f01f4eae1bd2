/*
 * Plays the demonstration of the Corsi task in a room that takes no touches: a guide talks, points
 * and presses in the participant's place. `ShowHow` runs step by step as an iterator, and its
 * local functions share the screen, the board and the guide. A round lets aliens appear, opens the
 * board with `Offer`, repeats the order with `Tap` and ends with `Send`. The complex task adds a
 * second round, in which `Answer` shows a distress signal after each alien.
 */
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using static Brisel.Tasks.Sections.DistressSignals;

namespace Brisel.Tasks.Sections;

public sealed partial class RUDirCorsiPanel
{
    private IEnumerator<Wait?> ShowHow()
    {
        var room = Room.Add("Demonstration").Fill();
        room.Add<Group>().Touchable = false;
        var below = room.Add("Below").Fill(0, 0, 0, Guide.Height);
        var screen = new SequenceScreen(below.Add("Screen").Fill(), withHoles: true);
        var places = screen.Board.Places;
        AddAliens(screen.Board);
        var guide = new Guide(room);

        yield return guide.Say("I need to remember where these aliens are.");
        guide.BeQuiet();
        // Indexes into `Places`, from 0. The taps below repeat 3, 6, 1 by hand, so a change here
        // needs the same change there. The guide first points at place 1 as a wrong choice, which
        // works only while 1 isn't the first of them.
        foreach (var place in new[] { 3, 6, 1 }) yield return Wait.For(Appear(places[place], StageInfo.BetweenCueDelay));
        yield return Wait.For(Offer());
        yield return guide.PointAt(places[1].Node);
        yield return guide.Say("This was not first");
        yield return Wait.For(Tap(3, "This was first!"));
        yield return Wait.For(Tap(6, "This was second!"));
        yield return Wait.For(Tap(1, "This was third!"));
        yield return Wait.For(Send());
        if (!StageInfo.IsComplex) yield break;

        yield return guide.Say("I need to remember where these aliens are.");
        guide.BeQuiet();
        yield return Wait.For(Appear(places[8], StageInfo.BetweenCueDelay));
        yield return guide.Say("I'm picking up a distress signal.");
        yield return guide.Say("I should investigate.");
        yield return Wait.For(Answer(new(IsAlien: false, Direction.Left), "Where does the astronaut live?", "The astronaut lives here."));
        yield return guide.Say("I need to get back to what I was doing.");
        guide.BeQuiet();
        yield return Wait.For(Appear(places[4], StageInfo.BetweenCueDelay));
        yield return guide.Say("There's the signal again.");
        yield return Wait.For(Answer(new(IsAlien: true, Direction.Left), "Where does the alien live?", "The alien lives here."));
        yield return Wait.For(Offer());
        yield return Wait.For(Tap(8, "This was first!"));
        yield return Wait.For(Tap(4, "This was second!"));
        yield return Wait.For(Send());

        IEnumerator<Wait?> Offer()
        {
            yield return screen.Board.MoveAll(up: true, SlideTime);
            screen.ClearButton.Interactable = screen.DoneButton.Interactable = true;
            yield return guide.Say("I need to repeat the order of aliens.");
        }

        IEnumerator<Wait?> Tap(int place, string thought)
        {
            // What was thought of the last place isn't true of this one.
            guide.BeQuiet();
            yield return guide.PointAt(places[place].Node);
            yield return guide.Press(() =>
            {
                // Adding comes before counting: with 3 already tapped, 6 makes the count 2 and
                // gets the number "2". The alien is lowered here because no handler for `Tapped`
                // is attached to this screen, unlike in `PlayTrials`.
                screen.Taps.Add(place);
                places[place].Number = $"{screen.Taps.Count}";
                places[place].Move(up: false, SlideTime);
            });
            yield return guide.Say(thought);
        }

        IEnumerator<Wait?> Send()
        {
            guide.BeQuiet();
            yield return guide.PointAt(screen.DoneButton.Node);
            // The press runs `Begin`, which also opens each real sequence. Nothing else between
            // the two rounds touches `Taps`, so the numbers of the second round rely on it to
            // start from 1 again.
            yield return guide.Press(screen.Begin);
            screen.ClearButton.Interactable = screen.DoneButton.Interactable = false;
            yield return screen.Board.MoveAll(up: false, SlideTime);
            yield return Wait.Seconds(1);
        }

        IEnumerator<Wait?> Answer(Question question, string thought, string answer)
        {
            // Board and question fill the same node, so the board is hidden until the question is
            // destroyed.
            screen.Visible = false;
            var asked = below.Add("Signal").Fill();
            var choice = Show(asked, question, isExample: true);
            yield return guide.Say(thought);
            yield return guide.PointAt(choice.ButtonFor(question.Home).Node);
            yield return guide.Press(() => choice.ShowPressed(question.Home));
            yield return guide.Say(answer);
            asked.Destroy();
            screen.Visible = true;
        }
    }
}
