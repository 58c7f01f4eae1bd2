using Quarl.Data;
using Quarl.Host;

namespace Halvard.Tovra;

/// <summary>Lets somebody choose the name by which the database knows them, because theirs was another's there before.</summary>
internal sealed class NewNameForm : AccountPage
{
    private Entry name = null!;

    protected override void AddContent()
    {
        Account.Doubt();
        AddTexts("Auth_NewNameTitle", "Auth_NewName", User.Username);
        name = AddField("Auth_Name", TextFieldKind.Plain);
    }

    protected override IEnumerator<Wait?> Submit()
    {
        var chosen = Users.WithSingleBlanks(Digits.ToPlain(name.Text));
        if (FindProblem(chosen) is { } problem)
        {
            name.Refuse(problem);
            yield break;
        }

        var asking = Account.FindAsync(chosen, Patience);
        yield return asking;
        // Without an answer the name is looked up again before anything is sent.
        if (asking.Result.Record is null) Panel.Show(new SignupForm(chosen));
        else name.Refuse("Auth_EmailAlreadyRegistered");
    }

    /// <summary>The name must also do for the app itself: that is where it is entered on other devices.</summary>
    private static string? FindProblem(string name) => Users.Check(name) switch
    {
        UserNameProblem.None => null,
        UserNameProblem.Empty => "Auth_ErrorEmailEmpty",
        UserNameProblem.Taken => "Auth_EmailAlreadyRegistered",
        _ => "Auth_ErrorName",
    };
}
