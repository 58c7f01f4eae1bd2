using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Data;

/// <summary>A participant's data in a memory slot of the platform. The first upload makes the slot, the others change it.</summary>
internal sealed class Demographics(PlatformAccount account)
{
    private readonly JsonObject data = [];
    private string? slotId;
    private Task sending = Task.CompletedTask;

    public void Add(IEnumerable<KeyValuePair<string, object?>> values) => PlatformSession.Merge(data, values);

    /// <summary>Sends the data as they are now, after any earlier upload: two at once would make two slots.</summary>
    public Task SendAsync()
    {
        sending = SendAfterAsync(sending, data.DeepClone().AsObject());
        return sending;
    }

    private async Task SendAfterAsync(Task earlier, JsonObject content)
    {
        await earlier;
        var answer = slotId is null
            ? await account.SendAsync(HttpMethod.Post, "/memory/slot/", content)
            : await account.SendAsync(HttpMethod.Patch, $"/memory/slot/{slotId.Encode()}/", content);
        if (answer.HasError) Log.Warning($"The study platform did not take the participant's data: {answer.Error}");
        else slotId ??= (FileReader.SafeReadJsonString(answer.DownloadAsString) as JsonObject)?["id"].ToText();
    }
}
