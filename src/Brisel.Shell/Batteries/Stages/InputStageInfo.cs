/*
 * Holds a form whose elements each fill one script variable. The elements can be entered by hand
 * or made by HandleUnsatisfiedVariables from what a battery still lacks. UpdateStateVarRectifier
 * then announces the answers as provided, and takes the type of each from what the rectifier knows
 * about the variable. FindFault checks that texts and keys are filled in and that the keys differ.
 */
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A form that asks for the values of script variables.</summary>
[PropertyChoiceTitle("Input")]
[PropertyChoiceInfo("Participants type answers into fields: their age, say, or what they had for breakfast.")]
[FoundBy("questionnaire, form, demographics, age, gender, name, participant ID, open question, free text, comments")]
[StringFieldDisplay("StageLabel", "Stage Label", "Input")]
public sealed class InputStageInfo : GeneralBatteryStageInfo
{
    public InputStageInfo()
    {
    }

    public InputStageInfo(string header, string body)
    {
        HeaderText = header;
        BodyText = body;
        this.BuildPartialPropertyGroup();
    }

    public override string DisplayStageTypeText => "Input";

    [StringFieldDisplay("Header", "Header", "Input")]
    [FieldInfo("The heading that participants read.")]
    public string HeaderText { get; set; } = "";

    [MultiLineStringFieldDisplay("Body", "Body", "")]
    [FieldInfo("More words above the fields.")]
    public string BodyText { get; set; } = "";

    [PropertyGroupList("Elements")]
    [AppendAddition(typeof(InputStageElement))]
    [PropertyGroupInfo("The questions, each with a field for its answer.")]
    public List<InputStageElement> Elements { get; set; } = [];

    /// <summary>
    /// Adds the element and makes the form its parent in one go. An element put straight into the
    /// list doesn't get its parent here.
    /// </summary>
    public void AddElement(InputStageElement element)
    {
        Elements.Add(element);
        element.SetParent(this);
    }

    /// <summary>Asks for everything that a battery reads and nothing in it provides.</summary>
    public void HandleUnsatisfiedVariables(InputRectificationContainer rectifier)
    {
        // The name serves as both question and key, so participants read the bare variable name
        // until someone words the question. A variable of unknown type is asked for as text.
        foreach (var name in rectifier.UnsatisfiedVariables) AddElement(new(name, TypeOf(name, rectifier) ?? typeof(string), name));
    }

    /// <summary>
    /// Also writes to the elements: each ValueType is set anew. The stages that read the answers
    /// must be in the rectifier by then, or the type falls back to string. If "age" is mapped to
    /// int, for example, its element becomes int.
    /// </summary>
    public override void UpdateStateVarRectifier(InputRectificationContainer rectifier)
    {
        foreach (var element in Elements)
        {
            // The type of the variable is up to the stages that read it.
            element.ValueType = TypeOf(element.Key, rectifier) ?? typeof(string);
            rectifier.Provide(new(element.ValueType, element.Key));
        }
        // The form's own condition may read variables too, and these are registered after the
        // answers have been provided.
        StagePrecursor.UpdateStateVarRectifier(rectifier);
    }

    /// <summary>
    /// Two elements with the key "age" leave one distinct key for a count of 2, which is a fault. A
    /// form without elements passes, since there is nothing to fail and 0 equals 0.
    /// </summary>
    public override SettingsFault? FindFault() =>
        Elements.TrueForAll(element => element is { Key.Length: > 0, LabelText.Length: > 0 })
        && Elements.Select(element => element.Key).Distinct().Count() == Elements.Count
            ? null
            : new("Every element needs a text and, as its key, the name of a variable that no other element has.") { LetsRun = true, HoldsForm = true };

    /// <summary>
    /// Null means that the rectifier has no entry for the variable; both callers turn that into
    /// string.
    /// </summary>
    private static Type? TypeOf(string variable, InputRectificationContainer rectifier) =>
        rectifier.TypeMapping.TryGetValue(variable, out var known) ? known.ValueType : null;
}

/// <summary>One value of the form.</summary>
[PropertyGroupTitle("Input Stage Element")]
[PropertyChoiceTitle("Input Value")]
[PropertyChoiceInfo("One question with a field for its answer.")]
public sealed class InputStageElement : CommonPropertyGroup
{
    public InputStageElement()
    {
    }

    /// <summary>
    /// The type given here is provisional, as UpdateStateVarRectifier replaces it with the one that
    /// the rectifier knows.
    /// </summary>
    public InputStageElement(string label, Type type, string key)
    {
        LabelText = label;
        ValueType = type;
        Key = key;
    }

    [PropertyGroupItemTitle("ItemTitle")]
    [FieldInfo("The question that participants read.")]
    public string LabelText { get; set; } = "";

    [StringFieldDisplay("Key", "variable")]
    [VariableName]
    [FieldInfo("The name under which later stages find the answer.")]
    public string Key { get; set; } = "";

    /// <summary>
    /// Has no field in the editor, unlike the question and the key: the code sets it from the
    /// variable's readers.
    /// </summary>
    public Type ValueType { get; set; } = typeof(string);
}
