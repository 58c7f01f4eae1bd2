using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Asks a study's database how far somebody has come on other devices, before the map opens.</summary>
internal sealed class PreLoadUser : MapPage
{
    /// <summary>In seconds. Mostly the answer is there before anybody could read a message.</summary>
    private const double Patience = 1;

    protected override void OnStarted()
    {
        Run(Ask());
        Run(ShowWaiting());
    }

    private IEnumerator<Wait?> Ask()
    {
        var asking = Account.FindAsync(User.Username);
        yield return asking;
        var (answered, record) = asking.Result;
        if (!answered) Panel.OpenUnread();
        else if (Account.Opens(record)) Panel.Open(record);
        else if (record is null) Panel.Show(new SignupForm());
        else if (ParticipantRecord.HashIn(record).Length > 0) Panel.Show(new LoginForm(record));
        else Panel.Show(new SignupForm { NameIsTaken = true });
    }

    private IEnumerator<Wait?> ShowWaiting()
    {
        yield return Wait.Seconds(Patience);
        var column = Node.Centered(1000, spacing: Theme.Gap * 2);
        column.Row("Middle", alignment: Align.Center).Add("Spinner").Sized(120, 120).Add<Spinner>();
        column.Text(GameTexts.Say("Auth_PleaseWait"), Theme.ReadingSize, alignment: Align.Center);
    }
}
