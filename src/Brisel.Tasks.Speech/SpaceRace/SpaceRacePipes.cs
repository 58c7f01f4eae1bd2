using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>The pipes bring fuel to a rocket, which races two others.</summary>
[PropertyChoiceTitle("Duvuz Uded Pipes")]
[PropertyChoiceInfo("A game: participants hear which pipes to mend, and win a race with them.")]
public sealed class SpaceRacePipes : PipeTask
{
    [IntFieldDisplay("NumberOfRaces", "Number of Races", 3)]
    public int NumberOfRaces { get; set; }

    /// <summary>Begins with the stored boards 1 to 3.</summary>
    [BoolDisplay("Use Colocated Boards", true)]
    public bool UseColocatedBoards { get; set; }

    /// <summary>Begins with the stored boards 4 to 6, unless the first three are used.</summary>
    [BoolDisplay("Use Separated Boards", true)]
    public bool UseSeparatedBoards { get; set; }

    /// <summary>Lets each race have the first board, unless others are used.</summary>
    [BoolDisplay("Enable Tutorial Race", false)]
    public bool EnableTutorialRace { get; set; }

    /// <summary>Without it, the sentences come by themselves.</summary>
    [BoolDisplay("Enable Listen Button", true)]
    public bool EnableListenButton { get; set; }

    /// <summary>Lets pipes break, so that they have to be repaired.</summary>
    [BoolDisplay("Enable Distractors", false)]
    public bool EnableDistractors { get; set; }

    /// <summary>Lets one break after each answer, instead of every few seconds.</summary>
    [BoolDisplay("Enable Distraction Synchronization", true)]
    public bool EnableDistractionSynchronization { get; set; }

    /// <summary>Limits the time for an answer, where pipes break.</summary>
    [BoolDisplay("Enable Audio Timer", true)]
    public bool EnableAudioTimer { get; set; }

    [BoolDisplay("Enable Distraction Timer", true)]
    public bool EnableDistractionTimer { get; set; }

    /// <summary>How long the next sentence waits that comes by itself.</summary>
    [DoubleFieldDisplay("Audio To Distraction Delay", 0.25, 0, postfix: "s")]
    public double AudioToDistractionDelay { get; set; }
}
