using Quarl.Audio;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The first screen: who takes part, what there is to do, and the button that begins it.</summary>
public sealed class TitleScreenUI : ModePanel
{
    /// <summary>A list of more than this many can be searched.</summary>
    private const int MostAtAGlance = 12;

    /// <param name="Describe">Gives no description when the activity turns out to be unreadable.</param>
    private sealed record Activity(string Name, Func<string?> Describe, Action Begin);

    private List<Activity> activities = [];
    private List<Activity> listed = [];
    private Activity? chosen;
    private ListView? list;
    private Node details = null!;

    public override void FocusAcquired() => ShowActivities();

    public override void FocusLost()
    {
    }

    /// <summary>Begins the screen anew, below its top bar.</summary>
    private Node NewPage(string backTo)
    {
        Node.DestroyChildren();
        list = null;
        var screen = Node.Column("Screen", Theme.Gap * 1.5f, Margins.All(64)).Fill();
        screen.Get<Stack>()!.Stretch = true;
        var bar = screen.Row("Top", Theme.Gap).Sized(height: Theme.ControlHeight);
        if (backTo == "") bar.Text(ApplicationData.Name, Theme.TitleSize, bold: true).Tint = Theme.Accent;
        else bar.Button(backTo, ShowActivities, ButtonStyle.Quiet);
        bar.Add("Space").Flexible();
        return screen;
    }

    private void ShowActivities()
    {
        var screen = NewPage("");
        var bar = screen.Find("Top")!;
        if (PlayerData.IsLoggedIn) bar.Text("Taking part:").Tint = Theme.Muted;
        var user = bar.Button(PlayerData.IsLoggedIn ? PlayerData.UserName : "Who is taking part?", () => ShowUsers(ShowActivities));
        user.Label!.Plain = true;
        bar.Button("Settings", OpenSettings);

        activities = [.. FindActivities()];
        chosen = activities.Find(activity => activity.Name == chosen?.Name) ?? activities.FirstOrDefault();
        var middle = screen.Row("Middle", Theme.Gap * 1.5f).Flexible();
        middle.Get<Stack>()!.Stretch = true;
        if (activities.Count > 1) AddList(middle);

        details = middle.Column("Details", Theme.Gap, Margins.All(72)).AsCard().Flexible();
        details.Get<Stack>()!.Stretch = true;
        ShowDetails();
        if (!Engine.Sound.Present)
            AddNotice(
                screen, Theme.Danger, Theme.OnAccent, "This device has no sound: connect headphones or speakers, and start Brisel again.");
        if (Calibration.RecalibrationNeeded)
            AddNotice(
                screen, Theme.Danger, Theme.OnAccent,
                "The calibration of the headphones was no use any more: sounds may be too loud. Please calibrate them in the settings.");
        if (!PlayerData.GlobalData.HasKey(nameof(GlobalData.IsLocked))) AddSetUp(screen);
    }

    private static IEnumerable<Activity> FindActivities()
    {
        if (ProtocolManager.Protocol != "")
            yield return new("Your study", () => $"The next part is number {ProtocolManager.ElementNumber + 1}.", ContinueStudy);
        foreach (var name in BatterySerialization.GetVisibleBatteryNames())
            yield return new(
                name, () => BatterySerialization.GetBattery(name)?.Description, () => BatteryManager.RunBattery(BatterySerialization.GetBattery(name)!));
    }

    private static void ContinueStudy()
    {
        if (!ProtocolManager.StartSession())
            ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Your study", "There is nothing left to do. Thank you for taking part!");
    }

    private void AddList(Node parent)
    {
        var side = parent.Column("Activities", Theme.SmallGap).Sized(width: 900);
        side.Get<Stack>()!.Stretch = true;
        if (activities.Count > MostAtAGlance) side.Field("Find").Changed += Find;
        listed = activities;
        list = side.Add("List").Flexible().List(listed.Count, AddActivity, rowHeight: 136);
        list.Show(listed.IndexOf(chosen!));
    }

    private void Find(string text)
    {
        listed = activities.FindAll(activity => activity.Name.Contains(text.Trim(), StringComparison.OrdinalIgnoreCase));
        list!.Count = listed.Count;
        list.View.Offset = 0;
    }

    private void AddActivity(Node row, int index)
    {
        var activity = listed[index];
        var button = row.Button(activity.Name, () => Choose(activity));
        button.Node.Fill();
        button.Label!.Alignment = Align.MiddleLeft;
        button.Label.Plain = true;
        button.SetButtonState(activity == chosen);
    }

    private void Choose(Activity activity)
    {
        chosen = activity;
        list!.Rebuild();
        ShowDetails();
    }

    private void ShowDetails()
    {
        details.DestroyChildren();
        if (chosen is null)
        {
            details.Text("There is nothing to do yet", Theme.HeadingSize, bold: true);
            details.Text("This device holds no batteries.");
            return;
        }

        details.Text(chosen.Name, Theme.TitleSize, bold: true).Plain = true;
        var description = chosen.Describe();
        details.Add("Description").Flexible().Scroll().Text(
            description ?? "This can't be read any more. Please tell the person who looks after this study.", Theme.ReadingSize);
        if (description is null) return;
        var bottom = details.Row("Bottom", Theme.Gap, alignment: Align.MiddleRight);
        if (PlayerData.IsLoggedIn) bottom.Text($"Sessions so far: {SettingsMenu.BatteryNumber + 1}", Theme.SmallSize).Tint = Theme.Muted;
        var start = bottom.Button("Start", Start, ButtonStyle.Primary);
        start.Label!.Size = Theme.HeadingSize;
        start.Node.Sized(640, 160);
    }

    /// <summary>Whoever sets up a new device must be able to leave the tasks that they try.</summary>
    private void AddSetUp(Node screen)
    {
        var row = AddNotice(
            screen, Theme.AccentSoft, Theme.Text, "Setting up this device? It is locked: participants can't leave a task that has begun.");
        row.Button("Keep it locked", () => Decide(Administrator.Lock), ButtonStyle.Quiet);
        row.Button("Unlock", () => Decide(() => Administrator.Unlock()));

        void Decide(Action act)
        {
            act();
            ShowActivities();
        }
    }

    private static Node AddNotice(Node screen, Color color, Color textColor, string text)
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
        if (PlayerData.IsLoggedIn) chosen!.Begin();
        else ShowUsers(() =>
        {
            ShowActivities();
            chosen!.Begin();
        });
    }

    private void ShowUsers(Action then)
    {
        var screen = NewPage("← Back");
        var middle = screen.Column("Middle", Theme.Gap, alignment: Align.UpperCenter).Flexible();
        middle.Text("Who is taking part?", Theme.TitleSize, bold: true, Align.Center);
        middle.Add("Selection").Sized(width: 1500).Flexible().Add(new UserSelection { Chosen = then });
    }

    private static void OpenSettings()
    {
        MenuManager.PushCurrentWindowState();
        MenuManager.Show("Settings");
    }
}
