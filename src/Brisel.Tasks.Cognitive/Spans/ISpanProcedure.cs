using Quarl.Parameters;

namespace Brisel.Tasks.Cognitive;

/// <summary>Says how long the next sequence of a span task is, and is told whether the answer was right.</summary>
/// <example>
/// <code>
/// procedure.Initialize();
/// do yield return Wait.For(PlayTrial(sequences.Next(procedure.Difficulty)));
/// while (procedure.SubmitTrialResult(isCorrect));
/// </code>
/// </example>
public interface ISpanProcedure : IPropertyGroup
{
    /// <summary>The length of the next sequence.</summary>
    int Difficulty { get; }

    /// <summary>The longest that was passed so far. It never falls.</summary>
    int Threshold { get; }

    /// <summary>Begins a new run.</summary>
    void Initialize();

    /// <returns>Whether another sequence follows.</returns>
    bool SubmitTrialResult(bool isCorrect);
}
