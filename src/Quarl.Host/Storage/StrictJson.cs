using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Quarl.Host;

/// <summary>
/// Reads all JSON that comes from outside, and from the disk. A text with the same key twice is refused at once: it would fail later,
/// whenever somebody asks for the object that holds it.
/// </summary>
public static class StrictJson
{
    private static readonly JsonDocumentOptions Options = new() { AllowDuplicateProperties = false };

    /// <exception cref="JsonException">The text isn't good JSON.</exception>
    public static JsonNode? Parse(string text) => JsonNode.Parse(text, documentOptions: Options);

    /// <summary>Reads a file, which may begin with a byte order mark, as some editors have it.</summary>
    /// <inheritdoc cref="Parse(string)"/>
    public static JsonNode? Parse(ReadOnlySpan<byte> file)
    {
        var mark = Encoding.UTF8.Preamble;
        return JsonNode.Parse(file.StartsWith(mark) ? file[mark.Length..] : file, documentOptions: Options);
    }
}
