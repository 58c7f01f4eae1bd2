using Brisel.Testing;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the letter-number span, and can keep so many characters in mind.</summary>
public sealed class LetterNumberParticipant(HeadlessHost host, int span) : Participant(host, "LetterNumberTask")
{
    private const double SecondsForKey = 0.4, SecondsToGiveUp = 1;

    private string seen = "";
    private string shown = "";

    /// <param name="Seconds">From the moment in which digits could be typed until the last "Done".</param>
    public readonly record struct Memory(string Sequence, string Numbers, string Letters, double Seconds);

    /// <summary>What was seen and typed in between.</summary>
    public List<Memory> Diary { get; } = [];

    /// <summary>Types on a keyboard instead of the pad.</summary>
    public bool HasKeyboard { get; init; }

    protected override void Act(Node task)
    {
        var character = task.Find("Character")!.Get<Label>()!.Text;
        if (character != shown) seen += character;
        shown = character;
        if (task.Find("Pad") is null) return;

        // What is too much pushes out what came first.
        var kept = seen[Math.Max(0, seen.Length - span)..];
        var (numbers, letters) = (Sort(kept, char.IsDigit), Sort(kept, char.IsLetter));
        var start = Host.Engine.Clock.Real;
        Type(numbers);
        Type(letters);
        Diary.Add(new(seen, numbers, letters, Host.Engine.Clock.Real - start));
        seen = "";
    }

    private static string Sort(string characters, Func<char, bool> kind) => string.Concat(characters.Where(kind).Order());

    private void Type(string characters)
    {
        foreach (var character in characters)
        {
            Host.Run(SecondsForKey);
            if (!HasKeyboard) Host.Press($"Pad/{character}");
            else Host.PressKey(char.IsDigit(character) ? Key.Digit0 + (character - '0') : Key.A + (character - 'A'));
        }
        Host.Run(characters == "" ? SecondsToGiveUp : SecondsForKey);
        if (HasKeyboard) Host.PressKey(Key.Enter);
        else Host.Press("Pad/Done");
    }
}
