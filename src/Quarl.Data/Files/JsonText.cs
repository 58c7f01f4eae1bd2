using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Quarl.IO;

/// <summary>
/// JSON as this app writes it: accents and quotes readable as they are, and a measurement that is no number kept as
/// the text "NaN" or "Infinity" rather than losing the record that holds it.
/// </summary>
public static class JsonText
{
    internal static readonly JsonSerializerOptions Compact = Options(indented: false);
    private static readonly JsonSerializerOptions Indented = Options(indented: true);

    /// <summary>The value's text on one line, or indented for people to read.</summary>
    public static string ToJsonText(this JsonNode? value, bool indented = false) =>
        value?.ToJsonString(indented ? Indented : Compact) ?? "null";

    private static JsonSerializerOptions Options(bool indented)
    {
        var options = new JsonSerializerOptions
        {
            Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
            NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
            IncludeFields = true,
            WriteIndented = indented,
            NewLine = "\n",
        };
        options.MakeReadOnly(populateMissingResolver: true);
        return options;
    }
}
