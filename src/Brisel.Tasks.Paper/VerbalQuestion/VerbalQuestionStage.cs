/*
 * Describes a stage that plays a question or a story and records the answer. The stage holds
 * texts, time limits and two choices: what is heard, and which countdown goes with the answer.
 * What is heard hides behind IACTAudioType, so the panel needs only a name and a loading task and
 * doesn't ask whether it has a question or a story. Both kinds take their names and tracks from
 * ACTLibrary.
 */
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Verbal Question", "ACTVerbalQuestion")]
[PropertyChoiceInfo("Play an audio file and then record the response.")]
[FoundBy("language, story recall, logical memory, listening comprehension, verbal fluency, semantic fluency, speech, voice")]
[StringFieldDisplay("StageLabel", "Stage Label", "Verbal Question")]
public sealed class WordListPlayAudioStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "ACT Verbal Question";

    [StringFieldDisplay("Title Text", "Verbal Question")]
    [FieldInfo(Explained.Title)]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Playback Text", "Listen")]
    [FieldInfo("What people read while they listen.")]
    public string PlaybackText { get; set; } = "";

    [StringFieldDisplay("Recording Text", "Speak")]
    [FieldInfo("What people read while they speak.")]
    public string RecordingText { get; set; } = "";

    [StringFieldDisplay("Completed Text", "Press Continue")]
    [FieldInfo("What people read at the end.")]
    public string CompletedText { get; set; } = "";

    /// <summary>
    /// In seconds, as is the maximum below; the panel passes both on without converting them.
    /// </summary>
    [RunsWith(atMost: Doable.Seconds)]
    [IntFieldDisplay("Min Recording Time", initial: 30, postfix: "s")]
    [FieldInfo("After this time people can end the recording. Usually 30 s.")]
    public int MinimumRecordingTime { get; set; }

    [IntFieldDisplay("Max Recording Time", initial: 60, postfix: "s")]
    [FieldInfo("After this time the recording ends by itself. Usually 60 s.")]
    public int MaximumRecordingTime { get; set; }

    /// <summary>
    /// Starts as null in spite of its type, and has to be set before the panel presents the stage,
    /// which calls Load on it.
    /// </summary>
    [AppendSelection(typeof(ACTQuestionAudioType), typeof(ACTStoryAudioType))]
    public IACTAudioType AudioType { get; set; } = null!;

    [AppendSelection(typeof(NoCountdown), typeof(Countdown))]
    public ICountdownType CountdownType { get; set; } = null!;

    /// <summary>
    /// The modules are a set, so adding ACT again for another stage changes nothing.
    /// </summary>
    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ACT);
}

/// <summary>What the participant hears.</summary>
[PropertyGroupTitle("Audio Type", "AudioType")]
[PropertyGroupInfo("The type of audio to play.")]
public interface IACTAudioType : IPropertyGroup
{
    /// <summary>
    /// The panel hands this to TakeAnswer, and quotes it in the exception when the track is
    /// missing.
    /// </summary>
    string Name { get; }

    /// <summary>Reads it on another thread; null when it is missing.</summary>
    Task<IQuarlStream?> Load();
}

[PropertyChoiceTitle("WAIS-R Question", "WaisRQuestion")]
[PropertyChoiceInfo("A question that is asked aloud.")]
public sealed class ACTQuestionAudioType : CommonPropertyGroup, IACTAudioType
{
    /// <summary>
    /// The dropdown gets its choices through the name of the method below, and nameof keeps the two
    /// together when that method is renamed.
    /// </summary>
    [StringDropdownDisplay("Question Name", "Presidents", retainMissingValues: true, nameof(GetQuestionNames))]
    [FieldInfo("Which question is asked aloud.")]
    public string QuestionName { get; set; } = "";

    /// <summary>
    /// Builds a new list at each call, so a caller can change it without changing the library's
    /// names.
    /// </summary>
    public static List<string> GetQuestionNames() => [.. ACTLibrary.QuestionNames];

    /// <summary>
    /// Implemented explicitly, so Name is seen only through the interface, and the class itself
    /// shows QuestionName alone.
    /// </summary>
    string IACTAudioType.Name => QuestionName;

    public Task<IQuarlStream?> Load() => ACTLibrary.GetQuestionTrack(QuestionName);
}

[PropertyChoiceTitle("Logical Memory Story", "LogicalMemoryStory")]
[PropertyChoiceInfo("A story to remember.")]
public sealed class ACTStoryAudioType : CommonPropertyGroup, IACTAudioType
{
    [StringDropdownDisplay("Story Name", "Helen Carter", retainMissingValues: true, nameof(GetStoryNames))]
    [FieldInfo("Which story is told.")]
    public string StoryName { get; set; } = "";

    public static List<string> GetStoryNames() => [.. ACTLibrary.StoryNames];

    string IACTAudioType.Name => StoryName;

    /// <summary>
    /// Looks the name up among the stories; the question type does the same among the questions, so
    /// a name has to match its type.
    /// </summary>
    public Task<IQuarlStream?> Load() => ACTLibrary.GetStoryTrack(StoryName);
}
