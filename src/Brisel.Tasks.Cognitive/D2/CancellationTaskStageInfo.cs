/*
 * Holds what can be set for the cancellation test and refuses blocks too short for a single row.
 * The attributes carry titles, starting values and help texts; D2Panel reads the values while it
 * plays, and D2Log writes them down with the results. The check uses D2Panel.LeastTimeForRow, the
 * same limit that decides in the game whether another row begins, so the two can't drift apart.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the cancellation test.</summary>
[PropertyChoiceTitle("Cancellation Task", "CancellationTask")]
[PropertyChoiceInfo("Participants mark all pictures of one kind in rows of look-alikes, as fast as they can.")]
[FoundBy("visual search, sustained attention, selective attention, concentration, processing speed")]
public sealed class CancellationTaskStageInfo : CancellationResults
{
    [EnumDropdownDisplay("Stim Set", D2Panel.StimSet.DogsAndMonkeys, nameof(GetStimSet))]
    [FieldInfo("What stands in the rows. With dogs and monkeys, each is played by itself before they come together.")]
    public D2Panel.StimSet StimSet { get; set; }

    [BoolDisplay("Enable Instructions", initial: true)]
    [FieldInfo("On: pages explain the task. Off: most of them are left out, for people who know it already.")]
    public bool EnableInstructions { get; set; }

    [BoolDisplay("Show Score", initial: true)]
    [FieldInfo("At the end participants read how many rows they had without a mistake.")]
    public bool ShowScore { get; set; }

    [IntFieldDisplay("Single Block Length", initial: 70, postfix: "s")]
    [FieldInfo("How long the games with dogs alone and monkeys alone take, before the mixed one. Usually 70 s.")]
    public int SingleBlockLength { get; set; }

    [IntFieldDisplay("Mixed Block Length", initial: 210, postfix: "s")]
    [FieldInfo("How long the game takes that is scored, whatever pictures it shows. Usually 210 s.")]
    public int MixedBlockLength { get; set; }

    [IntFieldDisplay("Practice Block Amount", initial: 1)]
    [FieldInfo("How often practice comes. With dogs and monkeys, 0 leaves out only the dogs' practice; 1 practises each game once. Usually 1.")]
    public int PracticeBlockAmount { get; set; }

    /// <summary>
    /// D2Panel reads this unless dogs and monkeys are chosen. With 0 or less the test still comes
    /// once, since its first round is played before any are counted.
    /// </summary>
    [IntFieldDisplay("Single Block Amount", initial: 1)]
    [FieldInfo("How often the scored game comes with letters or with monkeys only. Usually 1.")]
    public int SingleBlockAmount { get; set; }

    [IntFieldDisplay("Mixed Block Amount", initial: 1)]
    [FieldInfo("How often the whole game comes with dogs and monkeys. Usually 1.")]
    public int MixedBlockAmount { get; set; }

    [RunsWith(atLeast: Doable.Reaction, atMost: Doable.Seconds)]
    [DoubleFieldDisplay("Time Per Row", initial: 6, postfix: "s")]
    [FieldInfo("After this time the next row comes, done or not. Usually 6 s.")]
    public double TimePerRow { get; set; }

    /// <summary>
    /// Gives the first fault, or null if there is none. The single length is checked only with dogs
    /// and monkeys; the mixed length always, because the scored game uses it with each set.
    /// </summary>
    public override SettingsFault? FindFault() =>
        (StimSet == D2Panel.StimSet.DogsAndMonkeys ? FindFault("Single Block Length", SingleBlockLength) : null)
        ?? FindFault("Mixed Block Length", MixedBlockLength);

    public static List<ValueNamePair> GetStimSet() =>
    [
        new(D2Panel.StimSet.Letters, "Letters"),
        new(D2Panel.StimSet.DogsAndMonkeys, "Dogs and Monkeys"),
        new(D2Panel.StimSet.MonkeysOnly, "Monkeys Only"),
    ];

    /// <summary>
    /// The limit itself is refused: a block of 1 s never has more than 1 s left, so D2Panel would
    /// begin no row. The least whole number that passes is 2.
    /// </summary>
    private static string? FindFault(string title, int seconds) =>
        seconds > D2Panel.LeastTimeForRow ? null : $"{title} is {seconds} s. A block must have time for a row: more than {D2Panel.LeastTimeForRow} s.";
}
