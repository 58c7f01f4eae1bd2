#!/usr/bin/env dotnet
#:project ../../src/Brisel.Material/Brisel.Material.csproj
// Makes up the problems of the matrix task, into src/Brisel.Material/Matrices/Matrices.txt. Takes some seconds.
//
// Run it in the repository's folder: dotnet run scripts/material/matrices.cs [NUMBER]
// Another number gives other problems by the same rules.
using Brisel.Material;
using static Feature;
using static Rule;

const string Target = "src/Brisel.Material/Matrices/Matrices.txt";

// The forms have the same rules in the same order, from easy to hard.
Level[] test =
[
    new((Fill, Row)),
    new((Shape, Column)),
    new((Size, Column)),
    new((Turn, Column)),
    new((Shape, Falling)),
    new((Size, Falling)),
    new((Shape, Row), (Fill, Column)),
    new((Number, Column), (Fill, Row)),
    new((Shape, Row), (Fill, Rising)) { IsGrey = true },
    new((Turn, Falling), (Fill, Row)),
    new() { Sets = Combination.Both },
    new((Number, Along), (Shape, Row)),
    new((Shape, Falling), (Size, Rising)),
    new((Shape, Falling), (Fill, Row), (Turn, Column)),
    new() { Sets = Combination.Common },
    new((Shape, Row), (Fill, Row), (Turn, Falling), (Size, Along)),
    new((Shape, Falling), (Fill, Rising), (Turn, Column)) { IsGrey = true },
    new((Number, Sum), (Fill, Row)),
    new((Shape, Falling), (Size, Rising), (Fill, Column)),
    new() { Sets = Combination.Different },
    new((Turn, Falling), (Fill, Rising), (Shape, Row), (Size, Column)),
    new((Number, Sum), (Shape, Falling), (Fill, Rising)),
    new((Fill, Falling)) { Sets = Combination.Different },
    new((Shape, Falling), (Fill, Rising)) { Sets = Combination.Different },
];

// What the explanations after each practice problem say, word for word.
Level[] practice =
[
    new((Size, Falling)),
    new((Shape, Row), (Fill, Falling)) { IsGrey = true },
    new() { Sets = Combination.Both },
    new((Fill, Row), (Turn, Column), (Shape, Falling)),
    new((Shape, Row), (Fill, Row), (Turn, Falling), (Size, Along)) { IsShrinking = true },
    new((Shape, Falling), (Fill, Rising), (Turn, Column)) { IsGrey = true },
];

Level[] examples = [new((Shape, Row), (Fill, Row), (Size, Column)), new((Shape, Falling), (Fill, Row), (Size, Column))];

// Where small figures stand when only their number matters.
string[] dice = ["", "5", "37", "357", "1379", "13579", "134679", "1345679", "12346789", "123456789"];

HashSet<string> known = [];
var random = new Random(args.Length > 0 ? int.Parse(args[0]) : 1);
File.WriteAllLines(
    Target,
    from set in new (string Name, Level[] Levels)[]
    {
        ("A", test), ("B", test), ("C", test), ("D", test), ("TutSet1", practice), ("TutSet2", practice), ("Examples", examples),
    }
    from problem in MakeSet(set.Name, set.Levels)
    select $"{problem}");
return;

IEnumerable<MatrixProblem> MakeSet(string name, Level[] levels)
{
    // Each place is the right one equally often.
    int[] answers = [.. levels.Select((_, index) => index % 8)];
    random.Shuffle(answers);
    return levels.Select((level, index) =>
    {
        MatrixProblem problem;
        do problem = MakeProblem(level, $"{name}.{index + 1:000}", answers[index]);
        while (!known.Add(string.Join(' ', problem.Cells)));
        return problem;
    });
}

MatrixProblem MakeProblem(Level level, string name, int answer)
{
    // For each feature its values in the nine cells, row by row. Whether there is a figure at a place is a feature, too.
    int[][] grid = [.. Enum.GetValues<Feature>().Select(feature => Spread(level, feature))];
    List<(int Feature, int Value)> mistakes = [.. FindMistakes(level, grid)];
    if (level.Sets != Combination.None)
    {
        var places = Combine(level.Sets, changed: 3 - mistakes.Count, out var changed);
        mistakes.AddRange(changed.Select(place => (grid.Length + place, 1 - places[place][8])));
        grid = [.. grid, .. places];
    }

    // All ways to make none, one, two or three of the mistakes: each alternative then has as much in common with the others as the
    // right one has, and nobody finds that by comparing them.
    int[] ways = [.. Enumerable.Range(1, 7)];
    random.Shuffle(ways);
    ways = [.. ways[..answer], 0, .. ways[answer..]];

    // Where figures are told by their places, each place has a figure of its own, unless a rule says which.
    var looks = level.Rules.Length > 0
        ? null
        : Pick(ShapesOf(level), 9).Select(shape => (Shape: shape, Fill: Pick(FillsOf(level), 1)[0])).ToArray();
    return new(
        name, answer,
        [.. Enumerable.Range(0, 8).Select(cell => Draw(feature => grid[feature][cell]))],
        [.. ways.Select(way => Draw(feature =>
            mistakes.FindIndex(mistake => mistake.Feature == feature) is >= 0 and var mistake && (way >> mistake & 1) == 1
                ? mistakes[mistake].Value
                : grid[feature][8]))]);

    MatrixCell Draw(Func<int, int> valueOf)
    {
        var places =
            level.Sets != Combination.None ? Enumerable.Range(1, 9).Where(place => valueOf((int)Number + place) == 1)
            : level.Has(Number) ? dice[valueOf((int)Number)].Select(place => place - '0')
            : [0];
        return new([.. places.Select(place => new MatrixFigure(
            (MatrixShape)(looks?[place - 1].Shape ?? valueOf((int)Shape)), valueOf((int)Size),
            (MatrixFill)(looks?[place - 1].Fill ?? valueOf((int)Fill)), valueOf((int)Turn), place))]);
    }
}

int[] Spread(Level level, Feature feature)
{
    int[] values = feature switch
    {
        Shape => Pick(ShapesOf(level), 3),
        Fill => Pick(FillsOf(level), 3),
        Size when level.Has(Size) => Pick([1, 3, 5], 3),
        Size => level.HasSmallFigures ? [5] : level.Rules.Length < 3 ? Pick([3, 5], 1) : [4],
        Turn => level.Has(Turn) ? Pick([0, 2, 4, 6], 3) : [0],
        _ => Pick([1, 2, 3, 4, 5], 3),
    };
    return level.RuleOf(feature) switch
    {
        // Figures turn clockwise from left to right.
        Column when feature == Turn => Lay((row, column) => (values[0] + 2 * column) % 8),
        Row => Lay((row, _) => values[row]),
        Column => Lay((_, column) => values[column]),
        Falling => Lay((row, column) => values[(column - row + 3) % 3]),
        Rising => Lay((row, column) => values[(column + row) % 3]),
        Along => SpreadAlong(level.IsShrinking || random.Next(2) == 0, feature == Size ? 1 : random.Next(2, 4)),
        Sum => SpreadSums(),
        _ => Lay((_, _) => values[0]),
    };
}

int[] SpreadAlong(bool isShrinking, int least) => Lay((row, column) => least + (isShrinking ? 4 - row - column : row + column));

int[] SpreadSums()
{
    // Four equal numbers would fit other rules, and more than seven figures are hard to count.
    int[] first;
    do first = [.. Enumerable.Range(0, 4).Select(_ => random.Next(1, 4))];
    while (first.Sum() > 7 || first.Distinct().Count() == 1);
    return Lay((row, column) => Enumerable.Range(0, 4)
        .Where(part => (row == 2 || part / 2 == row) && (column == 2 || part % 2 == column)).Sum(part => first[part]));
}

// Up to three features with a wrong value for each: one that the matrix has elsewhere, if the feature has a rule.
IEnumerable<(int Feature, int Value)> FindMistakes(Level level, int[][] grid)
{
    IEnumerable<Feature> features = level.Rules.Select(entry => entry.Feature);
    if (level.Sets == Combination.None) features = features.Union([Fill, Shape, Size]);
    foreach (var feature in features.Take(3))
    {
        var right = grid[(int)feature][8];
        int[] others = (feature, level.RuleOf(feature)) switch
        {
            (_, Along or Sum) => [right - 1, right + 1],
            (Shape, null) => ShapesOf(level),
            (Fill, null) => FillsOf(level),
            (Size, null) => [3, 5],
            _ => grid[(int)feature],
        };
        yield return ((int)feature, Pick([.. others.Distinct().Where(value => value != right)], 1)[0]);
    }
}

// Puts figures into the first four cells, combines them, and finds places at which a figure can be wrongly there or missing.
int[][] Combine(Combination rule, int changed, out int[] changes)
{
    var density = rule switch { Combination.Both => 0.22, Combination.Common => 0.7, _ => 0.45 };
    while (true)
    {
        int[][] places =
        [
            .. Enumerable.Range(0, 9)
                .Select(_ => Lay((row, column) => row < 2 && column < 2 && random.NextDouble() < density ? 1 : 0)),
        ];
        HashSet<(int, int)> shown = [];
        foreach (var place in places)
        {
            foreach (var (one, other, third) in new[] { (0, 1, 2), (3, 4, 5), (0, 3, 6), (1, 4, 7), (6, 7, 8), (2, 5, 8) })
            {
                place[third] = rule switch
                {
                    Combination.Both => place[one] | place[other],
                    Combination.Common => place[one] & place[other],
                    _ => place[one] ^ place[other],
                };
                if (third != 8) shown.Add((place[one], place[other]));
            }
        }

        // Whether a figure is wrongly there or missing mustn't follow from the rule: else the fullest alternative would be right.
        int[] wanted = [.. Enumerable.Range(0, changed).Select(_ => random.Next(2))];
        var order = Pick([.. Enumerable.Range(0, 9)], 9).ToList();
        changes = [.. wanted.Select(value =>
        {
            var place = order.Find(place => places[place][8] == value);
            order.Remove(place);
            return place;
        })];
        var counts = Enumerable.Range(0, 9).Select(cell => places.Sum(place => place[cell])).ToArray();
        var isClear =
            counts.All(count => count is > 0 and < 7) && shown.Count == 4
            && changes.Zip(wanted).All(change => places[change.First][8] == change.Second) && changes.Distinct().Count() == changed
            && wanted.Sum() < counts[8]
            && Enumerable.Range(0, 9).Select(cell => string.Concat(places.Select(place => place[cell]))).Distinct().Count() == 9;
        if (isClear) return places;
    }
}

int[] Pick(int[] from, int count)
{
    int[] shuffled = [.. from];
    random.Shuffle(shuffled);
    return shuffled[..count];
}

// Figures that are turned must look different then.
static int[] ShapesOf(Level level) =>
    [.. Enum.GetValues<MatrixShape>().Where(shape => !level.Has(Turn) || shape >= MatrixShape.Arrow).Select(shape => (int)shape)];

static int[] FillsOf(Level level) =>
    [.. Enum.GetValues<MatrixFill>().Where(fill => level.IsGrey == fill >= MatrixFill.Light).Select(fill => (int)fill)];

static int[] Lay(Func<int, int, int> valueAt) => [.. Enumerable.Range(0, 9).Select(cell => valueAt(cell / 3, cell % 3))];

/// <summary>What figures can differ in.</summary>
internal enum Feature { Shape, Fill, Size, Turn, Number }

/// <summary>How a feature changes from cell to cell.</summary>
internal enum Rule
{
    /// <summary>Each row has its own value.</summary>
    Row,

    /// <summary>Each column has its own value.</summary>
    Column,

    /// <summary>Each row and each column has all three values; equal ones lie on a line that falls to the right.</summary>
    Falling,

    /// <summary>The same, on a line that rises.</summary>
    Rising,

    /// <summary>The value grows or shrinks by one step to the right, and downwards.</summary>
    Along,

    /// <summary>The third is the sum of the others, in rows and columns.</summary>
    Sum,
}

/// <summary>Which figures of the other two cells the third of a row or column has.</summary>
internal enum Combination { None, Both, Common, Different }

/// <summary>The rules of a problem. Wrong alternatives break the first three.</summary>
internal sealed record Level(params (Feature Feature, Rule Rule)[] Rules)
{
    /// <summary>Shades of grey in place of colours.</summary>
    public bool IsGrey { get; init; }

    public bool IsShrinking { get; init; }

    public Combination Sets { get; init; }

    public bool HasSmallFigures => Sets != Combination.None || Has(Number);

    public bool Has(Feature feature) => RuleOf(feature) is not null;

    public Rule? RuleOf(Feature feature) =>
        Rules.Where(entry => entry.Feature == feature).Select(entry => (Rule?)entry.Rule).FirstOrDefault();
}
