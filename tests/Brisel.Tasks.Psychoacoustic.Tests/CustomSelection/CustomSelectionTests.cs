/*
 * Checks the task in which a sound is repeated until a button with a fitting word is pressed, once
 * with the simulated listener and once with automatic answers. Both tests set the button texts in
 * Begin and read the number of the chosen button from the logged trials.
 */
using Brisel.Shell;
using Brisel.Testing;
using Quarl.Data;

namespace Brisel.Tasks.Psychoacoustic.Tests;

public sealed class CustomSelectionTests : ListeningTests<CustomSelectionTask, CustomSelectionPanel>
{
    [Fact]
    public void A_sound_is_repeated_until_its_word_is_chosen()
    {
        Listener.Describe = sound => sound.Level > 50 ? "Loud" : "Soft";
        Begin(task => (task.Button1Text, task.Button3Text, task.AverageResponseKey) = ("Soft", "Loud", "answer"), leader: "");
        Host.Run(3);
        var heard = Listener.Recall(0.1);
        // With 0.55 to 0.6 s between two beginnings, five or six sounds fit into the 3 s.
        Assert.InRange(heard.Count, 5, 7);
        // 300 ms of sound and a pause of 250 ms, to the next frame.
        Assert.All(heard.Zip(heard.Skip(1)), pair => Assert.InRange(pair.Second.Begin - pair.First.Begin, 0.55, 0.6));
        PlayToTheEnd();

        Assert.Equal(["3", "3", "3"], Trials.Select(trial => $"{trial!["Response"]}"));
        Assert.InRange((double)Trials[0]!["SubmissionTime"]! - (double)Trials[0]!["QuestionTime"]!, 3000, 4000);
        // The mean of the answers 3, 3 and 3 is stored under the name given as AverageResponseKey.
        Assert.Equal("3", $"{TaskHost.Records("BatteryLog").Single()!["ScriptContext"]!["answer"]}");
    }

    /// <summary>
    /// No listener answers here. "Left" and "RIGHT" lead to the second button, "Soft" and "Loud" to
    /// the first.
    /// </summary>
    [Theory]
    [InlineData("Left", "RIGHT", "2")]
    [InlineData("Soft", "Loud", "1")]
    public void Automatic_answers_say_so(string first, string second, string answer)
    {
        Administrator.LogIn();
        SettingsStore.SetSetting("EnableAutomation", true);
        Begin(task => (task.Button1Text, task.Button2Text) = (first, second), leader: "");
        Host.RunUntil(() => !BatteryManager.IsRunning);
        Host.Run(0.5);
        Assert.Equal([answer, answer, answer], Trials.Select(trial => $"{trial!["Response"]}"));
        Assert.True((bool)Headers["Automated"]!);
    }
}
