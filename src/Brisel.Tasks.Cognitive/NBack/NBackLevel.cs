using Quarl.Data;

namespace Brisel.Tasks.Cognitive;

/// <summary>How many items back a participant has to remember. Their profile keeps it.</summary>
/// <param name="task">Ends the names in the profile.</param>
internal abstract class NBackLevel(string task, int lowest)
{
    public const int HighestOfAll = 20;

    protected int LowestLevel { get; } = Math.Max(1, lowest);

    public int Level { get; private set; } = Math.Max(1, lowest);

    public int HighestLevel { get; private set; } = Math.Max(1, lowest);

    protected void MoveTo(int level)
    {
        Level = level;
        PlayerData.SetInt("currentNBackLevel" + task, Level);
        if (Level > HighestLevel)
        {
            HighestLevel = Level;
            var highestKey = "highestNBackLevel" + task;
            PlayerData.SetInt(highestKey, Math.Max(PlayerData.GetInt(highestKey, 0), Level));
        }
        PlayerData.Save();
    }
}
