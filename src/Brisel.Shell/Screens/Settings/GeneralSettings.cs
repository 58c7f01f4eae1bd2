using Quarl.Data;
using Quarl.Host;

namespace Brisel.Shell;

/// <summary>Every declared setting in one list, and above it the administrator's access to those that are protected.</summary>
public sealed class GeneralSettings : SubFrame
{
    private Node list = null!;

    public override void FocusAcquired() => Rebuild();

    public override void FocusLost() => Engine.Input.Focus = null;

    protected override void OnCreated() => list = Node.Add("Settings").Fill(Theme.Gap).Scroll(padding: Margins.All(Theme.Gap));

    private void Rebuild()
    {
        list.DestroyChildren();
        list.Toggle("Locked for participants: nobody can leave a task that has begun", PlayerData.GlobalData.IsLocked, SetLocked);
        var access = list.Row("Administrator", Theme.Gap);
        access.Text(
            Administrator.HasAccess
                ? Administrator.HasPassword ? "The administrator's settings are open." : "Anybody can open the administrator's settings."
                : "Grey settings are the administrator's.",
            Theme.SmallSize).Node.Flexible();
        if (Administrator.HasAccess) access.Button(Administrator.HasPassword ? "Change password" : "Set a password", AskNewPassword);
        else access.Button("Open them", () => WithPassword(Administrator.LogIn));

        foreach (var setting in BaseSettingsMenu.Settings) AddSetting(setting);
    }

    private void AddSetting(Setting setting)
    {
        var row = list.Row(setting.Name, Theme.Gap);
        var isOpen = setting.Protection == SettingProtection.None || Administrator.HasAccess;
        row.Add(new Group { Interactable = isOpen, Opacity = isOpen ? 1 : 0.5f });
        if (setting.Type == SettingType.Boolean)
        {
            row.Toggle(setting.Title, BaseSettingsMenu.GetSettingBool(setting.Name), on => BaseSettingsMenu.SetSetting(setting.Name, on));
            return;
        }

        row.Text(setting.Title).Node.Flexible();
        if (setting.Choices.Count > 0)
            row.DropDown(setting.Choices, BaseSettingsMenu.GetSettingInt(setting.Name), choice => BaseSettingsMenu.SetSetting(setting.Name, choice));
        else if (setting.Type == SettingType.Integer)
            AddNumber(row, setting);
        else
            AddText(row, setting);
    }

    private static void AddNumber(Node row, Setting setting)
    {
        if (setting.Unit != "") row.Text(setting.Unit).Tint = Theme.Muted;
        var field = row.Field(text: $"{BaseSettingsMenu.GetSettingInt(setting.Name)}", kind: TextFieldKind.Integer);
        field.Ended += text =>
        {
            if (int.TryParse(text, out var number)) BaseSettingsMenu.SetSetting(setting.Name, number);
            // A number out of range was brought back into it.
            field.Text = $"{BaseSettingsMenu.GetSettingInt(setting.Name)}";
        };
    }

    private static void AddText(Node row, Setting setting)
    {
        var field = setting.IsSecret
            ? row.Field(BaseSettingsMenu.GetSettingText(setting.Name) == "" ? "" : "Unchanged", kind: TextFieldKind.Password)
            : row.Field(text: BaseSettingsMenu.GetSettingText(setting.Name));
        field.Ended += text => BaseSettingsMenu.SetSetting(setting.Name, text);
    }

    private void SetLocked(bool locked)
    {
        if (locked)
        {
            Administrator.Lock();
            Rebuild();
        }
        else
        {
            WithPassword(Administrator.Unlock);
        }
    }

    /// <summary>Does what needs the administrator's password, and asks for it if there is one.</summary>
    private void WithPassword(Func<string, bool> act)
    {
        if (!Administrator.HasPassword)
        {
            act("");
            Rebuild();
            return;
        }

        ModalDialog.ShowInputModal(
            ModalDialog.Mode.ConfirmCancel, "Administrator", "Please enter the administrator's password.",
            (answer, password) =>
            {
                if (answer == ModalDialog.Response.Confirm && !act(password))
                    ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "Administrator", "This is not the password.");
                Rebuild();
            },
            inputType: TextFieldKind.Password);
    }

    private void AskNewPassword() => ModalDialog.ShowInputModal(
        ModalDialog.Mode.ConfirmCancel, "New password", "Leave it empty to do without one.",
        (answer, password) =>
        {
            if (answer == ModalDialog.Response.Confirm) AskAgain(password);
        },
        inputType: TextFieldKind.Password);

    /// <summary>A password that was mistyped unseen would lock everybody out.</summary>
    private void AskAgain(string password)
    {
        if (password == "")
        {
            SetPassword(password);
            return;
        }

        ModalDialog.ShowInputModal(
            ModalDialog.Mode.ConfirmCancel, "New password", "Please enter it once more.",
            (answer, again) =>
            {
                if (answer != ModalDialog.Response.Confirm) return;
                if (again == password) SetPassword(password);
                else ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, "New password", "The two entries differ. Nothing was changed.");
            },
            inputType: TextFieldKind.Password);
    }

    private void SetPassword(string password)
    {
        Administrator.SetPassword(password);
        Rebuild();
    }
}
