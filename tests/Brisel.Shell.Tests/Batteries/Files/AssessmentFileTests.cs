/*
 * Checks how assessments are saved, found again, replaced and deleted as JSON files, and how those
 * shipped with the program give way to the laboratory's own. Both tests go through the static
 * AssessmentSerialization and look at the files in the data folder of FilesHost.
 */
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell.Tests;

public sealed class AssessmentFileTests : FilesHost
{
    /// <summary>
    /// A static constructor runs once, before the first test of the class, so the task is offered a
    /// single time however many tests run.
    /// </summary>
    static AssessmentFileTests() => StageKinds.Offer(new HearingTask(typeof(HumTask)));

    [Fact]
    public void Assessments_are_kept_as_batteries_are_but_a_second_of_one_name_is_set_aside()
    {
        var assessment = new AssessmentInfo(new() { ["Type"] = "Custom", ["Name"] = "My Tone" }, standard: true);
        Assert.Equal(SaveDataResult.SavedNew, AssessmentSerialization.AddSharedAssessment(assessment, replace: false));
        var file = Read("StandardAssessments/MyTone.json");
        Assert.Equal(["Templates", "Version"], file.Select(member => member.Key).TakeLast(2));
        // The copy carries the same name inside under another file name, so the next reading meets
        // "My Tone" twice.
        Put("Assessments/Other.json", file.ToJsonString());

        AssessmentSerialization.DeserializeAll();
        Assert.Equal(["My Tone"], AssessmentSerialization.GetSharedAssessmentNames());
        Assert.Contains("already loaded", File.ReadAllText(PathOf("ErrorAssessments/Other.json_error.txt")));
        Assert.False(AssessmentSerialization.HasUnsavedChanges(assessment));
        // A standard assessment can't be deleted. Replacing it below turns it into a custom one in
        // Assessments, and that can be.
        Assert.False(AssessmentSerialization.DeleteAssessment("My Tone"));

        Assert.Equal(SaveDataResult.Overwritten, AssessmentSerialization.AddSharedAssessment(assessment, replace: true));
        Assert.False(Exists("StandardAssessments/MyTone.json"));
        Assert.True(AssessmentSerialization.DeleteAssessment("My Tone"));
        Assert.False(Exists("Assessments/MyTone.json"));
    }

    [Fact]
    public void What_another_device_has_replaced_is_replaced_here_too()
    {
        Put("Program/Tone.json", """{"Type":"Custom","Name":"My Tone","Version":4}""");
        Start();
        // The laboratory's own come from there, one under a file name that says nothing.
        Put("Assessments/Ours.json", """{"Type":"Custom","Name":"My Tone","Description":"Ours","Version":4}""");
        // This one shares its file name with the program's assessment but not its name, so a
        // comparison of file names alone would mistake one for the other.
        Put("Assessments/Tone.json", """{"Type":"Custom","Name":"Tone","Version":4}""");
        Start();
        Start();
        Assert.Equal(["My Tone", "Tone"], AssessmentSerialization.GetSharedAssessmentNames());
        Assert.Equal("Ours", AssessmentSerialization.GetSharedAssessment("My Tone")!.Description);
        Assert.Empty(DamagedFiles.Find());

        static void Start()
        {
            AssessmentSerialization.InstallStandardAssessments(PathOf("Program"));
            AssessmentSerialization.DeserializeAll();
        }
    }
}
