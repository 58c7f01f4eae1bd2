/*
 * Runs trials in which a sound repeats until one of the named answers is pressed, and logs each
 * trial. CreateView builds the buttons and has to come first, since Answers reads the view.
 * HearSound starts a routine that answers by itself when automation is on; TakeAnswer stops it,
 * writes the record and hands back the number of the answer.
 */
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Tasks.Psychoacoustic;

/// <summary>A sound is heard again and again, until one of up to four answers is pressed.</summary>
public sealed class CustomSelectionPanel : RepeatingPanel<ICustomSelectionTask>
{
    private const double SecondsUntilAutomaticAnswer = 1;

    private static readonly LogRecord<CustomSelectionPanel> Trial = new("Hearing tasks", "Custom selection, after each trial:")
    {
        { "Trial", "Number of the trial, from 0.", task => task.TrialNum },
        { "SubmissionTime", "ms since 1970", "When the answer was pressed.", task => task.Answers.Reaction.ResponseTime },
        { "Response", "Number of the answer, from 1 to 4.", task => task.Answers.Reaction.Response },
        {
            "Sound", "How the sound that was heard last was made: what was drawn by chance, the calibration, and the volume of the device (1 is full). "
                + "Where a value is drawn for each interval, it was another one each time before.", task => task.Sound.DeepClone()
        },
        { "QuestionTime", "ms since 1970", "When the question was shown, and the sound began.", task => task.Answers.Reaction.PresentationTime },
    };

    private AnswerRow<int> view = null!;
    private Routine? automaticAnswer;

    protected override Answers<int> Answers => view.Answers;

    protected override bool Automated => StandardSettings.Automation.IsOn;

    /// <summary>The numbers of the answers that can be given.</summary>
    private IEnumerable<int> Choices =>
        from choice in Task.ButtonTexts.Index()
        where choice.Item.Length > 0
        select choice.Index + 1;

    protected override void CreateView()
    {
        view = new(Room) { Instructions = Task.InstructionsText == "" ? "Which answer fits the sound?" : Task.InstructionsText };
        // Answers count from 1 and texts from 0, hence the - 1. With the texts "yes", "" and "no"
        // the buttons are 1 and 3: the gap stays, so a number always means the same text.
        foreach (var choice in Choices) view.AddButton(Task.ButtonTexts[choice - 1], choice);
    }

    protected override void HearSound()
    {
        if (!Automated) return;
        // The sound can come again while the last routine still waits. Only the newest may press a
        // button.
        automaticAnswer?.Stop();
        automaticAnswer = Run(AnswerAutomatically());
    }

    protected override int TakeAnswer()
    {
        // When a person was faster, the routine would otherwise wake up later and answer once
        // more.
        automaticAnswer?.Stop();
        Measurement.LogTrial(Trial, this);
        return Answers.Reaction.Response!.Value;
    }

    /// <summary>Presses what is called right, or else the first button.</summary>
    private IEnumerator<Wait?> AnswerAutomatically()
    {
        var time = Time.Now + SecondsUntilAutomaticAnswer;
        yield return Wait.Until(() => Time.Now >= time || !Player.IsPlaying);
        // FirstOrDefault gives 0 when no text is "right", in capitals or not. Answers start at 1,
        // so 0 can only mean that none was found, and the first button that has a text is taken.
        var right = Choices.FirstOrDefault(choice => Task.ButtonTexts[choice - 1].Equals("right", StringComparison.OrdinalIgnoreCase));
        Answers.Choose(right > 0 ? right : Choices.First());
    }
}
