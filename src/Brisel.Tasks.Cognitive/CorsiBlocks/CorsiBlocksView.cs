using Brisel.Shell;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>What shows a sequence in Corsi blocks: blocks, or animals in holes.</summary>
internal sealed class CorsiBlocksView
{
    // In seconds.
    private const double MoveTime = 0.5;
    private const double CueTime = 2 * MoveTime + 1;

    private const int EachAnimalMax = 6;

    private static readonly VectorPicture Gopher = VectorPicture.Load(typeof(CorsiBlocksView).Assembly, "Gopher");

    private readonly CorsiBlocksStageInfo stageInfo;
    private bool dogIsNext;

    public CorsiBlocksView(Node room, CorsiBlocksStageInfo stageInfo)
    {
        this.stageInfo = stageInfo;
        Screen = new(room, HasAnimals);
        Screen.Tapped += place =>
        {
            if (HidesAnimals) Places[place].IsCovered = false;
            else Places[place].Move(up: false, MoveTime);
        };
        Screen.Cleared += Offer;
    }

    public SequenceScreen Screen { get; }

    /// <summary>The places of the sequence in their order, and whether a dog sat there. One that comes twice can show both animals.</summary>
    public List<(int Place, bool IsDog)> Cues { get; } = [];

    /// <summary>The animal that isn't a dog.</summary>
    public VectorPicture OtherAnimal => stageInfo.CorsiStimulusType == CorsiStimulusType.DogsAndMonkeys ? Drawings.MonkeyFace : Gopher;

    private IReadOnlyList<BoardPlace> Places => Screen.Board.Places;

    private bool HasAnimals => stageInfo.CorsiStimulusType != CorsiStimulusType.Blocks;

    /// <summary>Whether people have to know which animal sits where.</summary>
    private bool HidesAnimals => stageInfo.CorsiTask == CorsiTask.SequencingCorsi;

    /// <summary>Shows on a page what a sequence is made of.</summary>
    public void AddExample(Node page)
    {
        var example = page.Add("Example").Sized(height: 440);
        example.Add<Group>().Touchable = false;
        var place = new PlacesBoard(example, HasAnimals).Places[2];
        if (HasAnimals)
        {
            place.Figure = stageInfo.CorsiStimulusType == CorsiStimulusType.Gophers ? Gopher : Drawings.DogFace;
            place.Move(up: true, seconds: 0);
        }
        else
        {
            place.IsLit = true;
        }
    }

    /// <summary>The first letter of an animal.</summary>
    public char GetLetter(bool isDog) => isDog ? 'D' : stageInfo.CorsiStimulusType == CorsiStimulusType.DogsAndMonkeys ? 'M' : 'G';

    /// <summary>Puts animals into the holes, where there are any.</summary>
    public void Begin()
    {
        Screen.Begin();
        Cues.Clear();
        if (!HasAnimals) return;
        Fill([]);
        dogIsNext = Chance.Shared.Next(2) == 0;
    }

    /// <summary>Shows one place of the sequence.</summary>
    public IEnumerator<Wait?> Cue(int number, double pauseAfter)
    {
        var place = Places[number];
        if (HidesAnimals)
        {
            place.Figure = dogIsNext ? Drawings.DogFace : OtherAnimal;
            dogIsNext = !dogIsNext;
        }
        Cues.Add((number, IsDog(number)));
        Show(true);
        yield return Wait.Shown(CueTime);
        Show(false);
        yield return Wait.Shown(pauseAfter);

        void Show(bool on)
        {
            if (HasAnimals) place.Move(on, MoveTime);
            else place.IsLit = on;
        }
    }

    /// <summary>Makes everything ready to be tapped.</summary>
    public void Offer()
    {
        Cover(HidesAnimals);
        Screen.Board.MoveAll(up: true, MoveTime);
    }

    /// <summary>Makes everything ready for the places of one animal to be tapped. It is in all of them, whatever else they have shown.</summary>
    public void Offer(bool dogs)
    {
        foreach (var (place, isDog) in Cues.Where(cue => cue.IsDog == dogs)) Places[place].Figure = isDog ? Drawings.DogFace : OtherAnimal;
        Offer();
    }

    /// <summary>Fills up the other holes, so that they don't tell which belonged to the sequence.</summary>
    public void FillOthers(IReadOnlyList<int> sequence) => Fill([.. sequence.Distinct()]);

    public void Cover(bool covered)
    {
        if (!HasAnimals) return;
        foreach (var place in Places) place.IsCovered = covered;
    }

    /// <summary>Puts everything back as it was before the sequence.</summary>
    public void End()
    {
        Cover(false);
        Screen.Board.MoveAll(up: false, seconds: 0);
        if (HasAnimals) return;
        foreach (var place in Places) place.IsLit = false;
    }

    private bool IsDog(int place) => Places[place].Figure == Drawings.DogFace;

    /// <summary>Half of the animals are dogs, as far as those that stay allow it.</summary>
    private void Fill(int[] staying)
    {
        var dogs = staying.Count(IsDog);
        var others = staying.Length - dogs;
        foreach (var place in Enumerable.Range(0, Places.Count).Except(staying))
        {
            var isDog = stageInfo.CorsiStimulusType != CorsiStimulusType.Gophers
                && (Chance.Shared.Next(2) == 0 ? dogs < EachAnimalMax : others >= EachAnimalMax);
            if (isDog) dogs++;
            else others++;
            Places[place].Figure = isDog ? Drawings.DogFace : OtherAnimal;
        }
    }
}
