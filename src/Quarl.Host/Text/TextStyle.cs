namespace Quarl.Host;

/// <summary>How a whole text is set; markup may change parts of it.</summary>
/// <param name="Code">All characters are equally wide, and neither bold nor italic.</param>
public readonly record struct TextStyle(float Size, bool Bold = false, bool Italic = false, bool Code = false);
