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

    /// <summary>The keys under which participants' profiles keep their place.</summary>
    public const string ProtocolKey = "Protocol";
    private const string ElementNumberKey = "ElementNumber";

    /// <summary>More elements than a session has one after another that show nothing. Scripts can send people back for ever.</summary>
    private const int MostUnseen = 100;

    private static readonly PerHost<Session> Current = new(() => new());

    /// <summary>The names of the protocols on this device.</summary>
    public static IEnumerable<string> Protocols =>
        DataManagement.GetDataFiles(Folder, "*.json").Select(path => Path.GetFileNameWithoutExtension(path));

    /// <summary>The current user's protocol, or an empty name.</summary>
    public static string Protocol => PlayerData.GetString(ProtocolKey, "");

    /// <summary>The number of the current element, from 0.</summary>
    public static int ElementNumber
    {
        get => PlayerData.GetInt(ElementNumberKey, 0);
        private set => PlayerData.SetInt(ElementNumberKey, value);
    }

    public static bool IsRunning => Current.Value.Elements is not null;

    /// <summary>The number of the element that runs, from 0, wherever its scripts put the participant meanwhile; null outside a session.</summary>
    public static int? RunningElement => IsRunning ? Current.Value.Number : null;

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

    /// <summary>Reads all protocols, so that a damaged one is found before its first participant comes.</summary>
    public static void FindDamaged()
    {
        foreach (var name in Protocols) ReadElements(name);
    }

    /// <summary>The protocols that run a battery.</summary>
    public static IReadOnlyList<string> FindProtocolsWith(string battery) => [.. Protocols.Where(name => FindBatteries(name).Contains(battery))];

    /// <summary>All batteries of the protocols that run one.</summary>
    public static IEnumerable<string> FindBatteriesBeside(string battery) => FindProtocolsWith(battery).SelectMany(FindBatteries);

    /// <summary>Puts the current user at the beginning of a protocol.</summary>
    public static void Assign(string name)
    {
        PlayerData.SetString(ProtocolKey, name);
        MoveTo(0);
    }

    /// <summary>Puts the current user before an element of their protocol; behind the last one, they are done.</summary>
    /// <param name="element">Its number, from 0.</param>
    public static void MoveTo(int element)
    {
        ElementNumber = element;
        PlayerData.Save();
    }

    /// <summary>Begins or continues the current user's protocol.</summary>
    /// <returns>False when there is none, when it can't be read, or when it is at its end.</returns>
    public static bool StartSession()
    {
        if (Protocol.Length == 0) return false;

        var elements = ReadElements(Protocol);
        if (elements is null || ElementNumber >= elements.Count) return false;

        Current.Value.Elements = elements;
        ExecuteElement();
        return true;
    }

    /// <summary>The elements of the current user's protocol, as it is now; null when it can't be read. One that is damaged is found out here.</summary>
    public static IReadOnlyList<SessionElement>? GetElements() => ReadElements(Protocol);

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

    private static IEnumerable<string> FindBatteries(string protocol) =>
        ReadElements(protocol)?.OfType<BatterySessionElement>().Select(element => element.Battery) ?? [];

    private static List<SessionElement>? ReadElements(string protocol)
    {
        List<SessionElement>? elements = null;
        FileReader.ReadJsonFile(PathFor(protocol), json => elements = Read(json[ElementsKey]), instead: "Nobody can go on with this study.");
        return elements;
    }

    private static void ExecuteElement()
    {
        var session = Current.Value;
        // Scripts can set it, too.
        if (ElementNumber < 0) ElementNumber = 0;
        var number = session.Number = ElementNumber;
        var element = session.Elements![number];
        if (session.Depth == MostUnseen)
        {
            Stop("The scripts of this study lead in a circle.");
            return;
        }

        session.Depth++;
        try
        {
            element.ExecuteElement();
        }
        catch (Exception failure)
        {
            Log.Error($"Element {number} of the study protocol {Protocol} failed.", failure);
            // A participant can't mend a script; the rest of the session may still be good.
            if (element.ElementType is not (SessionElementType.Script or SessionElementType.ScriptedEnd)) Stop(failure.Message);
            else if (number == ElementNumber) FinishElement();
        }
        finally
        {
            session.Depth--;
        }
    }

    /// <summary>Leaves the session at an element that can't begin. Passed over, what it was to play would be lost.</summary>
    private static void Stop(string reason)
    {
        AbortSession();
        Screens.ShowFailure(reason);
    }

    private static void MoveOn() => MoveTo(ElementNumber + 1);

    private static void Leave()
    {
        AbortSession();
        Screens.EndSession();
    }

    private static string PathFor(string name) =>
        FilePath.ForName(DataManagement.PathForDataDirectory(Folder, create: true), name, FileExtensions.JSON);

    private static List<SessionElement> Read(JsonNode? sessionElements) =>
        (sessionElements as JsonArray ?? throw new ParsingException("The protocol has no elements.", $"List them under \"{ElementsKey}\"."))
        .JsonArrayToList(element => SessionElement.FromJson(element!.AsObject()));

    private sealed class Session
    {
        public List<SessionElement>? Elements { get; set; }

        /// <summary>The place of the element that was begun last.</summary>
        public int Number { get; set; }

        /// <summary>How many elements have begun within one another, because none of them has shown anything.</summary>
        public int Depth { get; set; }

        public ISessionScreens? Screens { get; set; }
    }
}
