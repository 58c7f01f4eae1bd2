using Quarl.Host;

namespace Brisel.Tasks.Cognitive.Tests;

/// <summary>Somebody who does the classic serial addition.</summary>
public sealed class PasatPlusParticipant(HeadlessHost host) : SumsParticipant(host, "PasatPlusTask")
{
    protected override int? ReadNumber(Node task) =>
        int.TryParse(task.Find("Room/Text")!.Get<Label>()!.Text, out var number) ? number : null;
}
