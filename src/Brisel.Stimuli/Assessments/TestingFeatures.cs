/*
 * Keeps three switches for how a task is shown, and offers them to readers through an interface.
 * AssessmentInfo holds the choice as an ITestingFeatures, so code that runs a task can read the
 * getters without depending on the class that stores the settings.
 */
using Quarl.Parameters;

namespace Brisel.Stimuli;

[PropertyGroupTitle("Testing Features")]
[PropertyGroupInfo("What is shown on the way. It helps while one tries the task out.")]
public interface ITestingFeatures : IPropertyGroup
{
    /// <summary>Whether the values of the controlled parameters stand on the screen.</summary>
    bool GetDisplayParameters();

    /// <summary>Whether the participant learns what was right.</summary>
    bool GetDisplayFeedback();

    /// <summary>Whether the task's window opens at once.</summary>
    bool GetHideIncomingTransition();
}

public sealed class TestingFeatures : StimulusPropertyGroup, ITestingFeatures
{
    [BoolDisplay("DisplayParams", "Display Parameters", false)]
    [FieldInfo("Shows the values of each trial on the screen, to try the test out. Usually off.")]
    public bool DisplayParameters { get; set; }

    [BoolDisplay("Display Feedback", true)]
    [FieldInfo("People learn after each trial whether they were right, in tasks that can tell them.")]
    public bool DisplayFeedback { get; set; }

    [BoolDisplay("No Starting Transition", false)]
    [FieldInfo("The task appears at once, without sliding in.")]
    public bool NoTransition { get; set; }

    public bool GetDisplayParameters() => DisplayParameters;

    public bool GetDisplayFeedback() => DisplayFeedback;

    /// <summary>
    /// The value passes through without being inverted: true means no transition, in the setting
    /// and in the getter alike. Anyone who wants to know whether to animate has to negate it.
    /// </summary>
    public bool GetHideIncomingTransition() => NoTransition;
}
