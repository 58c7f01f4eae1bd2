using Brisel.Stimuli;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

/// <summary>The level asked for against the level heard.</summary>
public class LevelTests : HostedTests
{
    public static TheoryData<Type> Stimuli =>
        [.. typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!.GetListAdditionTypes()];

    /// <summary>Each choice that the stimulus offers in turn, with the others as they are at first.</summary>
    [Theory, MemberData(nameof(Stimuli))]
    public void Every_stimulus_comes_at_its_level_whatever_it_is_made_of(Type kind)
    {
        var assessment = New();
        var collection = assessment.StimulusCollection;
        var stimulus = (StimulusBase)PropertyGroupExtensions.Build(kind, "Sound", collection, collection.Stimuli);
        var wrong = new List<string>();
        HearAll(stimulus, kind.Name);
        Assert.Equal("", string.Join("\n", wrong));

        void HearAll(IPropertyGroup group, string name)
        {
            foreach (var property in group.GetPropertyGroupProperties())
            {
                if (property.PropertyType == typeof(TransformCollection)) continue;
                var usual = property.GetValue(group);
                foreach (var type in property.GetSelectionTypes())
                {
                    var choice = PropertyGroupExtensions.Build(type, group, property);
                    choice.BuildPartialPropertyGroup();
                    Hear($"{name}.{type.Name}");
                    HearAll(choice, $"{name}.{type.Name}");
                }

                property.SetValue(group, usual);
            }
        }

        void Hear(string name)
        {
            var run = assessment.Clone();
            foreach (var noise in run.GetAll<SpreadCarrier>()) noise.CarrierCount = 100;
            foreach (var template in run.Templates)
            {
                template.Initialize();
                template.StepTo(0);
            }

            var sounding = run.StimulusCollection.Stimuli[0];
            run.StimulusCollection.ConstructSound(); // hands out the generators
            var endless = sounding.ConstructSound().BuildStream(true, 0)!.ChannelSamples == IQuarlStream.Endless;
            if (endless) sounding.TransformCollection.Add(Cut(500));
            sounding.TransformCollection.Add(Level(60));
            var sound = run.Play();
            var (left, right) = (sound.LevelAt(AudioChannel.Left), sound.LevelAt(AudioChannel.Right));
            if (Math.Abs(left - 60) > 0.5 || Math.Abs(right - 60) > 0.5) wrong.Add($"{name}: {left:0.0} and {right:0.0} dB");
        }
    }

    /// <summary>Sixteen waves of which every harmonic is in step with others, or that all rest on a constant.</summary>
    [Theory]
    [InlineData(1, -1)]
    [InlineData(1, 0)]
    public void Waves_that_go_together_come_at_their_level(double first, double second)
    {
        var sound = New(stimuli => stimuli.Add<WaveformCompositionStimulus>("Harmonics", composition =>
        {
            composition.Choose<HarmonicComplexComposition>("SpectralComposition");
            composition.PhaseComponents.Choose<FixedPhaseValue>("InitialPhase");
            composition.Choose<SquareWaveform>("Waveform", wave => (wave.FirstAmplitude, wave.SecondAmplitude) = (first, second));
        }, Cut(500), Level(60))).Play();
        Assert.Equal(60, sound.LevelAt(AudioChannel.Left), 0.1);
    }
}
