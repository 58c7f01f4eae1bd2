/*
 * Checks the matrix problems as puzzles and as pictures. MatrixSolver finds the rules without
 * being told them, and its findings are compared with the stored answers and between the four
 * forms. Further tests make sure that the alternatives give nothing away: Impressions describes
 * one without its matrix, and a simple learner tries to guess from that. The last test writes the
 * pictures to a temporary folder and compares blurred alternatives through Blur.
 */
using Quarl.Host;

namespace Brisel.Material;

public class MatrixTests
{
    private static readonly ILookup<string, MatrixProblem> Sets = MatrixPictures.Problems.ToLookup(problem => problem.Set);
    private static readonly MatrixProblem[][] Forms = [.. "ABCD".Select(form => Sets[$"MSet{form}"].ToArray())];

    /// <summary>
    /// Solve returns every alternative that fits, so Assert.Single fails both for none and for
    /// several. Only then is the index compared with the stored answer.
    /// </summary>
    [Fact]
    public void Each_problem_has_one_solution_and_it_is_the_stored_one() => Assert.All(
        MatrixPictures.Problems, problem => Assert.Equal(problem.Answer, Assert.Single(MatrixSolver.Solve(problem)).Alternative));

    [Fact]
    public void The_forms_have_the_same_rules_in_the_same_order()
    {
        Assert.All(Forms, form => Assert.Equal(24, form.Length));
        // The text of the patterns stands for a problem's rule. Comparing whole arrays makes the
        // order count, so a problem moved within one form fails.
        var rules = Forms.Select(form => form.Select(problem => MatrixSolver.Solve(problem)[0].Patterns).ToArray()).ToArray();
        Assert.All(rules, form => Assert.Equal(rules[0], form));
        Assert.Equal(Rules("TutSet1"), Rules("TutSet2"));
        Assert.Distinct(MatrixPictures.Problems.Select(problem => string.Join(' ', problem.Cells)));

        static string[] Rules(string set) => [.. Sets[set].Select(problem => MatrixSolver.Solve(problem)[0].Patterns)];
    }

    /// <summary>Half of the alternatives have what is right of each feature: so no alternative stands out.</summary>
    [Fact]
    public void Right_and_wrong_alternatives_have_each_feature_equally_often() => Assert.All(MatrixPictures.Problems, problem =>
    {
        Assert.Distinct(problem.Alternatives.Select(alternative => $"{alternative}"));
        // The first eight values belong to the matrix, the other eight to the alternatives. A
        // count of 8 means that the feature is the same in all of them and tells nothing; 4 means
        // an even split.
        Assert.All(MatrixSolver.Describe(problem).Values, values =>
            Assert.True(values[8..].Count(value => value == values[8 + problem.Answer]) is 4 or 8));
    });

    /// <summary>Somebody who never looks at the matrices, but has learned from three forms what right answers look like.</summary>
    [Fact]
    public void The_alternatives_alone_dont_tell_which_is_right()
    {
        var hits = Forms.Sum(form =>
        {
            // The form under test is left out, so the learner never sees the answers that it has
            // to guess.
            var known = Forms.Where(other => other != form).SelectMany(other => other).ToArray();
            var right = known.SelectMany(problem => Impressions(problem, problem.Answer)).CountBy(impression => impression).ToDictionary();
            var all = known.SelectMany(problem => Enumerable.Range(0, 8).SelectMany(index => Impressions(problem, index)))
                .CountBy(impression => impression).ToDictionary();
            // Each impression adds the logarithm of how often it belonged to a right answer. The
            // added 1 and 8 give an unseen one the chance of 1/8 and avoid the logarithm of zero.
            // With "Place 0" right 9 times in 72 problems, it is (9 + 1) / (72 + 8), again 1/8.
            return form.Count(problem => problem.Answer == Enumerable.Range(0, 8).MaxBy(index => Impressions(problem, index)
                .Sum(impression => Math.Log((right.GetValueOrDefault(impression) + 1.0) / (all.GetValueOrDefault(impression) + 8.0)))));
        });
        // Whoever guesses has 12 of 96 right, and more than 19 in one case of a hundred.
        Assert.InRange(hits, 0, 19);
    }

    [Fact]
    public async Task Alternatives_differ_also_when_they_are_small_and_without_colour()
    {
        var folder = Directory.CreateTempSubdirectory("matrices").FullName;
        try
        {
            await MatrixPictures.Write(folder, null, TestContext.Current.CancellationToken);
            Assert.All(MatrixPictures.Problems.Where(problem => problem.Set != MatrixProblem.Examples), problem =>
            {
                using var picture = Picture.Load(Path.Combine(folder, "MatrixReasoning", $"{problem.Name}.png"));
                // The alternatives stand in two columns and four rows to the right of the matrix.
                // Number 5, counted from 0, begins at 570 + 189 = 759 across and 2 * 190 = 380
                // down.
                var alternatives = Enumerable.Range(0, 8).Select(index => Blur(picture, 570 + index % 2 * 189, index / 2 * 190)).ToArray();
                for (var one = 0; one < 8; one++)
                {
                    for (var other = 0; other < one; other++)
                    {
                        // One clearly different part is enough, so the largest difference counts,
                        // not the average.
                        var difference = alternatives[one].Zip(alternatives[other]).Max(pair => Math.Abs(pair.First - pair.Second));
                        Assert.True(difference > 0.12, $"{problem}: {one + 1}, {other + 1}");
                    }
                }
            });
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>What somebody notices about an alternative among the others.</summary>
    private static IEnumerable<string> Impressions(MatrixProblem problem, int alternative)
    {
        yield return $"Place {alternative}";
        foreach (var (feature, values) in MatrixSolver.Describe(problem))
        {
            var value = values[8 + alternative];
            yield return $"{feature} {value}";
            // The average is cut to a whole number, and the result is -1, 0 or 1. With four
            // alternatives of 1 and four of 2 it is 1, so they give 0 and 1.
            yield return $"{feature} {value.CompareTo((int)values[8..].Average())}";
            yield return $"As many {values[8..].Count(other => other == value)}";
        }
    }

    /// <summary>How light the parts of a cell are, 20 in each direction.</summary>
    private static double[] Blur(Picture picture, int left, int top)
    {
        const int Parts = 20;
        const int Size = 8;
        var pixels = picture.Read();
        var parts = new double[Parts * Parts];
        for (var y = 0; y < Parts * Size; y++)
        {
            for (var x = 0; x < Parts * Size; x++)
            {
                // A pixel takes four bytes, of which the first three are read. The 9 skips the
                // edge of the cell.
                var pixel = pixels.Slice(4 * ((top + 9 + y) * picture.Width + left + 9 + x), 3);
                // Whole-number division sorts pixels into parts: x = 9, y = 17 goes to 2 * 20 + 1
                // = 41. Dividing by 255 and by the 64 pixels of a part makes each sum an average
                // from 0 to 1.
                parts[y / Size * Parts + x / Size] += (0.21 * pixel[0] + 0.72 * pixel[1] + 0.07 * pixel[2]) / 255 / (Size * Size);
            }
        }
        return parts;
    }
}
