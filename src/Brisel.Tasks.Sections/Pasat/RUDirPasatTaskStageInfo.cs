using Brisel.Shell;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the serial addition in sections. Of its four times only one does anything; stored batteries keep the others.</summary>
[PropertyChoiceTitle("RUDir PASAT+ Task", "RUDirPasatTask")]
[PropertyChoiceInfo("Participants always add the last two numbers, with demonstration and practice.")]
public sealed class RUDirPasatTaskStageInfo : GeneralBatteryStageInfo, IIslandTask
{
    public string TaskTitle => "Number Chain";

    [BoolDisplay("Task Only", initial: false)]
    public bool TaskOnly { get; set; }

    [BoolDisplay("EnableTutorial", initial: true)]
    public bool EnableTutorial { get; set; }

    [BoolDisplay("EnablePractice", initial: true)]
    public bool EnablePractice { get; set; }

    [BoolDisplay("EnableRemedial", initial: true)]
    public bool EnableRemedial { get; set; }

    [DoubleFieldDisplay("Stim Prep Duration", initial: 1, minimum: 0, postfix: "s")]
    public double StimPrepDuration { get; set; }

    [DoubleFieldDisplay("Cue Duration", initial: 3, minimum: 0, postfix: "s")]
    public double CueDuration { get; set; }

    /// <summary>How long there is an answer to be given.</summary>
    [DoubleFieldDisplay("Response Time", initial: 30, minimum: 0, postfix: "s")]
    public double ResponseTime { get; set; }

    [DoubleFieldDisplay("Highlight Duration of Practice Answers", initial: 0.5, minimum: 0, postfix: "s")]
    public double PracticeResponseHighlightTime { get; set; }

    /// <remarks>Whether there is a second practice says <see cref="EnableRemedial"/>. Stored batteries keep this setting.</remarks>
    [BoolDisplay("Using Remedial", initial: true)]
    public bool UsingRemedial { get; set; }

    [IntFieldDisplay("Num Practice Errors For Remedial", initial: 3)]
    public int PracticeErrorsForRemedial { get; set; }

    /// <summary>How many numbers a practice has. The first has no answer.</summary>
    [IntFieldDisplay("Num Practice Trials", initial: 6)]
    public int NumPracticeTrials { get; set; }

    /// <summary>How many numbers the assessment has. The first has no answer.</summary>
    [IntFieldDisplay("Num Assessment Trials", initial: 21)]
    public int NumAssessmentTrials { get; set; }

    public void AddEmblem(Node island)
    {
        var sum = island.Text("4 + 5", 200, bold: true, Align.Center);
        (sum.SmallestSize, sum.Wrap, sum.Tint) = (20, false, Theme.Accent);
        sum.Node.Fill();
    }

    public void SetForHub() => PracticeErrorsForRemedial = 1;
}
