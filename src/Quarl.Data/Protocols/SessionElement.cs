using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Quarl.IO;
using Quarl.Scripting;

namespace Quarl.Data;

/// <summary>What a step of a study protocol does. Stored by these names.</summary>
public enum SessionElementType
{
    Battery,
    Message,
    Script,
    End,
    ScriptedEnd,
    [JsonStringEnumMemberName("MatML")] ServerBattery,
    MAX,
}

/// <summary>
/// What a study protocol asks of the app. Whoever has carried it out calls <see cref="ProtocolManager.FinishElement"/>.
/// </summary>
public interface ISessionScreens
{
    void RunBattery(string batteryName);

    /// <summary>Runs a battery whose stages a server chooses, after those of the primer battery.</summary>
    void RunServerBattery(string primerBatteryFilename);

    void RunBreak(string message, float timeLimit, bool autoProgress, bool preventSkip);

    /// <summary>Tells the participant that this is all for today.</summary>
    void EndSession();

    /// <summary>Tells the participant why the next element can't begin.</summary>
    void ShowFailure(string reason);
}

/// <summary>One step of a study protocol.</summary>
public abstract class SessionElement
{
    public abstract SessionElementType ElementType { get; }

    /// <summary>Begins the element. One that shows nothing finishes before it returns.</summary>
    public abstract void ExecuteElement();

    /// <summary>Reads an element, and its script with it, so that a mistake shows when the protocol is loaded.</summary>
    public static SessionElement FromJson(JsonObject json)
    {
        var type = SerializationManager.Parse<SessionElementType>(json["Type"].ToText() ?? "");
        return type switch
        {
            SessionElementType.Battery => new BatterySessionElement(Text("Battery")),
            SessionElementType.Message => new MessageSessionElement(
                Text("Message"), (float)json["TimeLimit"].ToNumber(), Flag("AutoProgress"), Flag("PreventSkip")),
            SessionElementType.Script => new ScriptSessionElement(Text("Script")),
            SessionElementType.End => new EndSessionElement(),
            SessionElementType.ScriptedEnd => new ScriptedEndSessionElement(Text("Script")),
            SessionElementType.ServerBattery => new ServerBatterySessionElement(Text("PrimerBatteryFilename")),
            _ => throw new NotSupportedException($"There is no element of type {type}."),
        };

        string Text(string key) => json[key].ToText()
            ?? throw new ParsingException($"A {type} element has no \"{key}\".", $"Give the element a text under \"{key}\".");

        bool Flag(string key) => json[key].ToNumber() != 0;
    }
}

public sealed class BatterySessionElement(string battery) : SessionElement
{
    public string Battery => battery;

    public override SessionElementType ElementType => SessionElementType.Battery;

    public override void ExecuteElement() => ProtocolManager.Screens.RunBattery(battery);
}

/// <summary>A text to read before the session goes on.</summary>
public sealed class MessageSessionElement(string message, float timeLimit, bool autoProgress, bool preventSkip) : SessionElement
{
    public readonly string message = message;
    public readonly float timeLimit = timeLimit;
    public readonly bool autoProgress = autoProgress;
    public readonly bool preventSkip = preventSkip;

    public override SessionElementType ElementType => SessionElementType.Message;

    public override void ExecuteElement() => ProtocolManager.Screens.RunBreak(message, timeLimit, autoProgress, preventSkip);
}

/// <summary>The server-driven battery.</summary>
public sealed class ServerBatterySessionElement(string primerBatteryFilename) : SessionElement
{
    public readonly string PrimerBatteryFilename = primerBatteryFilename;

    public override SessionElementType ElementType => SessionElementType.ServerBattery;

    public override void ExecuteElement() => ProtocolManager.Screens.RunServerBattery(PrimerBatteryFilename);
}

/// <summary>Runs <c>void Run()</c> of a script.</summary>
public sealed class ScriptSessionElement(string text) : SessionElement
{
    private readonly Script script = ScriptParser.LexAndParseScript(text, new FunctionSignature("Run"));

    public override SessionElementType ElementType => SessionElementType.Script;

    public override void ExecuteElement()
    {
        script.ExecuteFunction("Run", script.PrepareScript(new GlobalRuntimeContext()));
        ProtocolManager.FinishElement();
    }
}

/// <summary>The end of a session; the next one goes on behind it.</summary>
public sealed class EndSessionElement : SessionElement
{
    public override SessionElementType ElementType => SessionElementType.End;

    public override void ExecuteElement() => ProtocolManager.EndSession();
}

/// <summary>Ends the session if <c>bool EndSession()</c> of a script says so.</summary>
public sealed class ScriptedEndSessionElement(string text) : SessionElement
{
    private readonly Script script = ScriptParser.LexAndParseScript(text, new FunctionSignature("EndSession", typeof(bool)));

    public override SessionElementType ElementType => SessionElementType.ScriptedEnd;

    public override void ExecuteElement()
    {
        if (script.ExecuteFunction<bool>("EndSession", script.PrepareScript(new GlobalRuntimeContext()))) ProtocolManager.EndSession();
        else ProtocolManager.FinishElement();
    }
}
