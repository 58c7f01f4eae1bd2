using Brisel.Stimuli.SpatialRelease;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>What the games with pipes have to set. Their logs don't tell them apart.</summary>
public abstract class PipeTask() : SpeechTask("CRMPipes", typeof(SpatialReleasePipesStimulus))
{
    public override double GuessRate => 1.0 / (PipeGrid.Width * PipeGrid.Height);
}

/// <summary>Sentences tell which pipes belong together, and then water runs through them.</summary>
[PropertyChoiceTitle("CRM Pipes")]
[PropertyChoiceInfo("A game: participants hear which pipes belong together, and lead water through them.")]
public sealed class CRMPipes : PipeTask;
