namespace Quarl.Host;

/// <summary>How a whole text is set; markup may change parts of it.</summary>
/// <param name="Weight">400 regular, 500 medium, 600 semi-bold, 700 bold.</param>
public readonly record struct TextStyle(float Size, int Weight = Fonts.Regular, bool Italic = false)
{
    public bool Bold
    {
        get => Weight > Fonts.Medium;
        init => Weight = value ? Fonts.Bold : Fonts.Regular;
    }
}
