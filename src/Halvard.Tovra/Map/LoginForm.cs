using Quarl.Host;
using Quarl.Utility;
using static Halvard.Tovra.GameTexts;

namespace Halvard.Tovra;

/// <summary>
/// Asks for the password of whoever has played under a name before, on this device or on another. Until it was right, nothing of theirs
/// is shown or kept.
/// </summary>
/// <param name="hash">The password's.</param>
/// <param name="open">Goes on when it was right.</param>
internal sealed class LoginForm(string hash, Action open) : AccountPage
{
    private Entry password = null!;

    /// <summary>Whether the name is already theirs on this device. Somebody else can't make it another's.</summary>
    public bool IsKnownHere { get; init; }

    protected override void AddContent()
    {
        Account.Doubt();
        AddTexts("Auth_LoginTitle", "Auth_Login", User.Username);
        password = AddField("Auth_Password", TextFieldKind.Password);
        AddHint("Auth_Forgotten");
    }

    protected override void AddFurtherButton(Node bottom)
    {
        if (!IsKnownHere) bottom.Button(Say("Auth_NotMe"), () => Panel.Show(new NewNameForm()));
    }

    protected override IEnumerator<Wait?> Submit()
    {
        var entered = password.Text;
        var comparing = Work.Run(() => Cryptography.ComparePassword(entered, hash));
        yield return comparing;
        if (comparing.Result)
        {
            Account.Hash = hash;
            open();
        }
        else
        {
            password.Refuse(entered.Length == 0 ? "Auth_ErrorPasswordEmpty" : "Auth_ErrorPassword");
        }
    }
}
