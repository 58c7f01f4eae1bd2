using Brisel.Shell;
using Quarl.Audio;
using Quarl.Audio.Audiometry;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>A page on which an operator plays a sound, to measure what the headphones make of it.</summary>
public abstract class SoundPage : SubFrame
{
    private const double SecondsBetweenLooks = 1;

    private readonly QuarlClipPlayer clipPlayer = new();
    private volatile PlaybackStatus status;

    /// <summary>Counts what the operator asked for, so that a sound that was long in the making doesn't come after its time.</summary>
    private int request;

    private Button playButton = null!;
    private DropDown typeChoice = null!;
    private DropDown frequencyChoice = null!;
    private Label problem = null!;
    private Label hindrance = null!;

    private enum PlaybackStatus { None, Playing, Ending }

    protected HeadphonesPicture Headphones { get; } = new();

    protected bool IsPlaying => status == PlaybackStatus.Playing;

    protected int ChosenType => typeChoice.Chosen;

    protected Calibration.Tone ChosenTone => (Calibration.Tone)frequencyChoice.Chosen;

    /// <summary>What the operator hears, in words.</summary>
    protected string ChosenSound => (ChosenType, Calibration.GetToneName(ChosenTone)) switch
    {
        ((int)AudiometricCalibration.CalibrationSet.PureTone, var tone) => $"a tone of {tone}",
        ((int)AudiometricCalibration.CalibrationSet.Narrowband, var tone) => $"a noise around {tone}",
        _ => "a broadband noise",
    };

    /// <summary>Whether "Play" can be pressed. Where it can't, a notice says why.</summary>
    protected bool CanPlay { set => playButton.Interactable = value; }

    /// <summary>What comes of any volume but the full one.</summary>
    protected virtual string AtOtherVolumes => "or the levels will be wrong";

    public override void FocusAcquired()
    {
        (typeChoice.Chosen, frequencyChoice.Chosen) = (0, (int)Calibration.Tone._1000Hz);
        frequencyChoice.Interactable = true;
        Show(PlaybackStatus.None);
        clipPlayer.playbackEndedNotifier += () => status = PlaybackStatus.Ending; // on the sound thread
        Run(Watch());
    }

    public override void FocusLost()
    {
        StopRoutines();
        Stop();
        clipPlayer.Clear();
        Engine.Input.Focus = null;
    }

    /// <summary>Takes down the settings for a function that builds the sound, on a worker thread if it takes long.</summary>
    protected abstract Func<IQuarlStream> SetUpSound();

    /// <summary>Called each second: another sound device may be there by now, or another volume.</summary>
    protected virtual void WatchDevice()
    {
    }

    /// <summary>Why the sound isn't heard at its level; empty when it is. Asked each second.</summary>
    protected virtual string DescribeHindrance() =>
        !Engine.Sound.Present ? "This device has no headphones or loudspeakers: nothing can be heard."
            : Engine.Sound.DeviceVolume is not 1 and var share
                ? $"The volume of this device is at {100 * share:0} %. Set it to exactly 100 %, {AtOtherVolumes}."
                : "";

    /// <summary>Begins to play the sound that is set up now.</summary>
    protected virtual async Task Begin(QuarlClipPlayer player)
    {
        var (build, now) = (SetUpSound(), request);
        // Half a minute of noise takes so long to make that the screen would freeze.
        var stream = ChosenType == (int)AudiometricCalibration.CalibrationSet.PureTone ? build() : await Work.Run(build);
        if (now == request) await player.PlayStreamAsync(stream);
    }

    protected override void OnCreated() => Node.Add(clipPlayer);

    protected override void OnFrame()
    {
        if (status == PlaybackStatus.Ending) Show(PlaybackStatus.None);
    }

    /// <summary>Plays the sound, or begins it anew.</summary>
    protected async void Play()
    {
        Stop();
        Show(PlaybackStatus.Playing);
        var now = request;
        try
        {
            await Begin(clipPlayer);
            if (now == request) Show(PlaybackStatus.Playing); // the end of the last sound may have been told meanwhile
        }
        catch (Exception refusal)
        {
            // The sound box may fail in many ways.
            if (refusal is not StreamCompositionException) Log.Error("The sound could not be played.", refusal);
            if (now != request) return;
            Stop();
            problem.Text = refusal.Message;
        }
    }

    protected void Stop()
    {
        request++;
        problem.Text = "";
        clipPlayer.Stop();
        Show(PlaybackStatus.None);
    }

    /// <summary>What changes about a sound is heard at once.</summary>
    protected virtual void Replay()
    {
        if (IsPlaying) Play();
    }

    protected void AddPlayButton(Node parent, ButtonStyle style = ButtonStyle.Normal) =>
        playButton = parent.Button("Play", () => (IsPlaying ? (Action)Stop : Play)(), style);

    /// <summary>Adds the line that says why a sound isn't played, and the one that says why it isn't heard at its level.</summary>
    protected void AddNotices(Node parent)
    {
        problem = parent.Text("");
        hindrance = parent.Text("", Theme.SmallSize);
        problem.Tint = hindrance.Tint = Theme.Danger;
        hindrance.Plain = true;
    }

    protected void AddSoundChoices(Node parent, params IEnumerable<string> furtherTypes)
    {
        var types = Enumerable.Range(0, (int)AudiometricCalibration.CalibrationSet.MAX)
            .Select(type => Calibration.GetStimulusTypeName((AudiometricCalibration.CalibrationSet)type));
        typeChoice = AddChoice(parent, "Sound", [.. types, .. furtherTypes], _ =>
        {
            frequencyChoice.Interactable = ChosenType != (int)AudiometricCalibration.CalibrationSet.Broadband;
            Replay();
        });
        frequencyChoice = AddChoice(
            parent, "Frequency", [.. Enumerable.Range(0, (int)Calibration.Tone.MAX).Select(tone => Calibration.GetToneName((Calibration.Tone)tone))],
            _ => Replay());
    }

    internal static DropDown AddChoice(Node parent, string caption, IReadOnlyList<string> options, Action<int> changed)
    {
        var column = parent.Column(caption, Theme.SmallGap / 2).Flexible();
        column.Get<Stack>()!.Stretch = true;
        column.Text(caption, Theme.SmallSize).Tint = Theme.Muted;
        return column.DropDown(options, Math.Min(0, options.Count - 1), changed);
    }

    /// <summary>Says of levels that they were measured with another sound device than the one that is heard now.</summary>
    internal static string DescribeOther(string device) => $"measured with \"{device}\", not with this sound device.";

    private void Show(PlaybackStatus now)
    {
        status = now;
        playButton.Text = IsPlaying ? "Stop" : "Play";
        Headphones.Sounding = IsPlaying;
    }

    private IEnumerator<Wait?> Watch()
    {
        while (true)
        {
            hindrance.Text = DescribeHindrance();
            WatchDevice();
            yield return Wait.RealSeconds(SecondsBetweenLooks);
        }
    }
}
