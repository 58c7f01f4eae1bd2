using Brisel.Stimuli;
using Brisel.Stimuli.MultiBurst;
using Brisel.Stimuli.Synthesized;
using Quarl.Audio;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

/// <summary>Nothing that a sound is made of may end before the sound does.</summary>
public class DurationTests : HostedTests
{
    private const double Milliseconds = 2500;
    private const int Frames = 110250;

    private const int MostFramesOfClick = 300;

    /// <summary>What is faster to make sounds no shorter.</summary>
    private const int FewTones = 30;

    public static TheoryData<Type> Kinds =>
    [
        .. typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!.GetListAdditionTypes()
            .Where(kind => kind == typeof(MultiBurstStim) || kind == typeof(SequentialClicksStimulus) || DurationOf(kind) is not null),
    ];

    [Theory]
    [MemberData(nameof(Kinds))]
    public void A_sound_lasts_as_long_as_it_is_told_whatever_it_is_made_of(Type kind)
    {
        var stimulus = (StimulusBase)Activator.CreateInstance(kind)!;
        stimulus.BuildPartialPropertyGroup();
        HashSet<Type> known = [.. SetLength(stimulus).Select(choice => choice.GetType())];
        // White noise has no tones that could glide.
        if (kind == typeof(GlideStimulus)) known.Add(typeof(WhiteNoiseCarrierComposition));
        foreach (var choice in Vary(stimulus, known))
        {
            foreach (var carrier in stimulus.GetAll<SpreadCarrier>()) carrier.CarrierCount = FewTones;
            Begin(stimulus);
            var sound = stimulus.ConstructSound().BuildStream(target: true, 0)!;
            // What is set for clicks is the time between them.
            var clicks = kind == typeof(SequentialClicksStimulus) ? 2 * MostFramesOfClick : 0;
            Assert.True(sound.ChannelSamples - Frames >= -1 && sound.ChannelSamples - Frames <= clicks + 1, $"With {choice} it has {sound.ChannelSamples} samples.");
            Assert.True(sound.Cache().Samples.AsSpan()[^(300 * sound.Channels)..].ContainsAnyExcept(0), $"With {choice} it falls silent.");
        }
    }

    [Theory]
    [InlineData(500, false)]
    [InlineData(2000, true)]
    public void The_desk_says_when_a_composition_ends_before_it_is_cut(double cut, bool isTooShort)
    {
        var assessment = New();
        var composition = assessment.StimulusCollection.Add<WaveformCompositionStimulus>("Composition", null, Cut(cut));
        Assert.Equal(isTooShort, composition.GetAll<FrequencyDomainSingle>().Single().FindReservation() is not null);
        var noise = assessment.StimulusCollection.Add<GapDetectionStimulus>("Noise", null, Cut(cut));
        Assert.Null(noise.GetAll<FrequencyDomainSingle>().Single().FindReservation());
    }

    /// <summary>Puts each choice into the stimulus in turn, and the usual one back.</summary>
    private static IEnumerable<string> Vary(IPropertyGroup group, HashSet<Type> known)
    {
        foreach (var property in group.GetPropertyGroupProperties())
        {
            var usual = (IPropertyGroup)property.GetValue(group)!;
            // What sets the length stays.
            if (known.Contains(usual.GetType())) continue;
            foreach (var choice in property.GetSelectionTypes().Where(known.Add))
            {
                var chosen = (IPropertyGroup)PropertyGroupExtensions.Build(choice, group, property);
                chosen.BuildPartialPropertyGroup();
                yield return choice.Name;
                foreach (var inside in Vary(chosen, known)) yield return $"{choice.Name}, {inside}";
            }
            property.SetValue(group, usual);
        }
    }

    /// <summary>Chance draws, and a procedure puts its values on their first steps.</summary>
    private static void Begin(StimulusBase stimulus)
    {
        foreach (var group in stimulus.GetAll<IRandomizer>()) group.Seed(1);
        foreach (var controlled in stimulus.GetAll<IControlled>())
        {
            var template = new FixedPresentationAlgorithm().BuildTemplate(controlled)!;
            template.BuildPartialPropertyGroup();
            template.Initialize();
            template.StepTo(0);
        }
        foreach (var phase in new[] { GenerationPhase.Task, GenerationPhase.Trial, GenerationPhase.Interval }) phase.Begin(stimulus);
    }

    private static IPropertyGroup[] SetLength(StimulusBase stimulus) => stimulus switch
    {
        MultiBurstStim bursts =>
        [
            bursts.Choose<FixedChordCount>(nameof(bursts.ChordCount), count => count.Value = 1),
            bursts.Choose<FixedChordDuration>(nameof(bursts.ChordDuration), duration => duration.Value = Milliseconds),
        ],
        SequentialClicksStimulus clicks =>
            [clicks.Choose<FixedInterClickDelay>(nameof(clicks.InterClickDelay), delay => delay.Value = Milliseconds)],
        _ => [stimulus.Choose<FixedStimulusDuration>(DurationOf(stimulus.GetType())!, duration => duration.Value = Milliseconds)],
    };

    private static string? DurationOf(Type kind) => kind.GetProperties().FirstOrDefault(property => property.PropertyType == typeof(IStimulusDuration))?.Name;
}
