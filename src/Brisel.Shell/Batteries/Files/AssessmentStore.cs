/*
 * Tells the generic document store what is particular to assessments: their directories, their
 * making from JSON, and the place each is filed under. Create turns the standard folder into the
 * assessment's Standard flag, and GetPlace turns the flag back into the folder, so the two must
 * agree.
 */
using System.Text.Json.Nodes;
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.IO;

namespace Brisel.Shell;

internal sealed class AssessmentStore() : DocumentStore<AssessmentInfo>("Assessment", AssessmentUpgrades.All)
{
    private const string StandardAssessmentDir = "StandardAssessments";
    private const string CustomAssessmentDir = "Assessments";

    /// <summary>
    /// Any folder but Standard, User included, leads to the custom directory.
    /// </summary>
    public override string DirectoryOf(BatteryFolder folder) =>
        folder == BatteryFolder.Standard ? StandardAssessmentDir : CustomAssessmentDir;

    protected override AssessmentInfo Create(JsonObject data, Place place) =>
        new(data, standard: place.Folder == BatteryFolder.Standard) { FilePath = place.FilePath };

    protected override Place GetPlace(AssessmentInfo assessment) =>
        new(assessment.Name, assessment.Standard ? BatteryFolder.Standard : BatteryFolder.Custom, assessment.FilePath);

    /// <summary>Batteries would play one assessment for the other, so only the first stays.</summary>
    protected override string? FindOtherName(Place place)
    {
        // The exception is reported rather than thrown from here, and null offers the caller no
        // other name.
        var problem = new ParsingException(
            $"Assessment named {place.Name} already loaded.  Erroring out {place.FilePath}.",
            "Give one of the two another name, and move this file back.");
        Log.Error(problem.Message);
        FileReader.HandleException(place.FilePath, problem, $"There are two assessments named \"{place.Name}\", and only one can be used.");
        return null;
    }
}
