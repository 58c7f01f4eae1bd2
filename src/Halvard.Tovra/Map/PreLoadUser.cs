using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Asks a study's database how far somebody has come on other devices, before the map opens.</summary>
internal sealed class PreLoadUser : MapPage
{
    // In seconds. Mostly the answer is there before anybody could read a message.
    private const double TimeBeforeMessage = 1;
    private const int Patience = 10;

    protected override void OnStarted()
    {
        Node.AddLandscape(MapPictures.MapBackground);
        Run(Ask());
        Run(ShowWaiting());
    }

    private IEnumerator<Wait?> Ask()
    {
        var asking = Account.FindAsync(User.Username, Patience);
        yield return asking;
        var (problem, record) = asking.Result;
        if (problem.Length > 0) Panel.OpenUnread();
        else if (Account.Opens(record)) Panel.Open(record);
        else if (record is null) Panel.Show(new SignupForm(User.Username));
        else if (ParticipantRecord.HashIn(record).Length > 0) Panel.Show(new LoginForm(record));
        else Panel.Show(new NewNameForm());
    }

    private IEnumerator<Wait?> ShowWaiting()
    {
        yield return Wait.Seconds(TimeBeforeMessage);
        var column = Node.Centered(800, spacing: Theme.Gap, padding: Margins.All(Theme.Edge)).AsCard().Stretched();
        column.Row("Middle", alignment: Align.Center).Add("Spinner").Sized(120, 120).Add<Spinner>();
        column.Text(GameTexts.Say("Auth_PleaseWait"), Theme.ReadingSize, alignment: Align.Center);
    }
}
