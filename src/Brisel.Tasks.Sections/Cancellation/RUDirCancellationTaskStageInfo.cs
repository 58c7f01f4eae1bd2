/*
 * Holds what editors can set for the cancellation task, and tells them which amounts matter at the
 * moment. RUDirCancellationPanel reads the values through StageInfo when it creates its blocks and
 * plays their rows. The usual values stand in the display attributes as initial, not in property
 * initializers, so a change of default belongs there. Uses must follow the panel: when the panel
 * reads an amount under other conditions, its case there has to change too.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the cancellation task in sections.</summary>
[PropertyChoiceTitle("RUDir Cancellation Task", "RUDirCancellationTask")]
[PropertyChoiceInfo("Participants find all pictures of one kind in rows of look-alikes, with demonstration and practice.")]
[FoundBy("visual search, sustained attention, selective attention, concentration, processing speed")]
[StringFieldDisplay("StageLabel", "Stage Label", "Cancellation Task")]
public sealed class RUDirCancellationTaskStageInfo : CancellationResults, IIslandTask, ISwitchedGroup
{
    /// <summary>Only the first has pictures, and editors offer no other.</summary>
    public enum StimSetType { DogsAndCats, CatsOnly, CatsLetters }

    public string TaskTitle => "Find your pets";

    /// <summary>
    /// The panel also gives the mixed assessment SingleBlockLength instead of MixedBlockLength when
    /// this is on.
    /// </summary>
    [BoolDisplay("Task Only", initial: false)]
    [FieldInfo(Explained.TaskOnly)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("Enable Dog Tutorial", initial: true)]
    [FieldInfo("Somebody shows how it is done with dogs alone.")]
    public bool EnableDogTutorial { get; set; }

    /// <summary>
    /// The first row of this practice has one target. The practices with cats and with both have no
    /// such row.
    /// </summary>
    [BoolDisplay("Enable Dog Practice", initial: true)]
    [FieldInfo("There is a practice with dogs alone.")]
    public bool EnableDogPractice { get; set; }

    /// <summary>
    /// The remedial has PracticeBlockAmount rows too, with patterns drawn anew.
    /// </summary>
    [BoolDisplay("Enable Dog Remedial", initial: true)]
    [FieldInfo("Who fails the practice with dogs alone gets another one.")]
    public bool EnableDogRemedial { get; set; }

    [BoolDisplay("Enable Dog Assessment", initial: true)]
    [FieldInfo("There is an assessment with dogs alone.")]
    public bool EnableDogAssessment { get; set; }

    [BoolDisplay("Enable Cat Tutorial", initial: true)]
    [FieldInfo("Somebody shows how it is done with cats alone.")]
    public bool EnableCatTutorial { get; set; }

    [BoolDisplay("Enable Cat Practice", initial: true)]
    [FieldInfo("There is a practice with cats alone.")]
    public bool EnableCatPractice { get; set; }

    [BoolDisplay("Enable Cat Remedial", initial: true)]
    [FieldInfo("Who fails the practice with cats alone gets another one.")]
    public bool EnableCatRemedial { get; set; }

    [BoolDisplay("Enable Cat Assessment", initial: true)]
    [FieldInfo("There is an assessment with cats alone.")]
    public bool EnableCatAssessment { get; set; }

    [BoolDisplay("Enable Mixed Tutorial", initial: true)]
    [FieldInfo("Somebody shows how it is done with dogs and cats together.")]
    public bool EnableMixedTutorial { get; set; }

    [BoolDisplay("Enable Mixed Practice", initial: true)]
    [FieldInfo("There is a practice with dogs and cats together.")]
    public bool EnableMixedPractice { get; set; }

    [BoolDisplay("Enable Mixed Remedial", initial: true)]
    [FieldInfo("Who fails the practice with dogs and cats together gets another one.")]
    public bool EnableMixedRemedial { get; set; }

    [BoolDisplay("Enable Mixed Assessment", initial: true)]
    [FieldInfo("There is an assessment with dogs and cats together.")]
    public bool EnableMixedAssessment { get; set; }

    /// <summary>
    /// No picture depends on it, but the panel writes the value into the summary of the log, so it
    /// has to stay readable there.
    /// </summary>
    [EnumDropdownDisplay("Stim Set", StimSetType.DogsAndCats, nameof(GetStimSet))]
    [NoEffect("there is only one choice.")]
    public StimSetType StimSet { get; set; }

    /// <remarks>Each page has a setting of its own. Stored batteries keep this one, which changes nothing.</remarks>
    [BoolDisplay("Enable Instructions", initial: true)]
    [NoEffect("the switches above decide which pages come.")]
    public bool EnableInstructions { get; set; }

    /// <remarks>The task shows no score. Stored batteries keep the setting, which changes nothing.</remarks>
    [BoolDisplay("Show Score", initial: true)]
    [NoEffect("this task shows no score.")]
    public bool ShowScore { get; set; }

    /// <summary>
    /// The pauses between rows count as well, because the countdown starts before them. At 1 s
    /// pause and 6 s per row, somebody who always runs out of time sees about ten rows in 70 s.
    /// </summary>
    [IntFieldDisplay("Single Block Length", initial: 70, minimum: 0, postfix: "s")]
    [FieldInfo("How long rows come with dogs alone, then with cats alone, and in \"Task Only\". 0: until all were shown. Usually 70 s.")]
    public int SingleBlockLength { get; set; }

    /// <summary>
    /// Not read when TaskOnly is on.
    /// </summary>
    [IntFieldDisplay("Mixed Block Length", initial: 210, minimum: 0, postfix: "s")]
    [FieldInfo("How long rows come with dogs and cats together. 0: until all were shown. Usually 210 s.")]
    public int MixedBlockLength { get; set; }

    /// <summary>
    /// For dogs, the row with one target is among them: 3 means that one and 2 more. The minimum of
    /// 1 keeps the rest from becoming negative.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Practice Block Amount", initial: 3, minimum: 1)]
    [FieldInfo("How many rows a practice has. Usually 3.")]
    public int PracticeBlockAmount { get; set; }

    /// <summary>
    /// Compared with the rows that weren't perfect, so a row with three wrong taps still counts
    /// once.
    /// </summary>
    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 2)]
    [FieldInfo("With so many rows that have a mistake, the practice has failed. Usually 2.")]
    public int PracticeErrorsForRemedial { get; set; }

    /// <summary>
    /// Multiplied by the panel's constant of ten sets: 10 gives up to 100 rows for dogs and as many
    /// for cats.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Single Block Amount", initial: 10, minimum: 1)]
    [FieldInfo("Rows in a set with dogs or with cats. There are ten sets, if time allows. Usually 10.")]
    public int SingleBlockAmount { get; set; }

    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Mixed Block Amount", initial: 30, minimum: 1)]
    [FieldInfo("Rows in a set with dogs and cats together. Usually 30.")]
    public int MixedBlockAmount { get; set; }

    /// <summary>
    /// Multiplied by MixedBlockAmount: 10 sets of 30 give up to 300 rows.
    /// </summary>
    [RunsWith(atMost: Doable.Trials)]
    [IntFieldDisplay("Num of Sets Per Block", initial: 10, minimum: 1)]
    [FieldInfo("How many sets with dogs and cats together there are, if time allows. Usually 10.")]
    public int NumOfSetsPerBlock { get; set; }

    /// <summary>
    /// Holds for assessments only, as practice rows wait without limit.
    /// </summary>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Time Per Row", initial: 6, minimum: 0, postfix: "s")]
    [FieldInfo("After this time the next row comes, done or not. Usually 6 s.")]
    public double TimePerRow { get; set; }

    /// <summary>
    /// Comes before the first row too, and is no part of TimePerRow, which begins with the row.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Time Between Rows", initial: 1, minimum: 0, postfix: "s")]
    [FieldInfo("The pause before each row. Usually 1 s.")]
    public double ITITime { get; set; }

    /// <summary>
    /// With TaskOnly, the amounts for practice and single pets don't matter, whatever their
    /// switches say, but those of the mixed block do, even if EnableMixedAssessment is off.
    /// Settings without a case count as used.
    /// </summary>
    public bool Uses(string setting) => setting switch
    {
        nameof(PracticeBlockAmount) => !TaskOnly && (EnableDogPractice || EnableCatPractice || EnableMixedPractice),
        nameof(SingleBlockAmount) => !TaskOnly && (EnableDogAssessment || EnableCatAssessment),
        nameof(MixedBlockAmount) or nameof(NumOfSetsPerBlock) => TaskOnly || EnableMixedAssessment,
        _ => true,
    };

    /// <summary>
    /// The attribute on StimSet refers to this method by name. Only values listed here can be
    /// chosen, though the enum has more.
    /// </summary>
    public static List<ValueNamePair> GetStimSet() => [new(StimSetType.DogsAndCats, "Dogs and Cats")];

    /// <summary>
    /// Picture 0 is the dog that has to be found.
    /// </summary>
    public void AddEmblem(Node island) => island.Image(LookAlikes.DogsAndCats[0]).Node.Fill();
}
