using System.Text.Json.Nodes;
using Quarl.Data;
using Quarl.Host;
using Quarl.Scripting;

namespace Brisel.Shell.Tests;

public sealed class ScriptAdapterTests : IDisposable
{
    private readonly HeadlessHost host = new();

    static ScriptAdapterTests() => ScriptAdapters.Register();

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("return System.Date + ' ' + System.Time;", "01-05-2026 09:00:00")]
    [InlineData("return System.DateTime + ' ' + System.GetDate('yyyy');", "01-05-26 09:00:00 2026")]
    [InlineData("return User.GetInt('half') + User.GetInt('yes', 7);", "7")]
    [InlineData("return User.GetBool('three');", "True")]
    [InlineData("User.SetDouble('x', 1.5); User.ClearData('half'); return User.GetDouble('x') + (User.HasData('half') ? 1 : 0);", "1.5")]
    [InlineData("List<int> l = new List<int>() { 1, 2, 3 }; User.SetList('l', l); return User.GetList<int>('l')[2];", "3")]
    [InlineData("User.SetDouble('half', NaN); User.Save(); User.SetDouble('half', NaN); return User.GetDouble('half');", "2.5")]
    [InlineData("List<double> l = new List<double>() { NaN, 1.5 }; User.SetList('l', l); User.Save(); return User.GetList<double>('l')[0] + ' ' + User.GetList<double>('l')[1];", "NaN 1.5")]
    [InlineData("return User.GetList<string>('half') == null;", "True")]
    [InlineData("string before = User.GetString('Protocol'); User.SetString('Protocol', 'A'); return before + User.GetString('Protocol');", "MemoryA")]
    [InlineData("User.SetInt('BatteryNumber', 9); User.ClearData('BatteryNumber'); User.ClearData('RunNumber'); return User.GetInt('BatteryNumber');", "4")]
    [InlineData("User.AddToReport('a', 'b'); return User.currentReport == null;", "True")]
    [InlineData("return Audiometry.IsCalibrationReady();", "False")]
    [InlineData("return GeneralMath.Clamp(7, 0, 5) + GeneralMath.Clamp(0.5, 0, 1) + GeneralMath.fPI;", "8.641592741012573")]
    [InlineData("DataFile f = new DataFile('results'); f.AddValue('score', '3'); return f.GetFieldName(0);", "score")]
    public void Scripts_reach_the_app(string body, string expected)
    {
        PlayerData.SetDouble("half", 2.5);
        PlayerData.SetBool("yes", true);
        PlayerData.SetInt("three", 3);
        PlayerData.SetString("Protocol", "Memory");
        (RunCounter.BatteryNumber, RunCounter.RunNumber) = (4, 2);
        Assert.Equal(expected, Run(body)?.ToString());
        Assert.Equal(("Memory", 4, 2), (ProtocolManager.Protocol, RunCounter.BatteryNumber, RunCounter.RunNumber));
    }

    [Theory]
    [InlineData("double[] a; User.SetList('l', new List<float>() { 1 });", "Unable to serialize item of type: Single")]
    [InlineData("User.SetList('l', new List<float>());", "Container item type not supported by serialization: Single")]
    [InlineData("User.GetList<double>('numbers');", "List Serialization type mismatch. Requested Double but received Int32")]
    [InlineData("User.SetInt('OVerrideSafetyLimit', 1);", "Scripts can't change the setting OVerrideSafetyLimit.")]
    [InlineData("User.ClearData('OVerrideSafetyLimit');", "Scripts can't change the setting OVerrideSafetyLimit.")]
    [InlineData("User.GetList<int>('broken');", "List Serialization missing elements: {\"Items\":[]}")]
    public void Lists_that_make_no_sense_are_refused(string body, string message)
    {
        UserAdapter.SetList("numbers", new List<int> { 1, 2 });
        PlayerData.SetJsonValue("broken", new JsonObject { ["Items"] = new JsonArray() });
        Assert.Equal("""{"ItemType":"int","Items":[1,2]}""", PlayerData.GetJsonValue("numbers", null)!.ToJsonString());
        Assert.Equal(message, Assert.Throws<ScriptRuntimeException>(() => Run(body)).Message);
    }

    [Fact]
    public void A_message_pops_up_and_the_script_goes_on()
    {
        Assert.Equal("on", Run("Debug.PopUp('Hello', 'There you are.'); return 'on';"));
        host.Run(0.3);
        Assert.True(host.Shows("There you are."));
    }

    private static object? Run(string body)
    {
        var script = ScriptParser.LexAndParseScript($"object Run() {{ {body} return 0; }}");
        return script.ExecuteFunction<object?>("Run", script.PrepareScript(new GlobalRuntimeContext()));
    }
}
