/*
 * Holds the settings of one matrix stage, which MatrixReasoningPanel reads as it runs: whether the
 * tutorial is shown, how many errors its first practice allows, whether the last page has the
 * score, and which form is used. The attributes give each setting its label and starting value for
 * the editor.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the matrix task.</summary>
[PropertyChoiceTitle("Cognitive: Matrix Reasoning", "MatrixReasoning")]
[PropertyChoiceInfo("A pattern lacks a piece. Participants find the one that belongs there.")]
[FoundBy("fluid intelligence, IQ, nonverbal, logic, problem solving")]
[StringFieldDisplay("StageLabel", "Stage Label", "Matrix Reasoning")]
public sealed class MatrixReasoningStageInfo : GeneralBatteryStageInfo
{
    /// <summary>
    /// The panel's TaskName spells the same name with colour tags, so a new name has to go into
    /// both.
    /// </summary>
    public override string DisplayStageTypeText => "Ostrel";

    [BoolDisplay("Show Tutorial", initial: true)]
    [FieldInfo("Examples and a practice come before the test.")]
    public bool ShowTutorial { get; set; }

    [DisplayInputFieldKey] public string ShowTutorialKey { get; set; } = "";

    /// <summary>
    /// The panel tests for more errors than this, so at 0 a single one brings the second practice.
    /// </summary>
    [IntFieldDisplay("Tutorial Allowed Errors", initial: 3, minimum: 0)]
    [FieldInfo("Who makes more mistakes than this in the practice gets another one. Usually 3.")]
    public int TutorialAllowedErrors { get; set; }

    [DisplayInputFieldKey] public string TutorialAllowedErrorsKey { get; set; } = "";

    /// <summary>
    /// Changes the last page alone; the counts go to the battery's log either way.
    /// </summary>
    [BoolDisplay("ShowScore", "Show Ending Score", initial: false)]
    [FieldInfo("The last page tells how many answers were right.")]
    public bool ShowEndingScore { get; set; }

    [DisplayInputFieldKey] public string ShowEndingScoreKey { get; set; } = "";

    /// <summary>
    /// The number is the position in the panel's Forms, which is why Problem Set D is 3 and not 2.
    /// </summary>
    [EnumDropdownDisplay("Form Number", 0, nameof(GetProblemSet))]
    [FieldInfo("Which set of problems is used. Take another set for people who are tested again.")]
    public int FormNumber { get; set; }

    [DisplayInputFieldKey] public string FormNumberKey { get; set; } = "";

    /// <remarks>Form C is kept for batteries that name it in their files or by a variable.</remarks>
    public static List<ValueNamePair> GetProblemSet() => [new(0, "Problem Set A"), new(1, "Problem Set B"), new(3, "Problem Set D")];

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.MatrixReasoning);
}
