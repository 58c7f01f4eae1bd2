/*
 * Plays somebody at the keypad: while digits are offered but nothing can be submitted yet, Act
 * turns the sounds heard into digits through the vocabulary, types and submits them, and notes the
 * answer in the listener's diary.
 */
using Brisel.Stimuli;
using Brisel.Testing;
using Quarl.Audio;

namespace Brisel.Tasks.Speech.Tests;

/// <summary>Types the digits that were heard, as far as they can be kept in mind.</summary>
internal sealed class DigitSkill(Vocabulary<int> digits) : Skill
{
    /// <summary>Of longer sequences the first digits are lost.</summary>
    public int Span { get; init; } = int.MaxValue;

    public override bool Act()
    {
        if (!IsOffered("1") || !IsOffered("0") || IsOffered("Submit")) return false;
        var heard = Listener.Recall(0.2);
        int[] said = [.. heard.Select(sound => digits.Recognize(sound, AudioChannel.Left)?.Word ?? 0)];
        // With six digits and a span of 5 only place 0 lies below 6 - 5 and becomes 0. The default
        // span makes the difference negative, so nothing is lost.
        int[] answer = [.. said.Select((digit, place) => place < said.Length - Span ? 0 : digit)];
        var seconds = Listener.Think();
        Host.Run(seconds);
        foreach (var digit in answer) Host.Press($"{digit}");
        Host.Press("Submit");
        Listener.Remember(heard, string.Join(' ', answer), seconds);
        return true;
    }

    public static Vocabulary<int> Learn(AVDATLanguage language)
    {
        var digits = new Vocabulary<int>();
        foreach (var digit in new[] { 1, 2, 3, 4, 5, 6, 8, 9 }) digits.Learn(digit, DigitSequenceLibrary.GetDigitClip(digit, language)!);
        return digits;
    }
}
