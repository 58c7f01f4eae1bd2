/*
 * Gives the color and the picture for each value of the rule switch enums. The pictures are loaded
 * once, from this assembly and under the names of their fields, so whoever renames a field must
 * rename its picture too.
 */
using Quarl.Host;
using static Brisel.Tasks.Cognitive.RuleSwitchSequenceGenerator;

namespace Brisel.Tasks.Cognitive;

/// <summary>The squares and circles of both rule switch tasks, in red and blue.</summary>
public static class ColoredShapes
{
    private static readonly Color Red = Color.Rgb(0xD7263D);
    private static readonly Color Blue = Color.Rgb(0x2364D2);
    private static readonly VectorPicture Square = Load(nameof(Square));
    private static readonly VectorPicture Circle = Load(nameof(Circle));

    /// <summary>
    /// Whatever isn't red is blue, so a third color would need a case here.
    /// </summary>
    public static Color ColorOf(StimColor color) => color == StimColor.Red ? Red : Blue;

    public static VectorPicture PictureOf(StimShape shape) => shape == StimShape.Square ? Square : Circle;

    private static VectorPicture Load(string name) => VectorPicture.Load(typeof(ColoredShapes).Assembly, name);
}
