using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the flanker task in sections.</summary>
[PropertyChoiceTitle("RUDir Flanker Task", "RUDirFlankerTask")]
[PropertyChoiceInfo("Participants say which way the middle one looks, with demonstration and practice.")]
public sealed class RUDirFlankerTaskStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => "Flanker";

    [BoolDisplay("Task Only", initial: false)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("EnableTutorial", initial: true)]
    public bool EnableTutorial { get; set; }

    [BoolDisplay("EnablePractice", initial: true)]
    public bool EnablePractice { get; set; }

    [BoolDisplay("EnableRemedial", initial: true)]
    public bool EnableRemedial { get; set; }

    [EnumDropdownDisplay("Stim Type", StimType.Shapes, nameof(GetStimType))]
    public StimType StimType { get; set; }

    /// <summary>How often the practice has each kind of trials in each of its three parts.</summary>
    [IntFieldDisplay("Practice Rounds per Stim", initial: 1, minimum: 1)]
    public int PracticeRoundsPerStim { get; set; }

    /// <summary>How often each of the four kinds of trials comes: both directions, with and without conflict.</summary>
    [IntFieldDisplay("Assessment Rounds per Stim", initial: 16, minimum: 1)]
    public int AssessmentRoundsPerStim { get; set; }

    /// <summary>Whether the pictures show in a different place each time.</summary>
    [BoolDisplay("Using Jitter", initial: true)]
    public bool UsingJitter { get; set; }

    /// <summary>How far apart these places are, in widths of a picture.</summary>
    [DoubleFieldDisplay("Jitter Amount", initial: 0.4, minimum: 0)]
    public double JitterAmount { get; set; }

    /// <remarks>The task has no end screen. Stored batteries keep the setting.</remarks>
    [BoolDisplay("Skip End Screen", initial: true)]
    public bool SkipEndScreen { get; set; }

    /// <summary>How long there is an answer to be given.</summary>
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    public double ResponseTime { get; set; }

    [DoubleFieldDisplay("Feedback Time", initial: 1.5, minimum: 0, postfix: "s")]
    public double FeedbackTime { get; set; }

    [DoubleFieldDisplay("ITI Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double ITITime { get; set; }

    /// <summary>How long the pictures stay.</summary>
    [DoubleFieldDisplay("Stim Display Time", initial: 0.5, minimum: 0, postfix: "s")]
    public double StimDisplayTime { get; set; }

    /// <remarks>Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting.</remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    public bool UsingRemedial { get; set; }

    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 4)]
    public int PracticeErrorsForRemedial { get; set; }

    public static List<ValueNamePair> GetStimType() => StimTypes.Offered;

    public void AddEmblem(Node island)
    {
        var arrow = island.Image(Drawings.Arrow);
        arrow.Tint = Theme.Accent;
        arrow.Node.Fill();
    }

    public void SetForHub() =>
        (PracticeRoundsPerStim, AssessmentRoundsPerStim, UsingJitter, StimDisplayTime) = (2, 4, false, 1);
}
