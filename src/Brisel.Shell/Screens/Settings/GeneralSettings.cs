/*
 * Builds the settings page from the current state of the device: the lock, the administrator's
 * access, the folder of records, then the declared settings by section. Nothing is updated in
 * place when access or the lock changes; Rebuild is handed to the password dialogs as their
 * callback and draws the whole list again. Single settings are written through BaseSettingsMenu as
 * soon as their control reports a change, without a rebuild.
 */
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

/// <summary>Every declared setting in one list, and above it the administrator's access to those that are protected.</summary>
public sealed class GeneralSettings : SubFrame
{
    private Node list = null!;

    public override void FocusAcquired() => Rebuild();

    /// <summary>
    /// Leaves no text field of this frame with the input focus once another frame is in front.
    /// </summary>
    public override void FocusLost() => Engine.Input.Focus = null;

    protected override void OnCreated() => list = Node.Add("Settings").Fill(Theme.Gap).Scroll(padding: Margins.All(Theme.Gap));

    private void Rebuild()
    {
        list.DestroyChildren();
        AddHeading("This device");
        list.Toggle("Locked for participants: nobody can leave a task that has begun", PlayerData.GlobalData.IsLocked, SetLocked);
        var access = list.Row("Administrator", Theme.Gap);
        access.Text(
            Administrator.HasAccess
                ? Administrator.HasPassword ? "The administrator's settings are open." : "Anybody can open the administrator's settings."
                : "Only the administrator can change what is grey.").Node.Flexible();
        if (Administrator.HasAccess)
        {
            // Change calls Rebuild only once a new password is set; after a cancelled or mistyped
            // entry the list stays as it is.
            access.Button(Administrator.HasPassword ? "Change password" : "Set a password", () => AdministratorPassword.Change(Rebuild));
        }
        else
        {
            // Ask calls Rebuild in any case, also after a wrong password. The row then shows the
            // same button again, as access is still missing.
            access.Button("Open them", () => AdministratorPassword.Ask(Administrator.LogIn, Rebuild));
        }

        // The records are left out only on a locked device whose administrator's settings are
        // closed.
        if (Administrator.HasAccess || !PlayerData.GlobalData.IsLocked) AddRecords();

        // GroupBy keeps the order in which sections first appear, and the order of the settings
        // within them.
        foreach (var section in BaseSettingsMenu.Settings.GroupBy(setting => setting.Section))
        {
            AddHeading(section.Key);
            foreach (var setting in section) AddSetting(setting);
        }
    }

    private void AddHeading(string text)
    {
        // The first heading gets no space above it, as the list is still empty then.
        if (list.Children.Length > 0) list.Add("Space").Sized(height: Theme.Gap);
        list.Text(text, Theme.HeadingSize, bold: true);
    }

    private void AddRecords()
    {
        var folder = Path.GetDirectoryName(LogDirectories.ConvertedDirectory)!;
        var row = list.Row("Records", Theme.Gap);
        var words = row.Column("Words", 0).Flexible().Stretched();
        words.Text("What participants did is recorded in this folder:");
        words.Text(folder, Theme.SmallSize).Plain = true;
        row.Button("Open the folder", () =>
        {
            if (!Engine.ShowFolder(folder))
            {
                ModalDialog.ShowSimpleModal(
                    ModalDialog.Mode.Accept, "Records", $"This system shows no folders. You find the records in {folder}");
            }
        });
    }

    private void AddSetting(Setting setting)
    {
        var row = list.Row(setting.Name, Theme.Gap);
        // A protected setting stays visible without access, but its row is pale and takes no
        // input.
        var isOpen = setting.Protection == SettingProtection.None || Administrator.HasAccess;
        row.Add(new Group { Interactable = isOpen, Opacity = isOpen ? 1 : 0.5f });
        if (setting.Type == SettingType.Boolean)
        {
            row.Toggle(setting.Title, BaseSettingsMenu.GetSettingBool(setting.Name), on => BaseSettingsMenu.SetSetting(setting.Name, on));
            // The toggle carries the title itself, so the row must not get the separate text
            // below.
            return;
        }

        row.Text(setting.Title).Node.Flexible();
        // Choices are looked at before the type, so an integer setting that has them gets a
        // drop-down and not a number field. What is stored is the number of the choice.
        if (setting.Choices.Count > 0)
        {
            row.DropDown(
                setting.Choices, BaseSettingsMenu.GetSettingInt(setting.Name), choice => BaseSettingsMenu.SetSetting(setting.Name, choice));
        }
        else if (setting.Type == SettingType.Integer)
        {
            AddNumber(row, setting);
        }
        else
        {
            AddText(row, setting);
        }
    }

    private static void AddNumber(Node row, Setting setting)
    {
        var field = row.Field(text: $"{BaseSettingsMenu.GetSettingInt(setting.Name)}", kind: TextFieldKind.Integer);
        if (setting.Unit != "") field.Node.Add(new UnitText { Field = field, Unit = setting.Unit });
        field.Ended += text =>
        {
            // Text that is no integer, such as an empty field, leaves the setting alone. If 40 was
            // stored, the field shows 40 again.
            if (int.TryParse(text, out var number)) BaseSettingsMenu.SetSetting(setting.Name, number);
            // A number out of range was brought back into it.
            field.Text = $"{BaseSettingsMenu.GetSettingInt(setting.Name)}";
        };
    }

    private static void AddText(Node row, Setting setting)
    {
        // A secret's text is never put into its field; the hint tells only whether there is one.
        var field = setting.IsSecret
            ? row.Field(BaseSettingsMenu.GetSettingText(setting.Name) == "" ? "None" : "Unchanged", kind: TextFieldKind.Password)
            : row.Field("None", BaseSettingsMenu.GetSettingText(setting.Name));
        field.Ended += text => BaseSettingsMenu.SetSetting(setting.Name, text);
    }

    private void SetLocked(bool locked)
    {
        if (!locked)
        {
            // The toggle has already moved when the password is asked for. Rebuild follows even if
            // that fails, and sets it back to the real state of the lock.
            AdministratorPassword.Ask(Administrator.Unlock, Rebuild);
            return;
        }

        Administrator.Lock();
        Rebuild();
    }
}
