using Brisel.Shell;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>
/// Watches the presses while a game is played. Whoever hammers on the buttons, presses other keys or leaves the app is told about
/// it, and the trial that this has spoiled doesn't count.
/// </summary>
internal sealed class FairPlayGuardian : Component
{
    private const int TapsBetweenTrials = 1;

    /// <summary>In seconds. Presses that follow each other so fast are one that has bounced.</summary>
    private const double Bounce = 0.1;

    /// <summary>In seconds. Some people press twice what leads on, and are so slow.</summary>
    private const double SlowDoublePress = 0.8;

    /// <summary>They belong to the system, or to the app.</summary>
    private static readonly HashSet<Key> HarmlessKeys =
    [
        Key.None, Key.Escape, Key.CapsLock, Key.LeftShift, Key.RightShift,
        Key.F1, Key.F2, Key.F3, Key.F4, Key.F5, Key.F6, Key.F7, Key.F8, Key.F9, Key.F10, Key.F11, Key.F12,
    ];

    /// <summary>They lead on from pages and questions.</summary>
    private static readonly HashSet<Key> KeysToGoOn = [Key.Enter, Key.KeypadEnter, Key.Space];

    /// <summary>Who holds one of them means a command.</summary>
    private static readonly Key[] CommandKeys =
        [Key.LeftAlt, Key.RightAlt, Key.LeftControl, Key.RightControl, Key.LeftMeta, Key.RightMeta];

    private readonly HashSet<Key> answerKeys = [];
    private bool cueShows;
    private bool wasTooEarly;
    private bool trialRuns;
    private int taps;
    private double lastTap = double.NegativeInfinity;

    /// <summary>When the last page or question went.</summary>
    private double since;

    /// <summary>Whether somebody has turned to another window while the next trial could only be seen coming, and isn't back.</summary>
    private bool isAway;

    /// <summary>Tells the participant something, by the key of its text.</summary>
    public required Action<string> Warn { get; init; }

    /// <summary>Whether the trial was disturbed.</summary>
    public bool Spoiled { get; set; }

    /// <summary>A key may have closed the question that it was pressed for. Until the next frame the game still rests.</summary>
    private bool IsAsking => ModalDialog.IsShown || Engine.Clock.Stopped;

    /// <summary>An answer was pressed, whether or not one is asked for.</summary>
    public event Action? Tapped;

    public void Watch(Button button, params Key[] keys)
    {
        button.Pressed += _ => Tap();
        answerKeys.UnionWith(keys);
    }

    /// <summary>What comes next can be seen. To press now is no offence.</summary>
    public void BeginCue() => (cueShows, taps) = (true, 0);

    public void BeginTrial()
    {
        (trialRuns, Spoiled) = (true, false);
        if (isAway) ReportAbsence();
    }

    public void EndTrial() => (cueShows, trialRuns, taps) = (false, false, 0);

    /// <summary>One answer that comes too early spoils its trial in silence. Whoever goes on like this is told.</summary>
    public void Judge(bool isTooEarly)
    {
        Spoiled |= isTooEarly;
        if (isTooEarly && wasTooEarly) Warn("Games_FairPlayTooEarly");
        wasTooEarly = isTooEarly;
    }

    protected override void OnEnabled()
    {
        (since, isAway) = (Time.Real, false);
        EndTrial();
        Engine.Input.KeyChanged += TakeKey;
    }

    protected override void OnDisabled() => Engine.Input.KeyChanged -= TakeKey;

    protected override void OnFrame()
    {
        if (IsAsking) since = Time.Real;
    }

    protected override void OnFocusChanged(bool focused)
    {
        isAway = !focused && cueShows && !trialRuns;
        if (!focused && !isAway && !IsAsking) ReportAbsence();
    }

    private void TakeKey(KeyEvent key)
    {
        // The key that led here from a page is none of the game's.
        if (!key.Down || key.Repeated || key.Time <= since || IsAsking) return;
        if (answerKeys.Contains(key.Key)) Tap();
        else if (!IsHarmless(key)) Report("Games_FairPlayWrongKey");
    }

    private bool IsHarmless(KeyEvent key) =>
        HarmlessKeys.Contains(key.Key) || CommandKeys.Any(Engine.Input.IsHeld) || KeysToGoOn.Contains(key.Key) && key.Time - since <= SlowDoublePress;

    private void Tap()
    {
        if (!Running || IsAsking) return;
        Tapped?.Invoke();
        if (Time.Real - lastTap < Bounce) return;
        lastTap = Time.Real;
        if (cueShows || trialRuns || ++taps <= TapsBetweenTrials) return;
        taps = 0;
        Warn("Games_FairPlayGenericMessage");
    }

    private void ReportAbsence()
    {
        isAway = false;
        Report("Games_FairPlayOutFocus");
    }

    private void Report(string message)
    {
        if (cueShows && !trialRuns) return;
        Spoiled |= trialRuns;
        Warn(message);
    }
}
