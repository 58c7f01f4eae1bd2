/*
 * Shows the activities as rows of buttons, ticks the batteries that are done, and reports the
 * pressed one through Picked. Activities stays whole, while Find narrows listed, from which
 * AddActivity draws each row by its index. Chosen decides which row looks pressed.
 */
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>The list of what there is to do. A long one can be searched.</summary>
internal sealed class ActivityList : Component
{
    /// <summary>More than this many are searched rather than read.</summary>
    private const int MostAtAGlance = 12;

    /// <summary>
    /// Belongs to whoever is signed in when this component is made, though the lists in the profile
    /// are read anew for each row.
    /// </summary>
    private readonly BatteryHistory history = BatteryHistory.OfCurrentUser;
    private List<Activity> listed = [];
    private ListView list = null!;
    /// <summary>
    /// Null in a short list, which has no search field and so never calls Find.
    /// </summary>
    private Label? noMatch;

    public required List<Activity> Activities { get; init; }

    /// <summary>
    /// Should be one of Activities itself: records compare their delegates too, so one built anew
    /// under the same name may not be equal.
    /// </summary>
    public required Activity Chosen { get; set; }

    /// <summary>Told what somebody has pressed.</summary>
    public required Action<Activity> Picked { get; init; }

    protected override void OnCreated()
    {
        if (Activities.Count > MostAtAGlance)
        {
            Node.Field("Find").Changed += Find;
            noMatch = Node.Text("Nothing here has this name.");
            noMatch.Node.Active = false;
        }
        listed = Activities;
        list = Node.Add("List").Flexible().List(listed.Count, AddActivity, rowHeight: 136);
        list.Show(listed.IndexOf(Chosen));
    }

    private void Find(string text)
    {
        // Replaced before the count, since rows look up their activity here. An empty search
        // matches everything.
        listed = Activities.FindAll(activity => activity.Name.Contains(text.Trim(), StringComparison.OrdinalIgnoreCase));
        list.Count = listed.Count;
        // The old offset could lie beyond the end of a shorter list.
        list.View.Offset = 0;
        noMatch!.Node.Active = listed.Count == 0;
    }

    private void AddActivity(Node row, int index)
    {
        var activity = listed[index];
        var button = row.Button(activity.Name, () => Pick(activity));
        button.Node.Fill();
        button.Label!.Alignment = Align.MiddleLeft;
        button.Label.Plain = true;
        button.Label.SmallestSize = Theme.SmallSize;
        button.SetButtonState(activity == Chosen);
        if (!history.HasDone(activity)) return;
        button.Label.Node.Fill(Theme.Gap, 0, Theme.ControlHeight, 0);
        row.Add("Done").At(Align.MiddleRight, new(-Theme.ControlHeight / 2, 0), new(Theme.ControlHeight)).Add(new Label
        {
            Text = "✓",
            Size = Theme.HeadingSize,
            Tint = activity == Chosen ? Theme.OnAccent : Theme.Success,
            Alignment = Align.Center,
        });
    }

    private void Pick(Activity activity)
    {
        // Set before the rows are rebuilt, because they read it.
        Chosen = activity;
        list.Rebuild();
        Picked(activity);
    }
}
