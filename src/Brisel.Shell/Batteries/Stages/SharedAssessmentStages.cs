/*
 * Brings assessments into a battery, either by name from the shared store or as a copy of its own.
 * SharedAssessmentStageInfo is the stage that stays in the battery and holds only a name. The two
 * creation stages are forms: FindFault checks what was entered, and SubmitNewBatteryStage then
 * turns it into a shared or a local stage.
 */
using Brisel.Stimuli;
using Quarl.Host;
using Quarl.IO;
using Quarl.Parameters;

namespace Brisel.Shell;

/// <summary>Plays an assessment that is stored by itself, so that several batteries use the same one.</summary>
[PropertyChoiceTitle("Shared Assessment", "SharedAssessment")]
[PropertyChoiceInfo("A hearing test that is ready to use: one that came with the program, or one of yours.")]
public sealed class SharedAssessmentStageInfo : AssessmentStageInfo
{
    public override string DisplayStageTypeText => "Shared Assessment";

    public override string DisplayText => $"Shared: {AssessmentName}";

    public override string DisplayName => DisplayText;

    /// <summary>
    /// The bare name, without the prefix that DisplayText adds: for "Tones" this gives "Tones", and
    /// DisplayText gives "Shared: Tones".
    /// </summary>
    public override string TypedName => AssessmentName;

    [StringDropdownDisplay("Assessment Name", "", retainMissingValues: true, nameof(GetAssessmentList))]
    [FieldInfo("Which hearing test is played.")]
    public string AssessmentName { get; set; } = "";

    public static IEnumerable<string> GetAssessmentList() => AssessmentSerialization.GetSharedAssessmentNames();

    /// <summary>
    /// Looked up by name at each call and null when the store has none, so callers have to test the
    /// result.
    /// </summary>
    public override AssessmentInfo? GetAssessment() => AssessmentSerialization.GetSharedAssessment(AssessmentName);

    /// <summary>
    /// Reports just the first fault of a stored assessment, or null if it has none. A name that the
    /// store doesn't know is a fault too, but one marked LetsRun.
    /// </summary>
    public override SettingsFault? FindFault() => GetAssessment() is { } assessment
        ? assessment.FindFaults().FirstOrDefault()
        : new($"There is no shared assessment \"{AssessmentName}\".") { LetsRun = true };

    /// <summary>With a copy of the assessment; a stage whose assessment is lost stays as it is.</summary>
    public override BatteryStageInfo ToLocal() =>
        GetAssessment() is { } assessment ? new LocalAssessmentStageInfo(assessment.Clone()) : this;
}

/// <summary>Adds an assessment that has yet to be filled: to the battery alone, or to those that are shared.</summary>
[PropertyChoiceTitle("New Auditory Assessment")]
[PropertyChoiceInfo("A hearing test of your own. You choose the sounds, the task and the procedure.")]
[FoundBy(
    "threshold, audiometry, audiogram, pure tone, psychoacoustics, psychophysics, staircase, adaptive, constant stimuli, "
    + "forced choice, 2AFC, detection, discrimination, one ear, monaural, headphones, binaural, localization, masking, speech in noise, "
    + "speech reception, sentences, digits in noise, dichotic listening, spatial release from masking, cocktail party, vocoder, amplitude modulation, "
    + "frequency, gap, own recordings, sound file, wav, word recognition, speech audiometry")]
public sealed class NewAssessmentStageInfo : CreationStageInfo
{
    [StringFieldDisplay("Assessment Name")]
    [FieldInfo("What lists and logs call this test.")]
    public string AssessmentName { get; set; } = "";

    [BoolDisplay("Add As Local", true)]
    [FieldInfo("On: only this battery has it. Off: other batteries can use it too, and change with it.")]
    public bool AddAsLocal { get; set; }

    public override bool IsToBeFilled => true;

    /// <summary>
    /// The order matters: an empty name is refused first, whichever way the assessment is added.
    /// After that a local one passes without a look at the store, because it never goes there. With
    /// "Tones" already shared, a local "Tones" is accepted and a second shared one is refused.
    /// </summary>
    public override SettingsFault? FindFault() =>
        AssessmentName.Length == 0 ? "Please enter a name for the assessment."
        : AddAsLocal || !AssessmentSerialization.HasAssessment(AssessmentName) ? null
        : $"There is a shared assessment \"{AssessmentName}\" already. Please choose another name.";

    /// <summary>
    /// Returns the stage for the battery, or throws SubmitNewBatteryStageException with the reason
    /// when the shared assessment could not be stored as a new one.
    /// </summary>
    public override BatteryStageInfo SubmitNewBatteryStage()
    {
        var stage = new LocalAssessmentStageInfo(AssessmentName);
        // Nothing has been stored up to here, so a local assessment exists only in the returned
        // stage.
        if (AddAsLocal) return stage;
        // With replace false, a name that is already taken comes back as a result to handle. The
        // local stage merely supplies the new assessment here; the battery receives a stage that
        // refers to it by name.
        var result = AssessmentSerialization.AddSharedAssessment(stage.AssessmentInfo!, replace: false);
        switch (result)
        {
            case SaveDataResult.SavedNew:
                return new SharedAssessmentStageInfo { AssessmentName = AssessmentName };
            case SaveDataResult.OverwriteLocked:
                throw new SubmitNewBatteryStageException($"Standard Shared Assessment already exists with name {AssessmentName}.");
            case SaveDataResult.OverwriteQuery:
                throw new SubmitNewBatteryStageException($"Shared assessment already exists with name {AssessmentName}.");
            // Whatever else comes back lands here, Overwritten included, since only SavedNew
            // counts as success. This is the one branch that also writes to the log, as its
            // message can't say more than the bare result.
            default:
                Log.Error($"Unable to save with name {AssessmentName}.  Result: {result}");
                throw new SubmitNewBatteryStageException($"Unable to save with name {AssessmentName}.  Result: {result}.");
        }
    }
}

/// <summary>Adds a stored assessment: by its name, or as a copy that goes its own way.</summary>
[PropertyChoiceTitle("Shared Assessment", "AddSharedAssessment")]
[PropertyChoiceInfo("A hearing test that is ready to use: one that came with the program, or one of yours.")]
[FoundBy("threshold, audiometry, audiogram, pure tone, psychoacoustics")]
public sealed class AddSharedAssessmentStageInfo : CreationStageInfo
{
    [StringDropdownDisplay("Assessment Name", "", retainMissingValues: true, nameof(GetAssessmentList))]
    [FieldInfo("Which hearing test is played.")]
    public string AssessmentName { get; set; } = "";

    [BoolDisplay("Copy As Local", false)]
    [FieldInfo("On: this battery gets a copy to change. Off: it uses the same one as other batteries.")]
    public bool CopyAsLocal { get; set; }

    public static IEnumerable<string> GetAssessmentList() => AssessmentSerialization.GetSharedAssessmentNames();

    /// <summary>
    /// Checks only that the chosen name is in the store. Faults inside the assessment are left to
    /// the FindFault of the stage that is added.
    /// </summary>
    public override SettingsFault? FindFault() =>
        AssessmentSerialization.HasAssessment(AssessmentName) ? null : "There is no shared assessment to add yet.";

    public override BatteryStageInfo SubmitNewBatteryStage()
    {
        var stage = new SharedAssessmentStageInfo { AssessmentName = AssessmentName };
        // ToLocal returns the shared stage itself when the assessment can't be found, so even with
        // CopyAsLocal on the result may still refer to the store.
        return CopyAsLocal ? stage.ToLocal() : stage;
    }
}
