using Brisel.Shell;
using Quarl.Audio;
using Quarl.Host;
using Quarl.Utility;

namespace Brisel.Tasks.Vision;

/// <summary>What the contour task and its tutorial share: the field, the page that shows the shape, and the taps on both.</summary>
public abstract class ContourPanel<TStage> : TaskPanel<TStage> where TStage : BatteryStageInfo
{
    /// <summary>
    /// The quit button stands there. The field has the whole height, since a leaning squiggle needs it. Without a quit button it has the
    /// same size in the middle, so that the task is as hard.
    /// </summary>
    private const float RoomForQuitButton = Theme.Edge + 240 + Theme.Gap;

    private const double GuideSeconds = 20;

    // In seconds.
    private const double DelayBeforePatches = 0.25;
    protected const double FeedbackTime = 1;

    protected ContourField Field { get; private set; } = null!;

    protected QuarlClipPlayer FeedbackPlayer { get; private set; } = null!;

    /// <summary>When the field of this trial was still empty, on the clock of <see cref="Time.Played"/>.</summary>
    protected double TrialBegan { get; private set; }

    /// <summary>When the display showed the patches, in milliseconds since 1970.</summary>
    protected double PresentationTime { get; private set; }

    /// <summary>When the tap came, or the time for it was over; in milliseconds since 1970.</summary>
    protected double EndTime { get; private set; }

    /// <summary>The tap that ended the trial; null if there was none in time.</summary>
    protected FieldTap? Tap { get; private set; }

    protected override QuitWords QuitWords => new() { Title = "Quit Task", Question = "Are you sure you want to quit the contour test?" };

    protected override void OnCreated()
    {
        Node.OnMeanLight();
        base.OnCreated();
        Field = new(Room);
        FeedbackPlayer = Node.Add<QuarlClipPlayer>();
    }

    protected override Node AddRoom()
    {
        var left = QuitButton.Node.Active ? 0 : RoomForQuitButton / 2;
        return Node.Add("Field").Fill(left, 0, RoomForQuitButton - left, 0);
    }

    protected GaborGrid CreateGrid() => new(Room.Size, Engine.Screen.Size);

    /// <summary>Shows the shape by itself, until somebody taps it.</summary>
    protected IEnumerator<Wait?> Guide(Contour contour, IEnumerable<CurvePoint> patches, string title, string bottom, bool goesOnByItself)
    {
        // The bar would lie on the field.
        Node.GetAll<ProgressBarUI>(inactive: true).Single().Node.Active = false;
        Engine.Arrange();
        var guide = new ContourGuide(Room, contour, patches, CreateGrid().PatchSize, title, bottom);
        var began = Time.Now;
        Field.Listen();
        yield return Wait.Until(() =>
        {
            if (Field.Tap is { } tap && guide.Bounds.Contains(tap.Place)) return true;
            Field.Listen();
            return goesOnByItself && Time.Now - began > GuideSeconds;
        });
        guide.Close();
    }

    /// <summary>Shows the patches of a trial, and waits for a tap. It counts from the moment in which they are there.</summary>
    /// <param name="seconds">How long the trial lasts at most.</param>
    protected IEnumerator<Wait?> Present(ContourLayout layout, double fadeSeconds, double seconds)
    {
        Field.Clear();
        (Tap, TrialBegan) = (null, Time.Played);
        yield return Wait.Seconds(DelayBeforePatches);
        Field.Show(layout, CreateGrid().PatchSize, fadeSeconds);
        var onset = new Onset();
        yield return onset;
        PresentationTime = Epoch.Time - onset.Milliseconds;
        Field.Listen();
        yield return Wait.Until(() => Field.Tap is not null || Time.Played - TrialBegan > seconds);
        Tap = Field.Tap;
        EndTime = PresentationTime + 1000 * ((Tap?.Time ?? Time.Played) - onset.Time);
    }
}
