/*
 * Checks the envelopes that shape a note, the stream that mixes sounding notes, and the envelopes
 * that add, multiply or follow one another. The tests read samples in steps and compare them with
 * levels worked out by hand at 44100 samples a second. Reading moves a stream's position, so the
 * order of ReadNext, Seek and Reset within a test matters.
 */
using Quarl.Audio.Envelopes;
using Quarl.Audio.Synthesis;

namespace Quarl.Audio.Tests;

public class NoteTests
{
    /// <summary>
    /// A square wave that is high for its whole period is a constant 1, so what is read is the bare
    /// envelope.
    /// </summary>
    private static ADSREnvelope Note(double timeToRelease = double.PositiveInfinity) =>
        new(new SquareWave(1, 1, dutyCycle: 1), 0.01, 0.1, timeToRelease, 0.5, 1, 0.2);

    [Fact]
    public void A_note_swells_falls_and_fades()
    {
        using var note = Note();
        // Attack and decay take 441 + 4410 = 4851 samples. From 0.5 the level then falls by a
        // factor of e per second until it is a millionth, and 0.5 / 0.000001 = 500,000.
        var length = 4851 + (int)Math.Ceiling(44100 * Math.Log(500_000));
        Assert.Equal(length, note.ChannelSamples);

        var level = note.ReadAll();
        Assert.Equal(length, level.Length, 1.0);
        Assert.Equal(1, level[440], 1e-5f);
        Assert.Equal(0.5, level[4850], 1e-5f);
        Assert.Equal(0.5 / Math.E, level[4850 + 44100], 1e-5f);

        note.Seek(4410);
        Assert.Equal(level[4410], note.ReadNext(1)[0], 1e-5f);
        note.Reset();
        Assert.Equal(level, note.ReadAll());
    }

    [Fact]
    public void A_released_note_fades_and_an_immediate_release_is_final()
    {
        using var scheduled = Note(0.1);
        using var byHand = Note();
        // The scheduled release counts from the end of the decay: 0.1 s is 4410 samples after the
        // first 4851, which is where the other note is released by hand.
        byHand.ReadNext(4851 + 4410);
        byHand.TriggerRelease();
        scheduled.Seek(4851 + 4410);
        Assert.All(byHand.ReadNext(20000).Zip(scheduled.ReadNext(20000)), pair => Assert.Equal(pair.First, pair.Second, 1e-6f));

        // The second, ordinary release must not stretch the ending again: at most 10 ms, or 441
        // samples, may be left.
        byHand.TriggerRelease(immediate: true);
        byHand.TriggerRelease();
        Assert.True(byHand.ReadAll().Length <= 441);
    }

    [Fact]
    public void Notes_sound_together_until_each_ends()
    {
        using var notes = new ActiveNoteStream();
        Assert.Equal(new float[10], notes.ReadNext(10));

        notes.AddStream(5, new SimpleAudioClip([1, 1, 1], 1));
        notes.AddStream(6, new SimpleAudioClip([0.5f], 1));
        notes.AddStream(6, new SimpleAudioClip([0.25f, 0.25f], 1));
        // The notes add up while they last: 1 + 0.5 + 0.25, then 1 + 0.25, then 1. Note 5 has run
        // out by then, so there is nothing to release.
        Assert.Equal([1.75f, 1.25f, 1, 0], notes.ReadNext(4));
        Assert.False(notes.Release(5));

        notes.AddStream(7, new SineWave(1, 440));
        Assert.True(notes.Release(7));
        Assert.Equal(new float[10], notes.ReadNext(10));

        notes.AddStream(8, Note());
        notes.ReadNext(10000);
        // A new stream under the same key releases the old note instead of cutting it: the next
        // sample still sounds, and 900 samples later nothing is left.
        notes.AddStream(8, new SilenceStream(1, 10000));
        Assert.NotEqual(0, notes.ReadNext(1)[0]);
        Assert.Equal(new float[100], notes.ReadNext(1000)[900..]);
    }

    [Fact]
    public void Envelopes_add_and_multiply_as_long_as_all_last()
    {
        // A whole number is a length in samples, a fraction one in seconds. The shortest part, 300
        // samples, ends the sum.
        var sum = new EnvelopeAdder(new ConstantEnvelope(0.5, 600), new ConstantEnvelope(0.25, 300), new ConstantEnvelope(1));
        Assert.Equal([.. Enumerable.Repeat(1.75f, 300)], sum.ReadNext(512));
        Assert.Empty(sum.ReadNext(10));

        var product = new EnvelopeMultiplier(new ConstantEnvelope(0.5), new ConstantEnvelope(0.5, 2));
        Assert.Equal([0.25f, 0.25f, 0], Enumerable.Range(0, 3).Select(_ => product.ReadNextSample()));
    }

    [Fact]
    public void Envelopes_follow_each_other()
    {
        var row = new EnvelopeConcatenator(new ConstantEnvelope(1, 0.01), new ConstantEnvelope(0, 0.01));
        Assert.Equal(882, row.Samples);
        // The seam lies at sample 441, inside the first block of 512, so one read has to draw on
        // both envelopes.
        float[] whole = [.. Enumerable.Repeat(1f, 441), .. Enumerable.Repeat(0f, 441)];
        Assert.Equal(whole, row.ReadNext(512).Concat(row.ReadNext(512)));
        row.Seek(440);
        Assert.Equal([1, 0], [row.ReadNextSample(), row.ReadNextSample()]);
        row.Seek(500);
        Assert.Equal(382, row.ReadNext(1000).Length);
        Assert.False(row.HasMoreSamples());
        row.Reset();
        Assert.Equal(whole, row.ReadNext(1000));
    }
}
