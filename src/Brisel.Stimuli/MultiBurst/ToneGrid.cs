using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Stimuli.MultiBurst;

/// <summary>The plan of an interval: which of the tones sound in which of the chords, and where none may.</summary>
public sealed class ToneGrid(int chords, int tones)
{
    internal const int Free = 0;
    internal const int Target = 1;
    internal const int Masker = 2;
    internal const int Blocked = 3;

    /// <summary>From here on, cells are the numbers of targets that don't lie exactly on the grid.</summary>
    private const int FirstExact = 4;

    private readonly List<ComplexCarrierTone> exactTones = [];
    private int[,] cells = new int[chords, tones];

    public int Chords => chords;

    public int Tones => tones;

    internal int this[int chord, int tone] => cells[chord, tone];

    public ToneGrid Clone()
    {
        var copy = new ToneGrid(chords, tones) { cells = (int[,])cells.Clone() };
        copy.exactTones.AddRange(exactTones);
        return copy;
    }

    /// <summary>A free tone of a chord between two places; -1 when there is none.</summary>
    public int SelectRandomTone(Random random, int chord, int lower, int upper)
    {
        int[] free = [.. Enumerable.Range(lower, upper - lower).Where(tone => cells[chord, tone] == Free)];
        if (free.Length > 0) return free[random.Next(free.Length)];
        Log.Error("Failed to find free tone");
        return -1;
    }

    /// <summary>Places a tone that goes on for some chords, and blocks what is free around it.</summary>
    /// <param name="lower">Where blocking ends below the tone.</param>
    /// <param name="upper">Where blocking ends above it.</param>
    public void Mark(int onset, int tone, int coherence, ProtectiveDecoherence protection, int marker, int lower, int upper)
    {
        var last = onset + Math.Max(0, coherence - 1);
        var (time, width) = (protection.TemporalDecoherence, protection.SpectralDecoherence);
        for (var chord = Math.Max(0, onset - time); chord <= Math.Min(chords - 1, last + time); chord++)
        {
            var distance = Math.Max(onset - chord, chord - last);
            for (var other = Math.Max(lower, tone - width); other < Math.Min(upper, tone + width + 1); other++)
            {
                if (cells[chord, other] == Free && IsProtected(distance, other - tone)) cells[chord, other] = Blocked;
            }
            if (distance <= 0) cells[chord, tone] = marker;
        }

        bool IsProtected(int chordsAway, int tonesAway) =>
            chordsAway <= 0 || protection.DecoherencePattern == DecoherencePattern.Rectangular
            || 1 - (double)chordsAway / time >= Math.Abs((double)tonesAway / width);
    }

    /// <summary>Places a target with a frequency of its own.</summary>
    public void MarkExact(int onset, int tone, int coherence, ProtectiveDecoherence protection, ComplexCarrierTone exactTone)
    {
        Mark(onset, tone, coherence, protection, FirstExact + exactTones.Count, 0, tones);
        exactTones.Add(exactTone);
    }

    public int CountTargets(int chord) => Enumerable.Range(0, tones).Count(tone => IsTarget(cells[chord, tone]));

    public int CountMaskers(int chord, int lower, int upper) =>
        Enumerable.Range(lower, upper - lower).Count(tone => cells[chord, tone] == Masker);

    public ComplexCarrierTone[] GetTargets(int chord, ToneComposition composition) =>
    [
        .. Enumerable.Range(0, tones).Where(tone => IsTarget(cells[chord, tone]))
            .Select(tone => cells[chord, tone] == Target ? composition.GetTone(tone) : exactTones[cells[chord, tone] - FirstExact]),
    ];

    public ComplexCarrierTone[] GetMaskers(int chord, ToneComposition composition) =>
        [.. Enumerable.Range(0, tones).Where(tone => cells[chord, tone] == Masker).Select(composition.GetTone)];

    private static bool IsTarget(int cell) => cell is Target or >= FirstExact;
}
