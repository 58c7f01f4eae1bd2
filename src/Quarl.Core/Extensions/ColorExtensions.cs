using System.Globalization;
using System.Text.Json.Nodes;
using Quarl.Host;

namespace Quarl.Extensions;

/// <summary>Colours as stored text: "0x", then two digits each for red, green, blue and alpha.</summary>
public static class ColorExtensions
{
    public static string ColorToHex(this Color colorBase)
    {
        var bytes = colorBase.ToBytes();
        return $"0x{bytes.Red:X2}{bytes.Green:X2}{bytes.Blue:X2}{bytes.Alpha:X2}";
    }

    /// <summary>Reads a colour. Any two characters may stand in front of the digits.</summary>
    public static Color HexToColor(this string hex)
    {
        float Part(int index) => byte.Parse(hex.AsSpan(index, 2), NumberStyles.HexNumber) / 255f;
        return new Color(Part(2), Part(4), Part(6), Part(8));
    }

    public static List<Color> JsonArrayToColorList(this JsonArray arr) => arr.JsonArrayToList(json => json.ToText()!.HexToColor());

    public static JsonArray ColorListToJsonArray(this IEnumerable<Color> list) => list.ConvertToJsonArray(color => color.ColorToHex());
}
