namespace Quarl.Data;

/// <summary>The rule for all servers that are set: what participants have done, and keys, travel only where nobody can read them on the way.</summary>
public static class ServerAddress
{
    /// <summary>The address in a setting, ready for a path to follow. Empty where there is none, or one that nothing may be sent to.</summary>
    public static string Get(Setting setting) => FindFault(setting) == "" ? setting.ReadText().TrimEnd('/') : "";

    /// <summary>Why the address in a setting isn't used; nothing where it is, or there is none.</summary>
    public static string FindFault(Setting setting) => Check(setting.ReadText());

    /// <inheritdoc cref="Setting.Check"/>
    internal static string Check(string address) =>
        address.Length == 0
        // Some addresses have a gap that each request fills with a name.
        || (Uri.TryCreate(address.Replace("{0}", "0"), UriKind.Absolute, out var url)
            && (url.Scheme == "https" || (url.Scheme == "http" && url.IsLoopback))
            && url.Query.Length + url.Fragment.Length + url.UserInfo.Length == 0)
            ? ""
            : "The address of a server begins with \"https://\". The key doesn't belong to it.";
}
