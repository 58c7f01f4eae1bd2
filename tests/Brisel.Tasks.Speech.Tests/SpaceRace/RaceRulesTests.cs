/*
 * Checks the rules of the race without a screen or sound: the stored boards, the points for an
 * answer and the averages of the scoring tables. Boards are solved by pressing their cells
 * directly, and answers are scored against sentences made up in the test.
 */
using Brisel.Stimuli.SpatialRelease;

namespace Brisel.Tasks.Speech.Tests;

public sealed class RaceRulesTests
{
    [Fact]
    public void Stored_boards_can_be_solved_and_come_in_pairs_that_are_as_hard()
    {
        var (colocated, separated) = (StoredBoards.Colocated.Select(Measure).ToArray(), StoredBoards.Separated.Select(Measure).ToArray());
        Assert.Equal([(10, 4), (15, 8), (20, 12)], colocated.Select(board => (board.Length, board.Bends)));
        // Turns are compared here as well, so both boards of a pair must need equally many.
        Assert.Equal(colocated, separated);

        static (int Length, int Bends, int Turns) Measure(string drawing)
        {
            var grid = PipeGrid.Read(drawing);
            Assert.Equal($"{grid.SolutionJson}", $"{PipeGrid.Read(drawing.ReplaceLineEndings("\r\n")).SolutionJson}");
            // How the pipes lie wins no race before they are seen.
            Assert.Null(grid.FindFlow());
            var turns = 0;
            foreach (var cell in grid.Route)
            {
                // The first press stands before the count and is left out, so a pipe that lies
                // right after three presses adds 2 turns.
                for (cell.Press(isRight: false); cell.State != PipeState.Correct; cell.Press(isRight: false)) turns++;
            }
            Assert.Equal(grid.Route.ToHashSet(), grid.FindFlow()!.ToHashSet());
            return (grid.Route.Count(), grid.Route.Count(cell => !cell.Solution.IsStraight()), turns);
        }
    }

    [Theory]
    [InlineData(SelectionColor.Blue, SelectionNumber._3, 10)]
    [InlineData(SelectionColor.Blue, SelectionNumber._5, 6)]
    [InlineData(SelectionColor.Green, SelectionNumber._3, 6)]
    [InlineData(SelectionColor.Red, SelectionNumber._5, 0)]
    [InlineData(SelectionColor.Red, SelectionNumber._8, 2)]
    [InlineData(SelectionColor.Green, SelectionNumber._8, 4)]
    public void Half_of_the_right_sentence_is_worth_more_than_a_wrong_one(SelectionColor color, SelectionNumber number, int points)
    {
        PipeGrid grid;
        // The 36 expected answers and the divisor 308 hold for a route of 20 pipes, so boards are
        // generated until one has that length.
        do grid = PipeGrid.Generate(turnsBack: false);
        while (grid.Route.Count() != 20);
        var score = new RaceScore(grid, ScoringRule.Normal);
        // Blue 3 is the right sentence. Red 5 is made up of parts of the two others and brings 0,
        // less than Green 8, of which no part was said and which brings 4.
        score.Add(new(color, number), Say(SelectionColor.Blue, SelectionNumber._3), Say(SelectionColor.Blue, SelectionNumber._5), Say(SelectionColor.Red, SelectionNumber._3));
        Assert.Equal((36, points / 308f), (score.ExpectedAnswers, score.TakeProgress()));
        // Taking the progress uses it up, so it cannot be counted twice.
        Assert.Equal(0, score.TakeProgress());

        static SpatialReleaseTrackInfo Say(SelectionColor color, SelectionNumber number) => new(Callsign.Charlie, number, color, Talker._0, TalkerLanguage.English);
    }

    [Fact]
    public void Each_table_says_what_an_answer_brings_on_average()
    {
        ScoringRule[] rules = [ScoringRule.Normal, ScoringRule.NineXNine, ScoringRule.SevenTiles, ScoringRule.FlatOnes, ScoringRule.DraconianPunishment];
        Assert.Equal([6.83, 7.275, 6.45, 1, 0], rules.Select(rule => Math.Round(rule.Average, 3)));
        Assert.Equal((-5, 10), (ScoringRule.SevenTiles.GetScore(2, 2), ScoringRule.SevenTiles.GetScore(2, 1)));
    }
}
