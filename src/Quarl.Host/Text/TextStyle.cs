namespace Quarl.Host;

/// <summary>How a whole text is set; markup may change parts of it.</summary>
/// <param name="Weight">One of the weights of <see cref="Fonts"/>. The regular one is too thin for weak eyes at arm's length.</param>
public readonly record struct TextStyle(float Size, int Weight = Fonts.Medium, bool Italic = false)
{
    public bool Bold
    {
        get => Weight > Fonts.Medium;
        init => Weight = value ? Fonts.Bold : Fonts.Medium;
    }
}
