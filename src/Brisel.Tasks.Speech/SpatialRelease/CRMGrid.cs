using Brisel.Stimuli.SpatialRelease;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>Somebody calls a colour and a number, while others call theirs.</summary>
[PropertyChoiceTitle("CRM Grid")]
[PropertyChoiceInfo("Participants hear sentences, and press the colour and the number that one of them names.")]
public sealed class CRMGrid() : PacedSpeechTask("CRMGrid", typeof(SpatialReleaseStimulus))
{
    /// <summary>Whether an answer can be given while there is still something to hear.</summary>
    [BoolDisplay("Interruptable", "Interruptible", false)]
    public bool Interruptible { get; set; }

    /// <summary>Only the first trial waits for a press.</summary>
    [BoolDisplay("Auto Advance", true)]
    public bool AutoAdvance { get; set; }

    public override double GuessRate => 1.0 / 32;

    protected override bool IsInterruptible => Interruptible;
}
