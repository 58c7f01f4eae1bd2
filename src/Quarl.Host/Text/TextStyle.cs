namespace Quarl.Host;

/// <summary>How a whole text is set; markup may change parts of it.</summary>
public readonly record struct TextStyle(float Size, bool Bold = false, bool Italic = false);
