/*
 * Builds one input for each element of the stage and keeps its value in a script variable.
 * AddInput first sets a starting value, so every variable exists even if nobody touches the form;
 * each change then goes through Enter, which sets the variable and keeps a draft. WriteResults
 * reads the variables back, not the fields. Numbers pass through NumberReader, whose null means
 * that the variable gets 0 and is marked as not measured.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Scripting;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>A form whose values go into variables as soon as they are entered.</summary>
public sealed class InputPanel : StagePage<InputStageInfo>
{
    private static readonly LogRecord<(string Name, JsonObject Values)> Entries = new(
        "BatteryLog", "`Input`: a form was filled in. `NotMeasured` names the variables whose number was left blank or didn't fit, and is 0.")
    {
        { "Name", "The stage's name.", form => form.Name },
        { "Values", "What was entered, by the names of the variables.", form => form.Values },
    };

    private FormKeys keys = null!;
    private Moment startTime;

    protected override void Begin()
    {
        startTime = Epoch.Time;
        AddTexts(StageInfo.HeaderText, StageInfo.BodyText);
        keys = Content.Add(new FormKeys { Then = ContinueButton });
        foreach (var element in StageInfo.Elements) AddInput(element);
        // Must follow the loop, as it looks for the fields that the loop has added.
        if (Content.GetAll<TextField>().Any()) Content.Add<TypingBeside>();
        keys.Begin();
    }

    protected override void WriteResults()
    {
        var values = new JsonObject();
        foreach (var element in StageInfo.Elements) values[element.Key] = JsonValue.Create(ScriptContext.GetRawValue(element.Key));
        // Unmeasured can name variables from elsewhere, so only those of this form are passed on.
        LogManager.GetBatteryLog().Write(
            "Input", startTime, Entries, (StageInfo.DisplayName, values), [.. ScriptContext.Unmeasured.Where(values.ContainsKey)]);
    }

    private void AddInput(InputStageElement element)
    {
        // A variable that a script has declared before keeps its type.
        var type = ScriptContext.VariableExists(element.Key) ? ScriptContext.GetValueType(element.Key) : element.ValueType;
        if (type == typeof(bool))
        {
            // Set and not Enter: a starting value is no entry, and needs no draft.
            Set(element, false);
            keys.Add(Content.Toggle(element.LabelText, changed: on => Enter(element, on), isReading: true));
            return;
        }

        // Characters are read as text, even if they count as numeric.
        var isNumber = BuiltInTypes.IsNumeric(type) && type != typeof(char);
        Func<string, object?> read = isNumber ? BuiltInTypes.DispatchNumber(type, new NumberReader()) : text => text;
        var none = isNumber ? type.GetDefaultValue()! : "";
        // An untouched number starts as not measured, while an empty text counts as an answer.
        Set(element, none, isMeasured: !isNumber);
        var column = Content.Column(element.LabelText, Theme.SmallGap).Stretched();
        column.Reading(element.LabelText);
        var field = column.Field(kind: !isNumber ? TextFieldKind.Plain : type.IsIntegralType() ? TextFieldKind.Integer : TextFieldKind.Decimal);
        var problem = column.Text("", Theme.SmallSize);
        (problem.Tint, problem.Node.Active) = (Theme.Danger, false);
        // Runs at each change. For a byte, 300 gives null but is a number, so the problem shows; a
        // lone minus sign gives null too, yet no problem, as more may follow. Both store 0 as not
        // measured.
        field.Changed += text =>
        {
            var value = read(text);
            // Nothing is cut off until it fits: that would be another number.
            problem.Node.Active = value is null && double.TryParse(text, out _);
            problem.Text = $"This number is too {(text.StartsWith('-') ? "small" : "large")} to be kept.";
            if (problem.Node.Active) field.Node.GetAbove<ScrollView>()?.Show(problem.Node);
            Enter(element, value ?? none, isMeasured: value is not null);
        };
        // A press on the label or beside the field also leads into it.
        column.Add<Touchable>().Clicked += _ => field.TakeFocus();
        keys.Add(field, problem.Node);
    }

    private void Enter(InputStageElement element, object value, bool isMeasured = true)
    {
        Set(element, value, isMeasured);
        KeepDraft();
    }

    /// <param name="isMeasured">False for a number that was left blank or doesn't fit.</param>
    private void Set(InputStageElement element, object value, bool isMeasured = true) =>
        ScriptContext.AddOrSetValue(element.Key, value.GetType(), value, isMeasured);

    /// <summary>Reads the numbers of one type. What isn't one yet, or doesn't fit, is none.</summary>
    private readonly struct NumberReader : INumberAction<Func<string, object?>>
    {
        /// <summary>
        /// IsFinite has to come before KeepsDigits: a text such as 1e999 can be read as infinity,
        /// which BigInteger can't be made from.
        /// </summary>
        public Func<string, object?> Run<T>() where T : struct, INumber<T>, IMinMaxValue<T> =>
            text => T.TryParse(text, null, out var number) && T.IsFinite(number) && KeepsDigits(text, number) ? number : null;

        /// <summary>A real number rounds a long whole one, such as a student's.</summary>
        private static bool KeepsDigits<T>(string text, T number) where T : INumber<T> =>
            !BigInteger.TryParse(text, out var whole) || BigInteger.CreateChecked(number) == whole;
    }
}
