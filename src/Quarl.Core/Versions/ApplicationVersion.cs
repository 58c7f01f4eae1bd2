using Quarl.Host;

namespace Quarl.Utility;

/// <summary>
/// A dotted version of up to four numbers. Missing numbers count as 0, so 1.2 equals 1.2.0.0, but are not printed. 65535
/// prints as a wildcard.
/// </summary>
public readonly struct ApplicationVersion : IEquatable<ApplicationVersion>
{
    public const string WildCard = "*";
    public const ushort WildCardCeil = ushort.MaxValue;
    public const ushort WildCardFloor = 0;
    public const char DELIM = '.';
    private const int Capacity = 4;

    public static readonly ApplicationVersion NullVersion = new([0, 0, 0, 0]);
    public static readonly ApplicationVersion Max = new([WildCardCeil, WildCardCeil, WildCardCeil, WildCardCeil]);

    private readonly ushort[]? versions;

    /// <summary>Reads a version. A text that isn't one is an error in the log and gives the null version.</summary>
    public ApplicationVersion(string? version)
    {
        versions = NullVersion.versions;
        if (string.IsNullOrEmpty(version)) return;
        var pieces = version.Split(DELIM);
        var elements = new ushort[pieces.Length];
        for (var i = 0; i < pieces.Length; i++)
        {
            if (ushort.TryParse(pieces[i], out elements[i])) continue;
            Log.Error($"Failed to parse version string: {version}");
            return;
        }
        if (elements.Length > Capacity) Log.Error($"ApplicationVersion constructed by string with more than 4 fields: \"{version}\"");
        versions = [.. elements.Take(Capacity)];
    }

    public ApplicationVersion(ushort[] version)
    {
        if (version.Length > Capacity)
        {
            Log.Error("ApplicationVersion constructed by array with more than 4 fields: "
                + $"{{{string.Join(", ", version.Select(PrintVersionElement))}}}");
        }
        versions = [.. version.Take(Capacity)];
    }

    public ushort this[int i] => i < Length
        ? versions![i]
        : i < Capacity ? (ushort)0 : throw new IndexOutOfRangeException($"ApplicationVersion: Length {Capacity}, Index {i}");

    /// <summary>How many numbers were given.</summary>
    public int Length => versions?.Length ?? 0;

    public ushort Major => this[0];

    public ushort Minor => this[1];

    public ushort Build => this[2];

    public ushort Revision => this[3];

    public bool IsNull => Comparable == 0;

    /// <summary>All four numbers in one that compares as they do.</summary>
    private ulong Comparable => (ulong)Major << 48 | (ulong)Minor << 32 | (ulong)Build << 16 | Revision;

    public static implicit operator ApplicationVersion(string? version) => new(version);

    public static implicit operator string(ApplicationVersion version) => version.ToString();

    public static bool operator ==(ApplicationVersion lVersion, ApplicationVersion rVersion) => lVersion.Equals(rVersion);

    public static bool operator !=(ApplicationVersion lVersion, ApplicationVersion rVersion) => !lVersion.Equals(rVersion);

    public static bool operator <(ApplicationVersion lVersion, ApplicationVersion rVersion) => lVersion.Comparable < rVersion.Comparable;

    public static bool operator >(ApplicationVersion lVersion, ApplicationVersion rVersion) => lVersion.Comparable > rVersion.Comparable;

    public static bool operator <=(ApplicationVersion lVersion, ApplicationVersion rVersion) => lVersion.Comparable <= rVersion.Comparable;

    public static bool operator >=(ApplicationVersion lVersion, ApplicationVersion rVersion) => lVersion.Comparable >= rVersion.Comparable;

    /// <summary>Reads a bound of a range, in which a wildcard stands for the highest or the lowest number.</summary>
    public static ApplicationVersion BuildFromWild(string version, bool upperBound)
    {
        var elements = new ushort[Capacity];
        var pieces = Split(version);
        for (var i = 0; i < pieces.Length; i++) elements[i] = pieces[i] ?? (upperBound ? WildCardCeil : WildCardFloor);
        return new ApplicationVersion(elements);
    }

    /// <summary>Whether the version is at least the lower bound and below the upper one.</summary>
    public bool Between(ApplicationVersion lowerBound, ApplicationVersion upperBound) => lowerBound < upperBound
        ? this >= lowerBound && this < upperBound
        : throw new ArgumentException($"lowerBound ({lowerBound}) exceeds upperBound ({upperBound})");

    /// <summary>Whether the version has the pattern's numbers, as far as it names any: 1.2 and 1.* match 1.2.7.</summary>
    public bool MatchesPattern(string pattern)
    {
        var pieces = Split(pattern);
        for (var i = 0; i < pieces.Length; i++)
        {
            if (pieces[i] is { } element && element != this[i]) return false;
        }
        return true;
    }

    public bool Equals(ApplicationVersion other) => Comparable == other.Comparable;

    public override bool Equals(object? obj) => obj is ApplicationVersion other && Equals(other);

    public override int GetHashCode() => unchecked(((Major * 397 ^ Minor) * 397 ^ Build) * 397 ^ Revision);

    public override string ToString() => string.Join(DELIM, (versions ?? []).Select(PrintVersionElement));

    public static string PrintVersionElement(ushort versionElement) =>
        versionElement == WildCardCeil ? WildCard : versionElement.ToString();

    /// <summary>The numbers of a text, with nothing for a wildcard.</summary>
    private static ushort?[] Split(string version)
    {
        try
        {
            var pieces = version.Split(DELIM);
            if (pieces.Length > Capacity)
            {
                throw new ArgumentException($"Version pattern had too many version elements: {pieces.Length}", nameof(version));
            }
            return Array.ConvertAll(pieces, piece => piece == WildCard ? (ushort?)null : ushort.Parse(piece));
        }
        catch (Exception exception) when (exception is FormatException or OverflowException or ArgumentException)
        {
            throw new ArgumentException($"Bad version parsing: {version}", exception);
        }
    }
}
