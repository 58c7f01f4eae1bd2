/*
 * Keeps the help texts that settings of several tasks can share, so that a change here shows
 * wherever a text is named. They are constants because attribute arguments must be known at
 * compile time. The usual values are written out by hand and don't follow the initial values in
 * the display attributes, so both have to be changed together.
 */
namespace Brisel.Tasks.Sections;

/// <summary>What the settings do that tasks in sections share.</summary>
internal static class Explained
{
    public const string TaskOnly = "On: only the last assessment is played, without instructions and practice.";
    public const string Tutorial = "Somebody shows how it is done.";
    public const string Practice = "There is a practice, in which a face says whether answers are right.";
    public const string Remedial = "Who fails the practice gets another one.";
    /// <summary>
    /// Goes to NoEffect as the reason, hence the lower case, as in the reason on SkipEndScreen.
    /// </summary>
    public const string UsingRemedial = "the switches for each second practice decide.";
    public const string FeedbackTime = "How long a face says in a practice whether the answer was right. Usually 1.5 s.";
    public const string ResponseTime = "After this time a trial goes by unanswered. Usually 15 s.";
    public const string Pause = "The pause before each trial. Usually 0.5 s.";
    public const string OneErrorForRemedial = "With so many mistakes the practice has failed. With 0, everybody practises twice. Usually 1.";
    public const string NumberType = "Whole numbers up to 1000, or fractions up to 1.";
    public const string HighlightTime = "How long the chosen side stays marked, or both when time was up. Usually 0.5 s.";
    public const string SubmitButton = "On: answers can be changed until a button is pressed. Off: the first press counts.";
}
