/*
 * Keeps the numbers of the tasks as text and turns them into WrittenNumber and NumberPair arrays
 * anew on each call. A NumberSetLabel picks the list: the larger sets are for the tasks
 * themselves, the short ones for practice, and Smallest and Largest give the ends of the matching
 * line. The lists are parsed by splitting alone, so they must keep to one form: a comma and one
 * space between entries, and one space inside a pair. A label without an arm of its own gets the
 * whole numbers in the four list methods.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>Which numbers a task shows.</summary>
public enum NumberSetLabel { WholeNumbers, Fractions, Fractions1, Fractions2, Fractions3 }

/// <summary>The numbers of the tasks and games about numbers.</summary>
public static class NumberSets
{
    /// <summary>
    /// These 24 pairs serve Fractions as they stand, and Fractions1 adds six more. In the first
    /// twelve both sides share a denominator, in the other twelve they don't. The right side is the
    /// larger one in all of them. The separator that ends the first string matters: without it,
    /// 13/14 and 2/9 would run together as "13/142/9".
    /// </summary>
    private const string Fractions =
        "1/12 9/12, 2/11 10/11, 1/4 3/4, 3/8 4/8, 5/12 10/12, 2/10 8/10, 2/6 3/6, 3/7 5/7, 4/9 6/9, 10/15 12/15, 3/5 4/5, 11/14 13/14, "
        + "2/9 2/3, 3/6 4/5, 2/5 2/3, 1/8 1/6, 2/8 4/6, 3/8 1/2, 2/5 5/6, 4/10 7/14, 6/8 10/11, 1/5 8/9, 1/6 10/12, 1/7 6/9";

    /// <summary>
    /// In rising order, between the 0 and 1 that Smallest and Largest give for fractions.
    /// </summary>
    private const string FractionsOnLine =
        "1/15, 1/12, 1/10, 1/8, 1/6, 1/5, 2/9, 1/4, 3/10, 1/3, 3/8, 5/12, 4/9, 3/5, 5/8, 2/3, 3/4, 4/5, 5/6, 7/8, 10/11, 13/14";

    /// <summary>What editors offer.</summary>
    public static List<ValueNamePair> Offered =>
    [
        new(NumberSetLabel.WholeNumbers, "Whole Numbers"),
        .. new[] { NumberSetLabel.Fractions, NumberSetLabel.Fractions1, NumberSetLabel.Fractions2, NumberSetLabel.Fractions3 }
            .Select(label => new ValueNamePair(label, $"{label}")),
    ];

    /// <summary>Where a line of such numbers begins.</summary>
    public static int Smallest(this NumberSetLabel label) => label == NumberSetLabel.WholeNumbers ? 1 : 0;

    /// <summary>The largest number that a line of such numbers has, and an answer can be wrong by.</summary>
    public static int Largest(this NumberSetLabel label) => label == NumberSetLabel.WholeNumbers ? 1000 : 1;

    /// <summary>Pairs of which one number is larger, in an order of their own.</summary>
    public static NumberPair[] ToCompare(this NumberSetLabel label) => ReadPairs(label switch
    {
        NumberSetLabel.Fractions => Fractions,
        NumberSetLabel.Fractions1 => $"{Fractions}, 5/3 5/2, 2/3 3/2, 7/8 9/2, 3/12 8/5, 5/14 14/5, 3/4 7/4",
        NumberSetLabel.Fractions2 =>
            "2/13 10/13, 2/10 9/10, 2/8 6/8, 2/6 3/6, 8/18 16/18, 4/20 16/20, 2/5 3/5, 6/14 10/14, 3/7 6/7, 14/19 16/19, 6/10 8/10, "
            + "10/13 12/13, 2/7 2/4, 4/8 6/7, 4/10 4/6, 1/9 1/7, 3/9 2/3, 2/6 2/4, 4/10 10/12, 5/13 8/16, 9/12 11/12, 1/6 7/8, 1/7 12/14, "
            + "1/8 5/9, 7/4 7/2, 6/3 3/6, 8/3 6/7, 9/6 4/13, 6/13 13/6, 11/8 5/8",
        NumberSetLabel.Fractions3 =>
            "1/15 12/15, 3/13 12/13, 1/5 4/5, 3/7 4/7, 6/14 12/14, 3/16 13/16, 2/4 3/4, 2/6 4/6, 3/12 8/12, 13/17 15/17, 6/8 7/8, "
            + "11/15 14/15, 2/8 2/3, 3/7 5/6, 3/8 3/5, 1/7 1/5, 2/9 2/3, 2/7 4/8, 3/8 8/10, 4/11 6/12, 4/5 14/15, 1/4 6/7, 1/6 9/11, "
            + "1/6 5/7, 9/5 9/4, 4/2 2/4, 7/4 8/9, 8/6 5/14, 4/13 12/4, 9/7 6/7",
        _ =>
            "226 913, 402 835, 240 346, 613 690, 103 874, 352 962, 475 760, 586 721, 201 821, 284 824, 542 863, 329 391, 19 91, 23 46, "
            + "59 87, 12 15, 21 84, 32 73, 41 62, 42 48, 11 79, 41 85, 57 93, 71 79",
    });

    /// <summary>
    /// Two pairs for each label, first one with the larger number on the right, then one with it on
    /// the left, as in "1/8 7/8, 2/3 1/2".
    /// </summary>
    public static NumberPair[] ToPractiseComparing(this NumberSetLabel label) => ReadPairs(label switch
    {
        NumberSetLabel.Fractions or NumberSetLabel.Fractions1 => "1/8 7/8, 2/3 1/2",
        NumberSetLabel.Fractions2 => "2/16 4/16, 4/6 2/4",
        NumberSetLabel.Fractions3 => "1/10 9/10, 6/9 4/8",
        _ => "25 70, 850 175",
    });

    /// <summary>Numbers to put on a line.</summary>
    public static WrittenNumber[] ToPlace(this NumberSetLabel label) => Read(label switch
    {
        NumberSetLabel.Fractions or NumberSetLabel.Fractions1 => FractionsOnLine,
        NumberSetLabel.Fractions2 =>
            "1/16, 1/18, 2/20, 1/9, 2/12, 3/15, 3/13, 2/8, 3/11, 2/6, 6/16, 3/7, 8/18, 9/15, 10/16, 4/6, 5/7, 8/10, 10/12, 14/16, "
            + "11/12, 14/15",
        NumberSetLabel.Fractions3 =>
            "1/17, 1/14, 1/11, 2/16, 1/7, 2/10, 3/14, 3/12, 2/7, 3/9, 2/5, 6/14, 7/16, 6/10, 7/11, 6/9, 6/8, 12/15, 6/7, 5/6, 8/9, 12/13",
        _ => "3, 7, 19, 52, 103, 158, 240, 297, 346, 391, 438, 475, 502, 586, 613, 690, 721, 760, 835, 874, 907, 962",
    });

    /// <summary>
    /// None of these is written the same way in ToPlace for its label, though a value may return:
    /// 2/6 here is 1/3 there.
    /// </summary>
    public static WrittenNumber[] ToPractisePlacing(this NumberSetLabel label) => Read(label switch
    {
        NumberSetLabel.Fractions or NumberSetLabel.Fractions1 => "1/2, 2/6, 6/8",
        NumberSetLabel.Fractions2 => "4/8, 1/4, 7/9",
        NumberSetLabel.Fractions3 => "2/4, 1/3, 4/5",
        _ => "150, 850, 500",
    });

    /// <summary>
    /// Only the text is stored here. A mistyped number shows up later, when Value parses it.
    /// </summary>
    private static WrittenNumber[] Read(string numbers) => Array.ConvertAll(numbers.Split(", "), text => new WrittenNumber(text));

    /// <summary>
    /// The pair "1/12 9/12" gives 1/12 as Left and 9/12 as Right. An entry without a space has no
    /// second part, and the index throws.
    /// </summary>
    private static NumberPair[] ReadPairs(string pairs) =>
        Array.ConvertAll(pairs.Split(", "), pair => new NumberPair(new(pair.Split(' ')[0]), new(pair.Split(' ')[1])));
}
