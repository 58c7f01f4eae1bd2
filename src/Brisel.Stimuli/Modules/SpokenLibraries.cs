using Brisel.Stimuli.SpatialRelease;
using Quarl.Audio;
using Quarl.Host;

namespace Brisel.Stimuli;

public enum AVDATLanguage { English = 0, Spanish = 1, MAX = 2 }

public enum SentenceLanguage { English = 0, Spanish = 1, MAX = 2 }

public enum LetterNumberGender { Male = 0, Female = 1, None = 2 }

/// <summary>Digits that are typed after they were heard.</summary>
public static class DigitSequenceLibrary
{
    public static Module GetModule(AVDATLanguage language) => language.Choose(ModuleType.Digits_EN, ModuleType.Digits_SP);

    public static IQuarlStream? GetDigitClip(int digit, AVDATLanguage language) =>
        Recording.Load(GetModule(language).Find($"Digit_{digit:D2}.wav"), Windowing.Function.Hamming);
}

/// <summary>Digits that are heard, seen or both.</summary>
public static class AVDATLibrary
{
    public static Module GetModule(AVDATLanguage language) => language.Choose(ModuleType.AVDAT_EN, ModuleType.AVDAT_SP);

    public static IQuarlStream? GetDigitTrack(int digit, AVDATLanguage language) =>
        Recording.Load(GetModule(language).Find($"Digit_{digit:D2}.wav"));

    internal static Module Choose(this AVDATLanguage language, ModuleType english, ModuleType spanish)
    {
        if (language is not (AVDATLanguage.English or AVDATLanguage.Spanish)) Log.Error($"Unknown language: {language}. Using English.");
        return ModuleLibrary.Get(language == AVDATLanguage.Spanish ? spanish : english);
    }
}

/// <summary>Sentences of which each ear hears another.</summary>
public static class DichoticSentencesLibrary
{
    public static Module GetModule(SentenceLanguage language) =>
        ModuleLibrary.Get(language == SentenceLanguage.English ? ModuleType.DichoticSentences_EN : ModuleType.DichoticSentences_SP);

    /// <param name="sentence">From 0 to 5.</param>
    public static IQuarlStream? GetSentenceTrack(int sentence, SentenceLanguage language) =>
        Recording.Load(GetModule(language).Find($"DSI_{(language == SentenceLanguage.English ? "" : "SP")}{sentence + 1}.wav"));
}

/// <summary>Letters and numbers, each spoken by a man and by a woman.</summary>
public static class LetterNumberLibrary
{
    public static IQuarlStream? GetLetterNumberTrack(char letterOrNumber, LetterNumberGender gender)
    {
        if (gender == LetterNumberGender.None) Log.Error($"Unknown gender: {gender}. Switching to male audio.");
        var folder = gender == LetterNumberGender.Female ? "Female_Audio" : "Male_Audio";
        return Recording.Load(ModuleLibrary.Get(ModuleType.LetterNumber).Find($"{folder}/{letterOrNumber}.wav"));
    }

    /// <summary>Makes letters and numbers ready to be played, on another thread. Those without a recording are missing.</summary>
    /// <param name="level">In dB SPL. One that these headphones don't reach, or that isn't safe, is a <see cref="StreamCompositionException"/>.</param>
    public static Task<Dictionary<char, IQuarlStream>> GetTracks(IEnumerable<char> lettersAndNumbers, LetterNumberGender gender, double level) =>
        Work.Run(() =>
        {
            var tracks = new Dictionary<char, IQuarlStream>();
            foreach (var character in lettersAndNumbers)
            {
                if (GetLetterNumberTrack(character, gender) is { } track) tracks[character] = FinishedSound.AtLevel(track, level);
            }
            return tracks;
        });
}

/// <summary>Sentences that call somebody to a colour and a number, each spoken by eight talkers.</summary>
public static class SpatialReleaseLibrary
{
    public static Module GetModule(TalkerLanguage language) =>
        ModuleLibrary.Get(language == TalkerLanguage.Spanish ? ModuleType.CoordinateResponse_SP : ModuleType.CoordinateResponse_EN);

    public static IQuarlStream GetSRClip(SpatialReleaseTrackInfo sentence)
    {
        var talker = $"Talker{(sentence.Language == TalkerLanguage.Spanish ? "SP" : "")}{(int)sentence.Talker}";
        var file = $"{(int)sentence.Callsign:D2}{(int)sentence.Color:D2}{(int)sentence.Number:D2}.wav";
        return Recording.Load(Path.Combine(GetModule(sentence.Language).Location, talker, file))
            ?? throw new StreamCompositionException($"The recording {file} of {talker} is missing or can't be read.");
    }
}
