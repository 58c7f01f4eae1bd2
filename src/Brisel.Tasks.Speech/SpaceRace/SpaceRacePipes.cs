/*
 * Holds the settings by which SpaceRacePanel runs its races. Some depend on others: of the three
 * switches for boards the first one that is on counts, and the synchronization and both timers do
 * nothing unless distractors are enabled.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>The pipes bring fuel to a rocket, which races two others.</summary>
[PropertyChoiceTitle("Duvuz Uded Pipes")]
[PropertyChoiceInfo("A game: participants hear which pipes to mend, and win a race with them.")]
public sealed class SpaceRacePipes : PipeTask
{
    /// <summary>
    /// Above 1 this is a minimum, for the panel adds races until the procedure is done.
    /// </summary>
    [IntFieldDisplay("NumberOfRaces", "Number of Races", 3)]
    [FieldInfo("How many races there are. Usually 3.")]
    public int NumberOfRaces { get; set; }

    [BoolDisplay("Use Colocated Boards", true)]
    [FieldInfo("The first races are played on the boards 1 to 3.")]
    public bool UseColocatedBoards { get; set; }

    [BoolDisplay("Use Separated Boards", true)]
    [FieldInfo("The first races are played on the boards 4 to 6, unless 1 to 3 are used.")]
    public bool UseSeparatedBoards { get; set; }

    /// <summary>
    /// Without this and the other two switches, each board is generated.
    /// </summary>
    [BoolDisplay("Enable Tutorial Race", false)]
    [FieldInfo("All races are played on board 1, unless others are used.")]
    public bool EnableTutorialRace { get; set; }

    [BoolDisplay("Enable Listen Button", true)]
    [FieldInfo("On: sentences come when people press a button. Off: they come by themselves.")]
    public bool EnableListenButton { get; set; }

    [BoolDisplay("Enable Distractors", false)]
    [FieldInfo("Pipes break now and then, and have to be mended.")]
    public bool EnableDistractors { get; set; }

    /// <summary>
    /// On, the fault comes between two trials, at the pipe just asked for. Off, BreakNowAndThen
    /// picks another than the current target.
    /// </summary>
    [BoolDisplay("Enable Distraction Synchronization", true)]
    [FieldInfo("On: one breaks after each answer. Off: one breaks every few seconds.")]
    public bool EnableDistractionSynchronization { get; set; }

    /// <summary>
    /// The limit itself is AnswerTime in the panel.
    /// </summary>
    [BoolDisplay("Enable Audio Timer", true)]
    [FieldInfo("Where pipes break, the time for an answer is limited.")]
    public bool EnableAudioTimer { get; set; }

    [BoolDisplay("Enable Distraction Timer", true)]
    [FieldInfo("The time to mend a pipe is limited.")]
    public bool EnableDistractionTimer { get; set; }

    /// <summary>
    /// Read only when EnableListenButton is off; otherwise the press decides when the sentence
    /// comes.
    /// </summary>
    [DoubleFieldDisplay("Audio To Distraction Delay", 0.25, 0, postfix: "s")]
    [FieldInfo("The pause before a sentence that comes by itself. Usually 0.25 s.")]
    public double AudioToDistractionDelay { get; set; }
}
