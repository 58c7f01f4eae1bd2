using Brisel.Stimuli;
using Quarl.IO;

namespace Brisel.Shell.Tests;

public sealed class AssessmentFileTests : FilesHost
{
    static AssessmentFileTests() => StageKinds.Offer(new HearingTask(typeof(HumTask)));

    [Fact]
    public void Assessments_are_kept_as_batteries_are_but_a_second_of_one_name_is_set_aside()
    {
        var assessment = new AssessmentInfo(new() { ["Type"] = "Custom", ["Name"] = "My Tone" }, standard: true);
        Assert.Equal(SaveDataResult.SavedNew, AssessmentSerialization.AddSharedAssessment(assessment, replace: false));
        var file = Read("StandardAssessments/MyTone.json");
        Assert.Equal(["Templates", "Version"], file.Select(member => member.Key).TakeLast(2));
        Put("Assessments/Other.json", file.ToJsonString());

        AssessmentSerialization.DeserializeAll();
        Assert.Equal(["My Tone"], AssessmentSerialization.GetSharedAssessmentNames());
        Assert.Contains("already loaded", File.ReadAllText(PathOf("ErrorAssessments/Other.json_error.txt")));
        Assert.False(AssessmentSerialization.HasUnsavedChanges(assessment));
        Assert.False(AssessmentSerialization.DeleteAssessment("My Tone"));

        Assert.Equal(SaveDataResult.Overwritten, AssessmentSerialization.AddSharedAssessment(assessment, replace: true));
        Assert.False(Exists("StandardAssessments/MyTone.json"));
        Assert.True(AssessmentSerialization.DeleteAssessment("My Tone"));
        Assert.False(Exists("Assessments/MyTone.json"));
    }
}
