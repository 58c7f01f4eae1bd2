/*
 * Collects the address, input and credentials of a sound level meter and creates the meter from
 * them. Begin fills empty fields from the settings, FindFault tells what is still missing, and
 * only once it returns null may CreateMeter be called. The properties read the fields anew each
 * time, so they follow what the operator types.
 */
using Quarl.Data;
using Quarl.Host;

namespace Brisel.Laboratory;

/// <summary>Where somebody says which sound level meter to use. The settings know the usual one.</summary>
internal sealed class MeterForm
{
    private readonly DropDown channel;
    private readonly TextField address;
    private readonly TextField userName;
    private readonly TextField password;

    public MeterForm(Node parent)
    {
        Node = parent.Column("Meter", Theme.Gap).Stretched();
        var top = Node.Row("Where", Theme.Gap);
        address = Add(top, "Address", TextFieldKind.Plain, "192.168.1.20");
        channel = SoundPage.AddChoice(top, "Input of the meter", ["Channel1", "Channel2"], _ => { });
        var bottom = Node.Row("Who", Theme.Gap);
        userName = Add(bottom, "User name", TextFieldKind.Plain, "");
        password = Add(bottom, "Password", TextFieldKind.Password, "");
        // Hidden until it is handed to the guide as the part to show.
        Node.Active = false;
    }

    public Node Node { get; }

    /// <summary>
    /// Null unless the text is four numbers from 0 to 255 with dots between them.
    /// </summary>
    public MeterAddress? Address => MeterAddress.Read(address.Text.Trim());

    public string Channel => channel.Options[channel.Chosen];

    /// <summary>
    /// What is typed wins over the settings. FindFault and CreateMeter both go through here, so
    /// they judge and use the same password.
    /// </summary>
    private string Password => password.Text.Length > 0 ? password.Text : StandardSettings.MeterPassword.ReadText();

    /// <summary>Fills in what the settings know. The password isn't shown.</summary>
    public void Begin()
    {
        // Only empty fields are filled, so that what the operator typed survives another attempt.
        if (address.Text == "") address.Text = StandardSettings.MeterAddress.ReadText();
        if (userName.Text == "") userName.Text = StandardSettings.MeterUserName.ReadText();
        password.Hint = StandardSettings.MeterPassword.ReadText().Length > 0 ? "As in the settings" : "";
    }

    /// <summary>What keeps the meter from being asked.</summary>
    public (string Title, string Text)? FindFault() =>
        Address is null ? ("IP Parsing Error", "IP Address Not Valid.\nEnter SLM IP Address.")
        : userName.Text.Trim().Length == 0 || Password.Length == 0 ? (
            "Credentials Not Provided",
            "Sound Level Meter requires the web UserName and Password be provided.\nThese are set in the device preferences.")
        : null;

    /// <summary>
    /// Throws without a valid address.
    /// </summary>
    public SoundLevelMeter CreateMeter(int port) =>
        new(Address!.Value, userName.Text.Trim(), Password, StandardSettings.MeterLogging.IsOn, port);

    private static TextField Add(Node row, string caption, TextFieldKind kind, string hint)
    {
        var column = row.Column(caption, Theme.SmallGap / 2).Flexible().Stretched();
        column.Text(caption, Theme.SmallSize).Tint = Theme.Muted;
        var field = column.Field(kind: kind);
        field.Node.Name = $"{caption} field";
        field.Hint = hint;
        return field;
    }
}
