using Brisel.Stimuli;
using Quarl.Audio;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Recordings of letters and numbers, as a laboratory puts them onto a device: here each is a short tone.</summary>
internal static class SpokenCharacters
{
    public static void Write(string characters)
    {
        var folder = ModuleLibrary.Get(ModuleType.LetterNumber).Location;
        foreach (var voice in new[] { "Male_Audio", "Female_Audio" })
        {
            Directory.CreateDirectory(Path.Combine(folder, voice));
            foreach (var character in characters)
            {
                using var file = File.Create(Path.Combine(folder, voice, $"{character}.wav"));
                var wave = Enumerable.Range(0, 20000).Select(i => 0.1f * MathF.Sin(i * (0.03f + character / 1000f)));
                WaveEncoding.Write(file, 1, IQuarlStream.StandardRate, [.. wave]);
            }
        }
    }
}
