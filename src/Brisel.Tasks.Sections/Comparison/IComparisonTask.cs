using Brisel.Shell;

namespace Brisel.Tasks.Sections;

/// <summary>The settings that all comparisons have.</summary>
public interface IComparisonTask : IIslandTask
{
    bool TaskOnly { get; }

    bool EnableTutorial { get; }

    bool EnablePractice { get; }

    bool EnableRemedial { get; }

    /// <summary>How many seconds the chosen side stays marked.</summary>
    double HighlightTime { get; }

    /// <summary>How many seconds a face says after a practice trial whether the answer was right.</summary>
    double FeedbackTime { get; }

    /// <summary>How long there is an answer to be given.</summary>
    double ResponseTime { get; }

    /// <summary>Whether a side is only chosen until a button is pressed.</summary>
    bool UseSubmitButton { get; }

    int PracticeErrorsForRemedial { get; }
}
