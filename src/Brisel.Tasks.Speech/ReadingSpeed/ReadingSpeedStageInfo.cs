/*
 * Holds the story and the delay that ReadingSpeedPanel plays, and refuses a story without words.
 */
using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>The settings of the reading speed task.</summary>
[PropertyChoiceTitle("Varnel: Reading Speed", "ReadingSpeed")]
[PropertyChoiceInfo("Participants read a story, three words at a time, as fast as they like.")]
[FoundBy("language, words per minute")]
[StringFieldDisplay("StageLabel", "Stage Label", "Reading Speed")]
public sealed class ReadingSpeedStageInfo : GeneralBatteryStageInfo
{
    public override string DisplayStageTypeText => "Reading Speed";

    [MultiLineStringFieldDisplay("Story", "", IsMain = true)]
    [FieldInfo("What people read, three words at a time.")]
    public string Story { get; set; } = "";

    /// <summary>
    /// Counted anew for each group from when its words appear; at 0 the button is unlocked without
    /// a further pause.
    /// </summary>
    [RunsWith(atMost: Doable.Milliseconds)]
    [IntFieldDisplay("Delay", 250, 0, postfix: "ms")]
    [FieldInfo("For so long the next words can't be asked for, so that nobody skips them. Usually 250 ms.")]
    public int Delay { get; set; }

    /// <summary>
    /// A story of nothing but blanks would split into no words, and the task would end without
    /// showing any. Null means that nothing is wrong.
    /// </summary>
    public override SettingsFault? FindFault() => string.IsNullOrWhiteSpace(Story) ? Unseen("Please enter a story.") : null;
}
