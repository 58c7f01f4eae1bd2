using Brisel.Tasks.Cognitive;
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>Shows how a row is done: somebody looks at the pets one by one, and taps those that look like theirs.</summary>
internal sealed class CancellationDemonstration
{
    private const float OwnPetSize = 240;

    private readonly Node middle;
    private readonly Guide guide;
    private CancellationRow row = null!;

    /// <param name="ownPets">The pets to find. They can be seen all the time.</param>
    public CancellationDemonstration(Node room, params int[] ownPets)
    {
        middle = room.Add("Middle").Fill(0, OwnPetSize, 0, Guide.Height);
        middle.Add<Group>().Touchable = false;
        var own = room.Row("Own pets", Theme.Edge, alignment: Align.Center).Anchor(default, new(1, 0), default, new(0, OwnPetSize));
        foreach (var pet in ownPets) own.Image(LookAlikes.DogsAndCats[pet], "Pet").Node.Sized(OwnPetSize, OwnPetSize);
        guide = new(room);
    }

    /// <summary>Shows another row, and leaves time to look at it.</summary>
    public Wait ShowRow(params int[] pets)
    {
        middle.DestroyChildren();
        row = new(middle, pets.Select(pet => LookAlikes.DogsAndCats[pet]));
        return Wait.Seconds(1);
    }

    public void BeginAgain() => row.Clear();

    public Wait Say(string thought) => guide.Say(thought);

    /// <summary>Looks at a pet, and leaves it alone.</summary>
    public Wait PassOver(int place, string thought) => Do(row.NodeOf(place), null, thought);

    public Wait Tap(int place, string thought) => Do(row.NodeOf(place), () => row.Check(place), thought);

    /// <summary>Taps a pet that can't be marked any more.</summary>
    public Wait TapInVain(int place, string thought) => Do(row.NodeOf(place), () => row.Cross(place), thought);

    public Wait GoOn(string thought)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            yield return Do(row.NextNode, null, thought);
            yield return guide.Press(middle.DestroyChildren);
            guide.BeQuiet();
        }
    }

    private Wait Do(Node place, Action? mark, string thought)
    {
        return Wait.For(Steps());

        IEnumerator<Wait?> Steps()
        {
            // What was thought of the last pet isn't true of this one.
            guide.BeQuiet();
            yield return guide.PointAt(place);
            if (mark is not null) yield return guide.Press(mark);
            yield return guide.Say(thought);
        }
    }
}
