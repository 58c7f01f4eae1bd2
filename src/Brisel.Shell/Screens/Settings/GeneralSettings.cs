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
        var usable = setting.Protection == SettingProtection.None || Administrator.HasAccess;
        if (setting.Type == SettingType.Boolean)
        {
            list.Toggle(setting.Title, BaseSettingsMenu.GetSettingBool(setting.Name), on => BaseSettingsMenu.SetSetting(setting.Name, on)).Interactable = usable;
            return;
        }

        var row = list.Row(setting.Name, Theme.Gap);
        row.Text(setting.Title).Node.Flexible();
        if (setting.Choices.Count > 0)
        {
            var choice = row.DropDown(
                setting.Choices, BaseSettingsMenu.GetSettingInt(setting.Name), chosen => BaseSettingsMenu.SetSetting(setting.Name, chosen));
            choice.Interactable = usable;
            return;
        }

        var isNumber = setting.Type == SettingType.Integer;
        var field = row.Field(
            setting.IsSecret ? "Unchanged" : "",
            isNumber ? $"{BaseSettingsMenu.GetSettingInt(setting.Name)}" : setting.IsSecret ? "" : BaseSettingsMenu.GetSettingText(setting.Name),
            isNumber ? TextFieldKind.Integer : setting.IsSecret ? TextFieldKind.Password : TextFieldKind.Plain);
        field.Interactable = usable;
        field.Ended += text =>
        {
            if (!isNumber) BaseSettingsMenu.SetSetting(setting.Name, text);
            else if (int.TryParse(text, out var number)) BaseSettingsMenu.SetSetting(setting.Name, number);
            if (isNumber) field.Text = $"{BaseSettingsMenu.GetSettingInt(setting.Name)}";
        };
        if (setting.Unit != "") row.Text(setting.Unit).Tint = Theme.Muted;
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
