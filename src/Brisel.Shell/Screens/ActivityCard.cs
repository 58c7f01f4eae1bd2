using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Says what somebody can do, or has done, and has the button that comes next.</summary>
internal sealed class ActivityCard : Component
{
    /// <summary>A name with more letters than this is set smaller, to leave room for the description.</summary>
    private const int LongName = 40;

    /// <summary>Begins what is shown.</summary>
    public required Action Start { get; init; }

    /// <summary>Lets the next one say who they are.</summary>
    public required Action AskName { get; init; }

    /// <param name="activity">Null where nothing is there for whoever takes part.</param>
    /// <param name="canBegin">Whether anything can begin now.</param>
    public void Show(Activity? activity, bool canBegin)
    {
        Node.DestroyChildren();
        if (activity is null)
        {
            Node.Text($"Nothing is prepared for {PlayerData.UserName}. Is the name right?", Theme.HeadingSize, bold: true).Plain = true;
            Node.Add("Space").Flexible();
            AddNext(AddBottom());
            return;
        }

        Node.Text(activity.Name, activity.Name.Length > LongName ? Theme.HeadingSize : Theme.TitleSize, bold: true).Plain = true;
        var description = activity.Describe();
        Node.Add("Description").Flexible().Scroll().Text(
            description ?? "This can't be read any more. Please tell the person who looks after this study.", Theme.ReadingSize);
        if (description is null) return;

        var bottom = AddBottom();
        if (activity.IsOver()) AddNext(bottom);
        else if (AddThanks(bottom, activity)) bottom.Button("Do it again", Start).Interactable = canBegin;
        else bottom.Button("Start", Start, ButtonStyle.Primary).Large().Interactable = canBegin;
    }

    /// <returns>Whether there is something to thank for.</returns>
    private static bool AddThanks(Node bottom, Activity activity)
    {
        var history = BatteryHistory.OfCurrentUser;
        if (history.HasDone(activity))
        {
            var thanks = bottom.Text("✓ Done. Thank you!", Theme.HeadingSize, bold: true);
            thanks.Tint = Theme.Success;
            thanks.Node.Flexible();
            return true;
        }
        if (!history.LacksPart(activity)) return false;
        bottom.Text("Thank you! A part of this is missing. It isn't your fault. Please tell the person who looks after this study.")
            .Node.Flexible();
        return true;
    }

    private Node AddBottom() => Node.Row("Bottom", Theme.Gap, alignment: Align.MiddleRight);

    private void AddNext(Node bottom) => bottom.Button(new NameWords().Title, AskName, ButtonStyle.Primary).Large();
}
