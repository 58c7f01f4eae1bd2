using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>The settings of the cancellation test.</summary>
[PropertyChoiceTitle("Cancellation Task", "CancellationTask")]
[PropertyChoiceInfo("Participants mark all pictures of one kind in rows of look-alikes, as fast as they can.")]
public sealed class CancellationTaskStageInfo : CancellationResults, IVerifiedGroup
{
    [EnumDropdownDisplay("Stim Set", D2Engine.StimSet.DogsAndMonkeys, nameof(GetStimSet))]
    public D2Engine.StimSet StimSet { get; set; }

    /// <summary>Without them, what follows the introduction or a face is passed over.</summary>
    [BoolDisplay("Enable Instructions", initial: true)]
    public bool EnableInstructions { get; set; }

    [BoolDisplay("Show Score", initial: true)]
    public bool ShowScore { get; set; }

    /// <summary>Of the assessments with dogs or monkeys alone, before they come together.</summary>
    [IntFieldDisplay("Single Block Length", initial: 70, postfix: "s")]
    public int SingleBlockLength { get; set; }

    /// <summary>Of the assessment that is scored, whatever it shows.</summary>
    [IntFieldDisplay("Mixed Block Length", initial: 210, postfix: "s")]
    public int MixedBlockLength { get; set; }

    /// <summary>How often practice comes in the whole test, unless it has to be repeated.</summary>
    [IntFieldDisplay("Practice Block Amount", initial: 1)]
    public int PracticeBlockAmount { get; set; }

    /// <summary>How often the assessment with letters, or with monkeys only, is played.</summary>
    [IntFieldDisplay("Single Block Amount", initial: 1)]
    public int SingleBlockAmount { get; set; }

    /// <summary>How often dogs and monkeys together are played.</summary>
    [IntFieldDisplay("Mixed Block Amount", initial: 1)]
    public int MixedBlockAmount { get; set; }

    [DoubleFieldDisplay("Time Per Row", initial: 6, postfix: "s")]
    public double TimePerRow { get; set; }

    public string? FindFault()
    {
        if (TimePerRow <= 0) return "Nobody can do a row in no time. Give each row some seconds.";
        var shortest = StimSet == D2Engine.StimSet.DogsAndMonkeys ? Math.Min(SingleBlockLength, MixedBlockLength) : MixedBlockLength;
        return shortest > D2Engine.LeastTimeForRow ? null : $"A block of {shortest} s has no row. Make it longer.";
    }

    public static List<ValueNamePair> GetStimSet() =>
    [
        new(D2Engine.StimSet.Letters, "Letters"),
        new(D2Engine.StimSet.DogsAndMonkeys, "Dogs and Monkeys"),
        new(D2Engine.StimSet.MonkeysOnly, "Monkeys Only"),
    ];
}
