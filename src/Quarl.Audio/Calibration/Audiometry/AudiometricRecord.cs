/*
 * Holds what calibrations and their checks have in common: the headphones, the date of the start
 * and a table of levels for each kind of sound. A record starts with empty tables or is read from
 * JSON. While measuring, AudiometricCalibration gets a table from LevelsOf, sets a value in it and
 * writes the whole record through Serialize. The JSON constructor reads the same keys that
 * Serialize writes, so the two must change together.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Quarl.Host;
using static Quarl.Audio.Audiometry.AudiometricCalibration;

namespace Quarl.Audio.Audiometry;

/// <summary>A round of measurements with one pair of headphones: a calibration, or the check of one.</summary>
public abstract class AudiometricRecord<TFrequencies, TLevels>
    where TFrequencies : FrequencyTable<TLevels>, new()
    where TLevels : class, ILevelTable, new()
{
    public const int CurrentVersion = 2;

    /// <summary>
    /// Differs between calibrations and checks, and Load tells by it which of the two a file holds.
    /// </summary>
    private readonly string dateKey;

    private protected AudiometricRecord(TransducerProfile transducerProfile, string dateKey)
    {
        this.dateKey = dateKey;
        Date = Time.UtcNow.ToLocalTime();
        TransducerProfile = transducerProfile;
        (Oscillator, PureTone, Narrowband, Broadband) = (new(), new(), new(), new());
    }

    /// <summary>
    /// The tables are read through delegates because the new() constraint only lets this class call
    /// constructors without parameters. Load catches what is thrown here, logs it and leaves the
    /// file out.
    /// </summary>
    private protected AudiometricRecord(
        JsonObject json, string dateKey, Func<JsonArray, TFrequencies> readFrequencies, Func<JsonArray, TLevels> readLevels)
    {
        this.dateKey = dateKey;
        // A file without a version counts as 1. The number is kept, so such a record is written as
        // version 1 again, still without an oscillator.
        Version = json.ContainsKey("Version") ? json["Version"].ToInteger() : 1;
        Date = DateTimeOffset.Parse(json.GetRequired<JsonValue>(dateKey).ToString(), null, DateTimeStyles.AssumeLocal);
        TransducerProfile = new(json.GetRequired<JsonObject>("Transducer"));
        // The first version knew no oscillator.
        Oscillator = Version > 1 ? readFrequencies(json.GetRequired<JsonArray>("Oscillator")) : null;
        PureTone = readFrequencies(json.GetRequired<JsonArray>("PureTone"));
        Narrowband = readFrequencies(json.GetRequired<JsonArray>("Narrowband"));
        Broadband = readLevels(json.GetRequired<JsonArray>("Broadband"));
    }

    public int Version { get; } = CurrentVersion;

    public TransducerProfile TransducerProfile { get; }

    /// <summary>
    /// Null only for a record read from version 1. A calibration then lists oscillator tones as
    /// missing, so it isn't complete and can't be selected.
    /// </summary>
    public TFrequencies? Oscillator { get; }

    public TFrequencies PureTone { get; }

    public TFrequencies Narrowband { get; }

    public TLevels Broadband { get; }

    /// <summary>
    /// Names the calibration's file, orders the history and matches saved progress to its
    /// calibration. The "O" format keeps every tick and the offset, so equal dates stay equal after
    /// saving and reading.
    /// </summary>
    private protected DateTimeOffset Date { get; }

    /// <summary>
    /// The levels of a kind of sound, at exactly this frequency where the kind has several; new ones if there were none. Null for a
    /// kind that there isn't.
    /// </summary>
    internal TLevels? LevelsOf(CalibrationSet set, double frequency)
    {
        switch (set)
        {
            // Broadband noise has a single table, so the frequency is ignored here.
            case CalibrationSet.Broadband: return Broadband;
            case CalibrationSet.Narrowband: return Narrowband.GetLevelCollection(frequency);
            case CalibrationSet.PureTone: return PureTone.GetLevelCollection(frequency);
            default:
                Log.Error($"Unexpected CalibrationSet: {set}");
                return null;
        }
    }

    public JsonObject Serialize()
    {
        var json = new JsonObject
        {
            ["Version"] = Version,
            [dateKey] = Date.ToString("O"),
            ["Transducer"] = TransducerProfile.Serialize(),
        };
        if (Oscillator is not null) json["Oscillator"] = Oscillator.Serialize();
        json["PureTone"] = PureTone.Serialize();
        json["Narrowband"] = Narrowband.Serialize();
        json["Broadband"] = Broadband.Serialize();
        return json;
    }
}

/// <summary>A check of the calibration.</summary>
public sealed class ValidationResults : AudiometricRecord<ValidationFrequencyCollection, ValidationLevelCollection>
{
    internal const string DateKey = "ValidationDate";

    public ValidationResults(TransducerProfile transducerProfile) : base(transducerProfile, DateKey) { }

    public ValidationResults(JsonObject json) : base(json, DateKey, frequencies => new(frequencies), levels => new(levels)) { }

    /// <summary>When the check began.</summary>
    public DateTimeOffset ValidationDate => Date;
}
