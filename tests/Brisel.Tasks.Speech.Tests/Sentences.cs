using System.Text.Json.Nodes;
using Brisel.Stimuli;
using Brisel.Stimuli.SpatialRelease;
using Brisel.Testing;
using Quarl.Audio;

namespace Brisel.Tasks.Speech.Tests;

/// <summary>Recordings of all sentences by a few talkers. The others have only one, since no assessment here chooses them.</summary>
internal static class Sentences
{
    private static readonly Talker[] Talkers = [Talker._0, Talker._3, Talker._5];

    private static IEnumerable<SpatialReleaseTrackInfo> All =>
        from talker in Words<Talker>.All
        from callsign in Words<Callsign>.All
        from color in Words<SelectionColor>.All
        from number in Words<SelectionNumber>.All
        where Talkers.Contains(talker) || (callsign, color, number) == default
        select new SpatialReleaseTrackInfo(callsign, number, color, talker, TalkerLanguage.English);

    public static void Record()
    {
        var folder = Recordings.FolderOf(ModuleType.CoordinateResponse_EN);
        foreach (var sentence in All)
        {
            Recordings.Record(Path.Combine(
                folder, $"Talker{(int)sentence.Talker}", $"{(int)sentence.Callsign:D2}{(int)sentence.Color:D2}{(int)sentence.Number:D2}.wav"), 0.1);
        }
    }

    /// <summary>Lets these talkers speak alone.</summary>
    public static void ChooseTalkers(ISelection<Talker> selection)
    {
        foreach (var talker in Words<Talker>.All.Except(Talkers))
        {
            selection.GetType().GetProperty($"Talker{(int)talker}")!.SetValue(selection, false);
        }
    }

    /// <summary>What somebody understands who has learned them all.</summary>
    /// <param name="ratio">How far below everything else a sentence may lie, in dB.</param>
    public static Vocabulary<SpatialReleaseTrackInfo> Learn(double ratio)
    {
        var vocabulary = new Vocabulary<SpatialReleaseTrackInfo> { Ratio = ratio };
        foreach (var sentence in All.Where(sentence => Talkers.Contains(sentence.Talker))) vocabulary.Learn(sentence, SpatialReleaseLibrary.GetSRClip(sentence));
        return vocabulary;
    }

    /// <summary>The samples of a sentence that a log describes, without the silence before it.</summary>
    public static float[] Recall(JsonNode info)
    {
        var samples = SpatialReleaseLibrary.GetSRClip(All.First(sentence => JsonNode.DeepEquals(sentence.Serialize(), Described()))).Cache().Samples;
        return samples[Array.FindIndex(samples, sample => sample != 0)..];

        JsonObject Described() => new(info.AsObject().Where(part => part.Key is not ("level" or "offset")).Select(part => KeyValuePair.Create(part.Key, part.Value?.DeepClone())));
    }
}
