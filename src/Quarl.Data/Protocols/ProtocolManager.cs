using System.Text.Json.Nodes;
using Quarl.Host;
using Quarl.IO;

namespace Quarl.Data;

/// <summary>
/// Leads the current user through a study protocol: a list of elements that run one after the other, in one session or
/// over many days. The place in the list is kept with the user, and moves on only when an element is done.
/// </summary>
public static class ProtocolManager
{
    private const string Folder = "Protocols";
    private const string ElementsKey = "SessionElements";
    private const string ProtocolKey = "Protocol";

    private static readonly PerHost<Session> Current = new(() => new());

    /// <summary>The names of the protocols on this device.</summary>
    public static IEnumerable<string> Protocols =>
        DataManagement.GetDataFiles(Folder, "*.json").Select(path => Path.GetFileNameWithoutExtension(path));

    /// <summary>The current user's protocol, or an empty name.</summary>
    public static string Protocol => PlayerData.GetString(ProtocolKey, "");

    /// <summary>The number of the current element, from 0.</summary>
    public static int ElementNumber
    {
        get => PlayerData.GetInt(nameof(ElementNumber), 0);
        private set => PlayerData.SetInt(nameof(ElementNumber), value);
    }

    public static bool IsRunning => Current.Value.Elements is not null;

    /// <summary>What shows batteries and messages. The program hands it in.</summary>
    public static ISessionScreens Screens
    {
        get => Current.Value.Screens ?? throw new InvalidOperationException("Nothing shows the elements of study protocols.");
        set => Current.Value.Screens = value;
    }

    /// <summary>Keeps a protocol that was written elsewhere. One with a mistake throws and replaces nothing.</summary>
    public static void Add(string name, JsonArray sessionElements)
    {
        Read(sessionElements);
        FileWriter.WriteJson(PathFor(name), () => new() { [ElementsKey] = sessionElements.DeepClone() }, pretty: true);
    }

    /// <summary>Puts the current user at the beginning of a protocol.</summary>
    public static void Assign(string name)
    {
        PlayerData.SetString(ProtocolKey, name);
        ElementNumber = 0;
        PlayerData.Save();
    }

    /// <summary>Begins or continues the current user's protocol.</summary>
    /// <returns>False when there is none, when it can't be read, or when it is at its end.</returns>
    public static bool StartSession()
    {
        if (Protocol.Length == 0) return false;

        var elements = ReadElements();
        if (elements is null || ElementNumber >= elements.Count) return false;

        Current.Value.Elements = elements;
        ExecuteElement();
        return true;
    }

    /// <summary>Whether the current user's protocol is there. One that is damaged is found out here.</summary>
    public static bool CanBeRead() => ReadElements() is not null;

    /// <summary>The elements of the current user's protocol, as it is now; none when it can't be read.</summary>
    public static IReadOnlyList<SessionElement> GetElements() => ReadElements() ?? [];

    /// <summary>Tells that the current element is done, and begins the next.</summary>
    public static void FinishElement()
    {
        if (!IsRunning) return;

        MoveOn();
        if (ElementNumber < Current.Value.Elements!.Count) ExecuteElement();
        else Leave();
    }

    /// <summary>Leaves the session in the middle of an element, which begins anew the next time.</summary>
    public static void AbortSession() => Current.Value.Elements = null;

    internal static void EndSession()
    {
        MoveOn();
        Leave();
    }

    private static List<SessionElement>? ReadElements()
    {
        List<SessionElement>? elements = null;
        FileReader.ReadJsonFile(PathFor(Protocol), json => elements = Read(json[ElementsKey]), instead: "Nobody can go on with this study.");
        return elements;
    }

    private static void ExecuteElement()
    {
        var number = ElementNumber;
        try
        {
            Current.Value.Elements![number].ExecuteElement();
        }
        catch (Exception failure)
        {
            // A participant can't mend a protocol; the rest of the session may still be good.
            Log.Error($"Element {number} of the study protocol {Protocol} failed.", failure);
            if (number == ElementNumber) FinishElement();
        }
    }

    private static void MoveOn()
    {
        ElementNumber++;
        PlayerData.Save();
    }

    private static void Leave()
    {
        AbortSession();
        Screens.EndSession();
    }

    private static string PathFor(string name) =>
        DataManagement.PathForDataFile(Folder, FilePath.AsComponent(name).AddJsonExtension(), create: true);

    private static List<SessionElement> Read(JsonNode? sessionElements) =>
        (sessionElements as JsonArray ?? throw new ParsingException("The protocol has no elements.", $"List them under \"{ElementsKey}\"."))
        .JsonArrayToList(element => SessionElement.FromJson(element!.AsObject()));

    private sealed class Session
    {
        public List<SessionElement>? Elements { get; set; }

        public ISessionScreens? Screens { get; set; }
    }
}
