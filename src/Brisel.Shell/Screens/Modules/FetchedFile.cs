using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>
/// A file that a task can't do without, or hardly. <see cref="Fetch"/> shows a page when it can't be fetched or read: then the participant
/// tries again, or goes on without it.
/// </summary>
/// <example>
/// <code>
/// var words = new FetchedFile&lt;WordList&gt;(StageInfo.WordsJsonURL, WordList.Read);
/// yield return Wait.For(words.Fetch(Node));
/// if (words.Content is null) yield break;
/// </code>
/// </example>
/// <param name="read">Makes something of the content, or throws.</param>
public sealed class FetchedFile<T>(string address, Func<byte[], T> read) where T : class
{
    /// <summary>Seconds before the page appears: what is on the device is there at once.</summary>
    private const double Patience = 0.5;

    /// <summary>Null when the participant went on without it.</summary>
    public T? Content { get; private set; }

    /// <param name="window">What the page covers while it is needed.</param>
    public IEnumerator<Wait?> Fetch(Node window)
    {
        var page = window.Add("File").Fill();
        page.Add(new Box { Tint = Theme.Background });
        page.Add<Touchable>();
        var card = page.Centered(Theme.PageWidth, "Card", Theme.Gap, Margins.All(Theme.Edge)).AsCard().Stretched();
        bool triesAgain, goesOn = false;
        do
        {
            card.Active = triesAgain = false;
            var (file, patience) = (WebFiles.Get(address), Time.Real + Patience);
            yield return Wait.Until(() => file.IsCompleted || Time.Real >= patience);
            if (!file.IsCompleted) Show("One moment, please", "A file for this part is on its way.", "");
            yield return Wait.Until(() => file.IsCompleted || goesOn);
            if (goesOn || Read(file) is not { } problem) break;
            Show(
                "A file couldn't be fetched",
                "This part needs it. Is the device connected to the network? Then try again, or go on without it.", problem)
                .Button("Try again", () => triesAgain = true, ButtonStyle.Primary);
            yield return Wait.Until(() => triesAgain || goesOn);
        }
        while (triesAgain);
        page.Destroy();

        Node Show(string header, string text, string details)
        {
            card.Active = true;
            card.DestroyChildren();
            card.Text(header, Theme.ReadingHeadingSize, bold: true);
            card.Text(text, Theme.ReadingSize);
            var label = card.Text(details, Theme.SmallSize);
            (label.Tint, label.Plain, label.Node.Active) = (Theme.Muted, true, details != "" && Administrator.ShowsEverything);
            var buttons = card.Row("Buttons", Theme.Gap, alignment: Align.MiddleRight);
            buttons.Button("Go on without it", () => goesOn = true);
            return buttons;
        }
    }

    /// <returns>What went wrong, or null.</returns>
    private string? Read(Task<byte[]> file)
    {
        if (file.IsFaulted) return file.Exception.InnerException!.Message;
        try
        {
            Content = read(file.Result);
            return null;
        }
        catch (Exception failure)
        {
            Log.Error($"The file {address} can't be read.", failure);
            WebFiles.Forget(address);
            return failure.Message;
        }
    }
}
