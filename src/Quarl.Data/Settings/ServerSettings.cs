/*
 * Declares the settings that name a study, switch its log upload on, and hold the servers and keys
 * it uses, then gathers them into one list. Each is built once, when the class is initialized.
 * Other code reads the values through them: QuarlScience takes the organization, study and upload
 * flag, and ServerAddress turns an address setting into a base for a path.
 */
namespace Quarl.Data;

/// <summary>
/// The servers that a study works with. All addresses are empty at first: then the app works alone, and every log stays
/// on the device.
/// </summary>
public static class ServerSettings
{
    internal static readonly Setting DeviceApplicationAPIEndpoint = Address(
        "DeviceApplicationAPIEndpoint", "Upload and Configuration Server", "Logs are sent there.");
    internal static readonly Setting EC2APIEndpoint = Address(
        "EC2APIEndpoint", "Battery Server", "Chooses the next tasks in adaptive studies.");
    /// <summary>
    /// ServerAddress.Check puts "0" into the gap only to test the address; Get returns it with the
    /// gap still open, so the caller has to fill it.
    /// </summary>
    internal static readonly Setting StorageEndpoint = Address(
        "StorageEndpoint", "File Store ({0} Stands for the Bucket)", "Holds a study's rules for its logs.");
    /// <summary>
    /// Kept apart from the addresses because ServerAddress.Check refuses one with a query or user
    /// info.
    /// </summary>
    internal static readonly Setting APIKey = Setting.Secret("APIKey", "Server Key").Explained("Like a password: the servers answer only those who have it.");
    internal static readonly Setting CorvaneEndpoint = Address("CorvaneEndpoint", "Study Platform", "").Unlisted;
    /// <summary>
    /// A text, not an Address: ServerAddress.Check would refuse a bare host name, which has no
    /// scheme.
    /// </summary>
    internal static readonly Setting TranscribeHost =
        Setting.Text("TranscribeHost", "Speech Recognition Host ({0} Stands for the Region)").Protected.Unlisted;
    internal static readonly Setting TranscribeKeyId = Setting.Secret("ACCESS_KEY_ID", "Speech Recognition Key ID").Unlisted;
    internal static readonly Setting TranscribeSecretKey = Setting.Secret("SECRET_ACCESS_KEY", "Speech Recognition Secret Key").Unlisted;
    internal static readonly Setting Organization =
        Setting.Text("Organization", "Organization", "quarl").Protected.Explained("Named in every log.");
    internal static readonly Setting Study =
        Setting.Text("Study", "Study", "default").Protected.Explained("Named in every log.");
    internal static readonly Setting PushLogs =
        Setting.Flag("PushLogs", "Upload Logs").Protected.Explained("Sends every log as soon as it is complete.");

    /// <summary>
    /// Static initializers run in textual order, so this must stay below the fields; above them it
    /// would collect nulls.
    /// </summary>
    public static IReadOnlyList<Setting> All { get; } =
    [
        .. Setting.In(
            "Study and servers", Organization, Study, PushLogs,
            DeviceApplicationAPIEndpoint, EC2APIEndpoint, StorageEndpoint, APIKey, CorvaneEndpoint,
            TranscribeHost, TranscribeKeyId, TranscribeSecretKey),
    ];

    private static Setting Address(string name, string title, string explanation) =>
        Setting.Address(name, title).Explained(explanation);
}
