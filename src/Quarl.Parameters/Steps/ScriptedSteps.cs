/*
 * Lets a script of the user's answer what the other step classes compute: whether a step exists,
 * its value, and the threshold at a fractional step. The text goes to the GroupScript through
 * Parse, for the rectifier, and through Prepare, with the global context. After that the members
 * call the script's functions by name. The sealed classes fix the value type and bring a default
 * script that fits it.
 */
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>A script of the user's says which value each step has.</summary>
public abstract class ScriptedSteps<T> : StimulusPropertyGroup, ISimpleStepTemplate<T>, IBescriptedPropertyGroup
    where T : struct
{
    /// <summary>
    /// These are the functions a script is asked for. The names must match the strings in the calls
    /// below, and the types must match what Demand and Ask expect. GetValue returns T, so its type
    /// follows the subclass, while CalculateThreshold is double even for whole-number steps.
    /// </summary>
    private readonly GroupScript script = new(
        new("Initialize"),
        new("GetValue", typeof(T), new ArgumentData("stepNumber", typeof(int))),
        new("CouldStepTo", typeof(bool), new ArgumentData("stepNumber", typeof(int))),
        new("CalculateThreshold", typeof(double), new ArgumentData("stepValue", typeof(double))));

    [DisplayInputField]
    [FieldInfo("Says which value each step has.")]
    public string Script { get; set; } = "";

    public int InitPriority => 2;

    /// <summary>
    /// Hands over the text and the context. The overload without parameters is a separate step that
    /// runs the script's own Initialize function.
    /// </summary>
    public void Initialize(GlobalRuntimeContext globalContext) => script.Prepare(Script, globalContext);

    public void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(script.Parse(Script));

    public void Initialize() => script.Call("Initialize");

    public bool CouldStepTo(int stepNumber) => script.Demand<bool>("CouldStepTo", stepNumber);

    /// <summary>
    /// Nothing is clamped here, so keeping values within limits is up to the script. The default
    /// scripts do so with Math.Clamp.
    /// </summary>
    public T GetValue(int stepNumber) => script.Demand<T>("GetValue", stepNumber);

    // A 0 would look measured.
    public double GetPartialValue(double stepNumber) => script.Ask("CalculateThreshold", double.NaN, stepNumber);
}

[PropertyChoiceTitle("Scripted")]
[PropertyChoiceInfo("A script of yours says which value each step has.")]
[ScriptFieldDisplay("Script", "Script", DefaultScript)]
public sealed class ScriptedDoubleSteps : ScriptedSteps<double>, ISimpleDoubleStepTemplate
{
    /// <summary>
    /// The function names and parameter types repeat the signatures that ScriptedSteps declares, so
    /// change both together. With these constants step 12 is refused by CouldStepTo, as 12 exceeds
    /// 10, while GetValue still answers with 10. CalculateThreshold gets a step number, possibly
    /// fractional, and does not clamp: 3.5 gives 3.5.
    /// </summary>
    public const string DefaultScript = """
        const double baseValue = 0.0;
        const double stepSize = 1.0;
        const double minValue = 0.0;
        const double maxValue = 10.0;

        //Initialize the Property
        void Initialize() { }

        //Determine the value to step to
        double GetValue(int stepNumber)
        {
            return Math.Clamp(baseValue + stepSize * stepNumber, minValue, maxValue);
        }

        //Determine if the stepNumber would be valid
        bool CouldStepTo(int stepNumber)
        {
            double potentialValue = baseValue + stepSize * stepNumber;
            return potentialValue >= minValue && potentialValue <= maxValue;
        }

        //Calculate the end threshold estimate
        double CalculateThreshold(double stepValue)
        {
            return baseValue + stepSize * stepValue;
        }
        """;
}

[PropertyChoiceTitle("Scripted")]
[PropertyChoiceInfo("A script of yours says which value each step has.")]
[ScriptFieldDisplay("Script", "Script", DefaultScript)]
public sealed class ScriptedIntSteps : ScriptedSteps<int>, ISimpleIntStepTemplate
{
    /// <summary>
    /// The same rules in whole numbers. Only CalculateThreshold takes and returns double, so that a
    /// threshold between two steps, such as 3.5, is not cut to a whole value.
    /// </summary>
    public const string DefaultScript = """
        const int baseValue = 0;
        const int stepSize = 1;
        const int minValue = 0;
        const int maxValue = 10;

        //Initialize the Property
        void Initialize() { }

        //Determine the value to step to
        int GetValue(int stepNumber)
        {
            return Math.Clamp(baseValue + stepSize * stepNumber, minValue, maxValue);
        }

        //Determine if the stepNumber would be valid
        bool CouldStepTo(int stepNumber)
        {
            int potentialValue = baseValue + stepSize * stepNumber;
            return potentialValue >= minValue && potentialValue <= maxValue;
        }

        //Calculate the end threshold estimate
        double CalculateThreshold(double stepValue)
        {
            return baseValue + stepSize * stepValue;
        }
        """;
}
