using System.Globalization;
using Quarl.Host.Platform;

namespace Quarl.Host.Tests;

public class LostSoundTests
{
    /// <summary>
    /// A noise gate lets only voices through. A microphone that hears the room is never silent, unless it has come back by itself before.
    /// </summary>
    /// <param name="story">
    /// Seconds of a (v)oice, a quiet (r)oom, (s)ilence or something (m)issing. A + is another microphone, and a | the next recording.
    /// </param>
    [Theory]
    [InlineData("v1 s9", false)]
    [InlineData("v1 s11", true)]
    [InlineData("v1 s9 | v1 s9", false)]
    [InlineData("v1 s11 | s0.4", false)]
    [InlineData("v1 s11 | s0.6", true)]
    [InlineData("r3 v1 s3", true)]
    [InlineData("r3 v1 + v1 s3", false)]
    [InlineData("r3 v1 s3 v1 s3", false)]
    [InlineData("r3 v1 m3 v1 s3", true)]
    public void A_silence_is_suspicious_where_the_microphone_is_known_to_hear_more(string story, bool hearsNothing)
    {
        const int rate = 1000;
        var time = new VirtualTime(DateTimeOffset.UnixEpoch);
        var microphones = new Microphones(new MemorySoundDevice(time), time);
        LostSound recording = new(microphones, 1, rate);
        var length = 0;
        foreach (var part in story.Split(' '))
        {
            if (part == "|")
            {
                recording.End(length);
                (recording, length) = (new(microphones, 1, rate), 0);
            }
            else if (part == "+")
            {
                recording.BeginAnew();
            }
            else
            {
                if (part[0] == 'm') recording.Miss();
                var sound = new float[(int)(double.Parse(part[1..], CultureInfo.InvariantCulture) * rate)];
                sound.AsSpan().Fill(part[0] switch { 'v' => 0.1f, 'r' => 1e-4f, _ => 0 });
                recording.Hear(sound, length);
                length += sound.Length;
            }
        }
        Assert.Equal(hearsNothing, recording.HearsNothing);
    }
}
