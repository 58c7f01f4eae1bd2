/*
 * Describes a paced task with spoken colours and numbers: it hands its name and its kind of
 * stimulus to PacedSpeechTask, and adds two settings and the guess rate.
 */
using Brisel.Stimuli.SpatialRelease;
using Quarl.Parameters;

namespace Brisel.Tasks.Speech;

/// <summary>Somebody calls a colour and a number, while others call theirs.</summary>
[PropertyChoiceTitle("CRM Grid")]
[PropertyChoiceInfo("Participants hear sentences, and press the colour and the number that one of them names.")]
public sealed class CRMGrid() : PacedSpeechTask("CRMGrid", typeof(SpatialReleaseStimulus))
{
    [BoolDisplay("Interruptable", "Interruptible", false)]
    [FieldInfo("People can answer while there is still something to hear.")]
    public bool Interruptible { get; set; }

    [BoolDisplay("Auto Advance", true)]
    [FieldInfo("On: only the first trial waits for a press. Off: each does.")]
    public bool AutoAdvance { get; set; }

    /// <summary>
    /// One of 4 colours times 8 numbers, the buttons on ColorBoard: a blind press is right in about
    /// 3% of trials.
    /// </summary>
    public override double GuessRate => 1.0 / 32;

    protected override bool IsInterruptible => Interruptible;
}
