using Quarl.DataStructures.Generic;

namespace Brisel.Tasks.Cognitive;

/// <summary>
/// The orders in which the places of a <see cref="PlacesBoard"/> may be shown. People write a place as one character: 1 to 9, and A
/// to C for the last three.
/// </summary>
public sealed class CorsiSequences
{
    public const int Shortest = 2;
    public const int Longest = 10;

    private const string Labels = "123456789ABC";

    private static readonly char[] Separators = [',', '\n', '\r', ' ', '\t'];

    /// <summary>Twelve sequences of each length, made by hand. Each place begins nine of them.</summary>
    private static readonly string[] Standard =
    [
        "A2 43 5C 26 91 7B 3A B8 64 C9 17 85",
        "843 A24 B17 691 9C6 4A8 58B 1BC 765 352 279 C3A",
        "46A3 924C 276B 682A 5384 B479 AC91 C152 1B37 79C8 8A15 35B6",
        "749C1 6A798 C2A85 37819 A1327 85C4B B6473 5C64A 495BC 18B52 2B1A6 95264",
        "849152 912A46 C9752B 2A6783 A2397C 37B8A4 5C43B7 485B3A 15C468 B3A6C1 761C95 6B8519",
        "53792A1 2A836C4 649C85B 41B6523 962718C 8C14A67 C54B392 B238715 7BC5946 1967B3A A852C79 37A14B8",
        "C4A853B2 7164B928 86452B39 1976A483 5C81324A 9A3B5216 67C25B81 429681AB 2B1348A5 A85B496C 35C761B4 B32A9C56",
        "36A84C591 538A2467C 9B5271A38 B479C8315 789B52C46 4582B3A97 273C16B84 82B17A943 14673B859 A93C674B2 CA138492B 6C45983BA",
        "B785C43921 4691783ACB 7C5682A439 53281B796A CA14968532 38A259CB16 9B3C6178A5 15CB2763A8 24A3B59187 815973A6BC 624A1C8B93 "
        + "A9672B5C14",
    ];

    private readonly DepletableBag<string>[] bags;

    /// <param name="custom">They replace the standard sequences of their length.</param>
    public CorsiSequences(IReadOnlyCollection<string> custom)
    {
        bags = [.. Standard.Select((standard, number) =>
        {
            var own = custom.Where(sequence => sequence.Length == Shortest + number).ToArray();
            return new DepletableBag<string>(own is [] ? standard.Split(' ') : own, autoRefill: true);
        })];
    }

    /// <summary>Reads sequences that somebody has typed. Where one names a place that isn't there, it is handed back instead.</summary>
    public static IReadOnlyCollection<string> Read(string text, out string? wrong)
    {
        var sequences = text.ToUpperInvariant().Split(Separators, StringSplitOptions.RemoveEmptyEntries);
        wrong = Array.Find(sequences, sequence => !sequence.All(Labels.Contains));
        return wrong is null ? sequences : [];
    }

    /// <summary>Names places, as logs do.</summary>
    public static string Name(IEnumerable<int> places) => string.Concat(places.Select(place => Labels[place]));

    /// <summary>Draws a sequence. None comes again before all others of its length were shown.</summary>
    public int[] Next(int length) => [.. bags[length - Shortest].PopNext().Select(label => Labels.IndexOf(label))];
}
