/*
 * Builds the settings page out of what the stores hold now, and builds it anew instead of updating
 * single controls. OnCreated makes the empty list once, and Rebuild fills it whenever the frame
 * gains focus or the lock or the administrator's access changes. Controls hand their values to
 * SettingsStore as they are changed, so there is no step that saves the page. Two questions are
 * kept apart throughout: Administrator.ShowsEverything decides whether a protected setting is
 * seen, Administrator.HasAccess whether it can be used.
 */
using Brisel.Shell;
using Quarl.Data;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Laboratory;

/// <summary>Every declared setting in one list, and above it the administrator's access to those that are protected.</summary>
public sealed class GeneralSettings : SubFrame
{
    private Node list = null!;

    public override void FocusAcquired() => Rebuild();

    public override void FocusLost() => Engine.Input.Focus = null;

    protected override void OnCreated() => list = Node.Add("Settings").Fill(Theme.Gap).Scroll(Theme.Gap, Margins.All(Theme.Gap));

    private void Rebuild()
    {
        // Without this each rebuild would append a second copy of the page below the first.
        list.DestroyChildren();
        list.AddHeading("This device");
        list.AddSwitch(
            "Locked for participants",
            "They can't leave a task, nor see settings, files or other names.",
            PlayerData.GlobalData.IsLocked, SetLocked);
        AddAccess();
        if (Administrator.ShowsEverything) AddRecords();

        // GroupBy keeps the order in which sections first appear and gathers settings of one
        // section that stand apart. As the filter comes first, a section with nothing to show gets
        // no heading.
        foreach (var section in SettingsStore.Settings.Where(IsShown).GroupBy(setting => setting.Section))
        {
            list.AddHeading(section.Key);
            foreach (var setting in section) AddSetting(setting);
        }
    }

    private static bool IsShown(Setting setting) =>
        setting.IsListed && (setting.Protection == SettingProtection.None || Administrator.ShowsEverything);

    private void AddAccess()
    {
        // Two buttons leave no room for it beside them.
        if (Administrator.HasAccess && Administrator.HasPassword) list.Text("The administrator's settings are open.");
        var access = list.Row("Administrator", Theme.Gap);
        // Three states are told apart: without access there is a button that asks for the
        // password, with access but no password only one to set it, and with both one to change it
        // and one to close the settings.
        if (!Administrator.HasAccess)
        {
            access.Text(
                Administrator.ShowsEverything ? "Only the administrator can change the grey settings." : "All other settings are for the administrator.")
                .Node.Flexible();
            access.Button("Open them", () => AdministratorPassword.Ask(Administrator.LogIn, Rebuild));
            return;
        }

        if (!Administrator.HasPassword) access.Text("Anybody can open the administrator's settings.").Node.Flexible();
        access.Button(Administrator.HasPassword ? "Change password" : "Set a password", () => AdministratorPassword.Change(Rebuild));
        if (!Administrator.HasPassword) return;
        access.Button("Close them", () =>
        {
            Administrator.LogOut();
            Rebuild();
        });
    }

    private void AddRecords()
    {
        // The parent of the converted directory, so that the folder shown also holds whatever lies
        // beside it.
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
        // A protected setting can be listed and yet be closed: it is then shown at half opacity
        // and takes no input.
        var isOpen = setting.Protection == SettingProtection.None || Administrator.HasAccess;
        if (setting.Type == SettingType.Boolean)
        {
            var toggle = list.AddSwitch(
                setting.Title, setting.Explanation, setting.IsOn,
                on => Switch(setting, on));
            AddUse(toggle.Node, isOpen);
            return;
        }

        var row = list.AddSetting(setting.Title, setting.Explanation, setting.Name);
        AddUse(row, isOpen);
        // Choices are looked at before the type, so an integer setting that has them gets a
        // drop-down and no number field.
        if (setting.Choices.Count > 0)
        {
            row.DropDown(
                setting.Choices, setting.ReadNumber(), choice => SettingsStore.SetSetting(setting.Name, choice));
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

    private void Switch(Setting setting, bool on)
    {
        // The pattern fails when Warning is null, and the value is then stored at once. Going back
        // to the default needs no question either: with a default of off, switching on asks and
        // switching off doesn't.
        if (setting.Warning is not var (question, meaning) || on == (bool)setting.Default)
        {
            SettingsStore.SetSetting(setting.Name, on);
            return;
        }

        // Whoever only presses the enter key, or the escape key, changes nothing.
        ModalDialog.ShowCustomSimpleModal(question, meaning, "No", "Yes", null, answer =>
        {
            if (answer == ModalDialog.Response.B) SettingsStore.SetSetting(setting.Name, on);
            // The switch shows what holds.
            Rebuild();
        }, escape: ModalDialog.Response.A);
    }

    private static void AddUse(Node node, bool isOpen) => node.Add(new Group { Interactable = isOpen, Opacity = isOpen ? 1 : 0.5f });

    private static void AddNumber(Node row, Setting setting)
    {
        var field = row.Field(text: $"{setting.ReadNumber()}", kind: TextFieldKind.Integer);
        if (setting.Unit != "") field.Node.Add(new UnitText { Field = field, Unit = setting.Unit });
        field.Ended += text =>
        {
            // Text that is no int, such as "abc" or 99999999999, stores nothing, and the line
            // below puts the former number back.
            if (int.TryParse(text, out var number)) SettingsStore.SetSetting(setting.Name, number);
            // The setting may have taken the nearest number that it allows.
            field.Text = $"{setting.ReadNumber()}";
        };
    }

    private static void AddText(Node row, Setting setting)
    {
        // A secret's field starts without the stored text, and its hint tells whether there is
        // one.
        var field = setting.IsSecret
            ? row.Field(setting.ReadText() == "" ? "None" : "Unchanged", kind: TextFieldKind.Password)
            : row.Field("None", setting.ReadText());
        field.Ended += text =>
        {
            // Check answers with an empty string when the text will do, and otherwise with the
            // words for the dialog.
            var mistake = setting.Check(text.Trim());
            if (mistake == "")
            {
                SettingsStore.SetSetting(setting.Name, text);
                return;
            }

            field.Text = setting.ReadText();
            ModalDialog.ShowSimpleModal(ModalDialog.Mode.Accept, setting.Title, mistake);
        };
    }

    /// <summary>
    /// Gets the switch's new position, which isn't stored here. Unlocking goes through the password
    /// dialog, and Rebuild then reads IsLocked again.
    /// </summary>
    private void SetLocked(bool locked)
    {
        if (!locked)
        {
            AdministratorPassword.Ask(Administrator.Unlock, Rebuild);
            return;
        }

        AdministratorPassword.Lock(Rebuild);
        // The switch shows what holds, also when no password is chosen now.
        Rebuild();
    }
}
