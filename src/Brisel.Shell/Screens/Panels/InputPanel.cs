using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Shell;

/// <summary>A form whose values go into variables as soon as they are entered.</summary>
public sealed class InputPanel : StagePage<InputStageInfo>
{
    /// <summary>As many digits as any whole number may have.</summary>
    private const int MostDigits = 9;

    private static readonly LogRecord<(string Name, JsonObject Values)> Entries = new(
        "BatteryLog", "`Input`: a form was filled in. `NotMeasured` names the variables whose number was left blank, and is 0.")
    {
        { "Name", "The stage's name.", form => form.Name },
        { "Values", "What was entered, by the names of the variables.", form => form.Values },
    };

    private readonly List<TextField> fields = [];
    private Moment startTime;

    protected override void Begin()
    {
        startTime = Epoch.Time;
        AddTexts(StageInfo.HeaderText, StageInfo.BodyText);
        foreach (var element in StageInfo.Elements) AddInput(element);
        if (fields.Count == 0) return;
        Content.Add<TypingBeside>();
        fields[0].TakeFocus();
    }

    protected override void WriteResults()
    {
        var values = new JsonObject();
        foreach (var element in StageInfo.Elements) values[element.Key] = JsonValue.Create(ScriptContext.GetRawValue(element.Key));
        LogManager.GetBatteryLog().Write(
            "Input", startTime, Entries, (StageInfo.DisplayName, values), [.. ScriptContext.Unmeasured.Where(values.ContainsKey)]);
    }

    private void AddInput(InputStageElement element)
    {
        // A variable that a script has declared before keeps its type.
        var type = ScriptContext.VariableExists(element.Key) ? ScriptContext.GetValueType(element.Key) : element.ValueType;
        if (type == typeof(bool))
        {
            Set(element, false);
            Content.Toggle(element.LabelText, changed: on => Enter(element, on));
            return;
        }

        var (kind, read) = Reader(type);
        Set(element, read(""), isMeasured: kind == TextFieldKind.Plain);
        var column = Content.Column(element.LabelText, Theme.SmallGap).Stretched();
        column.Reading(element.LabelText);
        var field = column.Field(kind: kind);
        if (kind == TextFieldKind.Integer) field.Longest = MostDigits;
        field.Changed += text => Enter(element, read(text), isMeasured: kind == TextFieldKind.Plain || double.TryParse(text, out _));
        column.Add<Touchable>().Clicked += _ => field.TakeFocus();
        var place = fields.Count;
        field.Confirmed += () =>
        {
            if (place + 1 < fields.Count) fields[place + 1].TakeFocus();
            else GoOn();
        };
        fields.Add(field);
    }

    private void Enter(InputStageElement element, object value, bool isMeasured = true)
    {
        Set(element, value, isMeasured);
        KeepDraft();
    }

    /// <param name="isMeasured">False for a number that was left blank.</param>
    private void Set(InputStageElement element, object value, bool isMeasured = true) =>
        ScriptContext.AddOrSetValue(element.Key, value.GetType(), value, isMeasured);

    /// <summary>The kind of field for a type, and the value of its text. What isn't a number yet counts as 0.</summary>
    private static (TextFieldKind Kind, Func<string, object> Read) Reader(Type type) =>
        type == typeof(int) ? (TextFieldKind.Integer, text => int.TryParse(text, out var number) ? number : 0)
        : type == typeof(double) ? (TextFieldKind.Decimal, text => double.TryParse(text, out var number) ? number : 0.0)
        : (TextFieldKind.Plain, text => text);
}
