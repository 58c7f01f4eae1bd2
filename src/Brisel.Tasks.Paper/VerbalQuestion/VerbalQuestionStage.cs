using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Parameters;

namespace Brisel.Tasks.Paper;

[PropertyChoiceTitle("ACT: Verbal Question", "ACTVerbalQuestion")]
[PropertyChoiceInfo("Play an audio file and then record the response.")]
[StringFieldDisplay("StageLabel", "Stage Label", "Verbal Question")]
public sealed class WordListPlayAudioStageInfo : PaperStageInfo
{
    public override string DisplayStageTypeText => "ACT Verbal Question";

    [StringFieldDisplay("Title Text", "Verbal Question")]
    public string TitleText { get; set; } = "";

    [StringFieldDisplay("Playback Text", "Listen")]
    public string PlaybackText { get; set; } = "";

    [StringFieldDisplay("Recording Text", "Speak")]
    public string RecordingText { get; set; } = "";

    [StringFieldDisplay("Completed Text", "Press Continue")]
    public string CompletedText { get; set; } = "";

    [IntFieldDisplay("Min Recording Time", initial: 30, postfix: "s")]
    public int MinimumRecordingTime { get; set; }

    /// <summary>After how long the recording ends. Before that the participant may end it.</summary>
    [IntFieldDisplay("Max Recording Time", initial: 60, postfix: "s")]
    public int MaximumRecordingTime { get; set; }

    [AppendSelection(typeof(ACTQuestionAudioType), typeof(ACTStoryAudioType))]
    public IACTAudioType AudioType { get; set; } = null!;

    [AppendSelection(typeof(NoCountdown), typeof(Countdown))]
    public ICountdownType CountdownType { get; set; } = null!;

    public override void PopulateModuleTypes(ISet<ModuleType> moduleTypes) => moduleTypes.Add(ModuleType.ACT);
}

/// <summary>What the participant hears.</summary>
[PropertyGroupTitle("Audio Type", "AudioType")]
[PropertyGroupInfo("The type of audio to play.")]
public interface IACTAudioType : IPropertyGroup
{
    string Name { get; }

    /// <summary>Reads it on another thread; null when it is missing.</summary>
    Task<IQuarlStream?> Load();
}

[PropertyChoiceTitle("WAIS-R Question", "WaisRQuestion")]
[PropertyChoiceInfo("A question that is asked aloud.")]
public sealed class ACTQuestionAudioType : CommonPropertyGroup, IACTAudioType
{
    [StringDropdownDisplay("Question Name", "Presidents", retainMissingValues: true, nameof(GetQuestionNames))]
    public string QuestionName { get; set; } = "";

    public static List<string> GetQuestionNames() => [.. ACTLibrary.QuestionNames];

    string IACTAudioType.Name => QuestionName;

    public Task<IQuarlStream?> Load() => ACTLibrary.GetQuestionTrack(QuestionName);
}

[PropertyChoiceTitle("Logical Memory Story", "LogicalMemoryStory")]
[PropertyChoiceInfo("A story to remember.")]
public sealed class ACTStoryAudioType : CommonPropertyGroup, IACTAudioType
{
    [StringDropdownDisplay("Story Name", "Helen Carter", retainMissingValues: true, nameof(GetStoryNames))]
    public string StoryName { get; set; } = "";

    public static List<string> GetStoryNames() => [.. ACTLibrary.StoryNames];

    string IACTAudioType.Name => StoryName;

    public Task<IQuarlStream?> Load() => ACTLibrary.GetStoryTrack(StoryName);
}
