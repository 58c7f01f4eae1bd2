using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>What a task shows. For <see cref="Images"/>, which no editor offers, there are none: its tasks show shapes.</summary>
public enum StimType { Shapes, CatsAndDogs, Images }

internal static class StimTypes
{
    public static List<ValueNamePair> Offered => [new(StimType.Shapes, "Shapes"), new(StimType.CatsAndDogs, "Cats and Dogs")];
}
