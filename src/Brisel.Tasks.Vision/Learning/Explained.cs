namespace Brisel.Tasks.Vision;

/// <summary>What the settings do that several kinds of stimuli share.</summary>
internal static class Explained
{
    public const string Polarity = "Chance decides whether light and dark stripes are swapped.";
    public const string VisualCue = "Where a mark announces the place. Congruent: there. Incongruent: on the opposite side. Neutral: in the middle.";
    public const string AuditoryCue = "Whether a tone comes from the side of the place, or from the other one.";
}
