/*
 * Holds the settings of a task in which participants say whether a patch lay between two flankers,
 * and checks how the three patches overlap. CreateTrials passes the task to YesNoTrials. FindFault
 * warns when the flankers are planned so close that they hide the gap, and AddUp estimates the
 * highest contrast that the patches reach together. Both rest on a patch being a bell curve whose
 * standard deviation is half the Gabor size, so a change to that must be made in both.
 */
using Quarl.Parameters;

namespace Brisel.Tasks.Vision;

public enum YesNoResponseType { YesNo, PresentAbsent }

/// <summary>Was there a patch between the two others? They help to see it, or hinder.</summary>
[PropertyChoiceTitle("Yes/No Task", "YesNoTask")]
[PropertyChoiceInfo("Participants say whether there was a patch of stripes between the two others.")]
public sealed class YesNoTask : PLGaborTask, IVerifiedGroup
{
    public override string PresentationName => "Yes/No Task";

    /// <summary>
    /// Qualified because the property ResponseType below hides the enum of that name.
    /// </summary>
    public override ResponseType Buttons => Vision.ResponseType.Text;

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Response Type", YesNoResponseType.YesNo, nameof(YesNoResponseTypeChoices))]
    [FieldInfo("What the buttons say.")]
    public YesNoResponseType ResponseType { get; set; }

    [OverrideDefaultOrdering(Looks)]
    [EnumDropdownDisplay("Visual Feedback", VisualFeedbackType.Color, nameof(YesNoFeedbackTypeChoices))]
    [FieldInfo("What shows whether the answer was right.")]
    public override VisualFeedbackType VisualFeedbackType { get; set; }

    [AppendSelection(typeof(MaximumGaborSize), typeof(AngleGaborSize), typeof(CycleGaborSize))]
    public override IGaborSize GaborSize { get; set; } = null!;

    [AppendSelection(
        typeof(CoherentFlankerOrientation), typeof(IncoherentFlankerOrientation), typeof(CoupledFlankerOrientation),
        typeof(IndependentFlankerOrientation), typeof(DeviatedFlankerOrientation))]
    public IFlankerOrientation FlankerOrientation { get; set; } = null!;

    [AppendSelection(
        typeof(FixedFlankerContrast), typeof(MatchedFlankerContrast), typeof(RovingFlankerContrast), typeof(ControlledFlankerContrast))]
    public IFlankerContrast FlankerContrast { get; set; } = null!;

    [AppendSelection(typeof(MatchedFlankerSpatialFrequency))]
    [PropertyGroupInfo("How fine the stripes of the two others are.")]
    public IFlankerSpatialFrequency FlankerSpatialFrequency { get; set; } = null!;

    [AppendSelection(typeof(MatchedFlankerPhase), typeof(IndependentFlankerPhase))]
    public IFlankerPhase FlankerPhase { get; set; } = null!;

    [AppendSelection(typeof(FixedFlankerSeparation))]
    public IFlankerSeparation FlankerSeparation { get; set; } = null!;

    public override PLTrials CreateTrials(PLScreen screen) => new YesNoTrials(this, screen);

    /// <summary>Two patches that are no farther apart than their standard deviations look like a single one, just where the target belongs.</summary>
    public SettingsFault? FindFault()
    {
        var (distance, size) = (PlannedLimits.FindMost(FlankerSeparation), PlannedLimits.FindMost(GaborSize));
        // Being a negation, this also returns when either value is NaN.
        if (!(distance <= size / 2)) return null;
        List<string> remedies = [];
        // The separation in cycles that spans a whole Gabor size, twice the distance that is
        // warned about: 2° at 3 cycles per degree are 6. It is proposed only if the field allows
        // so much.
        var cycles = size * PlannedLimits.FindMost(SpatialFrequency);
        if (cycles <= FixedFlankerSeparation.Most) remedies.Add($"a \"Flanker Separation\" of {cycles:0.#} or more");
        // At distance 0 no size would help, so this remedy is left out.
        if (distance > 0) remedies.Add($"a \"Gabor Size\" of {distance:0.##}° or less");
        if (remedies.Count == 0) remedies.Add("a larger \"Flanker Separation\" and a smaller \"Gabor Size\"");
        return new($"The outer patches cover the middle one, so trials with and without it look alike. Set {string.Join(", or ", remedies)}.")
        {
            LetsRun = true,
        };
    }

    /// <summary>
    /// Takes the largest sum of the three patches at the target's middle, halfway to a flanker and
    /// at a flanker's middle; the other side is the same by symmetry. With contrasts of 1 and a
    /// distance equal to the size, these are about 1.27, 1.22 and 1.14, so 1.27 is returned.
    /// </summary>
    protected override double AddUp(double target)
    {
        // Matched flankers have no value of their own to plan with, so they take the contrast
        // passed in.
        var flanker = FlankerContrast is MatchedFlankerContrast ? target : PlannedLimits.FindMost(FlankerContrast);
        var (distance, size) = (PlannedLimits.FindMost(FlankerSeparation), PlannedLimits.FindMost(GaborSize));
        return new[] { 0, 0.5, 1 }.Max(place => target * At(place) + flanker * (At(1 - place) + At(1 + place)));

        // What is left of a patch so many separations from its middle.
        double At(double separations) => Math.Exp(-2 * Math.Pow(separations * distance / size, 2));
    }

    public static List<ValueNamePair> YesNoResponseTypeChoices() =>
        [new(YesNoResponseType.YesNo, "Yes/No"), new(YesNoResponseType.PresentAbsent, "Present/Absent")];

    public static List<ValueNamePair> YesNoFeedbackTypeChoices() =>
        [new(VisualFeedbackType.None, "None"), new(VisualFeedbackType.Color, "Color"), new(VisualFeedbackType.Emoticon, "Emoticon")];
}
