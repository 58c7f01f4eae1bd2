namespace Brisel.Material;

/// <summary>
/// What the recordings of the dichotic task say, in the order of their numbers. The words follow each other as in real sentences
/// and yet mean nothing, so nobody can guess the second half of one.
/// </summary>
public static class DichoticSentences
{
    public static readonly IReadOnlyList<string> English =
    [
        "Agree with him only to find out",
        "Down by the time is real enough",
        "Go change your car color is red",
        "Women view men with green paper should",
        "Built the government with a force almost",
        "Small boat with a picture has become",
    ];

    public static readonly IReadOnlyList<string> Spanish =
    [
        "Que ignora el fin principal es lograr",
        "La puerta ancha para ser mas rápido",
        "Gusta mucho comer te da mucho para",
        "Cuarto golpe de estado y el campo",
        "Siempre y corre mucho mas bonito que",
        "Confianza en mi alma queda dentro de",
    ];
}
