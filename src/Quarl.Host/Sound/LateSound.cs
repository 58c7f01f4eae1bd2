namespace Quarl.Host;

/// <summary>
/// Finds the place in time of what a sound server hands over late. After it has hung, it may have kept everything, a part or nothing, and
/// hand it over bit by bit. All times are in frames since the recording began.
/// </summary>
internal sealed class LateSound(int channels, int sampleRate)
{
    /// <summary>For how long a busy system may hold back what a microphone hears: half a second.</summary>
    private readonly long mostDelay = sampleRate / 2;

    /// <summary>For how long a sound server may hang, and hand over afterwards what it has heard meanwhile: two seconds.</summary>
    private readonly long longestHang = 2 * sampleRate;

    /// <summary>
    /// By how much sound may seem to come early or late, as it comes in pieces and a busy system hands them over unevenly: a tenth of a
    /// second.
    /// </summary>
    private readonly double mostHaste = 0.1 * sampleRate;

    /// <summary>Until when everything has its place, be it sound or silence.</summary>
    private long placed;

    /// <summary>
    /// Whether silence has taken the place of sound that may still come: a sound server may hang again before it has handed over all.
    /// </summary>
    private bool replaced;

    /// <summary>When something has come in last. Null when nothing has since the microphone was opened anew.</summary>
    private long? came = 0;

    /// <summary>
    /// What has no place yet. After a hang it waits for the rest of what the sound server has held back: only then is it known how much
    /// was lost, and where it stands.
    /// </summary>
    private float[] held = [];

    /// <summary>Since when it waits; null when it needn't.</summary>
    private long? waitsSince;

    /// <summary>When the microphone heard the beginning of what waits, at the latest: each look tells it better.</summary>
    private long start;

    public ReadOnlySpan<float> Waiting => held;

    /// <summary>How many frames should have come in by now, and haven't.</summary>
    public long GetMissing(long now) => now - placed - held.Length / channels;

    /// <summary>Whether nobody has looked for so long that the system may hand over late for long.</summary>
    public bool HasPiledUp(long looked, long now) => now - looked > longestHang && GetMissing(now) > mostDelay;

    /// <summary>Takes what has just come in. After a hang that waits, unless nothing is missing before it.</summary>
    public void Add(float[] news, long now)
    {
        if (news.Length == 0) return;
        if (came is null || now - came > mostDelay) (waitsSince, start) = (now, long.MaxValue);
        (held, came) = ([.. held, .. news], now);
        start = Math.Min(start, now - held.Length / channels);
        if (!replaced && start - placed < mostHaste) waitsSince = null;
    }

    /// <summary>Hands on what has its place now: frames of silence, and the sound after them.</summary>
    /// <param name="isLast">Whether it can't wait for the rest.</param>
    public (long Silence, float[] Sound) Place(long now, bool isLast)
    {
        if (held.Length == 0) return (Replace(now - placed - longestHang), []);
        if (now - waitsSince < mostDelay && !isLast) return (0, []);

        var (silence, sound) = (0L, held);
        if (waitsSince is null) replaced = false;
        else if (start >= placed) silence = Replace(start - placed);
        else sound = held[((int)(placed - start) * channels)..]; // silence has taken the place of its beginning
        (held, waitsSince, placed) = ([], null, came!.Value);
        return (silence, sound);
    }

    /// <summary>
    /// How much silence takes the place of what is held back even at the end. Some sound servers hand over more slowly than they hear.
    /// </summary>
    /// <param name="length">How long the recording is without it.</param>
    public long GiveUp(long length, long now) => now - length > mostDelay ? Replace(now - length) : 0;

    /// <summary>The microphone was opened anew, and gives what it hears from now on.</summary>
    public void BeginAnew() => (came, replaced) = (null, true);

    private long Replace(long frames)
    {
        if (frames <= 0) return 0;
        placed += frames;
        replaced = true;
        return frames;
    }
}
