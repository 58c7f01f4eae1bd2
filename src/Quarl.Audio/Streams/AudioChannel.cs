namespace Quarl.Audio;

/// <summary>Where a sound of one channel goes.</summary>
public enum AudioChannel { Left, Right, Both }
