namespace Brisel.Material;

/// <summary>Solves matrices as people do: it looks for what repeats itself in rows and columns. It doesn't know how they were made.</summary>
internal static class MatrixSolver
{
    /// <summary>Three rows, then three columns.</summary>
    private static readonly int[][] Lines = [[0, 1, 2], [3, 4, 5], [6, 7, 8], [0, 3, 6], [1, 4, 7], [2, 5, 8]];

    /// <summary>What a feature can do from cell to cell, the simplest first. Cells count row by row.</summary>
    private static readonly (string Name, Func<int[], bool> Holds)[] Patterns =
    [
        ("the same everywhere", values => values.Distinct().Count() == 1),
        ("the same in each row", values => Lines.Take(3).All(row => row.Select(cell => values[cell]).Distinct().Count() == 1)),
        ("the same in each column", values => Lines.Skip(3).All(column => column.Select(cell => values[cell]).Distinct().Count() == 1)),
        (
            "three in each row and column",
            values => values.Distinct().Count() == 3 && Lines.All(line => line.Select(cell => values[cell]).Distinct().Count() == 3)),
        ("the third is the sum", values => Lines.All(line => values[line[0]] + values[line[1]] == values[line[2]])),
        (
            "equal steps",
            values => Lines.SelectMany(line => line.Zip(line.Skip(1), (one, next) => values[next] - values[one])).Distinct().Count() == 1),
    ];

    /// <summary>The alternatives that complete the matrix, each with the patterns that it then has.</summary>
    public static (int Alternative, string Patterns)[] Solve(MatrixProblem problem) =>
    [
        .. from alternative in problem.Alternatives.Index()
           let patterns = FindPatterns(problem, alternative.Index)
           where patterns is not null
           select (alternative.Index, patterns),
    ];

    /// <summary>What can be seen of a problem's cells and, behind them, its alternatives: the values of each feature.</summary>
    public static Dictionary<string, int[]> Describe(MatrixProblem problem)
    {
        MatrixCell[] cells = [.. problem.Cells, .. problem.Alternatives];
        var features = new Dictionary<string, int[]>();
        if (cells.All(cell => cell.Figures.Select(figure => figure with { Place = 0 }).Distinct().Count() == 1))
        {
            features["Shape"] = [.. cells.Select(cell => (int)cell.Figures[0].Shape)];
            features["Fill"] = [.. cells.Select(cell => (int)cell.Figures[0].Fill)];
            features["Size"] = [.. cells.Select(cell => cell.Figures[0].Size)];
            features["Turn"] = [.. cells.Select(cell => cell.Figures[0].Turn)];
            if (cells.GroupBy(cell => cell.Figures.Count).All(equal => equal.Select(PlacesOf).Distinct().Count() == 1))
            {
                features["Number"] = [.. cells.Select(cell => cell.Figures.Count)];
                return features;
            }
        }

        for (var place = 1; place <= 9; place++)
        {
            features[$"{place}"] = [.. cells.Select(cell => cell.Figures.Any(figure => figure.Place == place) ? 1 : 0)];
        }

        return features;
    }

    private static string PlacesOf(MatrixCell cell) => string.Concat(cell.Figures.Select(figure => figure.Place));

    private static string? FindPatterns(MatrixProblem problem, int alternative)
    {
        var found = new List<string>();
        var combinations = new SortedDictionary<(int, int), int>();
        foreach (var (feature, values) in Describe(problem))
        {
            int[] completed = [.. values[..8], values[8 + alternative]];
            if (int.TryParse(feature, out _))
            {
                // Whether the third cell of a line has a figure depends on the other two, everywhere in the same way.
                foreach (var line in Lines)
                {
                    var others = (completed[line[0]], completed[line[1]]);
                    if (!combinations.TryAdd(others, completed[line[2]]) && combinations[others] != completed[line[2]]) return null;
                }
                continue;
            }

            var pattern = Array.Find(Patterns, pattern => pattern.Holds(completed)).Name;
            if (pattern is null) return null;
            found.Add($"{feature}: {pattern}");
        }

        return string.Join(", ", [.. found, .. combinations.Select(entry => $"{entry.Key} gives {entry.Value}")]);
    }
}
