/*
 * Adds the alien's picture to a node, tinted yellow or blue, and returns the new node for the
 * caller to place.
 */
using Quarl.Host;

namespace Brisel.Tasks.Sections;

/// <summary>The two aliens differ in their color alone.</summary>
internal static class Alien
{
    public static readonly Color Yellow = Color.Rgb(0xFFC933);
    private static readonly Color Blue = Color.Rgb(0x3F7FE0);

    public static Node Add(Node parent, bool isYellow)
    {
        var alien = parent.Image(Pictures.Alien, isYellow ? "Yellow alien" : "Blue alien");
        alien.Tint = isYellow ? Yellow : Blue;
        return alien.Node;
    }
}
