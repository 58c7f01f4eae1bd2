/*
 * Builds a small study through the app's own screens, runs it with simulated participants and
 * checks the table of results. Build makes a battery of six stages, Begin signs a participant in
 * and goes through the first ones, and a Listener answers the tones. Study and logs are then
 * copied to a second data folder, where another device has to run the battery without problems.
 * Scripts and names come from first-study.md, so that page and the app have to change together.
 */
using System.Text.RegularExpressions;
using Brisel.Testing;
using Quarl.Audio;
using Quarl.Host;
using static Brisel.EndToEnd.DeskTests;

namespace Brisel.EndToEnd;

/// <summary>Does what the pages for researchers say about a first study and its logs, word for word.</summary>
public sealed partial class FirstStudyTests
{
    [Fact]
    public void The_first_study_is_built_played_moved_and_becomes_a_table()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        Record("anna.wav", 1000);
        Record("ben.wav", 500);
        device.Press("Unlock", "Settings", "← Back");
        Build(device);

        // Anna's voice is heard at a softer level than Ben's.
        Listener listener = new(host) { Headphones = (91, 91), Threshold = frequency => frequency > 700 ? 18 : 33 };
        foreach (var (number, age) in new[] { ("1001", "31"), ("1002", "42") })
        {
            Begin(device, number, age);
            listener.Play(() => host.Shows("The softest level that you heard, in dB"));
            host.Run(0.5);
            device.Press("Continue");
        }
        Begin(device, "1", "");
        device.Press("Quit", "Yes, quit");
        Assert.Empty(host.Problems);
        Assert.Equal([], FindUnseen("first-study.md", device));

        var elsewhere = Directory.CreateTempSubdirectory("brisel-second").FullName;
        try
        {
            // Copy reads from wherever Folders.Data points at that moment, so the folders are
            // copied before the second device starts on the new place. The logs go along because
            // the table is made from there.
            foreach (var folder in new[] { "Batteries", "Assessments", "Modules", "Logs/Converted" }) Copy(folder, elsewhere);
            using var second = new NewDevice(1280, 800, elsewhere);
            second.Press("Unlock");
            Begin(second, "4", "24");
            second.Host.RunUntil(() => second.Host.Shows("Did you hear the voice?"));
            Assert.Empty(second.Host.Problems);

            string[] columns =
            [
                "participant", "finished", "stopped at", "problems", "age", "voice", "Softest tone: Thresholds Stimulus Level dB SPL",
                "Softest tone: AdditionalData Status",
            ];
            // Participant 1 typed no age and quit during the tones, so age, threshold and status
            // are empty, but the voice was already set before stage 5. Participant 4, who began on
            // the second device and didn't finish, has no row.
            Assert.Equal(
                """
                1001|True|||31|anna.wav|20|The threshold was found.
                1002|True|||42|ben.wav|35|The threshold was found.
                1|False|5 Softest tone|5 Softest tone: IsInterrupted||anna.wav||
                """,
                string.Join('\n', ResultsTable.Make(elsewhere, "Two voices", "Two voices.csv", out _).Select(row => string.Join('|', columns.Select(column => row[column])))));
        }
        finally
        {
            // The second device is disposed when the try block ends, before its data folder is
            // deleted here.
            Directory.Delete(elsewhere, recursive: true);
        }
    }

    /// <summary>
    /// The order of the stages matters beyond this method: Begin presses the buttons of the first
    /// ones in turn, and the expected table has Softest tone as stage 5.
    /// </summary>
    private static void Build(NewDevice device)
    {
        var host = device.Host;
        device.Press("Build batteries", "New battery", "Name of the battery");
        host.Type("Two voices");

        Add(device, "Instructions");
        Enter(device, "Header:", "Welcome");
        Enter(device, "Body:", "You can stop at any time.");
        device.Press("Add to battery");

        Add(device, "Question: Single");
        Enter(device, "Stage Label:", "Consent");
        Enter(device, "Title:", "Your consent");
        Enter(device, "Question:", "Do you want to take part?");
        device.Press("Add");
        Enter(device, "Answer Text:", "Yes, I do");
        device.Press("Add to battery");

        Add(device, "Input");
        Enter(device, "Header:", "About you");
        device.Press("Add");
        Enter(device, "Input Value:", "How old are you?");
        Enter(device, "Key:", "age");
        device.Press("Add to battery");

        Add(device, "Script");
        // The number picks a block of code on the page, counted from 0. GetCode takes the odd
        // pieces between the fences and drops the rest of the fence's own line.
        EnterScript(device, "first-study.md", 0);
        device.Press("Add to battery");

        Add(device, "Softest tone");
        PressBeside<Toggle>(device, "Copy As Local:");
        device.Press("Add to battery", "Edit", "Pages/Stimulus");
        PressBeside<Button>(device, "Stimulus:", "Add");
        device.Press("Custom Import", "{x}");
        host.Type("voice");
        PressBeside<Toggle>(device, "Apply to Standard Interval:");
        PressBeside<Button>(device, "Stimulus:", "Edit");
        device.Press("Tones", "Delete", "Confirm", "Done");
        device.Press("Pages/Transforms", "Add", "Level Regulator", "Fixed", "Controlled", "Moved by: Hughson-Westlake Parameter ›");
        // Starting at 40 with steps of 5 keeps the levels at multiples of five. Who hears from 18
        // therefore ends at 20, and who hears from 33 ends at 35, as the table expects.
        Enter(device, "Base Value:", "40");
        Enter(device, "Minimum:", "-10");
        Enter(device, "Maximum:", "80");
        Enter(device, "Step Size:", "5");
        // The report stage below has the same name as its Key, which is how it gets the level that
        // this stage finds.
        Enter(device, "Output Threshold:", "threshold");
        device.Press("Pages/General");
        Enter(device, "Response Text:", "Did you hear the voice?");
        device.Press("None", "Script Conditional");
        EnterScript(device, "first-study.md", 1);
        // The choice goes back to None before saving. The second script is thus typed and checked
        // by the editor, but isn't left selected in the battery.
        device.Press("Script Conditional", "None", "Save", "← Back");

        Add(device, "Report");
        Enter(device, "Header:", "Thank you!");
        device.Press("Add");
        Enter(device, "Report Value:", "The softest level that you heard, in dB");
        Enter(device, "Key:", "threshold");
        device.Press("Add to battery", "Save");
        Assert.True(host.Shows("✓ Saved") && !host.Shows("please look"));
        device.Press("← Back", "← Back");
    }

    /// <summary>Types a script that a page shows into the field for it.</summary>
    internal static void EnterScript(NewDevice device, string page, int number) => EnterScript(device, GetCode(page)[number]);

    internal static void EnterScript(NewDevice device, string script)
    {
        var host = device.Host;
        var field = host.Scenes.GetAll<TextField>().Last(field => field is { Running: true, MultiLine: true, Code: true }).Node;
        Show(host, field);
        host.Press(field);
        host.PressKey(Key.A, Key.LeftControl);
        host.Type(script);
        Assert.True(host.Shows("This script can run."));
    }

    private static void Begin(NewDevice device, string number, string age)
    {
        var host = device.Host;
        // After an earlier run somebody is still signed in, and the button reads Change.
        device.Press(host.Shows("Change") ? "Change" : "Who is taking part?");
        host.Type(number);
        device.Press("Continue", "Two voices", "Start", "Continue", "Yes, I do", "Continue");
        host.Run(1);
        // Letters mustn't stay in this field: after "old" and "31" the table shows 31, and after
        // "old" and an empty age it shows nothing.
        host.Type("old");
        host.Type(age);
        device.Press("Continue");
    }

    internal static void PressBeside<T>(NewDevice device, string title, string text = "") where T : Control
    {
        // The search covers what lies under the parent of the title. An empty text accepts the
        // first T, while another text can match a Button alone, so with a different T First would
        // throw.
        var control = device.Host.Find(title).Parent!.GetAll<T>().First(control => text == "" || (control as Button)?.Text == text).Node;
        Show(device.Host, control);
        device.Host.Press(control);
        device.Host.Run(0.5);
    }

    /// <summary>A voice that somebody can judge who hears tones only.</summary>
    private static void Record(string name, double frequency)
    {
        const int rate = 44100;
        var folder = Directory.CreateDirectory(Path.Combine(Folders.Data, "Modules", "Custom")).FullName;
        // As many samples as the rate make one second of sound. The pure tone gives the Listener
        // one clear frequency to judge by.
        float[] samples = [.. Enumerable.Range(0, rate).Select(i => 0.3f * (float)Math.Sin(Math.Tau * frequency * i / rate))];
        WaveEncoding.SaveFile(Path.Combine(folder, name), 1, rate, samples);
    }

    internal static void Copy(string folder, string elsewhere)
    {
        foreach (var file in Directory.GetFiles(Path.Combine(Folders.Data, folder), "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(elsewhere, Path.GetRelativePath(Folders.Data, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    /// <summary>The programs and files that a page shows.</summary>
    internal static string[] GetCode(string page) => [.. Read(page).Split("```").Where((_, i) => i % 2 == 1).Select(block => block.Split('\n', 2)[1])];

    /// <summary>What a page calls by names that nobody saw who did as it says.</summary>
    internal static IEnumerable<string> FindUnseen(string page, NewDevice device)
    {
        // Colons at the end are dropped on both sides, so "Header" on the page matches "Header:"
        // on the screen.
        var shown = device.Seen.Select(text => text.TrimEnd(':')).ToHashSet();
        return Bold().Matches(Read(page)).Select(match => match.Groups[1].Value.TrimEnd(':')).Where(name => name != "bold" && !shown.Contains(name));
    }

    private static string Read(string page) => File.ReadAllText(Path.Combine(AppContext.BaseDirectory, page));

    /// <summary>What is on the screen under this name.</summary>
    [GeneratedRegex(@"\*\*(.+?)\*\*")]
    private static partial Regex Bold();
}
