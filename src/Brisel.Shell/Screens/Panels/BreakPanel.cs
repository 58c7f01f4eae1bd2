/*
 * Shows a clock that runs down to the end of a break, or an apology when the stage stands for an
 * error. Begin sets the time at which the break ends, and OnFrame compares it with the present one
 * and either goes on or offers the button. Continue asks first while time is left. The flag
 * timeIsUp ties the three together: once it is set, the clock rests and the button goes on without
 * a question.
 */
using Quarl.Data;
using Quarl.Host;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>A rest with a clock that runs down.</summary>
public sealed class BreakPanel : StagePage<BreakStageInfo>
{
    private Label clock = null!;
    private double end;
    private bool timeIsUp;

    protected override void Begin()
    {
        // Comes before the branch for errors, so the text for quitting holds there too.
        var options = BatteryManager.GetConfiguration<ConfigurationOptions>();
        QuitButton.SetText(options.QuitButtonText);
        if (StageInfo.TellsOfError)
        {
            // Keeps OnFrame away from the clock, which isn't made in this case, and lets Continue
            // go on at once.
            timeIsUp = true;
            AddTexts("Something went wrong here. It isn't your fault.", "This part can't be shown. Press the button to go on with the next one.");
            if (Administrator.ShowsEverything) Content.Text(StageInfo.BreakText, Theme.SmallSize).Tint = Theme.Muted;
            return;
        }

        ContinueButton.SetText(options.SkipBreakText);
        // Participants may skip the break, but aren't led to.
        ContinueButton.SetButtonState(false);
        ContinueButton.Node.Active = StageInfo.AllowSkipBreak;
        // A stage whose text is still the default takes the one from the battery's options.
        var text = StageInfo.BreakText == BreakStageInfo.DefaultText ? options.BreakText : StageInfo.BreakText;
        Content.Reading(text, isHeading: true, Align.Center);
        clock = Content.Row("Clock", alignment: Align.Center).Text(TimeOf(StageInfo.BreakDuration), 200);
        clock.Tint = Theme.Accent;
        // The clock keeps its width, or it would jump with every narrow digit.
        clock.Wrap = false;
        clock.Node.Sized(width: clock.Wish(Axis.X)!.Value.Preferred);
        end = Time.Now + StageInfo.BreakDuration;
    }

    protected override void OnFrame()
    {
        if (StageInfo is null || timeIsUp) return;
        // Rounds up, so 0:01 stands during the whole last second and 0 means that the break is
        // over. Without the small subtraction, a rounding error at the start could make 90 seconds
        // show as 1:31.
        var left = (int)Math.Ceiling(end - Time.Now - 1e-6);
        clock.Text = TimeOf(left);
        if (left > 0) return;
        timeIsUp = true;
        // Now that the break is over, there is nothing left to skip.
        if (IsAsking) ModalDialog.CloseCurrentModal();
        IsAsking = false;
        if (StageInfo.AutomaticallyEndBreak)
        {
            GoOn();
        }
        else
        {
            ContinueButton.SetText("Continue");
            ContinueButton.SetButtonState(true);
            // Also brings the button where skipping wasn't allowed and it was hidden until now.
            ContinueButton.Node.Active = true;
        }
    }

    protected override void Continue()
    {
        if (timeIsUp)
        {
            GoOn();
            return;
        }

        // Tells OnFrame that the open dialog is this question, so that it closes it when the time
        // runs out.
        IsAsking = true;
        ModalDialog.ShowSimpleModal(ModalDialog.Mode.YesNo, "Skip the break?", "Would you like to go on now?", answer =>
        {
            IsAsking = false;
            if (answer == ModalDialog.Response.Yes) GoOn();
        });
    }

    /// <summary>
    /// Minutes aren't split into hours: 90 gives 1:30, 5 gives 0:05 and 3600 gives 60:00.
    /// </summary>
    private static string TimeOf(int seconds) => $"{seconds / 60}:{seconds % 60:00}";

    /// <summary>What the break says where its stage has no text of its own.</summary>
    [PropertyChoiceTitle("Break Options", "BreakOptions")]
    [PropertyChoiceInfo("What breaks say that have no text of their own.")]
    public sealed class ConfigurationOptions : CommonPropertyGroup, IBatteryStageConfiguration
    {
        public string BatteryStageName => "Break";

        [StringFieldDisplay("Skip Break Text", "Skip Break")]
        public string SkipBreakText { get; set; } = "";

        [StringFieldDisplay("Break Text", BreakStageInfo.DefaultText)]
        public string BreakText { get; set; } = "";

        [StringFieldDisplay("Quit Button Text", "Quit")]
        public string QuitButtonText { get; set; } = "";
    }
}
