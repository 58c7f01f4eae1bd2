/*
 * Holds the settings of the Corsi task, which `RUDirCorsiPanel` reads through `StageInfo` while it
 * builds its sections and plays the sequences. The attributes give each setting its label, its
 * initial value and its limits. `Algorithm` and `Sequence` are choices between types: one decides
 * how long the sequences are and when the assessment ends, the other where the sequences come
 * from. Settings marked `NoEffect` are kept for stored batteries, so removing or renaming one
 * touches stored data.
 */
using Brisel.Shell;
using Brisel.Tasks.Cognitive;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the Corsi task in sections. Of its ten times only two do anything; stored batteries keep the others.</summary>
[PropertyChoiceTitle("RUDir Corsi Task", "RUDirCorsiTask")]
[PropertyChoiceInfo("Aliens look out of their holes one after another. Participants press the holes in the same order.")]
[FoundBy("visuospatial memory, short-term memory, working memory, span, places")]
public sealed class RUDirCorsiTaskStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => IsComplex ? "Complex Alien Order" : "Alien Order";

    [BoolDisplay("Task Only", initial: false)]
    [FieldInfo(Explained.TaskOnly)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("EnableTutorial", initial: true)]
    [FieldInfo(Explained.Tutorial)]
    public bool EnableTutorial { get; set; }

    [BoolDisplay("EnablePractice", initial: true)]
    [FieldInfo(Explained.Practice)]
    public bool EnablePractice { get; set; }

    /// <summary>
    /// The remedial section plays the same two-step routine as practice, `Practice` in the panel,
    /// under another title.
    /// </summary>
    [BoolDisplay("EnableRemedial", initial: true)]
    [FieldInfo(Explained.Remedial)]
    public bool EnableRemedial { get; set; }

    /// <summary>How long the sequences of the assessment are.</summary>
    [PropertyGroupTitle("Adaptive Difficulty Algorithm")]
    [PropertyGroupInfo("How the sequences grow with the answers.")]
    [AppendSelection(typeof(CorsiLivesAlgorithm), typeof(CorsiStandardAlgorithm), typeof(CorsiFixedAlgorithm))]
    public ISpanProcedure Algorithm { get; set; } = null!;

    /// <summary>
    /// Besides the questions, this switches the title, the example, the second round of the
    /// demonstration, the text before the assessment and the log records.
    /// </summary>
    [BoolDisplay("Is Complex", initial: false)]
    [FieldInfo("On: a question comes after each alien, so that nobody can repeat the places to themselves.")]
    public bool IsComplex { get; set; }

    [PropertyGroupTitle("Sequence Type")]
    [AppendSelection(typeof(DefaultSequences), typeof(CustomSequences))]
    public ISequencesType Sequence { get; set; } = null!;

    [DoubleFieldDisplay("Wait Above Time", initial: 1, minimum: 0, postfix: "s")]
    [NoEffect]
    public double WaitAboveTime { get; set; }

    [DoubleFieldDisplay("ITI Delay", initial: 1, minimum: 0, postfix: "s")]
    [NoEffect]
    public double ITIDelay { get; set; }

    /// <summary>
    /// Runs from the moment all aliens are up. Taps in the right order still count as wrong if the
    /// answer isn't sent within it.
    /// </summary>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Selection Time", initial: 10, minimum: 0, postfix: "s")]
    [FieldInfo("After this time a sequence is over, tapped or not. Usually 10 s.")]
    public double SelectionTime { get; set; }

    [DoubleFieldDisplay("Demo Start Delay", initial: 1, minimum: 0, postfix: "s")]
    [NoEffect]
    public double DemoStartDelay { get; set; }

    /// <summary>
    /// Also follows the last alien of a sequence, and holds in the demonstration too. In the
    /// complex task the question comes after this pause, not in its place.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Between Cue Delay", initial: 0.5, minimum: 0, postfix: "s")]
    [FieldInfo("The pause after each alien. Usually 0.5 s.")]
    public double BetweenCueDelay { get; set; }

    [DoubleFieldDisplay("End Demo Delay", initial: 1, minimum: 0, postfix: "s")]
    [NoEffect]
    public double EndDemoDelay { get; set; }

    /// <summary>
    /// The face after a practice answer is shown for the panel's constant `FeedbackTime`, 0.5 s,
    /// instead.
    /// </summary>
    [DoubleFieldDisplay("Feedback Duration", initial: 1.5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double FeedbackDuration { get; set; }

    /// <summary>
    /// Questions get the panel's constant `SignalTime`, 10 s, whatever is set here.
    /// </summary>
    [DoubleFieldDisplay("Distractor Time Limit", initial: 5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double DistractorTimeLimit { get; set; }

    [DoubleFieldDisplay("DefaultInstructionsTime", initial: 5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double DefaultInstructionsTime { get; set; }

    [DoubleFieldDisplay("Long Instructions Bonus Time", initial: 5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double LongInstructionsBonusTime { get; set; }

    /// <remarks>Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting.</remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    [NoEffect(Explained.UsingRemedial)]
    public bool UsingRemedial { get; set; }

    /// <summary>
    /// Compared with sequences, not taps: a practice sequence with three wrong taps adds one error.
    /// </summary>
    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 1)]
    [FieldInfo(Explained.OneErrorForRemedial)]
    public int PracticeErrorsForRemedial { get; set; }

    /// <summary>
    /// Not yellow, unlike the aliens in the holes.
    /// </summary>
    public void AddEmblem(Node island) => Alien.Add(island, isYellow: false).Fill();
}
