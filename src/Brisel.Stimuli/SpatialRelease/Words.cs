using Quarl.Parameters;

namespace Brisel.Stimuli.SpatialRelease;

// What a sentence is made of: "Ready Charlie, go to blue one now." Where nothing is said or chosen, it is MAX.

public enum Callsign { Charlie = 0, Ringo = 1, Laker = 2, Hopper = 3, Arrow = 4, Tiger = 5, Eagle = 6, Baron = 7, MAX = 8 }

public enum SelectionColor { Blue = 0, Red = 1, White = 2, Green = 3, MAX = 4 }

public enum SelectionNumber { _1 = 0, _2 = 1, _3 = 2, _4 = 3, _5 = 4, _6 = 5, _7 = 6, _8 = 7, MAX = 8 }

/// <summary>The first four are men, the others women.</summary>
public enum Talker { _0 = 0, _1 = 1, _2 = 2, _3 = 3, _4 = 4, _5 = 5, _6 = 6, _7 = 7, MAX = 8 }

public enum TalkerLanguage { English = 0, Spanish = 1, MAX = 2 }

/// <summary>All words of a kind that can be said.</summary>
public static class Words<T> where T : struct, Enum
{
    public static readonly IReadOnlyList<T> All = Enum.GetValues<T>()[..^1];
    public static readonly T None = Enum.GetValues<T>()[^1];

    /// <summary>For editors.</summary>
    public static readonly IReadOnlyList<ValueNamePair> Choices = [.. All.Select(word => new ValueNamePair(word, NameOf(word)))];

    private static string NameOf(T word) => word switch
    {
        SelectionNumber number => number.ToCleanString(),
        Talker talker => talker.ToCleanString(),
        _ => $"{word}",
    };
}

public static class SpatialReleaseEnumExtensions
{
    private static readonly string[] SpanishCallsigns = ["Carlos", "Bravo", "Delta", "Lima", "Flecha", "Tigre", "Sierra", "Tango"];
    private static readonly string[] Numbers = ["One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight"];

    /// <summary>The callsign as it is spoken.</summary>
    public static string ToCleanString(this Callsign callsign, TalkerLanguage language) =>
        callsign == Callsign.MAX ? "None"
        : language == TalkerLanguage.Spanish ? SpanishCallsigns[(int)callsign]
        : $"{callsign}";

    public static string ToCleanString(this SelectionNumber number) => number == SelectionNumber.MAX ? "None" : Numbers[(int)number];

    public static string ToCleanString(this Talker talker) =>
        talker == Talker.MAX ? "None" : $"Talker {(int)talker} ({(talker < Talker._4 ? "Male" : "Female")})";

    /// <summary>The number that is spoken.</summary>
    public static int ToInt(this SelectionNumber number) => (int)number + 1;
}
