using Brisel.Shell;
using Quarl.DataStructures.Generic;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// Draws sequences of letters and digits in turn. None is half sorted already, and one shares nothing with the one before, so that
/// nobody mixes them up; very long ones run out of characters, and then they may.
/// </summary>
public sealed class LetterNumberSequences
{
    /// <summary>There are nine digits, and as many letters beside them.</summary>
    public const int LongestSequence = 18;

    private readonly DepletableBag<char> letters = new(string.Concat(LetterNumberKeyboard.Letters));
    private readonly DepletableBag<char> digits = new(string.Concat(LetterNumberKeyboard.Numbers));
    private string previous = "";

    /// <summary>Those of the practice are always the same.</summary>
    public static IReadOnlyList<string> Practice { get; } = ["6F", "G4", "3W5", "T7L", "9J1"];

    /// <param name="length">From 1 to <see cref="LongestSequence"/>; beyond that, the nearest of these.</param>
    public string Next(int length)
    {
        length = Math.Clamp(length, 1, LongestSequence);
        letters.Reset();
        digits.Reset();
        foreach (var character in previous) (char.IsDigit(character) ? digits : letters).DepleteValue(character);

        var letterFirst = previous == "" ? Chance.Shared.Next(2) == 0 : char.IsDigit(previous[0]);
        var (more, fewer) = letterFirst ? (letters, digits) : (digits, letters);
        var (first, second) = (Draw(more, (length + 1) / 2), Draw(fewer, length / 2));
        return previous = string.Concat(Enumerable.Range(0, length).Select(i => (i % 2 == 0 ? first : second)[i / 2]));
    }

    /// <summary>Draws characters of which no two are neighbours, while there are such.</summary>
    private static List<char> Draw(DepletableBag<char> bag, int count)
    {
        List<char> drawn = [];
        while (drawn.Count < count)
        {
            if (bag.Count == 0)
            {
                bag.Reset();
                drawn.ForEach(character => bag.DepleteValue(character));
            }
            var next = bag.PopNext();
            bag.DepleteValue((char)(next - 1));
            bag.DepleteValue((char)(next + 1));
            drawn.Add(next);
        }

        // More than a third of all orders will do.
        char[] sorted = [.. drawn.Order()];
        while (drawn.Zip(drawn.Skip(1)).Any(pair => Array.IndexOf(sorted, pair.Second) == Array.IndexOf(sorted, pair.First) + 1)) drawn.Shuffle();
        return drawn;
    }
}
