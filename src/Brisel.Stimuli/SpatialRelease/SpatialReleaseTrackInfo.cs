using System.Text.Json.Nodes;

namespace Brisel.Stimuli.SpatialRelease;

/// <summary>A sentence, and who says it in which language.</summary>
public readonly record struct SpatialReleaseTrackInfo(
    Callsign Callsign, SelectionNumber Number, SelectionColor Color, Talker Talker, TalkerLanguage Language)
{
    /// <summary>Nobody says anything.</summary>
    public static readonly SpatialReleaseTrackInfo Silence =
        new(Callsign.MAX, SelectionNumber.MAX, SelectionColor.MAX, Talker.MAX, TalkerLanguage.MAX);

    /// <summary>For the log of a trial.</summary>
    public JsonObject Serialize() => new()
    {
        ["callsign"] = Callsign.ToCleanString(Language),
        ["number"] = Number.ToInt(),
        ["color"] = $"{Color}",
        ["talker"] = (int)Talker,
        ["language"] = Language == TalkerLanguage.MAX ? "None" : $"{Language}",
    };
}
