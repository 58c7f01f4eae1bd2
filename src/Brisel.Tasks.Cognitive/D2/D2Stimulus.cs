using System.Numerics;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>The animals by their numbers in the logs.</summary>
public enum D2Stim
{
    DogTarget, MonkeyTarget, DogDistractor1, DogDistractor2, DogDistractor3, MonkeyDistractor1, MonkeyDistractor2, MonkeyDistractor3,
}

/// <summary>What can stand in a row of the cancellation test: an animal, or a letter with marks.</summary>
/// <param name="Sign">One character that stands for it in the logs, where they hold whole rows.</param>
/// <param name="Name">Its name in the logs.</param>
/// <param name="AddTo">Shows it in a place of a row.</param>
public sealed record D2Stimulus(char Sign, string Name, bool IsTarget, Action<Node> AddTo)
{
    /// <summary>The signs of the letters to find.</summary>
    public const string TargetLetters = "abc";

    public const string OtherLetters = "defghijklmnop";

    private const float LetterSize = 164;
    private const float LetterHeight = 240;
    private const float MarkWidth = 14;
    private const float MarkHeight = 40;

    /// <summary>How many marks a letter has above and below. The first eight signs are for d, the others for p.</summary>
    private static readonly (int Above, int Below)[] Marks = [(1, 1), (2, 0), (0, 2), (1, 0), (0, 1), (2, 1), (1, 2), (2, 2)];

    private static readonly Dictionary<char, D2Stimulus> All =
        Enum.GetValues<D2Stim>().Select(OfAnimal).Concat((TargetLetters + OtherLetters).Select(OfLetter)).ToDictionary(stimulus => stimulus.Sign);

    public bool IsLetter => char.IsLetter(Sign);

    public static D2Stimulus Of(char sign) => All[sign];

    public static D2Stimulus Of(D2Stim animal) => All[(char)('0' + (int)animal)];

    /// <summary>Says in words what the sign of a letter stands for.</summary>
    public static string Describe(char sign)
    {
        var (letter, above, below) = Read(sign);
        return $"{letter}, marks above: {above}, below: {below}";
    }

    private static D2Stimulus OfAnimal(D2Stim animal) => new(
        (char)('0' + (int)animal), $"{animal}", animal is D2Stim.DogTarget or D2Stim.MonkeyTarget,
        place => place.Image(LookAlikes.DogsAndMonkeys[(int)animal], "Picture").Node.Fill());

    private static D2Stimulus OfLetter(char sign) => new(sign, $"{sign}", TargetLetters.Contains(sign), place => AddLetter(place, sign));

    private static (char Letter, int Above, int Below) Read(char sign)
    {
        var (above, below) = Marks[(sign - 'a') % Marks.Length];
        return (sign - 'a' < Marks.Length ? 'd' : 'p', above, below);
    }

    private static void AddLetter(Node place, char sign)
    {
        var (letter, above, below) = Read(sign);
        var picture = place.Add("Picture").At(Align.Center, default, new(LetterSize, LetterHeight));
        // A p hangs below its line.
        var rise = letter == 'p' ? 0.19f * LetterSize : 0;
        picture.Text($"{letter}", LetterSize, bold: true, Align.Center).Node.Fill(0, rise, 0, -rise);
        AddMarks("Marks above", above, Align.UpperCenter);
        AddMarks("Marks below", below, Align.LowerCenter);

        void AddMarks(string name, int count, Vector2 side)
        {
            var row = picture.Row(name, MarkWidth * 1.6f, alignment: Align.Center).At(side, new(0, (0.5f - side.Y) * MarkHeight), new(LetterSize, MarkHeight));
            for (var i = 0; i < count; i++) row.Add("Mark").Sized(MarkWidth, MarkHeight).Add(new Box { Tint = Theme.Text });
        }
    }
}
