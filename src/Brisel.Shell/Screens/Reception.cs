using System.Runtime.CompilerServices;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>What comes when somebody wants to begin something.</summary>
internal enum NextStep
{
    Begin,

    /// <summary>They say who they are.</summary>
    AskName,

    /// <summary>They say whether it was them who has begun it before. Numbers are easily mistyped, and then the results of two people would be mixed up.</summary>
    AskWhetherAgain,

    /// <summary>They say whether they are who the screen names. A session of a study is played once: in another's place, it would be lost to them.</summary>
    AskWhetherSame,

    /// <summary>They hear that it isn't on their list, and choose from that.</summary>
    TellMissing,

    /// <summary>They see what there is for them.</summary>
    Show,
}

/// <summary>Knows who sits in front of the first screen, as far as a device can know that, what they want, and what to ask them before it begins.</summary>
internal sealed class Reception
{
    /// <summary>After so long without a press, somebody else may sit there.</summary>
    private static readonly TimeSpan LongestPause = TimeSpan.FromMinutes(5);

    /// <summary>Whether whoever had signed in may have gone, on another screen, before the administrator came there.</summary>
    private static readonly PerHost<StrongBox<bool>> MayHaveGone = new(() => new());

    /// <summary>Who has seen the list last. Nobody has a name until they say it.</summary>
    private (string Name, DateTimeOffset SignedIn, string Study, int Element) seen = ("", default, "", 0);

    /// <summary>When somebody has pressed something last, or has come back here after that. Null before the first press.</summary>
    private DateTimeOffset? lastPress;

    /// <summary>When somebody has signed in whose place another may have taken since.</summary>
    private DateTimeOffset doubted;

    /// <summary>Whether something was begun since this screen was there last.</summary>
    private bool hasBegun;

    /// <summary>Whether whoever sits there has pressed in the list what is chosen.</summary>
    private bool isPicked;

    private static (string Name, DateTimeOffset SignedIn, string Study, int Element) Current =>
        (PlayerData.IsLoggedIn ? PlayerData.UserName : "", PlayerData.SignedIn, ProtocolManager.Protocol, ProtocolManager.ElementNumber);

    /// <summary>
    /// Whether whoever looks after participants has signed somebody in on another screen, or changed their study there. On an open device,
    /// people do so for themselves, too, but not after one another.
    /// </summary>
    private bool WasEnrolled => Administrator.HasLocked ? Current != seen : PlayerData.SignedIn != seen.SignedIn && PlayerData.HasFollowed;

    /// <summary>Whether the current user may have begun their study. Its place tells only of what was played to its end.</summary>
    private static bool MayHaveBegunStudy => ProtocolManager.ElementNumber > 0 || PlayerData.HasTakenPart;

    /// <summary>What the screen shows of the list, if there is anything.</summary>
    public Activity? Chosen { get; private set; }

    /// <summary>
    /// The screen has come to the front, maybe since the next one has pressed the last button of somebody who went long ago. Whoever is
    /// still there has time to see what they have done. What the administrator has opened is closed if they may have gone meanwhile.
    /// </summary>
    public void Open()
    {
        var input = Engine.Current.Input;
        if (Administrator.HasLocked && input.LongestPause > LongestPause) Administrator.LogOut();
        if (input.LastPress != default) lastPress = Time.UtcNow;
        // People rest in batteries, and go on. Elsewhere, the next one may have looked around before they came here.
        var pause = hasBegun ? input.LastPause : input.LongestPause;
        if (pause > LongestPause || !hasBegun && MayHaveGone.Value.Value || WasEnrolled) doubted = PlayerData.SignedIn;
        hasBegun = false;
    }

    /// <summary>Another screen has taken the place of this one.</summary>
    public static void Leave()
    {
        Engine.Current.Input.LongestPause = TimeSpan.Zero;
        MayHaveGone.Value.Value = false;
    }

    /// <summary>Somebody has entered the administrator's password. However long nobody was there before, the administrator is now.</summary>
    public static void MeetAdministrator()
    {
        var input = Engine.Current.Input;
        MayHaveGone.Value.Value |= input.LongestPause > LongestPause;
        input.LongestPause = TimeSpan.Zero;
    }

    /// <summary>Somebody has pressed it in the list.</summary>
    public void Pick(Activity activity) => (Chosen, isPicked) = (activity, true);

    /// <summary>Chooses from a list what to show of it. Whoever has a study gets it, unless they have pressed something else.</summary>
    public void Look(IReadOnlyList<Activity> activities)
    {
        if (Current != seen)
        {
            // What somebody has pressed doesn't count for whoever comes after them.
            isPicked &= seen.Name == "";
            if (!isPicked) Chosen = activities.FirstOrDefault(activity => activity.IsStudy) ?? Chosen;
            seen = Current;
        }
        Chosen = activities.FirstOrDefault(activity => activity.IsSameAs(Chosen)) ?? activities.FirstOrDefault();
    }

    /// <summary>Notices when nobody is there any more. On a locked device, the next one finds neither their name nor what the administrator has opened.</summary>
    /// <returns>Whether the screen must begin anew for whoever comes next.</returns>
    public bool Watch()
    {
        var press = Engine.Current.Input.LastPress;
        // Nobody has gone yet. The name from a study's link waits for whoever comes.
        if (press == default) return false;
        lastPress ??= press;
        if ((Time.UtcNow - lastPress.Value).Duration() <= LongestPause)
        {
            if (press > lastPress) lastPress = press;
            return false;
        }
        lastPress = Time.UtcNow;
        (doubted, isPicked) = (PlayerData.SignedIn, false);
        if (Administrator.HasLocked && (PlayerData.IsLoggedIn || Administrator.HasAccess)) SignOut();
        return Administrator.HasLocked;
    }

    /// <summary>Somebody wants to begin something.</summary>
    /// <param name="wanted">Where they have pressed the button, maybe before they said their name. Some participants have a list of their own.</param>
    public NextStep Start(Activity wanted)
    {
        // Nothing has moved while the device slept.
        Watch();
        CloseSettings();
        if (Administrator.HasLocked && PlayerData.HasTakenPart) SignOut();
        return !PlayerData.IsLoggedIn ? NextStep.AskName
            : Chosen is null ? NextStep.Show
            : !Chosen.IsSameAs(wanted) && (isPicked || !Chosen.IsStudy) ? NextStep.TellMissing
            : Chosen.IsOver() || Chosen.Describe() is null ? NextStep.Show
            : BatteryHistory.OfCurrentUser.HasBegun(Chosen) ? NextStep.AskWhetherAgain
            : doubted == PlayerData.SignedIn || Chosen.IsStudy && MayHaveBegunStudy ? NextStep.AskWhetherSame
            : NextStep.Begin;
    }

    /// <summary>Whoever has said their name sits there, and begins what is chosen.</summary>
    public void Begin()
    {
        (doubted, hasBegun, isPicked) = (default, true, false);
        Chosen!.Begin();
    }

    /// <summary>Whoever sits there isn't who has said their name. What was pressed is their own.</summary>
    public void SignOut()
    {
        PlayerData.LogOut();
        BatterySerialization.ShowBatteriesFor(PlayerData.UserName);
        seen = ("", default, "", 0);
    }

    /// <summary>Whoever takes part on a locked device isn't its administrator any more.</summary>
    public static void CloseSettings()
    {
        if (PlayerData.GlobalData.IsLocked) Administrator.LogOut();
    }
}
