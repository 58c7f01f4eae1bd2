/*
 * Plays three card games from the hub's menu to their end in a headless host, and checks the
 * dealing of cards and the counting of levels on their own. A game is driven by polling: the host
 * runs until the hub is the current menu again, and on each check GoOn reads a page, compares two
 * cards or places one. The helpers share `cards`, which counts answers, and `pages`, which keeps
 * the texts that were read; the test looks at both once the game is over.
 */
using System.Numerics;
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

public sealed class CardGameTests : IDisposable
{
    private readonly StageKind[] games =
    [
        StageKind.Of<NumberLineTaskStageInfo, CardGamePanel<NumberLineTaskStageInfo>>(),
        StageKind.Of<MagnitudeComparisonTaskStageInfo, CardGamePanel<MagnitudeComparisonTaskStageInfo>>(),
        StageKind.Of<NumericalStroopTaskStageInfo, CardGamePanel<NumericalStroopTaskStageInfo>>(),
    ];

    private readonly TaskHost task = new(StageKind.Of<RUDirHubTaskStageInfo, RUDirHubPanel>());
    private readonly List<string> pages = [];
    /// <summary>
    /// Zero tells Compare and Place that the first card is still to come. xUnit makes a new
    /// instance for each case, so the count starts afresh.
    /// </summary>
    private int cards;

    public CardGameTests()
    {
        StageKinds.OfferToPlay(games);
        StageKinds.RegisterWindows(task.Host.Scenes, games);
    }

    public void Dispose() => task.Dispose();

    /// <summary>The first card is got wrong, or left alone.</summary>
    [Theory]
    [InlineData("Place the Card", null, 3 + 22)]
    [InlineData("Place the Card", false, 3 + 3 + 22)]
    [InlineData("Higher Card", null, 2 + 24)]
    [InlineData("Higher Card", true, 2 + 2 + 24)]
    [InlineData("Fuller Card", null, 4 + 60)]
    [InlineData("Fuller Card", false, 4 + 4 + 60)]
    public void A_mistake_leads_to_a_second_practice_and_then_the_game_goes_on_to_its_end(string game, bool? firstIsLate, int expected)
    {
        task.Begin(new RUDirHubTaskStageInfo());
        task.Host.Press(game);
        task.Host.Run(0.5);
        task.Host.RunUntil(() => MenuManager.Current == "RUDirHubTask" || !GoOn(firstIsLate), limit: 3600);

        // The terms of `expected` are the practice, a second practice if the first card went
        // wrong, and the game itself: 3 + 3 + 22 makes 28 cards. A second practice also brings one
        // more page.
        Assert.Equal(expected, cards);
        Assert.Equal(firstIsLate is null ? 3 : 4, pages.Count);
        Assert.StartsWith("Well done!", pages[^1]);
        Assert.DoesNotContain("level 1.", pages[^1]);
        // Back in the hub the battery is still running, so it is ended by hand before its logs are
        // counted.
        BatteryManager.AbortBattery();
        Assert.Equal(["Stage", "Stage"], TaskHost.Records("BatteryLog").Select(record => $"{record!["StageType"]}"));
        Assert.Single(Directory.GetFiles(Path.Combine(Folders.Data, "Logs", "Converted", "Default")));
        Assert.Empty(task.Host.Problems);
    }

    [Fact]
    public void No_battery_can_hold_a_game()
    {
        var stored = new BatteryInfo("Tried", new RUDirHubTaskStageInfo()).Serialize();
        // The constructor has offered this game to play, and still a stored stage of its type must
        // come back as unavailable.
        stored["Stages"]![0]!["Type"] = "NumberLineTask";
        Assert.IsType<UnavailableStageInfo>(new BatteryInfo(stored, BatteryFolder.Custom).Stages.Single());
    }

    [Fact]
    public void Fuller_cards_come_in_three_types_that_change_half_of_the_time()
    {
        var switches = 0;
        for (var deal = 0; deal < 20; deal++)
        {
            var trials = NumericalStroopTaskStageInfo.DealTrials();
            Assert.Equal([20, 20, 20], trials.CountBy(trial => trial.Congruency).Select(type => type.Value));
            Assert.Equal(10, trials.Count(trial => trial is { Congruency: Congruency.Neutral, LeftSize: StimulusSize.Large }));
            // 60 trials have 59 neighbouring pairs. Single deals may differ, so the changes are
            // averaged over 20 deals.
            switches += trials.Zip(trials.Skip(1)).Count(pair => pair.First.Congruency != pair.Second.Congruency);
        }
        Assert.Equal(30, switches / 20.0, 3.0);
    }

    /// <summary>"r" is a right answer, "w" a wrong one.</summary>
    [Theory]
    [InlineData(1, "rrr", 4, 4)]
    [InlineData(1, "rrwrw", 4, 4)]
    [InlineData(1, "rrrww", 3, 4)]
    [InlineData(2, "rr", 2, 2)]
    [InlineData(2, "rwr", 2, 2)]
    [InlineData(2, "wrr", 2, 2)]
    [InlineData(2, "rrrww", 1, 2)]
    [InlineData(2, "wwww", 1, 1)]
    public void Right_answers_lead_up_and_two_wrong_ones_down(int answersToRise, string answers, int current, int best)
    {
        // Levels start at 1. With one answer to rise, "rrrww" climbs to 4 and falls to 3, while
        // the best stays 4; "rrwrw" doesn't fall, because a right answer parts the wrong ones.
        // With two to rise, "rwr" still reaches 2, and "wwww" can't fall below 1.
        var level = new Level(answersToRise);
        foreach (var answer in answers) level.Count(answer == 'r');
        Assert.Equal((current, best), (level.Current, level.Best));
    }

    /// <summary>Does what there is to do. False when there is nothing left.</summary>
    private bool GoOn(bool? firstIsLate)
    {
        if (task.Host.Scenes.Find("Page") is { } page)
        {
            pages.Add(string.Join(" | ", page.GetAll<IText>().Select(text => text.Text)));
            task.Host.Press(page.Find("Bottom/Continue")!);
            return true;
        }
        if (task.Host.Scenes.Find("Table") is not { } table) return true;
        if (table.Find("Cards") is { } pair) Compare(pair, firstIsLate);
        else if (table.Find("Line/Card") is { } card) Place(card, firstIsLate);
        return true;
    }

    private void Compare(Node pair, bool? firstIsLate)
    {
        var (left, right) = (pair.Find("Left")!, pair.Find("Right")!);
        if (!left.Get<Button>()!.Usable) return;
        var more = ValueOf(left) > ValueOf(right) ? left : right;
        // The increment stands first in the condition, so the card is counted whichever branch
        // follows.
        if (cards++ > 0 || firstIsLate is null) task.Host.Press(more);
        else if (firstIsLate == true) task.Host.Run(15.1);
        else task.Host.Press(more == left ? right : left);
        // Without this wait the next check could meet the same pair and count it twice.
        task.Host.RunUntil(() => !left.Exists || !left.Get<Button>()!.Usable);
    }

    private void Place(Node card, bool? firstIsLate)
    {
        var text = card.GetAll<Label>().Single().Text;
        // "?" can't be parsed as a number, and a card with a mark beside it needs no second
        // answer. Neither is counted.
        if (text == "?" || card.Parent!.Find("Mark") is not null) return;
        var line = card.Parent!.WorldCorners();
        // The line stands for 0 to 1000, so "250" goes to a quarter of its width. A first card
        // that is to be wrong goes to 0.9 whatever it says.
        var place = cards++ == 0 && firstIsLate == false ? 0.9f : float.Parse(text) / 1000;
        task.Host.Drag(card.WorldPosition, new Vector2(float.Lerp(line[0].X, line[1].X, place), line[0].Y + 400));
        task.Host.Press("Submit");
    }

    private static float ValueOf(Node card) => card.GetAll<VectorImage>().Count() is var animals and > 0
        ? animals
        : float.Parse(card.Find("Content")!.GetAll<Label>().Single().Text);
}
