using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

internal static class AdministratorPassword
{
    /// <summary>Does what needs the administrator's password, and asks for it if there is one.</summary>
    /// <param name="use">Tells whether the password was right.</param>
    /// <param name="then">Follows in any case.</param>
    public static void Ask(Func<string, bool> use, Action then)
    {
        if (!Administrator.HasPassword)
        {
            use("");
            then();
            return;
        }

        ModalDialog.ShowInputModal(
            ModalDialog.Mode.ConfirmCancel, "Administrator", "Please enter the administrator's password.",
            (answer, password) =>
            {
                if (answer == ModalDialog.Response.Confirm && !use(password))
                {
                    ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Administrator", "This is not the password.");
                }
                then();
            },
            inputType: TextFieldKind.Password);
    }

    /// <summary>Asks for a new password, and twice: one that was mistyped unseen would lock everybody out.</summary>
    public static void Change(Action then) => AskNew("Leave it empty to do without one.", password =>
    {
        if (password == "")
        {
            Set();
        }
        else
        {
            AskNew("Please enter it once more.", again =>
        {
            if (again == password) Set();
            else ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "New password", "The two entries differ. Nothing was changed.");
        });
        }

        void Set()
        {
            Administrator.SetPassword(password);
            then();
        }
    });

    private static void AskNew(string body, Action<string> entered) => ModalDialog.ShowInputModal(
        ModalDialog.Mode.ConfirmCancel, "New password", body,
        (answer, password) =>
        {
            if (answer == ModalDialog.Response.Confirm) entered(password);
        },
        inputType: TextFieldKind.Password);
}
