using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.Utility;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>Asks for the password of a record that was begun on another device. Until it was right, nothing of the record is shown or kept.</summary>
internal sealed class LoginForm(JsonObject record) : AccountPage
{
    private Entry password = null!;

    protected override void AddContent()
    {
        AddTexts("Auth_LoginTitle", "Auth_Login", User.Username);
        password = AddField("Auth_Password", TextFieldKind.Password);
    }

    protected override void AddFurtherButton(Node bottom) =>
        bottom.Button(Say("Auth_NotMe"), () => Panel.Show(new NewNameForm()));

    protected override IEnumerator<Wait?> Submit()
    {
        var (entered, hash) = (password.Text, ParticipantRecord.HashIn(record));
        var comparing = Work.Run(() => Cryptography.ComparePassword(entered, hash));
        yield return comparing;
        if (comparing.Result)
        {
            Account.Hash = hash;
            Panel.Open(record);
        }
        else
        {
            password.Refuse(entered.Length == 0 ? "Auth_ErrorPasswordEmpty" : "Auth_ErrorPassword");
        }
    }
}
