using Brisel.Stimuli;
using Brisel.Stimuli.Transforms;
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Parameters;
using static Brisel.Tests.Assessments;

namespace Brisel.Tests;

public class TransformTests
{
    private static readonly SimpleAudioClip Sound = new([1, 2, 3], 1);

    [Fact]
    public void Transforms_apply_in_order_where_they_are_wanted()
    {
        var transforms = Complete<TransformCollection>();
        Assert.Same(Sound, transforms.ApplyTransforms(Sound, true));
        Assert.Null(transforms.ApplyTransforms(null, true));

        transforms.Add(Cut(2000 / 44100.0), new InterauralInversionTransform { ApplyToStandardInterval = false });
        Assert.Equal([1, -1, 2, -2], Samples(transforms.ApplyTransforms(Sound, true)));
        Assert.Equal([1, 2], Samples(transforms.ApplyTransforms(Sound, false)));
    }

    /// <summary>The silence before and after a sound of 3 frames that is padded to 6.</summary>
    [Theory]
    [InlineData("Pad Back", new float[] { 0, 0, 0, 1, 2, 3 })]
    [InlineData("Center Stimulus", new float[] { 0, 0, 1, 2, 3, 0 })]
    [InlineData("Pad Front", new float[] { 1, 2, 3, 0, 0, 0 })]
    public void Silence_goes_where_its_name_says(string placement, float[] padded)
    {
        var padder = Complete<PadderTransform>();
        var strategy = padder.Choose<PadToStrategy>("PaddingStrategy", strategy =>
            strategy.Choose<FixedSimpleStimulusDuration>("StimulusDuration", duration => duration.Value = 6000 / 44100.0));
        strategy.StimulusPlacement = (StreamPadder.StimulusPlacement)strategy.GetChoiceList<ValueNamePair>("Placements")
            .Single(choice => choice.Name == placement).Value;

        Assert.Equal(padded, Samples(padder.ApplyTransform(Sound)));
    }

    [Theory]
    [InlineData(10, 441)]
    [InlineData(10.01, 442)]
    public void Sounds_fade_over_whole_frames(double milliseconds, int frames)
    {
        var windower = Complete<WindowerTransform>(windower =>
            windower.Choose<HannWindow>("WindowingFunction", window => window.Value = milliseconds));

        var faded = Samples(windower.ApplyTransform(new SimpleAudioClip([.. Enumerable.Repeat(1f, 2000)], 1)));

        for (var i = 0; i < frames; i++)
        {
            Assert.Equal(0.5 - 0.5 * Math.Cos(Math.PI * i / (frames - 1)), faded[i], 1e-6);
            Assert.Equal(faded[i], faded[^(i + 1)]);
        }
        Assert.All(faded[frames..^frames], sample => Assert.Equal(1, sample));
    }

    [Fact]
    public void Ears_can_be_covered_and_turned_round()
    {
        var right = Complete<ChannelMaskTransform>(mask => mask.Choose<RightLeadingEar>("PassEar"));
        var stereo = new SimpleAudioClip([1, 2, 3, 4], 2);
        Assert.Equal([0, 1, 0, 2, 0, 3], Samples(right.ApplyTransform(Sound)));
        Assert.Equal([0, 2, 0, 4], Samples(right.ApplyTransform(stereo)));
        Assert.Equal([1, -2, 3, -4], Samples(new InterauralInversionTransform().ApplyTransform(stereo)));
    }

    private static float[] Samples(IQuarlStream stream) => stream.Cache().Samples;
}
