using Quarl.Data;
using Quarl.Host;
using Quarl.Utility;

namespace Halvard.Tovra;

/// <summary>Lets somebody choose the password that opens their progress on other devices, and another name where theirs is taken.</summary>
internal sealed class SignupForm : AccountPage
{
    private Entry? name;
    private Entry password = null!;
    private Entry again = null!;

    /// <summary>Whether the database knows somebody else by the user's name.</summary>
    public bool NameIsTaken { get; init; }

    protected override void AddContent()
    {
        if (NameIsTaken)
        {
            AddTexts("Auth_NewNameTitle", "Auth_NewName");
            name = AddField("Auth_Name", TextFieldKind.Plain);
            AddText("Auth_Signup");
        }
        else
        {
            AddTexts("Auth_SignupTitle", "Auth_Signup");
        }
        password = AddField("Auth_Password", TextFieldKind.Password);
        again = AddField("Auth_PasswordAgain", TextFieldKind.Password);
    }

    protected override IEnumerator<Wait?> Submit()
    {
        var (newName, chosen) = (name?.Text ?? User.Username, password.Text);
        if (name is not null)
        {
            if (Reject(newName) is { } problem)
            {
                name.Refuse(problem);
                yield break;
            }

            // Without an answer the name is looked up before anything is sent.
            var asking = Account.FindAsync(newName);
            yield return asking;
            if (asking.Result.Record is not null)
            {
                name.Refuse("Auth_EmailAlreadyRegistered");
                yield break;
            }
        }

        if (chosen.Length == 0)
        {
            password.Refuse("Auth_ErrorPasswordEmpty");
            yield break;
        }

        if (again.Text != chosen)
        {
            again.Refuse("Auth_ErrorPasswordsDontMatch");
            yield break;
        }

        var hashing = Work.Run(() => Cryptography.HashPasswordSlowly(chosen));
        yield return hashing;
        Account.Hash = hashing.Result;
        User.Username = newName;
        User.Save();
        Panel.Open(null);
    }

    /// <summary>A name must also do for the app itself: that is where it is entered on other devices.</summary>
    private static string? Reject(string name) => Users.Check(name) switch
    {
        UserNameProblem.None => null,
        UserNameProblem.Empty => "Auth_ErrorEmailEmpty",
        UserNameProblem.Taken => "Auth_EmailAlreadyRegistered",
        _ => "Auth_ErrorName",
    };
}
