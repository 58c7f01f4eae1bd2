/*
 * Defines what the selection panel needs from its task, and the task with its settings. The
 * settings hold times in milliseconds, while the explicit interface members hand them out in
 * seconds. The four button texts are joined into one list in which the position decides the number
 * of the answer. The result comes back through SetOutputStepValue and is kept as AverageResponse.
 */
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>What the custom-selection panel asks of its task.</summary>
public interface ICustomSelectionTask : IResponseCollectionTask
{
    /// <summary>
    /// When this is empty, the panel shows a general question of its own.
    /// </summary>
    string InstructionsText { get; }

    /// <summary>What the answers are called, from the first. One without a name can't be given.</summary>
    IReadOnlyList<string> ButtonTexts { get; }

    /// <summary>What keeps anybody from answering; null when there is an answer to give.</summary>
    static string? FindFault(IReadOnlyList<string> buttonTexts) =>
        buttonTexts.All(text => text.Length == 0) ? "There is nothing to answer: no button has a text." : null;
}

/// <summary>A sound is heard again and again, until the participant has said which of up to four words fits it.</summary>
[PropertyChoiceTitle("Custom Selection Task", "CustomSelectionTask")]
[PropertyChoiceInfo("A sound comes again and again, until the participant has said which of up to four words fits.")]
public sealed class CustomSelectionTask : StimulusPropertyGroup, ITaskConfiguration, ICustomSelectionTask, IVerifiedGroup
{
    [StringFieldDisplay("Instructions", "Instructions", "")]
    [FieldInfo(Explained.SelectionInstructions)]
    public string InstructionsText { get; set; } = "";

    [StringFieldDisplay("Button1Text", "Button 1 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button1Text { get; set; } = "";

    [StringFieldDisplay("Button2Text", "Button 2 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button2Text { get; set; } = "";

    [StringFieldDisplay("Button3Text", "Button 3 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button3Text { get; set; } = "";

    [StringFieldDisplay("Button4Text", "Button 4 Text", "")]
    [FieldInfo(Explained.Answer)]
    public string Button4Text { get; set; } = "";

    [DoubleFieldDisplay("InterTrial Duration", 500, 0, 100000, "ms")]
    [FieldInfo(Explained.TrialPause)]
    public double InterTrialDuration { get; set; }

    [DoubleFieldDisplay("InterStimulus Delay", 250, 0, 100000, "ms")]
    [FieldInfo(Explained.RepetitionPause)]
    public double InterStimulusDelay { get; set; }

    /// <summary>
    /// Stays 0 until SetOutputStepValue is called. No answer has that number, as they count from 1.
    /// </summary>
    [OutputField] public double AverageResponse { get; private set; }
    [DisplayOutputFieldKey, StringFieldDisplay("Average Response")]
    [FieldInfo(Explained.AverageResponse)]
    public string AverageResponseKey { get; set; } = "";

    [AppendSelection(typeof(FixedCollectionAlgorithm), typeof(ExpandingCollectionAlgorithm), typeof(ScriptedCollectionAlgorithm))]
    [OverrideDefaultOrdering(1)]
    public IResponseCollectionAlgorithm Algorithm { get; set; } = null!;

    public bool HasStandards => false;

    public double GuessRate => 0;

    public string LogName => "CustomSelection";

    /// <summary>
    /// The same name has two units: read through the interface, the default of 500 ms is 0.5 s;
    /// read on the class, it is 500.
    /// </summary>
    double IResponseCollectionTask.InterTrialDuration => InterTrialDuration / 1000;

    double IResponseCollectionTask.InterStimulusDuration => InterStimulusDelay / 1000;

    /// <summary>
    /// Built anew at each read, so it follows changes to the texts. Empty ones must stay in:
    /// without them the later texts would move up and their answers get other numbers.
    /// </summary>
    public IReadOnlyList<string> ButtonTexts => [Button1Text, Button2Text, Button3Text, Button4Text];

    public IResponseCollectionAlgorithm GetAlgorithm() => Algorithm;

    /// <summary>
    /// An interface member can't be implemented by a method with a narrower return type, so the
    /// public GetAlgorithm doesn't cover this one. Both give the same object.
    /// </summary>
    IAlgorithm ITaskConfiguration.GetAlgorithm() => Algorithm;

    /// <summary>
    /// One text out of four is enough to pass. A single space counts as a text, since only the
    /// length is looked at.
    /// </summary>
    public SettingsFault? FindFault() => ICustomSelectionTask.FindFault(ButtonTexts);

    public void SetOutputStepValue(double value) => AverageResponse = value;
}
