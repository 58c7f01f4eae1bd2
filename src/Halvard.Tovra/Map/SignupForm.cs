using Quarl.Host;
using Quarl.Utility;

namespace Halvard.Tovra;

/// <summary>Lets somebody choose the password that opens their progress on other devices.</summary>
/// <param name="name">By which the database will know them.</param>
internal sealed class SignupForm(string name) : AccountPage
{
    private Entry password = null!;
    private Entry again = null!;

    protected override void AddContent()
    {
        AddTexts("Auth_SignupTitle", "Auth_Signup", name);
        password = AddField("Auth_Password", TextFieldKind.Password);
        again = AddField("Auth_PasswordAgain", TextFieldKind.Password);
    }

    protected override IEnumerator<Wait?> Submit()
    {
        var chosen = password.Text;
        if (chosen.Length == 0)
        {
            password.Refuse("Auth_ErrorPasswordEmpty");
        }
        else if (again.Text != chosen)
        {
            again.Refuse("Auth_ErrorPasswordsDontMatch");
        }
        else
        {
            var hashing = Work.Run(() => Cryptography.HashPasswordSlowly(chosen));
            yield return hashing;
            Account.Hash = hashing.Result;
            User.Username = name;
            // How long somebody was away who has played before is looked at next, so that must still be known.
            User.Save(isNew: User.CreatedAt == 0);
            Panel.Open(null);
        }
    }
}
