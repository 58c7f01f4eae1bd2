/*
 * Turns a calibration, a pair of calibrations or a check into rows of levels with an error for
 * each ear, so that all three can be displayed and judged alike. Each subclass supplies
 * GetFrequencies and GetRows; the base class builds GetLargestError and DescribeErrors on these
 * two. Errors are signed and in dB, and NaN stands for one that can't be told. Broadband noise has
 * no frequency table, so it is read from its own points and the frequency passed for it is
 * ignored.
 */
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Brisel.Laboratory;

/// <summary>The kinds of sound that a calibration can be looked at by, in the order in which people choose them.</summary>
public enum FrequencySource { PureTone, NarrowBand, BroadBand, Oscillator }

/// <summary>What a calibration or a check says, level by level, and how far it strays from what it should be.</summary>
public abstract class CalibrationView
{
    /// <summary>When it was measured.</summary>
    public abstract string Date { get; }

    /// <summary>What the rows show, for whoever reads them.</summary>
    public abstract string Meaning { get; }

    /// <summary>In Hz, ascending. Broadband noise has none.</summary>
    public abstract SortedSet<double> GetFrequencies(FrequencySource source);

    /// <summary>Each level with what stands for it at the left and the right ear, and the errors of both, in dB.</summary>
    public abstract IEnumerable<Row> GetRows(FrequencySource source, double frequency);

    /// <summary>dB; 0 where nothing can be told.</summary>
    public double GetLargestError(FrequencySource source, double frequency) =>
        GetRows(source, frequency).SelectMany(row => new[] { row.LeftError, row.RightError }).Where(double.IsFinite).Select(Math.Abs)
            .DefaultIfEmpty(0).Max();

    /// <summary>The sounds whose error reaches the threshold.</summary>
    public string DescribeErrors()
    {
        // Read once for each description, so that all sounds are held against the same value.
        var threshold = GetCalibrationErrorThreshold();
        // Broadband noise has no frequencies for Find to go through, so it is asked for directly;
        // the 0 only fills the parameter.
        string[] sounds =
        [
            .. Find(FrequencySource.PureTone, "PT"), .. Find(FrequencySource.NarrowBand, "NB"), .. Find(FrequencySource.Oscillator, "Osc"),
            .. GetLargestError(FrequencySource.BroadBand, 0) >= threshold ? ["Broadband"] : (string[])[],
        ];
        return sounds.Length == 0 ? "None" : string.Join(", ", sounds);

        // An error equal to the threshold counts. With a threshold of 0.5, a largest error of 0.5
        // at 1000 Hz gives "PT 1000Hz", and one of 0.49 gives nothing.
        IEnumerable<string> Find(FrequencySource source, string name) =>
            GetFrequencies(source).Where(frequency => GetLargestError(source, frequency) >= threshold).Select(frequency => $"{name} {frequency}Hz");
    }

    protected static string Format(DateTimeOffset date) => $"{date:yyyy-MM-dd HH:mm}";

    /// <summary>
    /// A difference that isn't finite is left out, as is the default: 62.04 with 5.2 gives "62.0 dB
    /// [5.2]", and 62.04 alone gives "62.0 dB".
    /// </summary>
    protected static string Format(double value, double difference = double.NaN) =>
        (double.IsFinite(value) ? $"{value:F1} dB" : "n/a") + (double.IsFinite(difference) ? $" [{difference:F1}]" : "");

    /// <summary>
    /// Serves the tables of calibrations and of checks alike, whose points differ in type.
    /// Broadband falls to null, so a caller that wants its rows has to take them from elsewhere
    /// first.
    /// </summary>
    private protected static FrequencyTable<T>? Choose<T>(
        FrequencySource source, FrequencyTable<T>? pureTone, FrequencyTable<T>? narrowband, FrequencyTable<T>? oscillator)
        where T : ILevelTable, new() => source switch
        {
            FrequencySource.PureTone => pureTone,
            FrequencySource.NarrowBand => narrowband,
            FrequencySource.Oscillator => oscillator,
            _ => null,
        };

    /// <summary>
    /// A missing table gives an empty set, never null. The set sorts the frequencies and drops
    /// duplicates.
    /// </summary>
    private protected static SortedSet<double> FrequenciesOf<T>(FrequencyTable<T>? table) where T : ILevelTable, new() =>
        [.. (table?.Points ?? []).Select(point => point.Frequency)];

    /// <summary>
    /// Either error may be NaN or infinite, so whoever sums or compares them has to filter first,
    /// as GetLargestError does.
    /// </summary>
    public sealed record Row(double Level, string Left, string Right, double LeftError, double RightError);
}

/// <summary>A calibration alone: headphones are straight, so 5 dB more should take 5 dB more.</summary>
public sealed class SingleCalibrationView(CalibrationProfile profile) : CalibrationView
{
    public override string Date => Format(profile.CalibrationDate);

    public override string Meaning => "How loud each level is sent, and how much more that is than for the level before. The error is how far it is off the line.";

    public override SortedSet<double> GetFrequencies(FrequencySource source) =>
        FrequenciesOf(Choose(source, profile.PureTone, profile.Narrowband, profile.Oscillator));

    public override IEnumerable<Row> GetRows(FrequencySource source, double frequency)
    {
        // The first level has none before it, so its steps and errors are NaN and it never counts
        // as an error.
        CalibrationPoint? before = null;
        foreach (var point in PointsOf(profile, source, frequency))
        {
            var (left, right) = (RMSToDB(point.LeftRMS), RMSToDB(point.RightRMS));
            // Each ear is compared with its own value at the level before. If the left one goes
            // from -50 dB to -44.5 dB, its step is 5.5.
            var (leftStep, rightStep) = before is null ? (double.NaN, double.NaN) : (left - RMSToDB(before.LeftRMS), right - RMSToDB(before.RightRMS));
            var step = point.LevelHL - (before?.LevelHL ?? 0);
            // The error is the step sent less the step in level: 5.5 dB sent between 40 and 45 dB
            // HL gives 0.5. A negative one means that the level rose too little.
            yield return new(point.LevelHL, Format(left, leftStep), Format(right, rightStep), leftStep - step, rightStep - step);
            before = point;
        }
    }

    /// <summary>
    /// Looks for exactly the same frequency, without tolerance, so pass one that GetFrequencies
    /// returned. A missing table or frequency gives no points.
    /// </summary>
    internal static IEnumerable<CalibrationPoint> PointsOf(CalibrationProfile profile, FrequencySource source, double frequency) =>
        source == FrequencySource.BroadBand
            ? profile.Broadband.Points
            : Choose(source, profile.PureTone, profile.Narrowband, profile.Oscillator)?.Points
                .Find(point => point.Frequency == frequency)?.Levels.Points ?? [];
}

/// <summary>How far one calibration lies from another.</summary>
public sealed class ComparedCalibrationView(CalibrationProfile first, CalibrationProfile second) : CalibrationView
{
    public override string Date => $"{Format(first.CalibrationDate)} vs {Format(second.CalibrationDate)}";

    public override string Meaning => "How much louder the first calibration sends each level than the second.";

    /// <summary>
    /// Only frequencies that both calibrations have; the others couldn't be compared.
    /// </summary>
    public override SortedSet<double> GetFrequencies(FrequencySource source)
    {
        var shared = new SingleCalibrationView(first).GetFrequencies(source);
        shared.IntersectWith(new SingleCalibrationView(second).GetFrequencies(source));
        return shared;
    }

    /// <summary>
    /// Levels are matched by exact equality, and those that the second calibration lacks are left
    /// out. The difference serves as text and as error: -40 dB against -43 dB gives "3.0 dB" and 3.
    /// </summary>
    public override IEnumerable<Row> GetRows(FrequencySource source, double frequency) =>
        from one in SingleCalibrationView.PointsOf(first, source, frequency)
        let other = SingleCalibrationView.PointsOf(second, source, frequency).FirstOrDefault(point => point.LevelHL == one.LevelHL)
        where other is not null
        let left = RMSToDB(one.LeftRMS) - RMSToDB(other.LeftRMS)
        let right = RMSToDB(one.RightRMS) - RMSToDB(other.RightRMS)
        select new Row(one.LevelHL, Format(left), Format(right), left, right);
}

/// <summary>What the meter found when a calibration was checked.</summary>
public sealed class ValidationView(ValidationResults results) : CalibrationView
{
    public override string Date => Format(results.ValidationDate);

    public override string Meaning => "The level that each ear really got, and how far that is from what it should be.";

    public override SortedSet<double> GetFrequencies(FrequencySource source) =>
        FrequenciesOf(Choose(source, results.PureTone, results.Narrowband, results.Oscillator));

    /// <summary>
    /// The error is positive where the ear got more than was attempted: 41.2 measured for 40 gives
    /// "41.2 dB [1.2]" and 1.2.
    /// </summary>
    public override IEnumerable<Row> GetRows(FrequencySource source, double frequency) =>
        from point in source == FrequencySource.BroadBand
            ? results.Broadband.Points
            : Choose(source, results.PureTone, results.Narrowband, results.Oscillator)?.Points
                .Find(point => point.Frequency == frequency)?.Levels.Points ?? []
        let left = point.LeftLevelHL - point.AttemptedLevelHL
        let right = point.RightLevelHL - point.AttemptedLevelHL
        select new Row(point.AttemptedLevelHL, Format(point.LeftLevelHL, left), Format(point.RightLevelHL, right), left, right);

    /// <summary>The mean errors and the worst ones.</summary>
    public string Summarize()
    {
        (FrequencySource Source, string Name)[] kinds =
        [
            (FrequencySource.Oscillator, "Oscillator"), (FrequencySource.PureTone, "Puretone"), (FrequencySource.NarrowBand, "Narrowband"),
            (FrequencySource.BroadBand, "Broadband"),
        ];
        // Kept as arrays, since the averages and the worst errors below both go through them.
        var errors = kinds.ToDictionary(kind => kind.Source, kind => FindErrors(kind.Source).ToArray());
        // A kind without errors averages to NaN, and its worst line ends after the colon, because
        // DefaultIfEmpty then supplies an entry without text. The worst lines leave out the last
        // kind, broadband, so the order of kinds matters here.
        return string.Join('\n',
        [
            .. kinds.Select(kind => $"Average {kind.Name} Delta: {errors[kind.Source].Select(error => error.Delta).DefaultIfEmpty(double.NaN).Average():0.##}dB"),
            .. kinds[..^1].Select(kind => $"Worst {kind.Name}: {errors[kind.Source].Where(error => error.Delta > 0).DefaultIfEmpty().MaxBy(error => error.Delta).Text}"),
        ]);
    }

    /// <summary>
    /// Gives one entry for each ear and row with a finite error, taken without its sign. Broadband
    /// goes through a single made-up frequency of 0, which appears in the text but not in the lines
    /// that Summarize writes.
    /// </summary>
    private IEnumerable<(double Delta, string Text)> FindErrors(FrequencySource source) =>
        from frequency in source == FrequencySource.BroadBand ? [0] : GetFrequencies(source)
        from row in GetRows(source, frequency)
        from ear in new[] { (Name: AudioChannel.Left, Error: row.LeftError), (Name: AudioChannel.Right, Error: row.RightError) }
        where double.IsFinite(ear.Error)
        let delta = Math.Abs(ear.Error)
        select (delta, $"{ear.Name} {frequency} Hz {row.Level:0.##}dB HL. {delta:0.##}dB Delta");
}
