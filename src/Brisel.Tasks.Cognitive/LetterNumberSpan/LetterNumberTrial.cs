using System.Text.Json.Nodes;
using Quarl.Utility;

namespace Brisel.Tasks.Cognitive;

/// <summary>A sequence, and what the participant has made of it.</summary>
/// <param name="number">Number of the trial within its stage, from 0.</param>
internal sealed class LetterNumberTrial(string stage, int number, string sequence)
{
    private LetterNumberEntry entry = null!;
    private bool deletable;

    public string Stage => stage;

    public int Number => number;

    public string Sequence => sequence;

    /// <summary>When the first character was shown, or began to be heard.</summary>
    public Moment PresentationStartTime { get; set; }

    public LetterNumberEntry Numbers { get; } = new(sequence.Where(char.IsDigit));

    public LetterNumberEntry Letters { get; } = new(sequence.Where(char.IsLetter));

    /// <summary>When the answer was taken.</summary>
    public Moment ResponseTime { get; private set; }

    public JsonArray KeysPressed { get; } = [];

    public bool IsCorrect => Numbers.Text == Numbers.Expected && Letters.Text == Letters.Expected;

    /// <summary>Whether a key was pressed out of its turn, even if it was taken back.</summary>
    public bool IsImperfect { get; private set; }

    public int CorrectSpots => IsCorrect ? sequence.Length : Numbers.CorrectSpots + Letters.CorrectSpots;

    public int WrongSpots => IsCorrect ? 0 : Numbers.WrongSpots + Letters.WrongSpots;

    /// <summary>What is typed from now on belongs there.</summary>
    public void Begin(LetterNumberEntry entry)
    {
        this.entry = entry;
        deletable = false;
    }

    public void Type(char character)
    {
        var expected = Numbers.Expected + Letters.Expected;
        var place = Numbers.Text.Length + Letters.Text.Length;
        entry.Text += character;
        deletable = true;
        if (place >= expected.Length) return;
        var inOrder = character == expected[place];
        IsImperfect |= !inOrder;
        Note($"{character}", inOrder);
    }

    /// <summary>Takes back the last character. Before another one can be taken back, something must be typed.</summary>
    public void Delete()
    {
        if (!deletable) return;
        deletable = false;
        entry.Text = entry.Text[..^1];
        Note("Delete");
    }

    public void EndEntry() => entry.EndTime = Epoch.Time;

    public void Submit()
    {
        ResponseTime = Epoch.Time;
        Note("Done");
    }

    private void Note(string key, bool correctOrder = false) =>
        KeysPressed.Add(new JsonObject { ["t"] = Epoch.Time, ["KeyPressed"] = key, ["CorrectOrder"] = correctOrder });
}

/// <summary>What was typed on one pad. Times are in milliseconds since 1970.</summary>
/// <param name="characters">Those of the sequence that belong there.</param>
internal sealed class LetterNumberEntry(IEnumerable<char> characters)
{
    public string Expected { get; } = string.Concat(characters.Order());

    public string Text { get; set; } = "";

    /// <summary>When the pad was shown.</summary>
    public Moment StartTime { get; set; }

    /// <summary>0 until the participant is done.</summary>
    public Moment EndTime { get; set; }

    public double Seconds => (EndTime - StartTime) / 1000;

    public int CorrectSpots => Expected.Zip(Text).Count(spot => spot.First == spot.Second);

    public int WrongSpots => Expected.Zip(Text).Count(spot => spot.First != spot.Second);
}

/// <summary>What the task has found out. The practice doesn't count.</summary>
internal sealed class LetterNumberScore
{
    public const int StartingSequenceLength = 2;

    public int LongestPerfectSequence { get; private set; }

    /// <summary>Of the assessment alone.</summary>
    public int Hits { get; private set; }

    /// <inheritdoc cref="Hits"/>
    public int Misses { get; private set; }

    /// <summary>How long the last sequence was.</summary>
    public int EndingSequenceLength { get; private set; }

    public int ImperfectTrials { get; private set; }

    public int CorrectSpots { get; private set; }

    public int WrongSpots { get; private set; }

    public void Count(LetterNumberTrial trial, bool isAssessment)
    {
        EndingSequenceLength = trial.Sequence.Length;
        if (trial.IsCorrect) LongestPerfectSequence = Math.Max(LongestPerfectSequence, trial.Sequence.Length);
        if (trial.IsImperfect) ImperfectTrials++;
        CorrectSpots += trial.CorrectSpots;
        WrongSpots += trial.WrongSpots;
        if (!isAssessment) return;
        if (trial.IsCorrect) Hits++;
        else Misses++;
    }
}
