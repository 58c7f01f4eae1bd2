using Brisel.Tasks.Cognitive;
using Quarl.DataStructures.Generic;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The card game in which the card with more animals is tapped, however large they are.</summary>
[PropertyChoiceTitle("Numerical Stroop Task", "NumericalStroopTask")]
[PropertyChoiceInfo("Which card has more animals, however large they are? A game with cards.")]
public sealed class NumericalStroopTaskStageInfo : CardGameStageInfo
{
    private const string Instructions = "Tap on the side with more animals as fast as you can without making a mistake.";
    private const string Ending = "\n\nPress \"Start\" to begin.";
    private const int PracticeCards = 4;
    private const int CardsOfEachType = 20;

    public override string TaskTitle => "Fuller Card";

    internal override string PracticeText => Instructions + Ending;

    internal override string SecondPracticeText => $"It looks like you had some wrong.\n\nRemember: {Instructions}{Ending}";

    internal override string GameText => $"Now we will start the game! {Instructions}{Ending}";

    public override void AddEmblem(Node island)
    {
        var card = island.Add("Card").Fill().AsCard();
        AnimalPanel.AddTo(card.Add("Animals").Fill(10), isLarge: true, 0, 1, 2, 3, 5);
    }

    internal override CardTable Deal(Node room, bool isPractice)
    {
        var trials = DealTrials().Take(isPractice ? PracticeCards : int.MaxValue);
        return new ComparingTable(room, [.. trials.Select(RUDirStroopPanel.Compare)], isPractice, cardsBehind: 0);
    }

    /// <summary>
    /// As many trials of each type. In half of the cases the type stays the same from one to the next, as long as there are enough.
    /// </summary>
    internal static IReadOnlyList<StroopTrial> DealTrials()
    {
        var types = Enum.GetValues<Congruency>();
        var numbers = new StroopTrial.NumberBags();
        var bags = Array.ConvertAll(types, type => new DepletableBag<StroopTrial>(
            from card in Enumerable.Range(0, CardsOfEachType)
            select numbers.Next(type, (Direction)(card % 2), (StimulusSize)(card / 2 % 2))));
        var total = types.Length * CardsOfEachType;
        var switches = new DepletableBag<bool>(Enumerable.Range(0, total).Select(card => card % 2 == 0));

        List<StroopTrial> trials = [bags[Chance.Shared.Next(types.Length)].PopNext()];
        while (trials.Count < total)
        {
            int[] steps = !switches.PopNext() ? [0, 1, 2] : Chance.Shared.Next(2) == 0 ? [1, 2, 0] : [2, 1, 0];
            var last = (int)trials[^1].Congruency;
            trials.Add(steps.Select(step => bags[(last + step) % types.Length]).First(bag => bag.Count > 0).PopNext());
        }
        // The card that was dealt last lies on top.
        trials.Reverse();
        return trials;
    }
}
