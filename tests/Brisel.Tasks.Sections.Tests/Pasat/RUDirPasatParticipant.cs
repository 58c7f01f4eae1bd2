using Brisel.Tasks.Cognitive.Tests;
using Quarl.Host;

namespace Brisel.Tasks.Sections.Tests;

/// <summary>Somebody who does the serial addition in sections. They see only the number that has come last.</summary>
public sealed class RUDirPasatParticipant(HeadlessHost host) : SumsParticipant(host, "RUDirPasatTask")
{
    /// <summary>Whether, while an answer was due, the other number could ever be seen.</summary>
    public bool SawBoth { get; private set; }

    protected override int? ReadNumber(Node task)
    {
        if (task.Find("Equation") is not { } equation) return null;
        var isDue = task.Find("Numbers/6")!.Get<Button>()!.Usable;
        SawBoth |= isDue && (equation.Find("Meteor") is not { } meteor || meteor.Position != equation.Find("Left")!.Position);
        return int.TryParse(equation.Find("Right")!.Get<Label>()!.Text, out var number) ? number : null;
    }
}
