/*
 * Decides which page follows while the database is asked for the user's record. One routine waits
 * for the answers and then opens the map or a form for login, signup or a new name. The other runs
 * beside it and shows a waiting card if its delay runs out.
 */
using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Asks a study's database how far somebody has come on other devices, and what the study has made of the map, before it opens.</summary>
internal sealed class PreLoadUser : MapPage
{
    protected override void OnStarted()
    {
        Node.AddLandscape(MapPictures.MapBackground);
        Run(Ask());
        Run(ShowWaiting());
    }

    private IEnumerator<Wait?> Ask()
    {
        // Both requests start before the first wait, so they overlap, and no page is chosen until
        // both have ended.
        var (asking, configuring) = (Account.FindAsync(User.Username, Patience), CloudConfig.ReadAsync(Patience));
        yield return asking;
        yield return configuring;
        var (problem, record) = asking.Result;
        // A hash kept here is enough if the lookup failed or if it opens the record found.
        if (Account.Hash.Length > 0 && (problem.Length > 0 || Account.Opens(record)))
        {
            if (PlayerData.IsRecognized) Open();
            else Panel.Show(new LoginForm(Account.Hash, Open) { IsKnownHere = true });
            yield break;
        }

        // A problem gets this far only without a kept hash, and the map then opens unread.
        if (problem.Length > 0) Open();
        else if (record is null) Panel.Show(new SignupForm(User.Username));
        else if (ParticipantRecord.HashIn(record) is { Length: > 0 } hash) Panel.Show(new LoginForm(hash, Open));
        else Panel.Show(new NewNameForm());

        void Open()
        {
            if (problem.Length > 0) Panel.OpenUnread();
            else Panel.Open(record);
        }
    }

    private IEnumerator<Wait?> ShowWaiting()
    {
        yield return Wait.Seconds(TimeBeforeMessage);
        var column = Node.Centered(800, spacing: Theme.Gap, padding: Margins.All(Theme.Edge)).AsCard().Stretched();
        column.Row("Middle", alignment: Align.Center).Add("Spinner").Sized(120, 120).Add<Spinner>();
        column.Text(GameTexts.Say("Auth_PleaseWait"), Theme.ReadingSize, alignment: Align.Center);
    }
}
