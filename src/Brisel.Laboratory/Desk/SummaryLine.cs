namespace Brisel.Laboratory;

internal enum LineSize { Header, SubHeader, Text }

/// <summary>A line of a summary: a text, or a value behind its label.</summary>
internal readonly record struct SummaryLine(LineSize Size, string Text, string? Value = null)
{
    public static SummaryLine Header(string label, string? value = null) => new(LineSize.Header, label, value);

    public static SummaryLine SubHeader(string label, string? value = null) => new(LineSize.SubHeader, label, value);

    public static SummaryLine Line(string label, string? value = null) => new(LineSize.Text, label, value);
}
