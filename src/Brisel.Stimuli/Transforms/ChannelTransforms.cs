/*
 * Two transforms that treat the ears differently: one leaves a single ear with sound, the other
 * flips the sign of the right channel. Both choose their filter by the channel count of the input.
 */
using Quarl.Audio;
using Quarl.Audio.Filters;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Stimuli.Transforms;

/// <summary>Lets only one ear hear the sound.</summary>
[PropertyChoiceTitle("Channel Mask")]
[PropertyChoiceInfo("Lets only one ear hear the sound.")]
[FoundBy("monaural, mono, left, right, mute")]
public sealed class ChannelMaskTransform : TransformBase
{
    [PropertyGroupTitle("Pass Ear")]
    [PropertyGroupInfo("The ear that hears the sound.")]
    [AppendSelection(typeof(LeftLeadingEar), typeof(RightLeadingEar), typeof(RandomLeadingEar))]
    public ILeadingEar PassEar { get; set; } = null!;

    public override IQuarlStream ApplyTransform(IQuarlStream inputStream)
    {
        // Asked once and kept, since a random ear could change between two calls: the channel that
        // is isolated below must also be the one that is filled.
        var ear = PassEar.Channel();
        switch (inputStream.Channels)
        {
            case 1:
                return inputStream.SelectiveUpChannel(ear);
            // The other channel is dropped, not mixed in.
            case 2:
                return inputStream.IsolateChannel((int)ear).SelectiveUpChannel(ear);
            case var other:
                Log.Error($"Unsupported channel count for ChannelMask: {other}");
                throw new NotSupportedException($"A channel mask can't be applied to {other} channels.");
        }
    }
}

/// <summary>Turns the wave at the right ear upside down: what the ears hear differs by half a period at every frequency.</summary>
[PropertyChoiceTitle("Interaural Inverter")]
[PropertyChoiceInfo("Inverts the waveform of the right channel.")]
public sealed class InterauralInversionTransform : TransformBase
{
    /// <summary>
    /// A mono sound needs the filter that makes two channels of one: a sample of 0.5 becomes 0.5 on
    /// the left and -0.5 on the right.
    /// </summary>
    public override IQuarlStream ApplyTransform(IQuarlStream inputStream) =>
        inputStream.Channels == 1 ? new NormalizerMonoFilter(inputStream, 1, -1) : new NormalizerFilter(inputStream, 1, -1);
}
