/*
 * Checks that a streak raises the points for an answer and that BeginPart sets both back to the
 * start.
 */
namespace Halvard.Tovra.Tests;

public sealed class ScoreTrackerTests
{
    [Fact]
    public void Each_part_of_a_game_begins_without_a_streak()
    {
        var score = new ScoreTracker(10);
        var first = score.Count(AnswerResult.Correct, 400);
        Assert.True(score.Count(AnswerResult.Correct, 400) > first);
        score.BeginPart();
        // Streak is read before Count raises it again, as a tuple is evaluated from left to right.
        Assert.Equal((0, first), (score.Streak, score.Count(AnswerResult.Correct, 400)));
    }
}
