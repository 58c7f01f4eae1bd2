using Brisel.Shell;
using Quarl.Parameters;

namespace Brisel.Tasks.Sections;

/// <summary>The settings of the questions between the places of complex Corsi, when they are asked on their own.</summary>
[PropertyChoiceTitle("RUDir Corsi Distractor Task", "RUDirCorsiDistractorTask")]
[PropertyChoiceInfo("Participants answer the questions of the Corsi task, without anything to remember.")]
[FoundBy("attention, distraction")]
public sealed class RUDirCorsiDistractorTaskStageInfo : GeneralBatteryStageInfo
{
    /// <summary>How long there is an answer to be given.</summary>
    /// <remarks>The other times do nothing. Stored batteries keep them.</remarks>
    [RunsWith(atLeast: Doable.Reaction)]
    [DoubleFieldDisplay("Time to Respond", initial: 15, minimum: 0, postfix: "s")]
    [FieldInfo("After this time a question goes by unanswered. Usually 15 s.")]
    public double ResponseTime { get; set; }

    [DoubleFieldDisplay("Feedback Time", initial: 1.5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double FeedbackTime { get; set; }

    [DoubleFieldDisplay("Pre Task Time", initial: 0.5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double PreTaskTime { get; set; }

    [DoubleFieldDisplay("ITI Time", initial: 0.5, minimum: 0, postfix: "s")]
    [NoEffect]
    public double ITITime { get; set; }

    [DoubleFieldDisplay("Stim Display Time", initial: 1, minimum: 0, postfix: "s")]
    [NoEffect]
    public double StimDisplayTime { get; set; }
}
