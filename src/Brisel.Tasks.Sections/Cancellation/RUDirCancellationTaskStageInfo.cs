using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the cancellation task in sections.</summary>
[PropertyChoiceTitle("RUDir Cancellation Task", "RUDirCancellationTask")]
[PropertyChoiceInfo("Participants find all pictures of one kind in rows of look-alikes, with demonstration and practice.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Cancellation Task")]
public sealed class RUDirCancellationTaskStageInfo : CancellationResults, IIslandTask
{
    /// <summary>Only the first has pictures, and editors offer no other.</summary>
    public enum StimSetType { DogsAndCats, CatsOnly, CatsLetters }

    public string TaskTitle => "Find the Matching Pets";

    [BoolDisplay("Task Only", initial: false)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("Enable Dog Tutorial", initial: true)]
    public bool EnableDogTutorial { get; set; }

    [BoolDisplay("Enable Dog Practice", initial: true)]
    public bool EnableDogPractice { get; set; }

    [BoolDisplay("Enable Dog Remedial", initial: true)]
    public bool EnableDogRemedial { get; set; }

    [BoolDisplay("Enable Dog Assessment", initial: true)]
    public bool EnableDogAssessment { get; set; }

    [BoolDisplay("Enable Cat Tutorial", initial: true)]
    public bool EnableCatTutorial { get; set; }

    [BoolDisplay("Enable Cat Practice", initial: true)]
    public bool EnableCatPractice { get; set; }

    [BoolDisplay("Enable Cat Remedial", initial: true)]
    public bool EnableCatRemedial { get; set; }

    [BoolDisplay("Enable Cat Assessment", initial: true)]
    public bool EnableCatAssessment { get; set; }

    [BoolDisplay("Enable Mixed Tutorial", initial: true)]
    public bool EnableMixedTutorial { get; set; }

    [BoolDisplay("Enable Mixed Practice", initial: true)]
    public bool EnableMixedPractice { get; set; }

    [BoolDisplay("Enable Mixed Remedial", initial: true)]
    public bool EnableMixedRemedial { get; set; }

    [BoolDisplay("Enable Mixed Assessment", initial: true)]
    public bool EnableMixedAssessment { get; set; }

    [EnumDropdownDisplay("Stim Set", StimSetType.DogsAndCats, nameof(GetStimSet))]
    public StimSetType StimSet { get; set; }

    /// <remarks>Each page has a setting of its own. Stored batteries keep this one, which changes nothing.</remarks>
    [BoolDisplay("Enable Instructions", initial: true)]
    public bool EnableInstructions { get; set; }

    /// <remarks>The task shows no score. Stored batteries keep the setting, which changes nothing.</remarks>
    [BoolDisplay("Show Score", initial: true)]
    public bool ShowScore { get; set; }

    /// <summary>How long rows of dogs alone, or of cats alone, follow each other. With 0, all of them come.</summary>
    [IntFieldDisplay("Single Block Length", initial: 70, minimum: 0, postfix: "s")]
    public int SingleBlockLength { get; set; }

    /// <summary>The same for rows of dogs and cats.</summary>
    [IntFieldDisplay("Mixed Block Length", initial: 210, minimum: 0, postfix: "s")]
    public int MixedBlockLength { get; set; }

    [IntFieldDisplay("Practice Block Amount", initial: 3, minimum: 1)]
    public int PracticeBlockAmount { get; set; }

    /// <summary>With so many imperfect rows a practice has failed.</summary>
    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 2)]
    public int PracticeErrorsForRemedial { get; set; }

    /// <summary>How many rows of dogs, or of cats, make a set. There are ten sets, if time allows.</summary>
    [IntFieldDisplay("Single Block Amount", initial: 10, minimum: 1)]
    public int SingleBlockAmount { get; set; }

    /// <summary>How many rows of dogs and cats make a set.</summary>
    [IntFieldDisplay("Mixed Block Amount", initial: 30, minimum: 1)]
    public int MixedBlockAmount { get; set; }

    /// <summary>How many sets of dogs and cats there are, if time allows.</summary>
    [IntFieldDisplay("Num of Sets Per Block", initial: 10, minimum: 1)]
    public int NumOfSetsPerBlock { get; set; }

    [DoubleFieldDisplay("Time Per Row", initial: 6, minimum: 0, postfix: "s")]
    public double TimePerRow { get; set; }

    [DoubleFieldDisplay("Time Between Rows", initial: 1, minimum: 0, postfix: "s")]
    public double ITITime { get; set; }

    public static List<ValueNamePair> GetStimSet() => [new(StimSetType.DogsAndCats, "Dogs and Cats")];

    public void AddEmblem(Node island) => island.Image(LookAlikes.DogsAndCats[0]).Node.Fill();
}
