/*
 * Turns a typed list of values into steps, where step n is entry n, counted from 0. Initialize
 * parses the text into the values array, which CouldStepTo, GetValue and GetPartialValue then
 * read, so it must run before them and again after the text changes. FindFault works on the text
 * alone and needs no Initialize. The two sealed classes only fix the number type and the display
 * texts.
 */
using System.Numerics;
using Quarl.Mathematics;

namespace Quarl.Parameters;

/// <summary>Step n has the n-th value of a list.</summary>
public abstract class SimpleListSteps<T> : StimulusPropertyGroup, ISimpleStepTemplate<T>, IVerifiedGroup
    where T : struct, INumber<T>
{
    /// <summary>
    /// The comma must stay first, because FindDecimalComma skips it with Separators[1..] to split
    /// at white space alone.
    /// </summary>
    private static readonly char[] Separators = [',', ' ', '\n', '\r'];
    private T[] values = [];

    [DisplayInputField]
    [FieldInfo("The value of each step from easy to hard, with commas.")]
    public string ValueList { get; set; } = "";
    [DisplayInputFieldKey] public string ValueListKey { get; set; } = "";

    private string[] Entries => ValueList.Split(Separators, StringSplitOptions.RemoveEmptyEntries);

    public void Initialize() => values = Array.ConvertAll(Entries, value => T.Parse(value, null));

    public SettingsFault? FindFault()
    {
        if (FindUnreadable() is { } fault) return fault;
        // Reached only when each entry parses: "62,5 61,5" would run as the four steps 62, 5, 61
        // and 5, so this fault sets LetsRun.
        return FindDecimalComma() is { } number
            ? new($"A comma stands between two steps, so \"{number}\" is two of them. If you mean {number.Replace(',', '.')}, write a point.") { LetsRun = true }
            : null;
    }

    public bool CouldStepTo(int stepNumber) => 0 <= stepNumber && stepNumber < values.Length;

    /// <summary>
    /// Steps outside the list get its nearest end: with three values, step 7 gives the third and
    /// step -2 the first.
    /// </summary>
    public T GetValue(int stepNumber) => values[GeneralMath.Clamp(stepNumber, 0, values.Length - 1)];

    /// <summary>The value of the nearest step: between two entries of a list lies nothing.</summary>
    public double GetPartialValue(double stepNumber) =>
        double.IsNaN(stepNumber) ? stepNumber
        : double.CreateChecked(GetValue(int.CreateSaturating(Math.Round(stepNumber))));

    private string? FindUnreadable() =>
        Entries.Length == 0 ? "A list of steps needs at least one value."
        : Array.Find(Entries, entry => !T.TryParse(entry, null, out _)) is { } unreadable
            ? $"\"{unreadable}\" is no value for a step. Numbers stand with commas or spaces between them."
        : null;

    /// <summary>The first of several numbers that are written like "62,5 61,5"; null where commas separate the values.</summary>
    private string? FindDecimalComma()
    {
        var numbers = ValueList.Split(Separators[1..], StringSplitOptions.RemoveEmptyEntries);
        // A lone "1,2" may well be two steps, so one piece is not enough. "1, 2, 3" does not count
        // either, as its piece "1," ends in a comma.
        return numbers.Length > 1 && Array.TrueForAll(numbers, IsDecimal) ? numbers[0] : null;

        static bool IsDecimal(string text) =>
            text.Trim(',') == text && text.Count(sign => sign == ',') == 1 && T.TryParse(text.Replace(',', '.'), null, out _);
    }
}

[PropertyChoiceTitle("List")]
[PropertyChoiceInfo("You list the values, and the threshold is one of them.")]
[StringFieldDisplay("ValueList", "Values", "1.0, 2.0, 3.0")]
public sealed class SimpleDoubleListSteps : SimpleListSteps<double>, ISimpleDoubleStepTemplate;

[PropertyChoiceTitle("List")]
[PropertyChoiceInfo("You list the values, and the threshold is one of them.")]
[StringFieldDisplay("ValueList", "Values", "1, 2, 3")]
public sealed class SimpleIntListSteps : SimpleListSteps<int>, ISimpleIntStepTemplate;
