using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the task that asks for the side with more animals.</summary>
[PropertyChoiceTitle("RUDir Numerical Stroop Task", "RUDirStroopTask")]
[PropertyChoiceInfo("Participants say which side has more animals, however large they are, with demonstration and practice.")]
public sealed class RUDirStroopTaskStageInfo : GeneralBatteryStageInfo, IComparisonTask
{
    public enum Stimuli { Animals, Dots, Numbers }

    public string TaskTitle => "More Animals";

    [BoolDisplay("Task Only", initial: false)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("EnableTutorial", initial: true)]
    public bool EnableTutorial { get; set; }

    [BoolDisplay("EnablePractice", initial: true)]
    public bool EnablePractice { get; set; }

    [BoolDisplay("EnableRemedial", initial: true)]
    public bool EnableRemedial { get; set; }

    /// <remarks>The task always shows animals. Stored batteries keep the setting, which changes nothing.</remarks>
    [EnumDropdownDisplay("Stim Type", Stimuli.Animals, nameof(GetStimType))]
    public Stimuli StimType { get; set; }

    /// <summary>How many trials there are in all. Stored batteries call it so.</summary>
    [IntFieldDisplay("NumTrialsPerCondition", "Number of Trials", initial: 20, minimum: 1)]
    public int NumberOfTrialsPerCondition { get; set; }

    [DoubleFieldDisplay("Highlight Time", initial: 0.5, postfix: "s")]
    public double HighlightTime { get; set; }

    [DoubleFieldDisplay("Feedback Time", initial: 1.5, postfix: "s")]
    public double FeedbackTime { get; set; }

    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    public double ResponseTime { get; set; }

    [BoolDisplay("Use Submit Button", initial: true)]
    public bool UseSubmitButton { get; set; }

    /// <remarks>
    /// Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting, which changes nothing.
    /// </remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    public bool UsingRemedial { get; set; }

    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 1)]
    public int PracticeErrorsForRemedial { get; set; }

    public static List<ValueNamePair> GetStimType() => [.. Enum.GetValues<Stimuli>().Select(stimuli => new ValueNamePair(stimuli, $"{stimuli}"))];

    public void AddEmblem(Node island)
    {
        foreach (var (left, bottom) in new[] { (0.24f, 0.46f), (0f, 0f), (0.48f, 0f) })
            island.Image(Drawings.Dog).Node.Anchor(new(left, bottom), new(left + 0.52f, bottom + 0.52f), default, default);
    }
}
