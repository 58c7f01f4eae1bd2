using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Stimuli.Synthesized;
using Brisel.Stimuli.Transforms;
using Brisel.Stimuli.Transforms.Audiometry;
using Quarl.Audio;
using Quarl.Audio.Synthesis;
using Quarl.Host;
using Quarl.Parameters;
using Quarl.Parameters.Exceptions;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

/// <summary>The level asked for against the level heard.</summary>
public class LevelTests : HostedTests
{
    /// <summary>
    /// Clicks have another level: that of the sound which they are cut from. Sentences have too many recordings to make them here; the tests of
    /// their tasks hear them.
    /// </summary>
    public static TheoryData<Type> Stimuli =>
    [
        .. typeof(StimulusCollection).GetProperty(nameof(StimulusCollection.Stimuli))!.GetListAdditionTypes()
            .Except([typeof(SingleClickStimulus), typeof(SequentialClicksStimulus)])
            .Where(kind => !kind.IsAssignableTo(typeof(SentencesStimulus)) && !kind.IsAssignableTo(typeof(CRMStimulus))),
    ];

    /// <summary>Each choice that the stimulus offers in turn, with the others as they are at first.</summary>
    [Theory, MemberData(nameof(Stimuli))]
    public void Every_stimulus_comes_at_its_level_whatever_it_is_made_of(Type kind)
    {
        if (kind == typeof(DigitSequenceStimulus) || kind == typeof(DichoticSentencesStimulus) || kind == typeof(CustomImportStimulus)) Record();
        var assessment = New();
        var collection = assessment.StimulusCollection;
        var stimulus = (StimulusBase)PropertyGroupExtensions.Build(kind, "Sound", collection, collection.Stimuli);
        var wrong = new List<string>();
        HearAll(stimulus, kind.Name);
        // White noise has no tones that could glide.
        wrong.Remove("GlideStimulus.WhiteNoiseCarrierComposition: WhiteNoiseCarrierCompositions cannot return carrier tone collections");
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));

        void HearAll(IPropertyGroup group, string name)
        {
            foreach (var property in group.GetPropertyGroupProperties())
            {
                // How a value is drawn makes no other sound.
                if (property.PropertyType == typeof(TransformCollection) || property.PropertyType.Assembly == typeof(IPropertyGroup).Assembly) continue;
                var usual = property.GetValue(group);
                foreach (var type in property.GetSelectionTypes())
                {
                    var choice = PropertyGroupExtensions.Build(type, group, property);
                    choice.BuildPartialPropertyGroup();
                    if (Hear(assessment.Clone()) is { Length: > 0 } complaint) wrong.Add($"{name}.{type.Name}: {complaint}");
                    HearAll(choice, $"{name}.{type.Name}");
                }

                property.SetValue(group, usual);
            }
        }
    }

    /// <summary>What is wrong with a sound that ought to have 60 dB.</summary>
    private static string Hear(AssessmentInfo assessment)
    {
        try
        {
            foreach (var noise in assessment.GetAll<SpreadCarrier>()) noise.CarrierCount = 100;
            foreach (var band in assessment.GetAll<SpreadComposition>()) band.ComponentCount = 100;
            assessment.InitializeScripts(new());
            foreach (var template in assessment.Templates)
            {
                template.Initialize();
                template.StepTo(0);
            }

            var stimulus = assessment.StimulusCollection.Stimuli[0];
            var endless = stimulus is WaveformCompositionStimulus or WhiteNoiseStimulus || stimulus.GetAll<UnboundedCycleCount>().Any();
            if (endless) stimulus.TransformCollection.Add(Cut(1000));
            stimulus.TransformCollection.Add(Level(60));
            var sound = assessment.Play();
            var (left, right) = (sound.LevelAt(AudioChannel.Left), sound.LevelAt(AudioChannel.Right));
            return Math.Abs(left - 60) > 1 || Math.Abs(right - 60) > 1 ? $"{left:0.0} and {right:0.0} dB" : "";
        }
        catch (Exception refusal) when (refusal is ParameterizedCompositionException or StreamCompositionException)
        {
            return refusal.Message;
        }
    }

    /// <summary>Makes the recordings that stimuli play at first. They are tones, each of its own frequency.</summary>
    private static void Record()
    {
        var frequency = 400;
        for (var digit = 1; digit <= 9; digit++) Save(ModuleLibrary.Get(ModuleType.Digits_EN).Location, $"Digit_{digit:D2}.wav");
        for (var sentence = 1; sentence <= 6; sentence++) Save(ModuleLibrary.Get(ModuleType.DichoticSentences_EN).Location, $"DSI_{sentence}.wav");
        foreach (var import in (string[])["test.wav", "TargetTest.wav", "Easy.wav"]) Save(Path.Combine(Folders.Data, "Modules", "Custom"), import);

        void Save(string folder, string file) => WaveEncoding.SaveStream(
            Path.Combine(Directory.CreateDirectory(folder).FullName, file), new SineWave(0.5, frequency += 100).Truncate(0.5));
    }

    /// <summary>A square wave is as strong everywhere, so also where the click is loudest.</summary>
    [Fact]
    public void A_click_has_the_level_of_the_wave_that_it_is_cut_from()
    {
        var click = New(stimuli => stimuli.Add<SingleClickStimulus>("Click", sound => sound.Choose<FixedSingleToneCarrierComposition>(
            "CarrierComposition", carrier => carrier.Choose<SquareWaveform>("Waveform")), Level(60))).Play();
        Normalization.GetAmplitudeFactors(60, 60, out var left, out _);
        Assert.Equal(1, click.Max(Math.Abs) / left, 0.01);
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

    /// <summary>0 dB HL are 18 dB SPL at 250 Hz, and 5.5 at 1000.</summary>
    [Fact]
    public void A_level_for_another_frequency_is_told_where_it_is_set()
    {
        var regulator = Complete<AudiometricLevelRegulatorTransform>();
        var frequency = regulator.CalibrationSource.Choose<FixedFrequency>("Frequency", source => source.Value = 1000);
        var sounds = New().StimulusCollection;
        var tone = sounds.AddTone(250, 300, regulator);
        Assert.Contains("of 1000 Hz, but \"Tone 0\" has 250 Hz.", Remark());
        frequency.Value = 250;
        Assert.Null(Remark());
        tone.Choose<ControlledFrequency>("Frequency");
        Assert.Contains("but that of \"Tone 0\" changes.", Remark());
        regulator.CalibrationSource.Choose<ControlledFrequency>("Frequency");
        Assert.Null(Remark());
        var pitch = tone.Choose<FixedFrequency>("Frequency", choice => choice.Value = 250);
        Assert.Contains("whose frequency changes, but \"Tone 0\" has 250 Hz.", Remark());
        regulator.CalibrationSource.Choose<FixedFrequency>("Frequency", source => (source.Value, source.ValueKey) = (250, "pitch"));
        Assert.Contains("whose frequency comes from a variable, but", Remark());
        pitch.ValueKey = "pitch";
        Assert.Null(Remark());
        regulator.CalibrationSource.Choose<FixedFrequency>("Frequency", source => source.Value = 250);
        Assert.Contains("but that of \"Tone 0\" comes from a variable.", Remark());

        // On the page for all sounds together, it has to fit each of them.
        sounds.TransformCollection.Add(regulator);
        tone.Choose<FixedFrequency>("Frequency", choice => choice.Value = 250);
        Assert.Null(Remark());
        var standard = sounds.AddTone(500, 300);
        Assert.Contains("\"Tone 1\" has 500 Hz.", Remark());
        regulator.ApplyToStandardInterval = standard.ApplyToTargetInterval = false;
        Assert.Null(Remark());

        string? Remark() => ((IQualifiedGroup)regulator.CalibrationSource).FindReservation();
    }
}
