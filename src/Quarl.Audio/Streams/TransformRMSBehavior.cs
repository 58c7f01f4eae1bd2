namespace Quarl.Audio;

/// <summary>What a filter that reshapes its input answers when asked for its RMS.</summary>
public enum TransformRMSBehavior
{
    /// <summary>The measured RMS of its own output.</summary>
    Recalculate,

    /// <summary>The RMS of its input: the level was set for the sound as it was before the filter.</summary>
    Passthrough,
}
