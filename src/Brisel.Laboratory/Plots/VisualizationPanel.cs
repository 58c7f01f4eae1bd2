/*
 * Builds the sounds of one trial at a time from a copy of an assessment, plots and plays them, and
 * hands simulated answers to its algorithm. BeginTask starts a run through BeginRun; a new run, an
 * answer and a new draw all end in Regenerate, which locks the buttons, lets the renderer build
 * and starts ShowSounds. That routine waits for the renderer, unlocks the buttons and passes on to
 * DrawPlot, which draws in the background. The assessment and the renderer belong together and are
 * replaced together in BeginRun.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Audio;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;
using Quarl.Scripting;

namespace Brisel.Laboratory;

/// <summary>
/// Lets researchers see and hear what an assessment would present, trial by trial, and answer in the participant's place.
/// </summary>
public sealed class VisualizationPanel : StagePanel<LocalAssessmentStageInfo>
{
    private const string Folder = "Stimuli";
    /// <summary>
    /// Up to this many lines of parameters stay in one column; UpdateParameterText splits longer
    /// texts in two.
    /// </summary>
    private const int MostLinesInColumn = 4;

    /// <summary>
    /// The order gives the intervals their numbers: 0 is the target, 1 the standard, as in the
    /// interval choice and in SaveSetAsWav.
    /// </summary>
    private static readonly bool[] TargetAndStandard = [true, false];

    private readonly QuarlClipPlayer clipPlayer = new();
    /// <summary>
    /// Stays as it was handed over; each run works on a clone, so a restart finds nothing left of
    /// earlier answers.
    /// </summary>
    private AssessmentInfo original = null!;
    private GlobalRuntimeContext scriptContext = null!;
    private AssessmentInfo assessment = null!;
    private StimulusCollectionRenderer renderer = null!;
    private string dateTimeString = "";
    private int trialNum;
    private bool taskSerialized;

    private Label title = null!;
    private Node parameterBand = null!;
    private Label[] parameterTexts = null!;
    private DropDown plotChoice = null!;
    private DropDown intervalChoice = null!;
    private DropDown channelChoice = null!;
    private PlotView plot = null!;
    private Label notice = null!;
    private Button playButton = null!;
    private Button regenerateButton = null!;
    private Button saveButton = null!;
    private Button correctButton = null!;
    private Button incorrectButton = null!;
    private Button restartButton = null!;

    /// <summary>
    /// Looked up at each use, because BeginRun puts another assessment in place.
    /// </summary>
    private IAlgorithm Algorithm => assessment.TaskConfiguration.GetAlgorithm();

    private bool HasStandards => assessment.TaskConfiguration.HasStandards;

    /// <summary>
    /// Taken once per visit, so that saves of one visit with the same file name share a folder.
    /// </summary>
    public override void FocusAcquired() => dateTimeString = FilePath.TimeStamp;

    public override void FocusLost()
    {
        StopRoutines();
        clipPlayer.Clear();
        // Null if the panel loses focus before any task has begun.
        assessment?.Templates.Unlink();
    }

    public override void BeginTask(LocalAssessmentStageInfo stageInfo, GlobalRuntimeContext scriptContext)
    {
        (original, this.scriptContext) = (stageInfo.AssessmentInfo!, scriptContext);
        // An assessment without a name goes by its first stimulus; without stimuli the title stays
        // empty.
        title.Text = original.Name.Length > 0 ? original.Name
            : original.StimulusCollection.Stimuli.FirstOrDefault()?.GetSelectionTitle() ?? "";
        BeginRun();
        // Has to follow BeginRun, since HasStandards reads the assessment that is set there.
        intervalChoice.Node.Parent!.Active = HasStandards;
    }

    protected override void OnCreated()
    {
        Node.Add(clipPlayer);
        var screen = Node.Column("Screen", Theme.Gap, Margins.All(Theme.Edge)).Fill().Stretched();
        var top = screen.Row("Top", Theme.Gap);
        title = top.Text("", Theme.HeadingSize, bold: true);
        title.Plain = true;
        title.Node.Flexible();
        // The band is created only further down; the field is read at the click, not here.
        top.Button("Parameters", () => parameterBand.Active = !parameterBand.Active);
        top.Button("Close", BatteryManager.AdvanceBatteryStage);

        parameterBand = screen.Row("Parameters", Theme.Gap, alignment: Align.UpperLeft);
        parameterTexts = [AddParameterText(), AddParameterText()];
        parameterBand.Active = false;

        var body = screen.Row("Body", Theme.Gap).Flexible().Stretched();
        var left = body.Column("Sound", Theme.Gap).Flexible().Stretched();
        var choices = left.Row("Choices", Theme.Gap);
        // DrawPlot casts the chosen position back to a PlotType, so the names must run from 0 in
        // the order of the values, without MAX.
        plotChoice = SoundPage.AddChoice(
            choices, "Plot", [.. Enumerable.Range(0, (int)PlotType.MAX).Select(type => ((PlotType)type).ToDisplayName())], ChangedPlotType);
        plotChoice.Node.Parent!.Flexible(1.8f);
        intervalChoice = SoundPage.AddChoice(choices, "Interval", ["Target", "Standard"], ChangedPlotType);
        // The position is cast to an AudioChannel, so this order must match the numbering of that
        // enum.
        channelChoice = SoundPage.AddChoice(choices, "Channel", ["Left", "Right", "Both"], ChangedPlotType);
        var card = left.Add("Plot").Flexible().AsCard();
        plot = card.Add("Picture").Fill(Theme.Gap, Theme.Gap, Theme.Gap, Theme.Gap).Add<PlotView>();
        notice = card.Add("Notice").Fill(Theme.Edge, Theme.Edge, Theme.Edge, Theme.Edge).Add(new Label { Alignment = Align.Center });

        var buttons = body.Column("Buttons", Theme.Gap).Sized(width: 420).Stretched();
        playButton = buttons.Button("Play", Play, ButtonStyle.Primary);
        regenerateButton = buttons.Button("Regenerate", Regenerate);
        saveButton = buttons.Button("Save WAV", SaveSetAsWav);
        buttons.Add("Space").Flexible();
        buttons.Text("Simulate an answer", Theme.SmallSize).Tint = Theme.Muted;
        correctButton = buttons.Button("Correct", () => Simulate(correct: true));
        incorrectButton = buttons.Button("Incorrect", () => Simulate(correct: false));
        restartButton = buttons.Button("Restart", BeginRun);
    }

    /// <summary>Begins with the first trial, as a participant would.</summary>
    private void BeginRun()
    {
        // Only the first run has no earlier assessment to unlink.
        assessment?.Templates.Unlink();
        assessment = original.Clone();
        assessment.InitializeParameters(scriptContext);
        // The number of intervals must match the flags that Regenerate passes to BuildSet: two
        // with standards, otherwise one.
        renderer = assessment.Begin(scriptContext, HasStandards ? 2 : 1);
        trialNum = 1;
        Regenerate();
    }

    /// <summary>Builds the sounds of the trial, with new draws of everything that is up to chance.</summary>
    private void Regenerate()
    {
        // A routine left from the last build would also wait for this renderer, and unlock the
        // buttons or draw a second time.
        StopRoutines();
        clipPlayer.Stop();
        SetUsable(sounds: false, regenerate: false);
        renderer.BuildSet(HasStandards ? TargetAndStandard : TargetAndStandard[..1]);
        // Comes after BuildSet, so that the text describes the draws of this trial.
        UpdateParameterText();
        Run(ShowSounds());
    }

    private IEnumerator<Wait?> ShowSounds()
    {
        ShowPlot(null, "The sounds are being built.");
        while (!renderer.AllSoundsReady) yield return Wait.NextFrame;
        if (renderer.ErrorReport is { Length: > 0 } error)
        {
            // Cleared so that this report isn't taken for a failure of the next build.
            renderer.ErrorReport = "";
            ShowPlot(null, "These sounds can't be built.");
            // Only Regenerate stays usable, as there is nothing to play, save or answer.
            SetUsable(sounds: false, regenerate: true);
            ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Stimulus Error", SoundAdvice.AddTo(error));
            yield break;
        }

        // Unlocks before the drawing, so that one can listen or answer while the plot is still in
        // work.
        SetUsable(sounds: true, regenerate: true);
        yield return Wait.For(DrawPlot());
    }

    private IEnumerator<Wait?> DrawPlot()
    {
        ShowPlot(null, "");
        // Read before the work starts, so that the drawing doesn't touch the controls from another
        // thread.
        var (type, channel) = ((PlotType)plotChoice.Chosen, (AudioChannel)channelChoice.Chosen);
        var sound = renderer.GetClip(intervalChoice.Chosen).HardClip().Cache();
        // Has to stop here: the search for the peak of a waveform throws on no samples, and not
        // with the ArgumentException that is handled below.
        if (sound.ChannelSamples == 0)
        {
            ShowPlot(null, "There is nothing to hear in this interval.");
            yield break;
        }

        var drawing = Work.Run(() => SoundPlots.Draw(sound, type, channel));
        // If the routine is stopped here, the drawing may still finish, but its picture is never
        // shown.
        yield return Wait.Until(() => drawing.IsCompleted);
        // An ArgumentException becomes a notice in place of the plot. Any other failure is thrown
        // again by GetResult.
        if (drawing.Exception?.InnerException is ArgumentException tooShort) ShowPlot(null, tooShort.Message);
        else ShowPlot(drawing.GetAwaiter().GetResult(), "");
    }

    private void ShowPlot(ScottPlot.Plot? picture, string text) => (plot.Plot, notice.Text) = (picture, text);

    private void ChangedPlotType(int chosen)
    {
        // Without finished sounds there is nothing to draw. The choice isn't lost, as DrawPlot
        // reads it once they are ready.
        if (!playButton.Interactable) return;
        StopRoutines();
        clipPlayer.Stop();
        Run(DrawPlot());
    }

    private void Play()
    {
        var sound = renderer.GetClip(intervalChoice.Chosen);
        clipPlayer.Stop();
        // Reset only after the player has stopped, and before it gets the stream again.
        sound.Reset();
        clipPlayer.PlayStream(sound);
    }

    private void Simulate(bool correct)
    {
        trialNum++;
        switch (Algorithm)
        {
            case IBinaryOutcomeAlgorithm algorithm:
                algorithm.SubmitTrialResult(correct);
                break;
            case IResponseCollectionAlgorithm algorithm:
                // This kind of algorithm gets 0 as its answer; SetUsable leaves only the Correct
                // button for it.
                algorithm.SubmitTrialResult(0);
                break;
        }
        Regenerate();
    }

    /// <summary>Writes the sounds at full scale, whatever their level, and once in each visit what they were made of.</summary>
    private void SaveSetAsWav()
    {
        clipPlayer.Stop();
        var stem = assessment.GetFileName();
        var folder = DataManagement.PathForDataDirectory(Path.Combine(Folder, $"{stem}_{dateTimeString}"));
        var saved = false;
        try
        {
            Directory.CreateDirectory(folder);
            if (!taskSerialized) DurableFile.Replace(Path.Combine(folder, stem + ".json"), assessment.Serialize().ToJsonString());
            taskSerialized = true;
            // A failed target ends the saving, so the standard isn't tried. False from Save and a
            // caught exception lead to the same message.
            saved = HasStandards ? Save(0, "_Target") && Save(1, "_Standard") : Save(0, "");
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error("Sounds could not be saved.", failure);
        }
        ModalDialog.ShowSimpleModal(
            ModalDialog.Mode.Accept, saved ? "Saved" : "Not saved",
            saved ? $"The sounds are in {folder}." : $"The sounds can't be written to {folder}. Is the disk full?");

        bool Save(int interval, string kind) =>
            WaveEncoding.SaveStream(Path.Combine(folder, $"{stem}{kind}.wav"), renderer.GetClip(interval).SlowRangeFitter());
    }

    private void SetUsable(bool sounds, bool regenerate)
    {
        playButton.Interactable = saveButton.Interactable = restartButton.Interactable = sounds;
        regenerateButton.Interactable = regenerate;
        // Once the algorithm is done no more answers are taken, while Restart and Regenerate stay
        // usable.
        correctButton.Interactable = sounds && !Algorithm.IsDone();
        // Builds on the state just given to correctButton, so the order of these two lines
        // matters.
        incorrectButton.Interactable = correctButton.Interactable && Algorithm is IBinaryOutcomeAlgorithm;
    }

    private void UpdateParameterText()
    {
        string[] lines = [$"Trial: {trialNum}", .. assessment.Templates.DescribeParameters()];
        // The first column gets the odd line: 4 lines stay together and leave the second column
        // empty, 5 become 3 and 2.
        var first = lines.Length <= MostLinesInColumn ? lines.Length : (lines.Length + 1) / 2;
        parameterTexts[0].Text = string.Join('\n', lines[..first]);
        parameterTexts[1].Text = string.Join('\n', lines[first..]);
    }

    private Label AddParameterText()
    {
        var text = parameterBand.Text("", Theme.SmallSize, alignment: Align.UpperLeft);
        text.Plain = true;
        text.Node.Flexible();
        return text;
    }
}
