namespace Brisel.Tasks.Cognitive;

/// <summary>Which emotions the faces show, and in which order.</summary>
public static class ER40SetMaker
{
    private const int LongestRun = 3;

    public enum Emotion { Happy, Sad, Angry, Fearful, Neutral }

    /// <param name="trialsForEachStimType">How often each emotion comes.</param>
    public static Emotion[] ConstructSet(int trialsForEachStimType)
    {
        Emotion[] set = [.. Enumerable.Repeat(Enum.GetValues<Emotion>(), Math.Max(0, trialsForEachStimType)).SelectMany(emotions => emotions)];
        RuledShuffle.Shuffle(set, LongestRun, emotion => (int)emotion);
        return set;
    }
}
