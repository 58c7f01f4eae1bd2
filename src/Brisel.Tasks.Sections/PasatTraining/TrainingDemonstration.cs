/*
 * Plays a looped lesson in adding the two latest numbers of a row, as an iterator whose yielded
 * waits set the pace. ShowHow builds a scene in a child of Room, and then alternates LightUp,
 * which visits the parts of the equation, with GoOn, which brings the next number and its sum. The
 * local functions share the equation, the beam and the figure, so they work only while that scene
 * stands. The last step clears Room, which takes the scene away.
 */
using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

public sealed partial class PasatPlusTrainingPanel
{
    /// <summary>Flies along the equation, and lights up one part of it after the other, while numbers slide, drop and hide.</summary>
    private IEnumerator<Wait?> ShowHow()
    {
        const float height = 330;
        var room = Room.Add("Demonstration").Fill();
        var equation = new MovingEquation(room.Add("Below").Fill(0, 0, 0, height));
        var beam = room.Image(Pictures.Beam, "Beam");
        beam.Tint = Color.White.WithAlpha(0.4f);
        beam.Node.Size = new(320, 420);
        beam.Node.Active = false;
        var figure = room.Image(Pictures.Ufo, "Figure");
        figure.Node.At(Align.Center, new(-2000, height), new(330, 250));

        // The sums follow the latest pair: 2 + 3 = 5, then 3 + 4 = 7, 4 + 2 = 6 and 2 + 5 = 7. A
        // changed number therefore changes two sums.
        equation.Show(2, 3);
        equation.Answer = "5";
        yield return Wait.For(LightUp());
        yield return Wait.For(GoOn(4, "7"));
        yield return Wait.For(LightUp());
        yield return equation.Fall();
        yield return figure.Turn(-25, 0.2);
        yield return figure.Turn(0, 0.4);
        yield return Wait.For(GoOn(2, "6"));
        yield return Wait.For(LightUp());
        yield return Wait.For(GoOn(5, "7"));
        yield return Wait.For(LightUp());
        yield return figure.Move(new(2000, height), 1);
        Room.DestroyChildren();

        IEnumerator<Wait?> LightUp()
        {
            foreach (var part in equation.Parts)
            {
                // Read anew on each visit, because sliding and dropping move the parts.
                var place = part.Node.WorldPosition;
                yield return figure.Move(Over(place, height), 0.5);
                beam.Node.Position = Over(place, height / 2 - 20);
                beam.Node.Active = true;
                part.Tint = Theme.Accent;
                yield return Wait.Seconds(0.6);
                beam.Node.Active = false;
                part.Tint = Theme.Text;
            }
        }

        IEnumerator<Wait?> GoOn(int number, string sum)
        {
            // Emptied first, so that the old sum does not stand beside the new numbers.
            equation.Answer = "";
            yield return equation.Slide(1);
            yield return equation.Drop(number, 1.1);
            equation.Answer = sum;
        }

        Vector2 Over(Vector2 place, float above) => room.FromWorld(place) + new Vector2(0, above);
    }
}
