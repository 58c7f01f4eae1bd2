using System.Text.Json.Nodes;
using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>The first screen: who takes part, what there is to do, and the button that begins it.</summary>
/// <param name="ownActivities">What the program offers besides studies and batteries.</param>
public sealed class TitleScreenUI(IReadOnlyList<Activity> ownActivities) : ModePanel
{
    /// <summary>A list of more than this many can be searched.</summary>
    private const int MostAtAGlance = 12;

    /// <summary>A name with more letters than this is set smaller, to leave room for the description.</summary>
    private const int LongName = 40;

    private const string QuestionForName = "Who is taking part?";

    /// <summary>The key in a participant's profile under which the batteries stand that they have played to the end.</summary>
    private const string DoneKey = "BatteriesDone";

    /// <summary>The same for those of which a part failed.</summary>
    private const string PartMissingKey = "BatteriesWithMissingPart";

    /// <summary>The same for those that they have begun.</summary>
    private const string BegunKey = "BatteriesBegun";

    private List<Activity> activities = [];
    private List<Activity> listed = [];
    private Activity? chosen;

    /// <summary>Whether whoever sits here has pressed it in the list.</summary>
    private bool isPicked;

    /// <summary>Whether they have said who they are, and begun nothing since.</summary>
    private bool hasNewName;

    /// <summary>Whose list is shown, and where they stood in their study.</summary>
    private (string User, string Study, int Element) shown;

    private ListView? list;
    private Label? noMatch;
    private Node? details;
    private DamageNotice? damage;
    private DiskNotice? disk;

    private static IEnumerable<string> GetBatteries(UserData user, string key) =>
        (user.GetJsonValue(key, null) as JsonArray ?? []).Select(name => name.ToText()).OfType<string>();

    public override void FocusAcquired()
    {
        BatterySerialization.ShowBatteriesFor(PlayerData.UserName);
        // A link that says who comes mostly leads to one of the program's own activities.
        if (UserSelection.HasSuggestion) ShowUsers(ShowActivities, ownActivities.FirstOrDefault(activity => activity.IsOffered())?.Words);
        else ShowActivities();
    }

    /// <summary>Begins the screen anew, below its top bar.</summary>
    private Node NewPage(string backTo)
    {
        Node.DestroyChildren();
        (list, noMatch, details, damage, disk) = (null, null, null, null, null);
        var screen = Node.Column("Screen", Theme.Gap * 1.5f, Margins.All(Theme.Edge)).Fill().Stretched();
        var bar = screen.Row("Top", Theme.Gap).Sized(height: Theme.ControlHeight);
        if (backTo == "") bar.Text(ApplicationData.Name, Theme.TitleSize, bold: true).Tint = Theme.Accent;
        else bar.Button(backTo, ShowActivities);
        bar.Add("Space").Flexible();
        return screen;
    }

    private void ShowActivities()
    {
        var screen = NewPage("");
        var bar = screen.Find("Top")!;
        if (PlayerData.IsLoggedIn) bar.Text(PlayerData.UserName, bold: true, alignment: Align.MiddleRight).Plain = true;
        activities = [.. FindActivities()];
        var asks = activities.Count == 0 && !PlayerData.IsLoggedIn;
        if (!asks) bar.Button(PlayerData.IsLoggedIn ? "Change" : QuestionForName, AskForName);
        if (Administrator.ShowsEverything) bar.Button("Build batteries", OpenDesk);
        if (Administrator.HasAccess) bar.Button("Files", () => Open("Files"));
        bar.Button("Settings", () => Open("Settings"));

        var now = FindPlace();
        // Whoever has a study gets it, unless they have pressed something else.
        if ((now.User, now.Study) != (shown.User, shown.Study) && !isPicked) chosen = activities.Find(activity => activity.IsStudy) ?? chosen;
        chosen = activities.Find(activity => activity.IsSameAs(chosen)) ?? activities.FirstOrDefault();
        shown = now;
        if (asks)
        {
            AddQuestion(screen, ShowActivities, new());
        }
        else
        {
            var middle = screen.Row("Middle", Theme.Gap * 1.5f).Flexible().Stretched();
            if (activities.Count > 1) AddList(middle);
            details = middle.Column("Details", Theme.Gap, Margins.All(Theme.Edge)).AsCard().Flexible(3).Stretched();
            ShowDetails();
        }
        screen.Add(disk = new DiskNotice(ShowDetails));
        screen.Column("Uploads").Stretched().Add(new UploadNotice());
        damage = screen.Column("Damage").Stretched().Add<DamageNotice>();
        if (!Engine.Sound.Present)
        {
            AddNotice(
                screen, Theme.Danger, Theme.OnAccent, "This device has no sound: connect headphones or speakers, and start Brisel again.");
        }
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
        if (PlayerData.GlobalData.IsLocked && !Administrator.HasPassword) AddSetUp(screen);
    }

    /// <summary>A session moves on when its last battery has brought this screen back.</summary>
    protected override void OnFrame()
    {
        var now = FindPlace();
        if (disk is not null && now.User == shown.User && now != shown) ShowActivities();
    }

    private static (string User, string Study, int Element) FindPlace() =>
        (PlayerData.UserName, ProtocolManager.Protocol, ProtocolManager.ElementNumber);

    private IEnumerable<Activity> FindActivities()
    {
        if (ProtocolManager.Protocol != "")
        {
            yield return new("Your study", DescribeStudy, ContinueStudy) { IsStudy = true };
        }
        foreach (var activity in ownActivities.Where(activity => activity.IsOffered())) yield return activity;
        foreach (var name in BatterySerialization.GetVisibleBatteryNames())
        {
            yield return new(name, () => BatterySerialization.GetBattery(name)?.Description, () => Play(name)) { IsBattery = true };
        }
    }

    private void Play(string battery)
    {
        BatteryManager.RunBattery(BatterySerialization.GetBattery(battery)!, end =>
        {
            if (end != BatteryEnd.Left) NoteDone(battery, end == BatteryEnd.Complete ? DoneKey : PartMissingKey);
        });
        if (BatteryManager.IsRunning) Note(PlayerData.User, BegunKey, battery);
    }

    /// <summary>Nobody is thanked for what isn't saved, and meanwhile somebody else may have signed in.</summary>
    private async void NoteDone(string battery, string key)
    {
        var name = PlayerData.UserName;
        await DiskRoom.WaitUntilSaved();
        if (Users.Find(name) is not { } user) return;
        Note(user, key, battery);
        if (Node.ActiveInTree && disk is not null && name == PlayerData.UserName) ShowActivities();
    }

    private static void Note(UserData user, string key, string battery)
    {
        user.SetJsonValue(key, new JsonArray([.. GetBatteries(user, key).Union([battery]).Select(name => (JsonNode)name)]));
        user.Serialize();
    }

    private static bool IsDone(Activity activity) => IsAmong(activity, DoneKey);

    private static bool LacksPart(Activity activity) => IsAmong(activity, PartMissingKey);

    private static bool IsBegun(Activity activity) => IsAmong(activity, BegunKey) || IsDone(activity) || LacksPart(activity);

    private static bool IsAmong(Activity activity, string key) => activity.IsBattery && GetBatteries(PlayerData.User, key).Contains(activity.Name);

    private static string? DescribeStudy() =>
        ProtocolManager.GetElements() is not { } elements ? null
        : ProtocolManager.ElementNumber < elements.Count ? "The next session is ready."
        : DiskRoom.IsAwaited ? "The study is done."
        : "The study is done. Thank you for taking part!";

    private static bool IsStudyDone() => ProtocolManager.GetElements() is { } elements && ProtocolManager.ElementNumber >= elements.Count;

    private void ContinueStudy()
    {
        if (!ProtocolManager.StartSession()) ShowActivities();
    }

    private void AddList(Node parent)
    {
        var side = parent.Column("Activities", Theme.SmallGap).Flexible(2).Stretched();
        if (activities.Count > MostAtAGlance)
        {
            side.Field("Find").Changed += Find;
            noMatch = side.Text("Nothing here has this name.");
            noMatch.Node.Active = false;
        }
        listed = activities;
        list = side.Add("List").Flexible().List(listed.Count, AddActivity, rowHeight: 136);
        list.Show(listed.IndexOf(chosen!));
    }

    private void Find(string text)
    {
        listed = activities.FindAll(activity => activity.Name.Contains(text.Trim(), StringComparison.OrdinalIgnoreCase));
        list!.Count = listed.Count;
        list.View.Offset = 0;
        noMatch!.Node.Active = listed.Count == 0;
    }

    private void AddActivity(Node row, int index)
    {
        var activity = listed[index];
        var button = row.Button(activity.Name, () => Choose(activity));
        button.Node.Fill();
        button.Label!.Alignment = Align.MiddleLeft;
        button.Label.Plain = true;
        button.Label.SmallestSize = Theme.SmallSize;
        button.SetButtonState(activity == chosen);
        if (!IsDone(activity)) return;
        button.Label.Node.Fill(Theme.Gap, 0, Theme.ControlHeight, 0);
        row.Add("Done").At(Align.MiddleRight, new(-Theme.ControlHeight / 2, 0), new(Theme.ControlHeight)).Add(new Label
        {
            Text = "✓",
            Size = Theme.HeadingSize,
            Tint = activity == chosen ? Theme.OnAccent : Theme.Success,
            Alignment = Align.Center,
        });
    }

    private void Choose(Activity activity)
    {
        (chosen, isPicked) = (activity, true);
        list!.Rebuild();
        ShowDetails();
    }

    private void ShowDetails()
    {
        if (details is null) return;
        details.DestroyChildren();
        if (chosen is null)
        {
            details.Text($"Nothing is prepared for {PlayerData.UserName}. Is the name right?", Theme.HeadingSize, bold: true).Plain = true;
            details.Add("Space").Flexible();
            AddNext(details.Row("Bottom", Theme.Gap, alignment: Align.MiddleRight));
            return;
        }

        details.Text(chosen.Name, chosen.Name.Length > LongName ? Theme.HeadingSize : Theme.TitleSize, bold: true).Plain = true;
        var description = chosen.Describe();
        details.Add("Description").Flexible().Scroll().Text(
            description ?? "This can't be read any more. Please tell the person who looks after this study.", Theme.ReadingSize);
        if (description is null)
        {
            damage?.Rebuild();
            return;
        }

        var bottom = details.Row("Bottom", Theme.Gap, alignment: Align.MiddleRight);
        if (chosen.IsStudy && IsStudyDone())
        {
            AddNext(bottom);
            return;
        }
        if (IsDone(chosen))
        {
            var thanks = bottom.Text("✓ Done. Thank you!", Theme.HeadingSize, bold: true);
            thanks.Tint = Theme.Success;
            thanks.Node.Flexible();
        }
        else if (LacksPart(chosen))
        {
            bottom.Text("Thank you! A part of this is missing. It isn't your fault. Please tell the person who looks after this study.")
                .Node.Flexible();
        }
        else
        {
            AddStart("Start", ButtonStyle.Primary).Large();
            return;
        }
        AddStart("Do it again");

        Button AddStart(string text, ButtonStyle style = ButtonStyle.Normal)
        {
            var button = bottom.Button(text, Start, style);
            button.Interactable = disk is not { CanBegin: false };
            return button;
        }
    }

    private void AddNext(Node row) => row.Button(QuestionForName, AskForName, ButtonStyle.Primary).Large();

    /// <summary>Asks whoever sets up a new device to decide about its lock. Until then, tasks can't be left, but everybody can unlock it.</summary>
    private void AddSetUp(Node screen)
    {
        var row = AddNotice(
            screen, Theme.AccentSoft, Theme.Text,
            "Setting up this device? Lock it with a password before participants use it, or unlock it to look around and to build batteries.");
        row.Button("Lock", () => AdministratorPassword.Lock(FocusAcquired));
        row.Button("Unlock", () =>
        {
            Administrator.Unlock();
            ShowActivities();
        });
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

    private void Start()
    {
        disk!.Look();
        if (!disk.CanBegin) return;
        // Whoever takes part on a locked device isn't its administrator any more.
        if (PlayerData.GlobalData.IsLocked) Administrator.LogOut();
        // And the next to sit down may be somebody else.
        var mayBeAnother = PlayerData.GlobalData.IsLocked && Administrator.HasPassword && PlayerData.MayHaveLeft;
        if (!PlayerData.IsLoggedIn || mayBeAnother) AskForStart(chosen!);
        else if (hasNewName) BeginWithNewName();
        else Begin();
    }

    private void AskForName()
    {
        var isNext = PlayerData.IsLoggedIn;
        ShowUsers(() =>
        {
            // What somebody has pressed in the list doesn't count for whoever comes after them.
            (isPicked, hasNewName) = (isPicked && !isNext, true);
            ShowActivities();
        });
    }

    private void AskForStart(Activity wanted) => ShowUsers(() => StartFor(wanted), wanted.Words);

    /// <summary>Starts what was chosen before the participant signed in. Some participants have a list of their own.</summary>
    private void StartFor(Activity wanted)
    {
        ShowActivities();
        if (chosen is null) return;
        if (!chosen.IsSameAs(wanted) && (isPicked || !chosen.IsStudy))
        {
            ModalDialog.ShowSimpleModal(
                ModalDialog.Mode.Accept, wanted.Name, $"This isn't on the list of {PlayerData.UserName}. Please choose from what you see now.");
        }
        else if (chosen.Describe() is not null && !(chosen.IsStudy && IsStudyDone()))
        {
            BeginWithNewName();
        }
    }

    private void BeginWithNewName()
    {
        if (IsBegun(chosen!)) AskWhetherAgain(chosen!);
        else Begin();
    }

    /// <summary>Numbers are easily mistyped, and then somebody else's results would be mixed up with theirs.</summary>
    private void AskWhetherAgain(Activity wanted) => ModalDialog.ShowCustomSimpleModal(
        $"{PlayerData.UserName} has already begun this. Is that you?", "", "Yes, begin again", "No, another name", null, answer =>
        {
            if (answer == ModalDialog.Response.A)
            {
                Begin();
                return;
            }
            PlayerData.LogOut();
            BatterySerialization.ShowBatteriesFor(PlayerData.UserName);
            AskForStart(wanted);
        });

    private void Begin()
    {
        (isPicked, hasNewName) = (false, false);
        chosen!.Begin();
    }

    private void ShowUsers(Action then, Func<NameWords>? words = null)
    {
        var said = words?.Invoke() ?? new();
        var screen = NewPage(said.Back);
        if (said.Languages.Count > 0)
        {
            screen.Find("Top")!.DropDown(said.Languages, said.Language, language => ShowUsers(then, () => said.In(language))).Node.Sized(width: 420);
        }
        AddQuestion(screen, then, said);
    }

    private static void AddQuestion(Node screen, Action then, NameWords said)
    {
        var middle = screen.Column("Middle", alignment: Align.UpperCenter).Flexible();
        var card = middle.Column("Card", Theme.Gap, Margins.All(Theme.Edge)).Sized(width: 1700).AsCard().Stretched();
        card.Text(said.Title, Theme.TitleSize, bold: true);
        var selection = card.Add("Selection").Sized(height: 240);
        var users = selection.Add(new UserSelection { Chosen = said.Given + then, Words = said });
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
            if (Administrator.HasAccess) Open("Manage");
        });
    }

    private static void Open(string window)
    {
        MenuManager.PushCurrentWindowState();
        MenuManager.Show(window);
    }
}
