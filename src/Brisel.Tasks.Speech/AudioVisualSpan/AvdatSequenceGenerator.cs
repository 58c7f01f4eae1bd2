using Quarl.Mathematics;

namespace Brisel.Tasks.Speech;

/// <summary>
/// The order of a length's trials. Neither what is heard nor what is seen is asked for more than three times in a row, and no kind of
/// trial comes more than twice; where the numbers don't allow that, more often.
/// </summary>
public sealed class AvdatSequenceGenerator : ElementTypeSequenceGenerator
{
    private const int LimitedAttempts = 4;

    public static readonly IReadOnlyList<AvdatTrialKind> Kinds =
    [
        new(AvdatStimulusType.Auditory, IsCued: false), new(AvdatStimulusType.Auditory, IsCued: true),
        new(AvdatStimulusType.Visual, IsCued: false), new(AvdatStimulusType.Visual, IsCued: true),
    ];

    private AvdatSequenceGenerator(int[] counts) : base(counts)
    {
    }

    public static IReadOnlyList<AvdatTrialKind> Generate(IAvdatModalityType modality) =>
        [.. new AvdatSequenceGenerator([.. Kinds.Select(modality.CountTrials)]).GenerateFullList()!.Select(type => Kinds[type])];

    protected override bool InitializeAttempt(int attemptNumber)
    {
        base.InitializeAttempt(attemptNumber);
        if (attemptNumber >= LimitedAttempts) return true;
        LimitRuns(3 + attemptNumber, type => Kinds[type].StimulusType);
        LimitRuns(2 + attemptNumber, type => type);
        return true;
    }
}
