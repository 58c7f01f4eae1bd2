/*
 * Damages one stored file of each kind in the data folder of a device that has been used, starts
 * the program again on that folder and checks what is lost and what the first screen says. Use
 * fills the stores, GetContent writes down as lines what a person would miss, and
 * FindOneOfEachKind picks the files. The order matters: the content is read and the program ended
 * before a file is touched, and the comparison comes after the restart and the login. All of this
 * goes through static stores that follow the device in use.
 */
using Brisel.Shell;
using Brisel.Stimuli;
using Quarl.Data;
using Quarl.Host;

namespace Brisel.EndToEnd;

/// <summary>A device that has been in use for a while, and one on which a file of each kind was damaged since.</summary>
public sealed class DamagedFilesTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each kind of damage, so each case begins with
    /// its own device.
    /// </summary>
    private readonly NewDevice before = new(1280, 800);

    public void Dispose() => before.Dispose();

    [Theory]
    [InlineData("empty")]
    [InlineData("cut in half")]
    [InlineData("a key twice")]
    public void Damaged_files_cost_nothing_else_and_the_first_screen_names_them(string damage)
    {
        // These lines are taken once, before there is any damage, and both rounds of the loop are
        // measured against them.
        Use();
        var content = GetContent();
        BriselApp.End();
        var folder = Folders.Data;

        // With the preferences goes what the program has installed, so they are damaged another day.
        foreach (var damaged in FindOneOfEachKind().GroupBy(path => path == "preferences.json").ToArray())
        {
            // The grouping gives two rounds on the same folder, so the second one starts from what
            // the first has left behind.
            foreach (var path in damaged.Select(path => Path.Combine(folder, path)))
            {
                // Putting a key in front works because FindOneOfEachKind picks files that start
                // with a brace: {"a":1} becomes {"Twice":1,"Twice":2,"a":1}.
                var text = File.ReadAllText(path);
                File.WriteAllText(path, damage switch
                {
                    "empty" => "",
                    "cut in half" => text[..(text.Length / 2)],
                    _ => "{\"Twice\":1,\"Twice\":2," + text[1..],
                });
            }

            using var after = new NewDevice(1280, 800, folder);
            // Nobody should learn of a damaged study from its participants.
            Assert.All(damaged.Where(path => path.StartsWith("Protocols")), path => Assert.Contains(path, DamagedFiles.Find().Select(file => file.Path)));
            after.Press("Who is taking part?");
            after.Host.Type("Ada");
            after.Press("Continue", "Your study");
            // Except leaves the old lines that are gone now, in their old order. Study, level and
            // password must not be among them.
            Assert.Equal(["Key key", "Protocol Daily", "Battery Ours 1", "Assessment Our tones Our tones"], content.Except(GetContent()));

            // Each notice begins with the path of its file, so the first word is enough. The names
            // are sorted before they are compared, because the damaged paths come from a sorted
            // listing.
            var named = new List<string>();
            while (after.Host.Texts().FirstOrDefault(text => text.Contains(" was damaged, and is now ")) is { } notice)
            {
                named.Add(notice.Split(' ')[0]);
                after.Press(after.Host.Texts().First(text => text.StartsWith("Next (") || text == "Got it"));
            }
            Assert.Equal(damaged, named.Order());
        }
    }

    private static void Use()
    {
        Administrator.Unlock();
        Administrator.SetPassword("secret");
        SettingsStore.SetSetting("Study", "Hearing 7");
        SettingsStore.SetSetting("APIKey", "key");
        ProtocolManager.Add("Daily", []);
        BatterySerialization.AddBattery(new BatteryInfo("Ours", new BreakStageInfo()), replace: false);
        AssessmentSerialization.AddSharedAssessment(new AssessmentInfo(new() { ["Type"] = "Custom", ["Name"] = "Our tones" }, standard: false), replace: false);
        SystemSettings.HiddenBatteries.Add("Ours");
        SystemSettings.Serialize();
        Users.Create("Ada");
        PlayerData.LogIn("Ada");
        PlayerData.SetInt("Level", 7);
        ProtocolManager.Assign("Daily");
    }

    /// <summary>
    /// Files under SaveData or System count as a kind each, others share one kind per directory,
    /// from which the first in order is taken.
    /// </summary>
    private static string[] FindOneOfEachKind() =>
    [
        .. from file in Directory.GetFiles(Folders.Data, "*", SearchOption.AllDirectories).Order()
        let path = Path.GetRelativePath(Folders.Data, file)
        where !path.StartsWith("Kept") && File.ReadAllText(file).StartsWith('{')
        group path by path.StartsWith("SaveData") || path.StartsWith("System") ? path : Path.GetDirectoryName(path) into kind
        select kind.First(),
    ];

    /// <summary>What people would miss.</summary>
    private static string[] GetContent() =>
    [
        $"Study {QuarlScience.Study}", $"Key {SettingsStore.Settings.Single(setting => setting.Name == "APIKey").ReadText()}",
        $"{PlayerData.UserName} {PlayerData.GetInt("Level", 1)}", $"Password {!Administrator.LogIn("guess") && Administrator.LogIn("secret")}",
        .. ProtocolManager.Protocols.Select(name => $"Protocol {name}"),
        .. BatterySerialization.GetBatteryNames().Select(name => $"Battery {name} {BatterySerialization.GetBattery(name)?.StageCount}"),
        .. AssessmentSerialization.GetSharedAssessmentNames().Select(name => $"Assessment {name} {AssessmentSerialization.GetSharedAssessment(name)?.Name}"),
    ];
}
