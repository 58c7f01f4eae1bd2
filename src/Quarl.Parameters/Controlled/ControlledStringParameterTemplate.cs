/*
 * Lets a script of the user's supply the texts that a procedure steps through. HasStep and
 * GetValue hand each step number to the script's function for it. Once the run is over,
 * FinalizeParameters turns the step reached into Output, which GetOutput gives to reports. The
 * script has to be prepared with the run's context before the parameterless Initialize calls into
 * it.
 */
using Quarl.Scripting;

namespace Quarl.Parameters;

/// <summary>A script of the user's says which text each step has: the file of a sound, say.</summary>
[PropertyChoiceInfo("How a procedure moves a text: the name of a recording, say.")]
public sealed class ControlledStringParameterTemplate(IControlled controlledParameter)
    : ControlledParameterTemplate(controlledParameter), IStringParameterTemplate, IBescriptedPropertyGroup
{
    /// <summary>
    /// GetValue clamps where CouldStepTo refuses: step 7 gives "Impossible.wav" but doesn't count
    /// as a step. CalculateOutput rounds down, so an estimate of 1.7 gives index 1, "Medium.wav".
    /// </summary>
    public const string DefaultScript = """
        List<string> stimuli = new List<string>()
        {
            "Easy.wav",
            "Medium.wav",
            "Hard.wav",
            "Impossible.wav"
        };

        //Initialize the Property
        void Initialize() { }

        //Determine the value
        string GetValue(int stepNumber)
        {
            return stimuli[Math.Clamp(stepNumber, 0, stimuli.Count - 1)];
        }

        //Determine if the stepNumber would be valid
        bool CouldStepTo(int stepNumber)
        {
            return stepNumber >= 0 && stepNumber < stimuli.Count;
        }

        //Calculate the output
        string CalculateOutput(double stepValue)
        {
            return stimuli[Math.Clamp((int)Math.Floor(stepValue), 0, stimuli.Count - 1)];
        }
        """;

    /// <summary>
    /// The methods below call these functions by their names as plain text, so a changed name or
    /// type has to be altered here, in those calls and in DefaultScript together.
    /// </summary>
    private readonly GroupScript script = new(
        new("Initialize"),
        new("GetValue", typeof(string), new ArgumentData("stepNumber", typeof(int))),
        new("CouldStepTo", typeof(bool), new ArgumentData("stepNumber", typeof(int))),
        new("CalculateOutput", typeof(string), new ArgumentData("stepValue", typeof(double))));

    /// <summary>
    /// Stays empty until FinalizeParameters runs, and also after it where the estimate is NaN.
    /// </summary>
    [OutputField] public string Output { get; private set; } = "";
    [DisplayOutputFieldKey, StringFieldDisplay("Output")]
    [FieldInfo("What the script makes of the step at which the procedure arrived.")]
    public string OutputKey { get; set; } = "";

    [ScriptFieldDisplay("Script", DefaultScript)]
    [FieldInfo("Says which text each step has.")]
    public string Script { get; set; } = "";

    public int InitPriority => 2;

    public void Initialize(GlobalRuntimeContext globalContext) => script.Prepare(Script, globalContext);

    public void UpdateStateVarRectifier(InputRectificationContainer rectifier) => rectifier.Register(script.Parse(Script));

    public override void Initialize() => script.Call("Initialize");

    public override bool HasStep(int stepNumber) => script.Demand<bool>("CouldStepTo", stepNumber);

    public string GetValue(int stepNumber) => script.Demand<string>("GetValue", stepNumber);

    // Without an estimate there is no text that could stand for it.
    public override void FinalizeParameters(double thresholdStepValue) =>
        Output = double.IsNaN(thresholdStepValue) ? "" : script.Ask("CalculateOutput", "", thresholdStepValue);

    public string GetOutput() => Output;
}
