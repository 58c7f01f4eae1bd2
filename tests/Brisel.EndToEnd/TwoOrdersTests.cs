/*
 * Builds a battery on the device's own pages, as an administrator would, and plays it as two
 * participants to see in which order its stages come. The first attempt duplicates a shared
 * hearing test and must raise a warning; the second replaces one of the two by a local copy.
 * SetCondition edits the chosen stage, and Play returns the stages one participant met.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Host;
using static Brisel.EndToEnd.DeskTests;
using static Brisel.EndToEnd.FirstStudyTests;

namespace Brisel.EndToEnd;

/// <summary>One half of the participants has another order, as the page about tables tells how to build it.</summary>
public sealed class TwoOrdersTests
{
    [Fact]
    public void Everybody_does_a_hearing_test_once_when_its_marks_have_been_heeded()
    {
        using var device = new NewDevice(1280, 800);
        var host = device.Host;
        device.Press("Unlock", "Build batteries", "New battery", "Name of the battery");
        host.Type("Two orders");
        Add(device, "Script");
        // The voice tells odd numbers from even ones.
        EnterScript(device, GetCode("first-study.md")[0].Replace("extern int age;", ""));
        device.Press("Add to battery");
        Add(device, "Softest tone");
        device.Press("Add to battery");
        Add(device, "Instructions");
        Enter(device, "Header:", "In between");
        device.Press("Add to battery", "2.  Shared: Softest tone", "Duplicate", "↓ Down");
        SetCondition("==");
        device.Press("Overwrite", "← Back", "2.  Shared: Softest tone");
        // Both places show one shared test, so this condition also replaces the == that was set
        // just before.
        SetCondition("!=");
        device.Press("← Back");
        Assert.Equal(2, host.Texts().Count(text => text == "please look"));
        Assert.True(host.Shows("Both places have the same condition: the one that was set last."));

        device.Press("Remove", "Confirm", "1.  Script");
        Add(device, "Softest tone");
        // A local copy has a condition of its own, so == here leaves the != of the shared test
        // alone.
        PressBeside<Toggle>(device, "Copy As Local:");
        device.Press("Add to battery");
        SetCondition("==");
        device.Press("← Back", "Save");
        Assert.False(host.Shows("please look"));
        device.Press("← Back", "← Back");

        Assert.Equal(["In between, Softest tone", "Softest tone, In between"], new[] { "1001", "1002" }.Select(Play));
        Assert.Empty(host.Problems);

        void SetCondition(string comparison)
        {
            device.Press("Edit", "Pages/General");
            // None is shown only while the stage has no condition. Later the kind is already
            // chosen and just the script is replaced.
            if (host.Shows("None")) device.Press("None", "Script Conditional");
            EnterScript(device, GetCode("first-study.md")[1].Replace("==", comparison));
            device.Press("Save");
        }

        string Play(string number)
        {
            // The first participant finds nobody logged in, the second has to take the place of
            // the first.
            device.Press(host.Shows("Change") ? "Change" : "Who is taking part?");
            host.Type(number);
            device.Press("Continue", "Two orders", "Start");
            List<string> stages = [];
            Listener listener = new(host) { Headphones = (91, 91), Threshold = _ => 20 };
            // Each turn adds one stage and finishes it. The listener also stops when the
            // instructions appear, so a test that comes first doesn't swallow them.
            while (BatteryManager.IsRunning)
            {
                stages.Add(host.Shows("In between") ? "In between" : "Softest tone");
                if (host.Shows("In between")) device.Press("Continue");
                else listener.Play(() => !BatteryManager.IsRunning || host.Shows("In between"));
                host.Run(0.5);
            }
            return string.Join(", ", stages);
        }
    }
}
