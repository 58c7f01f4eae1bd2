using System.Text;

namespace Quarl.Audio.Midi;

/// <summary>How many notes of what length make a measure.</summary>
/// <param name="Numerator">The beats of a measure.</param>
/// <param name="Denominator">The note that a beat lasts: 4 is a quarter.</param>
public readonly record struct TimeSignature(int Numerator, int Denominator);

/// <param name="SharpFlatCount">So many sharps; below 0, so many flats.</param>
public readonly record struct KeySignature(int SharpFlatCount, bool IsMajor);

/// <summary>What a track of a musical file tells of itself.</summary>
public static class MidiTracks
{
    /// <summary>Empty where the track has none.</summary>
    public static string GetName(this IReadOnlyList<MidiEvent> track) =>
        track.LastOrDefault(played => Is(played, MidiEvent.TrackName, 0)) is { } name ? Encoding.UTF8.GetString(name.Data) : "";

    /// <summary>The time signature at its beginning, if it says one.</summary>
    public static TimeSignature? GetTimeSignature(this IReadOnlyList<MidiEvent> track) =>
        AtBeginning(track, MidiEvent.TimeSignature, length: 2) is { } signature ? new(signature[0], 1 << signature[1]) : null;

    /// <summary>The key at its beginning, if it says one.</summary>
    public static KeySignature? GetKeySignature(this IReadOnlyList<MidiEvent> track) =>
        AtBeginning(track, MidiEvent.KeySignature, length: 2) is { } signature ? new((sbyte)signature[0], signature[1] == 0) : null;

    private static byte[]? AtBeginning(IReadOnlyList<MidiEvent> track, byte type, int length) =>
        track.TakeWhile(played => played.Time == 0).LastOrDefault(played => Is(played, type, length))?.Data;

    private static bool Is(MidiEvent played, byte type, int length) =>
        played.Status == MidiEvent.Meta && played.MetaType == type && played.Data.Length >= length;
}
