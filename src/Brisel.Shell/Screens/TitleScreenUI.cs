/*
 * Draws either the activities with a card for the chosen one, or a question for the participant's
 * name, and destroys the old page each time. ShowActivities finds the activities, lets the
 * reception look at them and builds the page; OnFrame has it rebuilt when the user, the study, the
 * element or the administrator's access changes. Start asks the reception for the next step, which
 * may begin the activity, open a dialog or ask for a name. The wanted activity travels along
 * through those questions, so that it is tried again once somebody has signed in.
 */
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// The first screen: who takes part, what there is to do, and the button that begins it. It shows; what comes when somebody presses that
/// button, or nobody presses anything any more, the <see cref="Reception"/> knows.
/// </summary>
/// <param name="ownActivities">What the program offers besides studies and batteries.</param>
public sealed class TitleScreenUI(IReadOnlyList<Activity> ownActivities) : ModePanel
{
    private readonly Reception reception = new();

    /// <summary>What the list was made for. A session moves on when its last battery has brought this screen back.</summary>
    private (string User, string Study, int Element, bool IsAdministrator) shown;

    /// <summary>Whether a dialog names whoever takes part.</summary>
    private bool isNaming;

    /// <summary>
    /// These belong to the page on show, and NewPage clears them. A null disk tells Refresh that
    /// AskName has put its question there, which must not be wiped away while somebody types.
    /// </summary>
    private ActivityCard? card;
    private DamageNotice? damage;
    private DiskNotice? disk;

    public override void FocusAcquired()
    {
        reception.Open();
        BatterySerialization.ShowBatteriesFor(PlayerData.UserName);
        // A link that says who comes mostly leads to one of the program's own activities.
        if (UserSelection.HasSuggestion) AskName(ShowActivities, ownActivities.FirstOrDefault(activity => activity.IsOffered())?.Words);
        else ShowActivities();
    }

    public override void FocusLost() => Reception.Leave();

    protected override void OnFrame()
    {
        // Half a name would become a part of the next one's.
        if (reception.Watch()) ShowActivities();
        // The dialog names somebody who is no longer signed in. The next line drops the flag, so
        // that later frames leave other dialogs alone.
        if (isNaming && !PlayerData.IsLoggedIn) ModalDialog.CloseCurrentModal();
        isNaming &= PlayerData.IsLoggedIn;
        // Only ShowActivities updates the place on record. A change that Refresh passes over,
        // because a name is being asked for, is therefore noticed again in every frame until the
        // activities are drawn.
        if (FindPlace() != shown) Refresh();
    }

    private static (string User, string Study, int Element, bool IsAdministrator) FindPlace() =>
        (PlayerData.UserName, ProtocolManager.Protocol, ProtocolManager.ElementNumber, Administrator.HasAccess);

    /// <summary>Begins the screen anew, below its top bar.</summary>
    private Node NewPage(string backTo)
    {
        Node.DestroyChildren();
        (card, damage, disk) = (null, null, null);
        var screen = Node.Column("Screen", Theme.Gap * 1.5f, Margins.All(Theme.Edge)).Fill().Stretched();
        var bar = screen.Row("Top", Theme.Gap).Sized(height: Theme.ControlHeight);
        if (backTo == "") bar.Text(ApplicationData.Name, Theme.TitleSize, bold: true).Tint = Theme.Accent;
        else bar.Button(backTo, ShowActivities);
        bar.Add("Space").Flexible();
        return screen;
    }

    /// <summary>Shows what has changed, unless somebody is just saying their name.</summary>
    private void Refresh()
    {
        if (Node.ActiveInTree && disk is not null) ShowActivities();
    }

    private void ShowActivities()
    {
        List<Activity> activities = [.. new ActivityFinder(ownActivities, Refresh).Find()];
        // Must come before the list and the card are built, since both read reception.Chosen.
        reception.Look(activities);
        shown = FindPlace();

        var screen = NewPage("");
        var asks = activities.Count == 0 && !PlayerData.IsLoggedIn;
        AddButtons(screen.Find("Top")!, asks);
        if (asks)
        {
            AddQuestion(screen, ShowActivities, new());
        }
        else
        {
            var middle = screen.Row("Middle", Theme.Gap * 1.5f).Flexible().Stretched();
            // A single activity needs no list: one gives the card alone, three give the list and
            // the card. With none, a signed-in participant still gets the card, and anybody else
            // the question above.
            if (activities.Count > 1)
            {
                middle.Column("Activities", Theme.SmallGap).Flexible(2).Stretched()
                    .Add(new ActivityList { Activities = activities, Chosen = reception.Chosen!, Picked = Pick });
            }
            card = middle.Column("Details", Theme.Gap, Margins.All(Theme.Edge)).AsCard().Flexible(3).Stretched()
                .Add(new ActivityCard { Start = () => Start(reception.Chosen!), AskName = AskNext });
            ShowDetails();
        }
        AddNotices(screen);
    }

    private void AddButtons(Node bar, bool asks)
    {
        if (PlayerData.IsLoggedIn) bar.Text(PlayerData.UserName, bold: true, alignment: Align.MiddleRight).Plain = true;
        if (!asks) bar.Button(PlayerData.IsLoggedIn ? "Change" : new NameWords().Title, AskNext);
        // ShowsEverything can hold without HasAccess. This button may therefore appear for
        // somebody whom OpenDesk still asks for the password, while "Files" needs access from the
        // start.
        if (Administrator.ShowsEverything) bar.Button("Build batteries", OpenDesk);
        if (Administrator.HasAccess) bar.Button("Files", () => Open("Files"));
        bar.Button("Settings", () => Open("Settings"));
    }

    private void AddNotices(Node screen)
    {
        screen.Add(disk = new DiskNotice(ShowDetails));
        screen.Column("Uploads").Stretched().Add(new UploadNotice());
        damage = screen.Column("Damage").Stretched().Add<DamageNotice>();
        screen.Add(new SoundNotice());
        if (Calibration.RecalibrationNeeded)
        {
            AddNotice(
                screen, Theme.Danger, Theme.OnAccent,
                "The calibration of the headphones was no use any more: sounds may be too loud. Please calibrate them in the settings.");
        }
        if (!StandardSettings.LimitsLevel)
        {
            AddNotice(
                screen, Theme.Danger, Theme.OnAccent,
                "The limit of 90 dB is off: sounds may be loud enough to harm the ears. Please switch it on in the settings.");
        }
        if (PlayerData.GlobalData.IsLocked && !Administrator.HasPassword) screen.Add(new SetUpNotice(changed: FocusAcquired));
    }

    internal static Node AddNotice(Node screen, Color color, Color textColor, string text)
    {
        var row = screen.Row("Notice", Theme.Gap, Margins.Sides(Theme.Gap, Theme.SmallGap));
        row.Add(new Box { Tint = color, Corner = Theme.Corner });
        var label = row.Text(text, Theme.SmallSize);
        label.Tint = textColor;
        label.Node.Flexible();
        return row;
    }

    private void Pick(Activity activity)
    {
        reception.Pick(activity);
        ShowDetails();
    }

    private void ShowDetails()
    {
        // A missing disk notice counts as able to begin: ShowActivities calls this before
        // AddNotices has made one. The notice gets this method as its callback, so that the card
        // can be corrected.
        card?.Show(reception.Chosen, canBegin: disk is not { CanBegin: false });
        // It may have turned out to be unreadable.
        damage?.Rebuild();
    }

    /// <param name="wanted">What was chosen, maybe before the participant signed in.</param>
    private void Start(Activity wanted)
    {
        // The disk is looked at afresh at each start, as the notice may be older than the press.
        // It exists here because both ways to this method follow a finished ShowActivities.
        disk!.Look();
        if (!disk.CanBegin) return;
        var name = PlayerData.UserName;
        switch (reception.Start(wanted))
        {
            case NextStep.Begin:
                reception.Begin();
                break;
            case NextStep.AskName:
                AskNameFor(wanted);
                break;
            case NextStep.AskWhetherAgain:
                AskWhether($"{name} has already begun this. Is that you?", "Yes, begin again", new(), wanted);
                break;
            case NextStep.AskWhetherSame:
                var words = wanted.Words();
                AskWhether(words.Same(name), words.Yes, words, wanted);
                break;
            case NextStep.TellMissing:
                Say(wanted.Name, $"This isn't on the list of {name}. Please choose from what you see now.", "Ok");
                break;
        }
    }

    private void AskWhether(string question, string yes, NameWords words, Activity wanted) => Say(question, "", yes, words.Another, isSame =>
    {
        if (isSame)
        {
            reception.Begin();
            return;
        }
        // Signing out comes first, so that the name asked for next is that of another person, who
        // then starts the same activity.
        reception.SignOut();
        AskNameFor(wanted);
    });

    /// <summary>Says something to whoever takes part, with their name in it. It goes when they are signed out.</summary>
    private void Say(string header, string text, string yes, string? no = null, Action<bool>? answered = null)
    {
        isNaming = true;
        ModalDialog.ShowCustomSimpleModal(header, text, yes, no, null, answer =>
        {
            // Cleared before the answer is acted on: a "no" can sign the participant out, and
            // OnFrame would then close whatever dialog is open.
            isNaming = false;
            answered?.Invoke(answer == ModalDialog.Response.A);
        });
    }

    private void AskNameFor(Activity wanted) => AskName(
        () =>
        {
            // The page has to be rebuilt first: Start needs its disk notice, and the reception
            // must have looked at what this person is offered. Start then judges the wanted
            // activity again, now with a name.
            ShowActivities();
            Start(wanted);
        },
        wanted.Words);

    private void AskNext()
    {
        Reception.CloseSettings();
        AskName(ShowActivities);
    }

    private void AskName(Action then, Func<NameWords>? words = null)
    {
        var said = words?.Invoke() ?? new();
        var screen = NewPage(said.Back);
        if (said.Languages.Count > 0)
        {
            // Another language builds the whole question anew with the same continuation, so what
            // was typed until then is gone.
            screen.Find("Top")!.DropDown(said.Languages, said.Language, language => AskName(then, () => said.In(language))).Node.Sized(width: 420);
        }
        AddQuestion(screen, then, said);
    }

    private static void AddQuestion(Node screen, Action then, NameWords said)
    {
        var middle = screen.Column("Middle", alignment: Align.UpperCenter).Flexible();
        var card = middle.Column("Card", Theme.Gap, Margins.All(Theme.Edge)).Sized(width: 1700).AsCard().Stretched();
        card.Text(said.Title, Theme.TitleSize, bold: true);
        var selection = card.Add("Selection").Sized(height: 240);
        // The delegates are joined in this order: Given runs before the continuation, and if it is
        // null, only the continuation runs.
        var users = selection.Add(new UserSelection { Chosen = said.Given + then, Words = said });
        // Without a list of names the card stays as small as its content. With one, the card and
        // the selection both grow into the free height.
        if (!users.ListsNames) return;
        card.Flexible();
        selection.Flexible();
    }

    private static void OpenDesk()
    {
        if (Administrator.HasAccess)
        {
            Open("Manage");
            return;
        }
        AdministratorPassword.Ask(Administrator.LogIn, () =>
        {
            // Access is checked once more, so that the desk stays shut if the login gave none.
            if (Administrator.HasAccess) Open("Manage");
        });
    }

    private static void Open(string window)
    {
        // The present window is pushed before the other one shows, so that popping the state, as
        // "Back" in the settings does, leads here again.
        MenuManager.PushCurrentWindowState();
        MenuManager.Show(window);
    }
}
