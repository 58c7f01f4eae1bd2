using SkiaSharp;

namespace Brisel.Material;

internal enum Age
{
    Young,
    Middle,
    Old,
}

internal enum Beard
{
    None,
    Stubble,
    Moustache,
    Full,
}

internal enum Collar
{
    Round,
    Pointed,
    Shirt,
}

/// <summary>Who somebody is, apart from what the face shows.</summary>
/// <param name="Width">How broad the head is, beside the usual one.</param>
/// <param name="Nose">How broad the nose is, beside the usual one.</param>
/// <param name="Jaw">Half the width of the jaw at the height of the mouth.</param>
internal sealed record Person(
    bool Woman, Age Age, SKColor Skin, HairStyle Hair, SKColor HairColor, SKColor Eyes, float Width, float Nose, float Jaw,
    Beard Beard, bool Glasses, bool Earrings, SKColor Clothes, Collar Collar)
{
    private static readonly SKColor[] Skins = Colors("F7D7C0 6A412B EBBE9C A9714B D9A47C 8A583A");
    private static readonly SKColor[] HairColors = Colors("3B2A20 8C5A32 1E1B1E C79A56 5A3A28 A5502D");
    private static readonly SKColor[] Greys = Colors("B9BBBE 8E9094 D9D9D6");
    private static readonly SKColor[] EyeColors = Colors("5B3A22 3F6C8C 4E7350 3A2718 6F7F8B");
    private static readonly SKColor[] ClothesColors = Colors("2F5D73 B5563C 4F6B4A 6C5B82 C98F3A 394A66 8A3F4E 5E7F86 A8805A 3E6E66");

    /// <summary>Twelve people for each emotion: half are women, all ages and skins are among them, and nobody is there twice.</summary>
    /// <param name="group">Which twelve.</param>
    /// <param name="number">From 0 to 11.</param>
    public static Person Create(int group, int number)
    {
        var woman = number % 2 == 0;
        var place = number / 2;
        var age = (Age)((place + group) % 3);
        var skin = Skins[(place + (woman ? 0 : 3)) % Skins.Length];
        var dark = skin.Red < 0xB0;
        var styles = woman ? HairStyle.Women : HairStyle.Men;
        // Each style is worn equally often, and in different groups, so that it tells nothing about the emotion.
        var hair = styles[(group * 6 + place) % styles.Length];
        return new(
            woman,
            age,
            skin,
            hair,
            age == Age.Old ? Greys[(place + group * 2) % Greys.Length]
                : HairColors[dark ? (place + group) % 2 * 2 : (place + group * 2) % HairColors.Length],
            EyeColors[dark ? 3 : (place + group) % EyeColors.Length],
            0.95f + 0.02f * ((place * 2 + group) % 6),
            (dark ? 1.15f : 0.95f) + 0.1f * ((place * 2 + group) % 3),
            (woman ? 104 : 118) + 5 * ((place + group * 2) % 5),
            woman ? Beard.None : (Beard)((place + group * 3) % 4),
            (number * 5 + group * 3) % 7 == 0,
            woman && (place + group) % 2 == 0,
            ClothesColors[(number * 3 + group * 7) % ClothesColors.Length],
            hair.Cloth ? Collar.Round : (Collar)((place + group * 2) % 3));
    }

    private static SKColor[] Colors(string list) => [.. list.Split(' ').Select(SKColor.Parse)];
}
