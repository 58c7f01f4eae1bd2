using System.Text.Json.Nodes;

namespace Brisel.Tasks.Speech;

/// <summary>The results of all trials, or of those of one kind.</summary>
/// <param name="trialsPerLength">How many there are of each length.</param>
internal sealed class AvdatScore(int trialsPerLength)
{
    private int hits;
    private int misses;
    private int correctLength;
    private int presentedLength;
    private int weightedScore;

    public int Trials => hits + misses;

    public void Count(int length, bool isHit)
    {
        presentedLength = length;
        if (!isHit)
        {
            misses++;
            return;
        }
        hits++;
        correctLength = length;
        weightedScore += length;
    }

    /// <param name="lengths">How many lengths there could have been.</param>
    public JsonObject Serialize(int lengths) => new()
    {
        ["Score"] = (double)hits / (trialsPerLength * lengths),
        ["WeightedScore"] = (double)weightedScore / Trials,
        ["Trials"] = Trials,
        ["Hits"] = hits,
        ["Misses"] = misses,
        ["NumPossible"] = trialsPerLength * lengths,
        ["CorrectLength"] = correctLength,
        ["PresentedLength"] = presentedLength,
    };
}
