using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Audio.AnalyticStreams;
using Quarl.Host;

namespace Brisel.Tasks.Cognitive;

/// <summary>One of the things that are to be remembered.</summary>
/// <param name="Name">As the log has it.</param>
internal sealed record NBackStimulus(string Name, VectorPicture Picture, IQuarlStream? Sound = null);

/// <summary>The sets of pictures and sounds.</summary>
internal static class NBackStimuli
{
    private const double LowestTone = 220;
    private const double ToneSeconds = 0.5;

    /// <summary>A fourth, so that no two of the eight tones are the same note in different octaves.</summary>
    private const int SemitonesApart = 5;

    private static readonly string[] Animals = ["Bear", "Sheep", "Duck", "Elephant", "Turtle", "Owl", "Goat", "Seal"];
    private static readonly string[] FruitsAndVeggies = ["Apple", "Banana", "Carrot", "Orange", "Pea", "Pepper", "Pumpkin", "Watermelon"];
    private static readonly string[] Vehicles = ["RV", "Truck", "FireTruck", "Ambulance", "Cab", "Schoolbus", "Limo", "Police"];

    /// <summary>What there is to see, and to tap, while something is heard.</summary>
    private static readonly VectorPicture Square = LoadPicture("BlueSquare");

    public static bool IsAudio(this NearTransferSet set) => set is NearTransferSet.AudioTones or NearTransferSet.AudioLetters;

    /// <summary>Makes a set ready. Letters without a recording aren't in it.</summary>
    /// <param name="level">That of the sounds, in dB SPL.</param>
    public static async Task<IReadOnlyList<NBackStimulus>> Load(NearTransferSet set, double level) => set switch
    {
        NearTransferSet.AudioTones => await Work.Run(() => Enumerable.Range(0, 8).Select(tone => MakeTone(tone, level)).ToArray()),
        NearTransferSet.AudioLetters =>
        [
            .. from letter in await LetterNumberLibrary.GetTracks(Enumerable.Range('A', 26).Select(letter => (char)letter), LetterNumberGender.Male, level)
               select new NBackStimulus($"{letter.Key}", Square, letter.Value),
        ],
        NearTransferSet.FruitsAndVeggies => LoadPictures(FruitsAndVeggies),
        NearTransferSet.Vehicles => LoadPictures(Vehicles),
        _ => LoadPictures(Animals),
    };

    private static NBackStimulus[] LoadPictures(string[] names) => Array.ConvertAll(names, name => new NBackStimulus(name, LoadPicture(name)));

    public static VectorPicture LoadPicture(string name) => VectorPicture.Load(typeof(NBackStimuli).Assembly, name);

    private static NBackStimulus MakeTone(int number, double level)
    {
        var frequency = LowestTone * Math.Pow(2, SemitonesApart * number / 12.0);
        var tone = new AnalyticWave(1, frequency, 0).ToQuarlStream().Window(ToneSeconds).Cache();
        return new($"Sound {number + 1}", Square, FinishedSound.AtLevel(tone, level));
    }
}
